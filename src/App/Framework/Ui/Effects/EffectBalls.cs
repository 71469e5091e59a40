using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Lets copies of its first child burst across the screen, one after another.</summary>
public sealed class EffectBalls : Component
{
    const float LatestStart = 0.8f;
    const int LeastHalfWidth = 960;

    public bool randomColor = true;

    /// <summary>Starts a ball again in another place.</summary>
    public void setRand(Node ball) => StartRoutine(Launch(ball));

    protected override void OnCreate()
    {
        var first = Node[0];
        first.Active = false;
        setRand(first);
        for (var copies = Stage.Random.Next(10, 12); copies > 0; copies--)
            setRand(first.Clone());
    }

    IEnumerator Launch(Node ball)
    {
        var random = Stage.Random;
        yield return Wait.Seconds(random.NextSingle() * LatestStart);
        var reach = Math.Max(LeastHalfWidth, (int)Stage.Root.Width / 2);
        ball.LocalPosition = new Vector2(random.Next(-reach, reach + 1), random.Next(150, 250));
        ball.Active = true;
        if (ball.GetBelow<Animator>() is { Clips: [var clip, ..] } animator)
            animator.Play(clip.Name);
        if (randomColor)
            ball.Require<Image>("pt/fk").Color = new Color(random.NextSingle(), random.NextSingle(), random.NextSingle());
    }
}
