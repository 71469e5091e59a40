namespace Vesk.App.Framework;

/// <summary>Widens a background by as much as its text is wider than the one it was drawn for.</summary>
[Scriptable]
public class TextSizeByContent : TextWithBackground
{
    public float originWidth = 231;

    protected override void FitBackground(float textWidth) =>
        textBgRTF.SizeDelta = bgOriginSize + new Vector2(textWidth - originWidth, 0);
}
