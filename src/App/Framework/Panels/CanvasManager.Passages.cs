namespace Vesk.App.Framework;

// How a screen comes from where it was opened, and goes back there.
public sealed partial class CanvasManager
{
    // Seconds before the end of the growth at which the thing covers most of the screen.
    const float ArrivalsAhead = 0.1f;

    (Node Thing, Node Opening, float Seconds, Ease Ease, bool Fades)? growth;
    double growthEnd;

    /// <summary>How long what arrives on the new screen is still hidden.</summary>
    internal float HiddenSeconds => (float)Math.Max(0, growthEnd - Clock.Time - ArrivalsAhead);

    /// <summary>
    /// Lets the screen that opens next grow out of a thing on this one, until the opening in it fills all. Back shrinks it again.
    /// </summary>
    /// <param name="fades">Whether the thing appears softly, because something else is seen in its place.</param>
    [Scriptable]
    public void GrowFrom(
        Node thing, Node? opening = null, float seconds = 0.3f, Ease ease = Ease.OutQuad, bool fades = false) =>
        growth = (thing, opening ?? thing, seconds, ease, fades);

    /// <summary>
    /// Begins what was asked for, while the old screen is still there; gives the place from which the new one grows.
    /// </summary>
    Rect? Grow()
    {
        var wanted = growth;
        growth = null;
        if (wanted is not (var thing, var opening, var seconds, var ease, var fades)
            || thing.IsDestroyed || !thing.ActiveInHierarchy)
        {
            return null;
        }
        var place = opening.WorldRect;
        Passage.Grow(mainViews, thing, place, seconds, ease, fades);
        growthEnd = Clock.Time + seconds;
        return place;
    }

    /// <summary>Shows how a panel that is about to close goes back to where it came from.</summary>
    void Withdraw(Panel panel)
    {
        if (panel.Node.Get<UprightStage>() != null)
            return;
        if (panel.grownFrom is { } place)
            Passage.Shrink(mainViews, panel.Node, place);
        else if (panel.Node.GetAllBelow<Arrival>().FindAll(LeavesByItself) is { Count: > 0 } arrivals)
            Passage.Leave(mainViews, panel.Node, arrivals.FindAll(IsWhole));

        static bool LeavesByItself(Arrival arrival) => arrival.IsRunning && arrival.Node.Parent?.GetAbove<Arrival>() == null;

        // A picture of its own would also show what a mask hides, so that goes with the rest.
        static bool IsWhole(Arrival arrival) => arrival.Node.Parent?.GetAbove<Mask>() == null;
    }
}
