using System.Runtime.InteropServices;

namespace Vesk.Desktop;

/// <summary>The memory in which pictures lie.</summary>
static unsafe class NativeHeap
{
    const int MmapThreshold = -3;
    const int LargeBlock = 1 << 20;
    const int ArenaMax = -8;
    const int Arenas = 2;

    /// <summary>
    /// Has the pictures of closed screens go back to the system. Left to itself, glibc soon keeps large blocks too, in pieces
    /// into which the next pictures don't fit, and small ones in an arena for each thread, half empty after some days.
    /// </summary>
    public static void KeepSmall()
    {
        if (!NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "mallopt", out var address))
            return;
        var mallopt = (delegate* unmanaged<int, int, int>)address;
        _ = mallopt(MmapThreshold, LargeBlock);
        _ = mallopt(ArenaMax, Arenas);
    }
}
