namespace Vesk.App.Worlds;

/// <summary>Lets the map of albums run past from its lower end to its top at the learner's first visit.</summary>
public sealed class PlayMapMoveControl : Component
{
    const float LastView = 1000;

    public Node content = null!;

    public void MoveToTargetY(float f, float time)
    {
        content.Y = Math.Max(content.Height - LastView, 0);
        content.TweenY(f, time);
    }
}
