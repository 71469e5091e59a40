using System.Collections;

namespace Vesk.App.Framework;

/// <summary>
/// A still that grows from its place over the screen, lies there until the video behind it has its first picture, and goes back
/// to its place when the video is left.
/// </summary>
public sealed class VideoPoster : Component
{
    const float GrowSeconds = 0.3f;
    const float FadeSeconds = 0.15f;
    const float ShrinkSeconds = 0.15f;

    // Seconds after which a video that still loads shows its wheel.
    const double Patience = 2;

    Node place = null!;
    RawImage picture = null!;

    static FullScreenVideo? Video => FullScreenVideo.Current;

    public static void GrowFrom(RawImage still)
    {
        var poster = CanvasManager.instance.Node.AddChild(nameof(VideoPoster)).Add<VideoPoster>();
        poster.place = still.Node;
        poster.picture = poster.Node.Add<RawImage>();
        poster.picture.Texture = still.Texture;
        poster.picture.Fit = PictureFit.Cover;
        poster.picture.CatchesPointer = false;
        poster.StartRoutine(poster.Play());
    }

    // The video has opened in front of it.
    protected override void LateUpdate() => Node.MoveToFront();

    IEnumerator Play()
    {
        yield return Node.TweenValue(0, 1, GrowSeconds, Show).Ease(Ease.OutQuad);
        var end = Clock.Time + Patience;
        yield return Wait.While(() => Video is not { player.IsPrepared: true } && Clock.Time < end);
        yield return picture.TweenAlpha(0, Video != null ? FadeSeconds : 0);
        yield return Wait.While(() => Video != null);
        if (!place.IsDestroyed)
        {
            picture.Color = Color.White;
            yield return Node.TweenValue(1, 0, ShrinkSeconds, Show).Ease(Ease.InQuad);
        }
        Node.Destroy();
    }

    void Show(float share)
    {
        if (place.IsDestroyed)
            return;
        var screen = CanvasManager.instance.canvasRtf.Size;
        var shape = picture.Texture!.Size;
        var whole = shape * Math.Min(screen.X / shape.X, screen.Y / shape.Y);
        Node.AnchoredPosition = Node.Parent!.ToLocal(place.WorldRect.Center) * (1 - share);
        Node.Size = Vector2.Lerp(place.Size, whole, share);
        Node.Rotation = place.WorldRotation * (1 - share);
    }
}
