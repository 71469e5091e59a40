namespace Vesk.App.Framework;

/// <summary>
/// Turns the stage upright inside the window as long as its panel is open. The panels below keep their size meanwhile, so that
/// they return as they were left.
/// </summary>
public sealed class UprightStage : Component
{
    public float width = 1080;

    List<Node> panelsBelow = [];
    float? widthBefore;

    protected override void OnCreate()
    {
        widthBefore = Stage.Screen.UprightWidth;
        panelsBelow =
            [.. Node.Parent!.Children.TakeWhile(panel => panel != Node).Where(panel => panel.AnchorMin != panel.AnchorMax)];
        foreach (var panel in panelsBelow)
        {
            var size = panel.Size;
            panel.SetAnchor(new(0.5f));
            (panel.Size, panel.AnchoredPosition) = (size, Vector2.Zero);
        }
        Stage.Screen.UprightWidth = width;
    }

    protected override void OnDestroy()
    {
        Stage.Screen.UprightWidth = widthBefore;
        panelsBelow.ForEach(panel => panel.Stretch());
    }
}
