namespace Vesk.Scene;

/// <summary>How a movement gathers and loses speed.</summary>
public enum Ease
{
    Linear,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InSine, OutSine, InOutSine,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,
}

public static class Easing
{
    // One curve for each row of the enumeration, in its "in" form; the other two are mirrored from it.
    static readonly Func<float, float>[] curves =
    [
        t => t * t,
        t => t * t * t,
        t => t * t * t * t,
        t => 1 - MathF.Cos(t * MathF.PI / 2),
        t => MathF.Pow(2, 10 * (t - 1)),
        t => 1 - MathF.Sqrt(1 - t * t),
        t => t * t * (2.70158f * t - 1.70158f),
        t => MathF.Pow(2, 10 * (t - 1)) * MathF.Cos((t - 1) * MathF.Tau / 0.3f),
        Bounce,
    ];

    /// <summary>The share of the way that is done after the share <paramref name="t"/> of the time.</summary>
    public static float At(this Ease ease, float t)
    {
        if (ease == Ease.Linear || t is <= 0 or >= 1)
            return Math.Clamp(t, 0, 1);
        var (row, form) = Math.DivRem((int)ease - 1, 3);
        var curve = curves[row];
        return form switch
        {
            0 => curve(t),
            1 => 1 - curve(1 - t),
            _ => t < 0.5f ? curve(2 * t) / 2 : 1 - curve(2 - 2 * t) / 2,
        };
    }

    // Four parabolas, each half as wide as the one before.
    static float Bounce(float t)
    {
        var x = (1 - t) * 2.75f;
        var (middle, halfWidth) =
            x switch { < 1 => (0f, 1f), < 2 => (1.5f, 0.5f), < 2.5f => (2.25f, 0.25f), _ => (2.625f, 0.125f) };
        return halfWidth * halfWidth - (x - middle) * (x - middle);
    }
}
