using System.Runtime.InteropServices;

namespace Vesk.Desktop;

/// <summary>The memory in which pictures lie.</summary>
static unsafe class NativeHeap
{
    const int MmapThreshold = -3;
    const int LargeBlock = 1 << 20;

    /// <summary>
    /// Has the pictures of closed screens go back to the system. Left to itself, glibc soon keeps large blocks too, in pieces
    /// into which the next pictures don't fit.
    /// </summary>
    public static void ReturnLargeBlocks()
    {
        if (NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "mallopt", out var mallopt))
            ((delegate* unmanaged<int, int, int>)mallopt)(MmapThreshold, LargeBlock);
    }
}
