namespace Vesk.Gallery;

/// <summary>Runs one kind of tween to and fro on each of the objects named after it.</summary>
public sealed class TweenShow : Component
{
    const float Seconds = 1.2f;

    protected override void OnStart()
    {
        var steps = Node["Sequence"];
        var count = Node.Require<Text>("Number");
        Tween[] tweens =
        [
            Node["Position"].TweenAnchored(new Vector2(70, 50), Seconds),
            Node["Size"].TweenSize(new Vector2(260, 80), Seconds),
            Node["Scale"].TweenScale(1.6f, Seconds),
            Node["Axis"].TweenScale(0.1f, Seconds, Axes.Y),
            Node["Rotation"].TweenRotation(-360, Seconds),
            Node.Require<Image>("Colour").TweenColor(Color.Rgb(0xC93B3B), Seconds),
            Node.Require<Image>("Opacity").TweenAlpha(0, Seconds),
            Node["Shake"].Shake(Seconds, 16),
            count.Node.TweenValue(0, 100, Seconds, value => count.Value = $"{value:0}"),
            steps.Sequence().Append(steps.TweenY(60, Seconds / 2)).Append(steps.TweenRotation(45, Seconds / 2))
                .Insert(0, steps.TweenScale(0.6f, Seconds)),
        ];
        foreach (var tween in tweens)
            tween.Loop(yoyo: true);
    }
}
