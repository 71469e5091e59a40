namespace Vesk.App.Social;

/// <summary>A hand of the clock, which runs to its place and never backwards.</summary>
public sealed class ProfileClockHand : Component
{
    const float LastPlace = -355;

    public float speed = 120;

    float finalValue;

    /// <param name="finalValue">In degrees from twelve, clockwise below 0. From a later place, the hand jumps there.</param>
    public void StartMove(float finalValue)
    {
        this.finalValue = finalValue > -360 ? finalValue : LastPlace;
        if (Node.Rotation < this.finalValue)
            Node.Rotation = this.finalValue;
    }

    protected override void Update()
    {
        if (Node.Rotation > finalValue)
            Node.Rotation = Math.Max(finalValue, Node.Rotation - speed * Clock.DeltaTime);
    }
}
