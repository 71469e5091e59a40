using Vesk.Protocol;

namespace Vesk.App.Framework;

/// <summary>The disk with the app's data.</summary>
public static class Disk
{
    /// <summary>Says that a file could not be saved, and to look at the room on the disk.</summary>
    public const string NotSavedText = "990921";

    /// <summary>Bytes; with less the next file may already find no room.</summary>
    const long LeastRoom = 1_000_000;

    /// <summary>Bytes with which the server starts for sure.</summary>
    const long RoomForServer = 4_000_000;

    /// <summary>Seconds between two looks. They take a while, and screens ask in every frame.</summary>
    const double LookInterval = 1;

    /// <summary>The server couldn't start for want of room, and somebody has deleted something since.</summary>
    public static bool HasRoomAgain => LaunchOptions.Current.LocalServer is { HasFullDisk: true } && Stage.Current.Shared<Look>().HasRoom();

    public static bool IsFull => HasNoRoomFor(0);

    public static bool HasNoRoomFor(long bytes) => DiskRoom.For(UConfig.DataFolder) < bytes + LeastRoom;

    /// <summary>An answer holds until the next look.</summary>
    sealed class Look
    {
        double next;
        bool hasRoom;

        public bool HasRoom()
        {
            var now = Stage.Current.Clock.RealTime;
            if (now >= next)
            {
                next = now + LookInterval;
                hasRoom = !HasNoRoomFor(RoomForServer);
            }
            return hasRoom;
        }
    }
}
