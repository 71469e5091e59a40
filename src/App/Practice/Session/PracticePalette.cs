/*
 * Holds the practice panel's colours and picks a set by instrument: Current reads
 * GlobalData.IsGuitar anew at each access, so colours already taken from it stay as they are until
 * a caller reads it again.
 */
namespace Vesk.App.Practice;

/// <summary>The colours of the practice panel for one instrument.</summary>
public sealed record PracticePalette(
    Color performanceColor, Color practiceColor, Color practiceModelBgColor, Color ProgressFill, ButtonColors StageButton)
{
    /// <summary>
    /// Stands outside the two palettes, so it stays the same for both.
    /// </summary>
    public static readonly ButtonColors PracticeButton = new(Color.White, Color.Rgb(0xE6D3B0), Color.Rgb(0x1E2452));

    static readonly PracticePalette Guitar = new(
        Color.FromBytes(30, 36, 82), Color.FromBytes(164, 199, 226), Color.FromBytes(186, 216, 235),
        Color.FromBytes(238, 196, 53).WithAlpha(0.5f), new ButtonColors(Color.Rgb(0x363F86), Color.Rgb(0x11152F), Color.White));

    static readonly PracticePalette Other = new(
        Color.FromBytes(0, 88, 72), Color.FromBytes(176, 207, 200), Color.FromBytes(124, 191, 165),
        Color.FromBytes(255, 221, 191).WithAlpha(0.8f), new ButtonColors(Color.Rgb(0x1C7A66), Color.Rgb(0x00382E), Color.White));

    /// <summary>
    /// Whatever is not a guitar falls to Other.
    /// </summary>
    public static PracticePalette Current => GlobalData.IsGuitar ? Guitar : Other;
}

public readonly record struct ButtonColors(Color Face, Color Edge, Color Ink);
