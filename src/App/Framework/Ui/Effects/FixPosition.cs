namespace Vesk.App.Framework;

/// <summary>Keeps its object in its place on the screen while the parent moves.</summary>
public sealed class FixPosition : Component
{
    Vector2 startPos;

    protected override void OnStart() => startPos = Node.Position;

    protected override void LateUpdate() => Node.Position = startPos;
}
