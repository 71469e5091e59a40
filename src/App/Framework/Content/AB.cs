namespace Vesk.App.Framework;

/// <summary>A loaded archive, and how many loads hold it. A file that could not be read has no archive.</summary>
public sealed class AB(Archive? assetBundle)
{
    public readonly Archive? assetBundle = assetBundle;
    public int refCount = 1;
}
