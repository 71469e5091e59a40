namespace Vesk.Scene;

/// <summary>Sizes its object to what the text, picture or layout group on it asks for.</summary>
public class ContentFitter : LayoutController
{
    public bool Horizontal { get; set; }

    public bool Vertical { get; set; }

    internal void Fit(int axis)
    {
        if (axis == 0 ? Horizontal : Vertical)
            Node.SetLength(axis, Layout.Preferred(Node, axis));
    }
}
