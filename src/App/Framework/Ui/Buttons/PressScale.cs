using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Shrinks a button while it is held, and grows it back.</summary>
public abstract class PressScale : Component, IPointerDownHandler, IPointerUpHandler
{
    /// <summary>What is scaled; without one, the button itself.</summary>
    public Node? scaleTarget;

    /// <summary>The pressed scale as a share of the resting one.</summary>
    public float scaleFactor;

    float originScaleFactor;
    Tween? tween;

    protected abstract float PressSeconds { get; }

    protected abstract float ReleaseSeconds { get; }

    protected bool IsUsable => Node.Get<Button>() is { Interactable: true };

    Node Target => scaleTarget ?? Node;

    /// <summary>Takes the present scale as the resting one, after code has changed it.</summary>
    public void ResetScaleFactor() => originScaleFactor = Target.Scale.X;

    public void OnPointerDown(PointerEvent e)
    {
        if (!IsUsable)
            return;
        ScaleTo(originScaleFactor * scaleFactor, PressSeconds);
        StopRoutine(nameof(recoverSize));
    }

    public void OnPointerUp(PointerEvent e)
    {
        if (!IsUsable)
            return;
        ScaleTo(originScaleFactor, ReleaseSeconds);
        StartRoutine(recoverSize());
    }

    protected override void OnCreate() => ResetScaleFactor();

    // A button that is hidden while held never hears the release.
    protected override void OnDisable()
    {
        if (tween is not null)
            Rest();
    }

    protected void Rest()
    {
        tween?.Kill();
        tween = null;
        Target.SetScale(originScaleFactor);
    }

    void ScaleTo(float scale, float seconds)
    {
        tween?.Kill();
        tween = Target.TweenScale(scale, seconds);
    }

    IEnumerator recoverSize()
    {
        yield return Wait.Seconds(ReleaseSeconds);
        Rest();
    }
}
