using System.Collections;
using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>Zooms a map about the middle of the screen, never so far out that it no longer covers it.</summary>
public sealed class MapScaleController : VeskElement
{
    const float CloseEnough = 0.02f;

    public float minScaleValue = 0.4f;
    public float maxScaleValue = 1;
    public float initScale = 1;

    // Worked out each time, since the window can change its shape.
    float Smallest
    {
        get
        {
            var covering = app.canvasManager.canvasRtf.Size / Node.Size;
            return Math.Max(minScaleValue, Math.Max(covering.X, covering.Y));
        }
    }

    public void Init() =>
        ScaleImmediate(GuideManager.IsPending(NavigationProgressDefine.flow1) ? 0 : initScale);

    /// <summary>Multiplies the scale, within its bounds. The pan limits are the caller's to renew.</summary>
    public void ScaleImmediate(float scaleMagnification) => ZoomTo(Bounded(Node.Scale.X * scaleMagnification));

    public void ScaleToMinValueImmediate() => ScaleImmediate(Smallest);

    public void ScaleToMaxValueImmediate() => ScaleImmediate(maxScaleValue);

    public void ScaleForGuidance(float targetLocalScale, float scaleTime) =>
        RestartRoutine(ScaleForGuidanceCoro(Bounded(targetLocalScale), scaleTime));

    IEnumerator ScaleForGuidanceCoro(float target, float time)
    {
        var velocity = 0f;
        while (Vector2.Distance(Node.Scale, new Vector2(target)) > CloseEnough)
        {
            ZoomTo(Smooth.Damp(Node.Scale.X, target, ref velocity, time, Clock.DeltaTime));
            yield return null;
        }
    }

    float Bounded(float scale) => Math.Max(Smallest, Math.Min(scale, maxScaleValue));

    void ZoomTo(float scale)
    {
        Node.AnchoredPosition *= scale / Node.Scale.X;
        Node.SetScale(scale);
    }
}
