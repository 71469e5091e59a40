using System.Numerics;

namespace Vesk.Scene;

/// <summary>
/// Starts tweens. Each takes the value to reach and the seconds it needs; the ease is out-quadratic unless set.
/// </summary>
public static class Tweening
{
    public static Sequence Sequence(this Node owner) => new(owner);

    /// <summary>The anchored position.</summary>
    public static ValueTween TweenAnchored(this Node node, Vector2 to, double seconds) => Anchored(node, Axes.XY, to, seconds);

    public static ValueTween TweenX(this Node node, float to, double seconds) => Anchored(node, Axes.X, new(to), seconds);

    public static ValueTween TweenY(this Node node, float to, double seconds) => Anchored(node, Axes.Y, new(to), seconds);

    public static ValueTween TweenLocalPosition(this Node node, Vector2 to, double seconds, Axes axes = Axes.XY) =>
        Pair(node, nameof(Node.Position), axes, () => node.LocalPosition, value => node.LocalPosition = value, to, seconds);

    public static ValueTween TweenLocalY(this Node node, float to, double seconds) =>
        node.TweenLocalPosition(new(to), seconds, Axes.Y);

    /// <summary>The position in the world.</summary>
    public static ValueTween TweenPosition(this Node node, Vector2 to, double seconds) =>
        Pair(node, nameof(Node.Position), Axes.XY, () => node.Position, value => node.Position = value, to, seconds);

    /// <summary>The size delta.</summary>
    public static ValueTween TweenSize(this Node node, Vector2 to, double seconds, Axes axes = Axes.XY) =>
        Pair(node, nameof(Node.SizeDelta), axes, () => node.SizeDelta, value => node.SizeDelta = value, to, seconds);

    public static ValueTween TweenScale(this Node node, float to, double seconds, Axes axes = Axes.XY) =>
        node.TweenScale(new Vector2(to), seconds, axes);

    public static ValueTween TweenScale(this Node node, Vector2 to, double seconds, Axes axes = Axes.XY) =>
        Pair(node, nameof(Node.Scale), axes, () => node.Scale, value => node.Scale = value, to, seconds);

    /// <summary>Turns it to that very angle, full turns included; see <see cref="ValueTween.Shortest"/>.</summary>
    public static ValueTween TweenRotation(this Node node, float degrees, double seconds) =>
        node.TweenProperty(node, nameof(Node.Rotation), () => node.Rotation, value => node.Rotation = value, degrees, seconds);

    public static ValueTween TweenColor(this Graphic target, Color to, double seconds) => Tint(target, Axes.All, to, seconds);

    /// <summary>The opacity of a picture, a text or a group.</summary>
    public static ValueTween TweenAlpha(this Component target, float to, double seconds) => target switch
    {
        Graphic graphic => Tint(graphic, Axes.W, Color.White.WithAlpha(to), seconds),
        CanvasGroup group => target.Node.TweenProperty(
            group, nameof(CanvasGroup.Alpha), () => group.Alpha, value => group.Alpha = value, to, seconds),
        _ => throw new ArgumentException($"A {target.GetType().Name} has no opacity.", nameof(target)),
    };

    /// <summary>Any number, handed to <paramref name="show"/> in every frame.</summary>
    public static ValueTween TweenValue(this Node owner, float from, float to, double seconds, Action<float> show) =>
        new(owner, null, Axes.All, () => new(from), value => show(value.X), new(to), seconds);

    /// <summary>A numeric property; target and name tell which tweens take it over from each other.</summary>
    public static ValueTween TweenProperty(this Node owner, object target, string name, Func<float> read, Action<float> write,
        float to, double seconds) =>
            new(owner, (target, name), Axes.All, () => new(read()), value => write(value.X), new(to), seconds);

    /// <summary>Jerks to and fro about the anchored position and ends there.</summary>
    public static ValueTween Shake(this Node node, double seconds, float strength)
    {
        const int JerksPerSecond = 10;

        // Degrees by which a jerk may miss the opposite of the one before.
        const float Scatter = 90;

        var random = node.Stage.Random;
        var stops = new Vector2[Math.Max(2, (int)(JerksPerSecond * seconds)) + 1];
        var angle = random.NextSingle() * 360;
        for (var i = 1; i < stops.Length - 1; i++)
        {
            angle += 180 + (random.NextSingle() * 2 - 1) * Scatter;
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle));
            stops[i] = new Vector2(cos, sin) * strength * (1 - (i - 1f) / (stops.Length - 1));
        }
        return node.TweenAnchored(Vector2.Zero, seconds).Relative().Detour(share =>
        {
            var place = Math.Clamp(share, 0, 1) * (stops.Length - 1);
            var stop = Math.Min((int)place, stops.Length - 2);
            return Vector2.Lerp(stops[stop], stops[stop + 1], place - stop).AsVector4();
        });
    }

    /// <summary>
    /// Kills the node's tweens and sequences where they stand; with <paramref name="deep"/> also those below it.
    /// </summary>
    public static void KillTweens(this Node node, bool deep = false)
    {
        foreach (var tween in node.Stage.Tweens.Unfinished
            .Where(tween => deep ? tween.Owner.IsWithin(node) : tween.Owner == node).ToArray())
        {
            tween.Kill();
        }
    }

    static ValueTween Anchored(Node node, Axes axes, Vector2 to, double seconds) =>
        Pair(node, nameof(Node.Position), axes, () => node.AnchoredPosition, value => node.AnchoredPosition = value, to, seconds);

    static ValueTween Pair(
        Node node, string name, Axes axes, Func<Vector2> read, Action<Vector2> write, Vector2 to, double seconds) =>
        new(node, (node, name), axes, () => read().AsVector4(), value => write(value.AsVector2()), to.AsVector4(), seconds);

    static ValueTween Tint(Graphic target, Axes axes, Color to, double seconds) =>
        new(target.Node, (target, nameof(Graphic.Color)), axes, () => target.Color.ToVector(),
            value => target.Color = Color.FromVector(value), to.ToVector(), seconds);
}
