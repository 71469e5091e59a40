namespace Vesk.App.Practice;

/// <summary>A button of the practice panel that is dark during a performance and white while practising.</summary>
public sealed class ModeButton : Component
{
    public Image face = null!;
    public Graphic? label;

    public void Dress(ButtonColors colors)
    {
        face.Color = colors.Face;
        face.EdgeColor = colors.Edge;
        label?.Color = colors.Ink;
    }
}
