namespace Vesk.App.Learning;

/// <summary>Lets the board's background grow by half of what the canvas is higher than usual.</summary>
public sealed class StudyCoursePanelBgSizeFitter : VeskElement
{
    public float defaultScreenHeight = 1080;

    protected override void OnCreate()
    {
        var defaultHeight = Node.Height;
        var canvasHeight = Stage.Root.SearchTag("Canvas")?.Height ?? defaultScreenHeight;
        Node.Height = defaultHeight + (canvasHeight - defaultScreenHeight) / 2;
    }
}
