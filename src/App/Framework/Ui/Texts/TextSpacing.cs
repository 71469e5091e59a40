using System.Text.RegularExpressions;

namespace Vesk.App.Framework;

/// <summary>Moves the characters of a text apart, each line from its left end; marks take no room.</summary>
public sealed partial class TextSpacing : Component, ITextModifier
{
    public float textSpacing
    {
        get;
        set
        {
            field = value;
            Node?.Get<Text>()?.Refresh();
        }
    } = 1;

    public void Shift(Text text, Span<Vector2> offsets)
    {
        var isMark = new bool[text.Value.Length];
        foreach (var mark in Marks().EnumerateMatches(text.Value))
            isMark.AsSpan(mark.Index, mark.Length).Fill(true);

        // A mark or a line break in the very first place counts as a column.
        for (int slot = 1, column = 1; slot < isMark.Length; slot++)
        {
            if (text.Value[slot] == '\n')
                column = 0;
            else if (!isMark[slot])
                offsets[slot].X += column++ * textSpacing;
        }
    }

    protected override void OnEnable() => Node.Get<Text>()?.Refresh();

    protected override void OnDisable() => Node.Get<Text>()?.Refresh();

    [GeneratedRegex("(<+?.*?>+?)")]
    private static partial Regex Marks();
}
