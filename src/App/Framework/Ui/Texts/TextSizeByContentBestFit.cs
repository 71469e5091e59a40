namespace Vesk.App.Framework;

/// <summary>Widens a background with its text up to a limit, and shrinks a text that is longer still.</summary>
public sealed class TextSizeByContentBestFit : TextSizeByContent
{
    const float WidestBackground = 1214.6f;
    const float WidestText = 1445;

    static readonly Vector2 PlaceOfWidestText = new(123, 0);

    protected override void FitBackground(float textWidth)
    {
        base.FitBackground(textWidth);
        textBgRTF.SizeDelta = textBgRTF.SizeDelta with { X = Math.Min(textBgRTF.SizeDelta.X, WidestBackground) };
        if (textRTF.SizeDelta.X <= WidestText)
            return;
        thisText.BestFit = true;
        Node.Get<ContentFitter>()?.Enabled = false;
        Node.AnchoredPosition = PlaceOfWidestText;
        Node.SizeDelta = Node.SizeDelta with { X = WidestText };
    }
}
