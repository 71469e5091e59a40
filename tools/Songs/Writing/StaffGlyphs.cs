/*
 * Holds the outlines that StaffPainter strokes with its round-capped pen. Each is drawn about its
 * own origin with y growing downwards, and the painter moves that origin to a spot on the staff.
 * The bass clef's two dots are strokes 0.1 long that show as dots only through the round caps.
 */
namespace Vesk.Songs;

/// <summary>The signs of the staff as strokes of a round pen, in SVG path notation, for lines 20 units apart.</summary>
static class StaffGlyphs
{
    /// <summary>Drawn around the G line.</summary>
    public const string TrebleClef = "M2 10C-9 8-12-4-4-11C5-18 21-12 22 2C24 17 10 26-3 25C-21 22-30 5-24-13C-17-35 14-48 16-77"
        + "C16-93 7-102 0-94C-9-82-4-59 0-36L10 34C11 50 2 57-7 54C-15 51-15 44-10 42C-5 41-4 49-10 49";

    /// <summary>Drawn around the F line.</summary>
    public const string BassClef = "M-18 1C-12-3-12 5-18 5C-28-2-18-20-2-19C26-17 24 24-22 46M29-10h.1M29 10h.1";

    public const string Sharp = "M-4-19V21M4-21V19M-9-5L9-9M-9 9L9 5";
    public const string Flat = "M-5-28V9C14-2 6-16-5-4";
    public const string Natural = "M-4-21V9L4 6M4 21V-9L-4-6";
    /// <summary>
    /// Hangs from the tip of an upward stem; the painter flips it for a downward one.
    /// </summary>
    public const string Flag = "M0 0C3 14 22 18 14 40";
    public const string Accent = "M-9-5L9 0L-9 5";
    public const string QuarterRest = "M-4-28L7-13L-4 0L7 14C-8 8-9 22 0 28";
    public const string RestHook = "M-8-12C-12-4 2-2 9-13L0 20";

    /// <summary>
    /// Only 1 to 9 have an outline, so looking up another number throws.
    /// </summary>
    public static readonly Dictionary<int, string> Digits = new()
    {
        [1] = "M-6-9L2-15V15",
        [2] = "M-10-8C-8-19 12-18 10-5C8 3-6 8-10 15H11",
        [3] = "M-9-11C0-21 20-8-1-1C20 0 10 23-10 12",
        [4] = "M5 15V-15L-12 6H12",
        [5] = "M9-15H-7L-9-2C16-10 17 24-10 13",
        [6] = "M7-14C-14-18-16 15 0 15C14 15 14-10-10 2",
        [7] = "M-10-15H10L-3 15",
        [8] = "M0-2C-13-6-10-15 0-15C10-15 13-6 0-2C-15 3-12 15 0 15C12 15 15 3 0-2",
        [9] = "M-7 14C14 18 16-15 0-15C-14-15-14 10 10-2",
    };
}
