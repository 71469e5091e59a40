namespace Vesk.App.Framework;

/// <summary>
/// Turns the wheel into steps, for what moves one by one. A notch is a step. The small parts of one that a touchpad reports
/// add up, and one swipe is one step with all that runs on after it, unless the hand goes on for long.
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

    /// <summary>Reports come late and bunched, so the speed is that of the last moments.</summary>
    const double Blur = 0.08;

    /// <summary>Of a swipe's greatest speed. Slower than that, it only runs on.</summary>
    const double LeastSpeed = 0.7;

    /// <summary>What runs on only sinks. Once it is faster than its least speed by that, it is the next swipe.</summary>
    const double Rise = 1.5;

    // What is left over from rounding must not cost a notch.
    const float Whole = 0.99f;

    float gathered;
    int direction;
    bool isSwipe;
    double speed;
    double topSpeed;
    double ebbSpeed;
    double lastMove = double.NegativeInfinity;
    double lastStep;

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
        if (notches == 0)
            return;
        var pause = Clock.Time - lastMove;
        lastMove = Clock.Time;
        speed = speed * Math.Exp(-pause / Blur) + Math.Abs(notches);
        var isNext = isSwipe && ebbSpeed < topSpeed * LeastSpeed && speed > ebbSpeed * Rise;
        if (pause > Pause || isNext)
        {
            isSwipe = false;
            direction = 0;
            topSpeed = 0;
        }
        if (pause > Memory || notches * gathered < 0)
            gathered = 0;

        isSwipe |= notches != MathF.Round(notches);
        ebbSpeed = speed > topSpeed ? speed : Math.Min(ebbSpeed, speed);
        topSpeed = Math.Max(topSpeed, speed);
        var goesOn = notches * direction > 0;
        var mustWait = goesOn && Clock.Time - lastStep < (isSwipe ? SwipeSeconds : NotchSeconds);
        if (!isSwipe || !goesOn || (!mustWait && speed > topSpeed * LeastSpeed))
            gathered = Math.Clamp(gathered + notches, -1, 1);
        if (Math.Abs(gathered) < Whole || mustWait)
            return;
        direction = Math.Sign(gathered);
        gathered = 0;
        lastStep = Clock.Time;
        topSpeed = ebbSpeed = speed;
        OnStep.Raise(this, direction);
    }
}
