namespace Vesk.App.Framework;

/// <summary>Makes its object as large as the reference canvas allows, keeping its shape.</summary>
public sealed class ScreenFitter : Component
{
    const float ReferenceRatio = 1.778f;

    protected override void OnStart()
    {
        if (Node.Rect.IsEmpty)
            return;
        var ratio = Node.Width / Node.Height;
        Node.Size = ratio < ReferenceRatio ? new Vector2(ratio * 1080, 1080) : new Vector2(1920, 1920 / ratio);
    }
}
