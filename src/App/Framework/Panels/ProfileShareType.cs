namespace Vesk.App.Framework;

/// <summary>Which figures the shared picture of a profile shows.</summary>
public enum ProfileShareType
{
    ThisWeek = 0,
    Total = 1,
}
