using System.Collections;

namespace Vesk.App.Learning;

/// <summary>Drifts a background layer round an endless loop; it is half faded whenever it comes home.</summary>
public sealed class BgImageMove : Component
{
    const float RestingAlpha = 0.5f;

    /// <summary>The last step of the last phase leads home, whatever its own length.</summary>
    public Phase[] phases =
    [
        new() { moveTime = 2, moveValue = new(150, 90), count = 2 },
        new() { moveTime = 2, moveValue = new(180, -30), count = 2 },
        new() { moveTime = 1, moveValue = new(-160, -30), count = 1 },
        new() { moveTime = 2, moveValue = new(-180, -40), count = 2 },
        new() { moveTime = 1, moveValue = new(-140, -80), count = 1 },
    ];

    Vector2 bgImageAnchorPos;

    public void StartMove() => RestartRoutine(IntermediateStudyMapMove());

    protected override void OnCreate() => bgImageAnchorPos = Node.AnchoredPosition;

    IEnumerator IntermediateStudyMapMove()
    {
        var image = Node.Require<Image>();
        while (true)
        {
            image.TweenAlpha(1, phases[0].moveTime).Ease(Ease.Linear);
            foreach (var phase in phases[..^1])
                yield return Drift(phase, leadsHome: false);
            image.TweenAlpha(RestingAlpha, phases[^1].moveTime).Ease(Ease.Linear);
            yield return Drift(phases[^1], leadsHome: true);
        }
    }

    IEnumerator Drift(Phase phase, bool leadsHome)
    {
        for (var step = 1; step <= phase.count; step++)
        {
            var target = leadsHome && step == phase.count ? bgImageAnchorPos : Node.AnchoredPosition + phase.moveValue;
            yield return Node.TweenAnchored(target, phase.moveTime / phase.count).Ease(Ease.Linear);
        }
    }

    /// <summary>Equal steps that together take <see cref="moveTime"/> seconds.</summary>
    public sealed class Phase
    {
        public float moveTime = 1;
        public Vector2 moveValue;
        public int count = 1;
    }
}
