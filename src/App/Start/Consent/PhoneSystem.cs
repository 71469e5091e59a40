namespace Vesk.App.Start;

/// <summary>The systems that have a consent text of their own.</summary>
[Scriptable]
public enum PhoneSystem
{
    Android = 0,
    IOS = 1,
    Engo = 2,
}
