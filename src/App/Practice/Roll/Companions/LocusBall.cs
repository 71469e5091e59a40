namespace Vesk.App.Practice;

/// <summary>A dot of the trail: large where the ball lands, small and faint where it flies.</summary>
public sealed class LocusBall : Component
{
    public const string Template = "LocusBall";

    public void Init(Vector2 position, bool isLanding)
    {
        var strength = isLanding ? 1 : 0.5f;
        Node.AnchoredPosition = position;
        Node.SetScale(strength);
        Node.Require<Image>().Color = Color.White.WithAlpha(strength);
    }
}
