namespace Vesk.App.Framework;

/// <summary>Cuts the text on its object with "..." so that it fits its rectangle.</summary>
[Scriptable]
public sealed class TextLengthControl : Component
{
    public float textMaxSize;
    public bool hasUpdateText;

    public Text thisText => Node.Require<Text>();

    public void SetTextWithEllipsis(string value)
    {
        var label = thisText;
        textMaxSize = Node.Width;
        label.Value = value;

        // Without a width the layout has yet to run; the text is fitted in the frame after that.
        if (textMaxSize <= 0)
            hasUpdateText = false;
        else if (label.PreferredWidth > textMaxSize)
            label.Value = TextCutter.ToWidth(label, value, textMaxSize - label.Measure(TextCutter.Dots)) + TextCutter.Dots;
    }

    /// <param name="num">The rows that the caller expects; the rectangle alone decides.</param>
    public void SetMultiRowTextWithEllipsis(string value, int num)
    {
        var label = thisText;
        hasUpdateText = true;
        label.Value = value;
        var visible = label.VisibleCharacters;
        if (visible < label.Value.Length)
            label.Value = TextCutter.ToLength(label, value, visible - TextCutter.Dots.Length) + TextCutter.Dots;
    }

    protected override void OnCreate() => textMaxSize = Node.Width;

    protected override void Update()
    {
        if (hasUpdateText || thisText.Value.Length == 0)
            return;
        hasUpdateText = true;
        SetTextWithEllipsis(thisText.Value);
    }
}
