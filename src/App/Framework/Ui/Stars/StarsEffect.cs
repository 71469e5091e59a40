using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Lets three stars pulse in turn while they are shown.</summary>
public sealed class StarsEffect : Component
{
    const float StepSeconds = 0.5f;
    const float SmallScale = 0.8f;

    protected override void OnEnable() => RestartRoutine(Pulse([Node["star1"], Node["star2"], Node["star3"]]));

    static IEnumerator Pulse(Node[] stars)
    {
        for (var turn = 0; ; turn = (turn + 1) % stars.Length)
        {
            stars[turn].TweenScale(SmallScale, StepSeconds);
            yield return Wait.Seconds(StepSeconds);
            stars[turn].TweenScale(1, StepSeconds);
        }
    }
}
