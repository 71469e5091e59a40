namespace Vesk.App.Store;

/// <summary>Stacks the parts of the course tab once the package's details are in.</summary>
public sealed class CourseContentContro : Component
{
    public Node contentRTF = null!;

    public void UpdateContent()
    {
        var middle = contentRTF.Find("middle")!;
        var bottom = contentRTF.Find("bottom")!;
        bottom.AnchoredPosition = new(middle.X, -(Math.Abs(middle.Y) + middle.Height));
        contentRTF.Height = middle.Height - middle.Y + bottom.Height;
    }
}
