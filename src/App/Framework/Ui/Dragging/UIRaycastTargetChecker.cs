namespace Vesk.App.Framework;

/// <summary>An aid for drawing screens: outlines everything that catches the pointer. The gallery has a knob for it.</summary>
public sealed class UIRaycastTargetChecker : Graphic
{
    const float Stroke = 3;

    public UIRaycastTargetChecker()
    {
        CatchesPointer = false;
        Color = new Color(0, 0, 1, 0.4f);
    }

    protected override void Draw(Painter painter)
    {
        if (!Matrix3x2.Invert(Node.LocalToWorld, out var worldToLocal))
            return;
        var worldToSurface = worldToLocal * painter.Matrix;
        foreach (var graphic in Stage.Root.GetAllBelow<Graphic>().Where(other => other.IsRunning && other.CatchesPointer))
        {
            painter.Matrix = graphic.Node.LocalToWorld * worldToSurface;
            painter.Box(graphic.Node.Rect, Color, stroke: Stroke);
        }
    }
}
