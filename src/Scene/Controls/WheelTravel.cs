using System.Numerics;

namespace Vesk.Scene;

/// <summary>How far content still has to follow the wheel, of which a touchpad reports small parts of a notch.</summary>
public struct WheelTravel
{
    const float FollowRate = 18;
    const float Near = 0.05f;

    public Vector2 Rest { get; set; }

    /// <summary>Takes what is to be moved in this time off the rest.</summary>
    public Vector2 Step(float seconds)
    {
        var step = Rest.Length() < Near ? Rest : Rest * (1 - MathF.Exp(-FollowRate * seconds));
        Rest -= step;
        return step;
    }
}
