namespace Vesk.App.Worlds;

/// <summary>Lets the practice map come in from above at the learner's first visit.</summary>
public sealed class PracticeMoveControl : Component
{
    const float Above = 1500;

    /// <summary>Stays in its place meanwhile.</summary>
    public Node level = null!;

    public void MoveToTargetY(float f, float duration)
    {
        level.SetParent(Node.Parent!, keepPlace: true);
        Node.LocalPosition = new(0, Above);
        Node.TweenLocalPosition(new(0, f), duration).OnComplete(() => level.SetParent(Node, keepPlace: true));
    }
}
