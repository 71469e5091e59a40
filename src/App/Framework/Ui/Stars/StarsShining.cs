namespace Vesk.App.Framework;

/// <summary>Lets a star grow and shrink at a pace of its own.</summary>
public sealed class StarsShining : Component
{
    const float Smallest = 0.8f;
    const float Largest = 1.3f;

    float speed;
    bool minToMax = true;

    protected override void OnCreate()
    {
        speed = Stage.Random.Next(1, 3);
        Node.SetScale(float.Lerp(1, Largest, Stage.Random.NextSingle()));
    }

    protected override void Update()
    {
        Node.Scale += new Vector2(Clock.DeltaTime * (minToMax ? speed : -speed));
        minToMax = minToMax ? Node.Scale.X < Largest : Node.Scale.X <= Smallest;
    }
}
