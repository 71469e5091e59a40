namespace Vesk.App.Framework;

/// <summary>Turns its object clockwise while told to.</summary>
public sealed class VeskRotate : VeskElement
{
    /// <summary>Degrees a second.</summary>
    public float speed = 30;

    public bool isRotate;

    public void SetRotate(bool isRotate) => this.isRotate = isRotate;

    protected override void Update()
    {
        if (isRotate)
            Node.Rotation = (Node.Rotation - speed * Clock.DeltaTime) % 360;
    }
}
