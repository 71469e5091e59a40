namespace Vesk.App.Framework;

/// <summary>
/// Turns the wheel into steps, for what moves one by one. A notch is a step. The small parts of one that a touchpad reports
/// add up, and one swipe is one step, unless it goes on for long.
/// </summary>
[Scriptable]
public sealed class WheelSteps : Component, IScrollHandler
{
    const double NotchSeconds = 0.12;
    const double SwipeSeconds = 0.6;

    /// <summary>After a pause of that length, the hand begins anew.</summary>
    const double Pause = 0.15;

    /// <summary>For so long, a part of a notch counts towards the next one.</summary>
    const double Memory = 1;

    // What is left over from rounding must not cost a notch.
    const float Whole = 0.99f;

    float gathered;
    bool isSwipe;
    double lastMove = double.NegativeInfinity;
    double lastStep = double.NegativeInfinity;

    /// <summary>For what lies in a row, so that the wheel moves it both ways.</summary>
    public bool Sideways { get; set; }

    /// <summary>The page around a row, which takes what goes up or down.</summary>
    public ScrollView? Page { get; set; }

    /// <summary>1 leads on, -1 back.</summary>
    public Signal<int> OnStep { get; } = new();

    public void OnScroll(PointerEvent e)
    {
        if (Page is not null && Math.Abs(e.Scroll.Y) >= Math.Abs(e.Scroll.X))
        {
            Page.OnScroll(e);
            return;
        }
        var notches = (Sideways ? e.Scroll.X : 0) - e.Scroll.Y;
        var pause = Clock.Time - lastMove;
        lastMove = Clock.Time;
        if (pause > Pause)
            (isSwipe, lastStep) = (false, double.NegativeInfinity);
        if (pause > Memory || notches * gathered < 0)
            gathered = 0;

        isSwipe |= notches != MathF.Round(notches);
        gathered = Math.Clamp(gathered + notches, -1, 1);
        if (Math.Abs(gathered) < Whole || Clock.Time - lastStep < (isSwipe ? SwipeSeconds : NotchSeconds))
            return;
        var step = Math.Sign(gathered);
        (gathered, lastStep) = (0, Clock.Time);
        OnStep.Raise(this, step);
    }
}
