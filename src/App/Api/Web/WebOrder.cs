namespace Vesk.App.Api;

/// <summary>What a transfer has to do with the ones before it.</summary>
public enum WebOrder
{
    None,

    /// <summary>It is to find the changes before it done.</summary>
    Read,

    /// <summary>It takes its turn among the changes.</summary>
    Change,
}
