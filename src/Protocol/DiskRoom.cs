namespace Vesk.Protocol;

/// <summary>Tells how much room a disk has left for this user.</summary>
public static class DiskRoom
{
    const int SampleSize = 1_000_000;

    /// <summary>The free bytes for a folder, which needn't be there yet: a full disk may have had no room for it either.</summary>
    public static long For(string folder)
    {
        while (!Directory.Exists(folder) && Path.GetDirectoryName(folder) is { Length: > 0 } parent)
            folder = parent;
        var free = new DriveInfo(folder).AvailableFreeSpace;
        return free > SampleSize && !TakesSample(folder) ? 0 : free;
    }

    /// <summary>The system doesn't say how much of a quota is left.</summary>
    static bool TakesSample(string folder)
    {
        try
        {
            var path = Path.Combine(folder, $"{Guid.NewGuid():N}.part");
            using var file = File.Create(path, bufferSize: 0, FileOptions.DeleteOnClose);
            file.Write(new byte[SampleSize]);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return error is not IOException failure || !DiskFault.IsFull(failure);
        }
    }
}
