/*
 * Moves a value towards a target by one time step and updates its velocity. The public overloads
 * pad their input to three dimensions and share one private calculation. The velocity is the only
 * state between steps, so a caller must pass back what the last call left in it.
 */
using System.Numerics;

namespace Vesk.Scene;

/// <summary>Follows a target like a critically damped spring: softly, in about the given time, and never past it.</summary>
public static class Smooth
{
    /// <summary>
    /// Keeps the frequency finite when the smooth time is zero or negative.
    /// </summary>
    const float ShortestTime = 0.0001f;

    public static float Damp(
        float current, float target, ref float velocity, float smoothTime, float deltaTime,
        float maxSpeed = float.PositiveInfinity)
    {
        var speed = new Vector3(velocity, 0, 0);
        var result = Damp(new Vector3(current, 0, 0), new Vector3(target, 0, 0), ref speed, smoothTime, deltaTime, maxSpeed);
        velocity = speed.X;
        return result.X;
    }

    public static Vector2 Damp(
        Vector2 current, Vector2 target, ref Vector2 velocity, float smoothTime, float deltaTime, float maxSpeed)
    {
        var speed = new Vector3(velocity, 0);
        var result = Damp(new Vector3(current, 0), new Vector3(target, 0), ref speed, smoothTime, deltaTime, maxSpeed);
        velocity = speed.AsVector2();
        return result.AsVector2();
    }

    static Vector3 Damp(
        Vector3 current, Vector3 target, ref Vector3 velocity, float smoothTime, float deltaTime, float maxSpeed)
    {
        smoothTime = Math.Max(ShortestTime, smoothTime);
        var stretch = current - target;
        // Limits speed by distance: at most 10 a second over 0.5 seconds gives 5, so a target 20
        // away is followed as if 5 away. An infinite limit cuts nothing.
        var reach = maxSpeed * smoothTime;
        if (stretch.Length() > reach)
            stretch *= reach / stretch.Length();

        // The spring's exact course: (x + (v + wx) t) e^(-wt).
        var frequency = 2 / smoothTime;
        var decay = MathF.Exp(-frequency * deltaTime);
        var push = (velocity + frequency * stretch) * deltaTime;
        var result = current - stretch + (stretch + push) * decay;
        // The derivative of the course above, so it must use the same push and decay.
        velocity = (velocity - frequency * push) * decay;

        // Positive only when the step has passed the target: from 0 to 10, a result of 11 gives 10
        // · 1, and the value stops at 10.
        if (Vector3.Dot(target - current, result - target) <= 0)
            return result;
        velocity = default;
        return target;
    }
}
