using System.Numerics;

namespace Vesk.App.Framework;

/// <summary>
/// Shrinks its object with a canvas that is narrower than the reference one, as it is in windows a little less wide than 16:9.
/// </summary>
public sealed class NarrowFitter : Component
{
    const float ReferenceWidth = 1920;

    Vector2 scale;

    protected override void OnCreate()
    {
        scale = Node.Scale;
        Fit();
        Stage.Screen.Resized += Fit;
    }

    protected override void OnDestroy() => Stage.Screen.Resized -= Fit;

    void Fit() => Node.Scale = scale * Math.Min(1, Stage.Root.Width / ReferenceWidth);
}
