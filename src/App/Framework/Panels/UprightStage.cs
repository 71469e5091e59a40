namespace Vesk.App.Framework;

/// <summary>
/// Turns the stage upright inside the window as long as its panel is open. The panels below keep their size meanwhile, so that
/// they return as they were left.
/// </summary>
public sealed class UprightStage : Component
{
    static readonly Color Dusk = Color.Rgb(0x999999);

    public float width = 1080;

    /// <summary>The panel's own picture or the first in it, which goes on beside it, darker.</summary>
    Image? ground;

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
            panel.Size = size;
            panel.AnchoredPosition = Vector2.Zero;
        }
        Stage.Screen.UprightWidth = width;
    }

    protected override void LateUpdate()
    {
        ground ??= Node.Get<Image>() ?? Node.GetAllBelow<Image>().Find(image => image.Node.ActiveInHierarchy);
        if (ground != null)
            Stage.Screen.Surround = ground.Color * Dusk;
    }

    protected override void OnDestroy()
    {
        Stage.Screen.UprightWidth = widthBefore;
        panelsBelow.ForEach(panel => panel.Stretch());
    }
}
