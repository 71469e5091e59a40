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

    /// <summary>Seconds without a move after which the hand begins anew.</summary>
    const double Pause = 0.15;

    /// <summary>Seconds without a move for which a part of a notch still counts towards the next one.</summary>
    const double Memory = 1;

    /// <summary>Seconds in which a notch fades from the speed, since reports come late and bunched.</summary>
    const double Blur = 0.08;

    /// <summary>Share of a swipe's greatest speed; what is slower than that only runs on.</summary>
    const double LeastSpeed = 0.7;

    /// <summary>Factor by which the next swipe is faster than the least speed before it: what only runs on gets ever slower.</summary>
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

    /// <summary>The steps lie in a row, so moves to the side count as well.</summary>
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
