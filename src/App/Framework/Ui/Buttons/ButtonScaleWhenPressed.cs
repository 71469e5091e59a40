namespace Vesk.App.Framework;

/// <summary>The slight shrinking that most buttons show while held.</summary>
public sealed class ButtonScaleWhenPressed : ButtonScaleWithSize
{
    public ButtonScaleWhenPressed() => scaleFactor = 0.95f;

    public void SetScaleTarget(Node t) => scaleTarget = t;
}
