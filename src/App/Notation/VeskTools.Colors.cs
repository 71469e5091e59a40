namespace Vesk.App.Notation;

public static partial class VeskTools
{
    /// <summary>The colours of the fretting hand, from the index finger on.</summary>
    public static IReadOnlyList<Color> LeftHandColors { get; } =
        [Color.Rgb(0x57D5C8), Color.Rgb(0x1874FF), Color.Rgb(0xFFCC26), Color.Rgb(0xFF5533), Color.Rgb(0xBF75FF)];

    public static Color OpenStringColor => Color.Rgb(0xAFAFAF);

    public static Color GetNoteColor(Note_Node note) => note switch
    {
        { isHasFirngering: true, fingering: > 0 } => FingerColor(note.fingering - 1),
        { isPercussive: true } => FingerColor(note.percussiveType == PercussiveType.thumb ? 0 : 1),
        { fret: 0 } => OpenStringColor,
        _ => FingerColor(note.isResets ? 0 : note.fret % LeftHandColors.Count),
    };

    /// <summary>The index finger is 0; what is no finger takes the colour of an open string.</summary>
    public static Color FingerColor(int finger) =>
        finger >= 0 && finger < LeftHandColors.Count ? LeftHandColors[finger] : OpenStringColor;

    public static Color GetChordColor(ReadOnlySpan<char> name) => name switch
    {
        ['A', ..] => Color.Rgb(0xE67D2C),
        ['B', ..] => Color.Rgb(0xDE64B7),
        ['C', ..] => Color.Rgb(0x36B8D9),
        ['D', ..] => Color.Rgb(0x3F6CF2),
        ['E', ..] => Color.Rgb(0xF47880),
        ['F', ..] => Color.Rgb(0xCC4141),
        ['G', ..] => Color.Rgb(0xFCBE2F),
        _ => new Color(0.5f, 0.5f, 0.5f),
    };

    /// <summary>The colour of what is written on a chord's own colour; the red of F is too dark for ink.</summary>
    public static Color GetChordInk(ReadOnlySpan<char> name) => name is ['F', ..] ? Color.White : Ink.Dark;
}
