using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Sets a text and, once the layout has given it a width, sizes its background to that.</summary>
public abstract class TextWithBackground : Component
{
    [Scriptable]
    public Node textBgRTF = null!;

    /// <summary>The rectangle that is measured; without one, the text's own.</summary>
    [Scriptable]
    public Node textRTF = null!;

    [Scriptable]
    public Text thisText = null!;

    public Vector2 bgOriginSize;

    /// <summary>Does nothing while the object is hidden.</summary>
    [Scriptable]
    public void SetText(string text) => StartRoutine(OnSetText(text));

    /// <summary>A negative value keeps that side as it is.</summary>
    [Scriptable]
    public void SetOriginSize(float x, float y) =>
        bgOriginSize = new Vector2(x < 0 ? bgOriginSize.X : x, y < 0 ? bgOriginSize.Y : y);

    protected override void OnCreate()
    {
        thisText = Node.Require<Text>();
        textRTF ??= Node;
        bgOriginSize = textBgRTF.SizeDelta;
    }

    protected virtual void ShowText(string text) => thisText.Value = text;

    protected abstract void FitBackground(float textWidth);

    IEnumerator OnSetText(string text)
    {
        ShowText(text);
        Layout.Rebuild(textRTF);
        do
            yield return null;
        while (textRTF.Width == 0);
        FitBackground(textRTF.Width);
    }
}
