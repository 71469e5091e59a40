namespace Vesk.Protocol;

/// <summary>Reads from an error why a file can't be used, by the codes of Linux, macOS and Windows.</summary>
public static class DiskFault
{
    /// <summary>There is no room, or the user may take no more of it.</summary>
    public static bool IsFull(IOException error) => CodeOf(error) is (28 or 122, _) or (_, 39 or 112);

    public static bool IsReadOnly(IOException error) => CodeOf(error) is (30, _) or (_, 19);

    /// <summary>Another process has opened the file for itself alone.</summary>
    public static bool IsHeldByAnother(IOException error) => CodeOf(error) is (11 or 35, _) or (_, 32 or 33);

    static (int Unix, int Windows) CodeOf(IOException error) =>
        OperatingSystem.IsWindows() ? (0, error.HResult & 0xFFFF) : (error.HResult, 0);
}
