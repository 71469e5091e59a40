namespace Vesk.App.Store;

/// <summary>The first three levels of an address.</summary>
public readonly record struct Region(string Province, string City, string Area)
{
    public bool IsKnown => !string.IsNullOrWhiteSpace(Province);

    public override string ToString() => IsKnown ? $"{Province}-{City}-{Area}" : "";
}
