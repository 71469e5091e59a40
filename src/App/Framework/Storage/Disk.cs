namespace Vesk.App.Framework;

/// <summary>The disk with the app's data.</summary>
public static class Disk
{
    /// <summary>With less the next file may already find no room.</summary>
    const long LeastRoom = 1_000_000;

    public static bool IsFull => HasNoRoomFor(0);

    public static bool HasNoRoomFor(long bytes) => new DriveInfo(UConfig.DataFolder).AvailableFreeSpace < bytes + LeastRoom;
}
