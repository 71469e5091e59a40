namespace Vesk.App.Learning;

/// <summary>Lets the board's background grow by half of what the canvas is higher than usual.</summary>
public sealed class StudyCoursePanelBgSizeFitter : VeskElement
{
    public float defaultScreenHeight = 1080;

    float defaultHeight;

    protected override void OnCreate()
    {
        defaultHeight = Node.Height;
        Fit();
        Stage.Screen.Resized += Fit;
    }

    protected override void OnDestroy() => Stage.Screen.Resized -= Fit;

    void Fit()
    {
        var canvasHeight = Stage.Root.SearchTag("Canvas")?.Height ?? defaultScreenHeight;
        Node.Height = defaultHeight + (canvasHeight - defaultScreenHeight) / 2;
    }
}
