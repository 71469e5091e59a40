namespace Vesk.App.Framework;

/// <summary>Spins its object about the vertical axis, like a coin on a table.</summary>
public sealed class Rotate : Component
{
    const float DegreesPerSecond = 100;

    public float angle;

    float fullScale;

    protected override void OnStart() => fullScale = Node.Scale.X;

    protected override void Update()
    {
        angle = (angle + DegreesPerSecond * Clock.DeltaTime) % 360;
        Node.Scale = Node.Scale with { X = fullScale * MathF.Cos(float.DegreesToRadians(angle)) };
    }
}
