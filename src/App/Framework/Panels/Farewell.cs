namespace Vesk.App.Framework;

/// <summary>Lets something be seen leaving that is gone already: a picture of it moves, and everything can be tapped meanwhile.</summary>
static class Farewell
{
    /// <summary>Takes leave of an object that is still shown and lies on a panel.</summary>
    /// <param name="move">Moves the picture, for a share of the way.</param>
    public static Tween Leave(this Node node, double seconds, Ease ease, Action<Pose, float> move)
    {
        var still = node.GetAbove<Panel>()!.Node.AddChild(nameof(Farewell)).Add<Still>();
        still.Take(node);
        var pose = still.Node.Add<Pose>();
        return still.Node.TweenValue(0, 1, seconds, share => move(pose, share)).Ease(ease).OnComplete(still.Node.Destroy);
    }
}
