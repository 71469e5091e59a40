namespace Vesk.Protocol;

/// <summary>Tells how much room a disk has left.</summary>
public static class DiskRoom
{
    /// <summary>The free bytes for a folder, which needn't be there yet: a full disk may have had no room for it either.</summary>
    public static long For(string folder)
    {
        while (!Directory.Exists(folder) && Path.GetDirectoryName(folder) is { Length: > 0 } parent)
            folder = parent;
        return new DriveInfo(folder).AvailableFreeSpace;
    }
}
