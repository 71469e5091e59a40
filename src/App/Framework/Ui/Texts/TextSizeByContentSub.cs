namespace Vesk.App.Framework;

/// <summary>Cuts a text at a width, and widens its background by what is left.</summary>
public sealed class TextSizeByContentSub : TextWithBackground
{
    public float textMaxSize = 192;

    protected override void ShowText(string text)
    {
        var kept = TextCutter.ToWidth(thisText, text, textMaxSize);
        thisText.Value = kept == text ? text : kept + TextCutter.Dots;
        textRTF.SizeDelta = new Vector2(thisText.PreferredWidth, textBgRTF.SizeDelta.Y);
    }

    protected override void FitBackground(float textWidth) => textBgRTF.SizeDelta = bgOriginSize + new Vector2(textWidth, 0);
}
