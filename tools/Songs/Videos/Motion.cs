using SkiaSharp;

namespace Vesk.Songs;

/// <summary>Points that rest in one pose and move to the next just in time.</summary>
public sealed class Motion(SKPoint[] first)
{
    const double UsualTravel = 0.3;

    readonly List<(double Time, double Travel, SKPoint[] Pose)> keys = [(double.NegativeInfinity, 0, first)];

    /// <summary>Rises smoothly from 0 to 1 and stays there.</summary>
    public static float Ease(double share)
    {
        var part = (float)Math.Clamp(share, 0, 1);
        return part * part * (3 - 2 * part);
    }

    /// <summary>Rises from 0 a little beyond 1 and comes back to it.</summary>
    public static float Overshoot(double share)
    {
        var left = 1 - (float)Math.Clamp(share, 0, 1);
        return 1 - left * left * (2.7f * left - 1.7f);
    }

    public void Reach(double time, SKPoint[] pose, double travel = UsualTravel) =>
        keys.Add((Math.Max(time, keys[^1].Time + 0.01), travel, pose));

    public SKPoint[] At(double time)
    {
        var index = keys.FindLastIndex(key => key.Time <= time);
        if (index == keys.Count - 1)
            return keys[index].Pose;
        var last = keys[index];
        var next = keys[index + 1];
        var share = Ease(1 - (next.Time - time) / Math.Min(next.Travel, next.Time - last.Time));
        return [.. last.Pose.Zip(next.Pose, (from, to) => Between(from, to, share))];
    }

    public static SKPoint Between(SKPoint from, SKPoint to, float share) =>
        new(float.Lerp(from.X, to.X, share), float.Lerp(from.Y, to.Y, share));
}
