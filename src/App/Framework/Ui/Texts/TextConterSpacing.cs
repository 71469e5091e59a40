/*
 * Shifts characters sideways line by line, and asks the Text for a refresh whenever the spacing is
 * set or the component is enabled or disabled.
 */
namespace Vesk.App.Framework;

/// <summary>Moves the characters of a text apart so that each line keeps its alignment.</summary>
public sealed class TextConterSpacing : Component, ITextModifier
{
    public float Spacing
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
        // The share of the widening that goes left: 0, 0.5 or 1. Three characters at spacing 2
        // then move by 0, 2, 4, by -2, 0, 2 or by -4, -2, 0.
        var alignment = (int)text.Align % 3 / 2f;
        foreach (var range in text.Value.AsSpan().Split('\n'))
        {
            var line = offsets[range];
            for (var column = 0; column < line.Length; column++)
                line[column].X += (column - (line.Length - 1) * alignment) * Spacing;
        }
    }

    protected override void OnEnable()
    {
        if (Node.Get<Text>() is { } text)
            text.Refresh();
        else
            Logger.Error("Missing Text component");
    }

    protected override void OnDisable() => Node.Get<Text>()?.Refresh();
}
