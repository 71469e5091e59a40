namespace Vesk.App.Framework;

/// <summary>Moves its object to a starting position, so that the template can show it where it will end up.</summary>
public sealed class InitRectTransform : Component
{
    public Vector2 originAnchoredPosition;

    protected override void OnCreate() => Node.AnchoredPosition = originAnchoredPosition;
}
