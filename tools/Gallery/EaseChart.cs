namespace Vesk.Gallery;

/// <summary>Copies its first child for every ease, with the ease's curve and a ball that a tween moves along it.</summary>
public sealed class EaseChart : Component
{
    const float Seconds = 1.6f;

    protected override void OnStart()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            var card = Node[0].Clone();
            card.Active = true;
            card.Require<Text>("Name").Value = ease.ToString();
            var plot = card["Plot"];
            var ball = card["Ball"];
            plot.Add(new Curve { Ease = ease, Color = Color.Rgb(0x0B63E5) });
            ball.Sequence().Append(ball.TweenX(plot.Width, Seconds).Linear()).Join(ball.TweenY(plot.Height, Seconds).Ease(ease))
                .AppendInterval(Seconds / 4).Loop();
        }
    }

    sealed class Curve : Graphic
    {
        const int Steps = 48;

        public Ease Ease;

        protected override void Draw(Painter painter)
        {
            for (var step = 0; step < Steps; step++)
                painter.Line(PointAt(step), PointAt(step + 1), 4, Color);
        }

        Vector2 PointAt(float step) => Node.Rect.Min + Node.Size * new Vector2(step / Steps, Ease.At(step / Steps));
    }
}
