using System.Collections;

namespace Vesk.App.Guidance;

/// <summary>The rhythm of a click-circle: the sizes between which its ring and its disc swell in turn.</summary>
sealed record CirclePulse(float Ring, float SwollenRing, float Disc, float SwollenDisc)
{
    /// <param name="factors">For ring and disc, asked at every step.</param>
    public IEnumerator Run(Node ring, Node disc, AudioClip? clip, Func<(float Ring, float Disc)> factors)
    {
        yield return ResizeDisc(Disc, 0.1);
        yield return ResizeRing(Ring, 0.1);
        while (true)
        {
            AudioManager.Instance.PlaySFX(clip);
            yield return ResizeRing(SwollenRing, 0.45);
            yield return ResizeRing(Ring, 0.35);
            yield return ResizeDisc(SwollenDisc, 0.2);
            yield return ResizeDisc(Disc, 0.2);
        }

        Wait ResizeRing(float size, double seconds)
        {
            ring.TweenSize(new Vector2(size * factors().Ring), seconds);
            return Wait.Seconds(seconds);
        }

        Wait ResizeDisc(float size, double wait)
        {
            disc.TweenSize(new Vector2(size * factors().Disc), 0.1);
            return Wait.Seconds(wait);
        }
    }
}
