using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Eases a video picture a little off its centre by moving its pivot.</summary>
public sealed class VideoRawImage : Component
{
    const float Target = 0.505f;
    const float Step = 0.001f;

    public void PivotSmoothTopRight() => StartRoutine(smooth());

    IEnumerator smooth()
    {
        for (var pivot = 0.5f; pivot < Target;)
        {
            pivot += Step;
            Node.Pivot = new Vector2(pivot);
            yield return null;
        }
        Node.Pivot = new Vector2(Target);
    }
}
