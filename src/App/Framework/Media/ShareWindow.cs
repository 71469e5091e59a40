namespace Vesk.App.Framework;

/// <summary>
/// A letterbox in place of the service that something is shared with: it takes the card, refuses it, or is left.
/// </summary>
public sealed class ShareWindow : StandInWindow
{
    const float PostSeconds = 0.35f;
    const float LeaveSeconds = 0.2f;

    public Text title = null!;
    public Text message = null!;
    public RawImage picture = null!;

    /// <summary>Takes its place where there are no words to stand beside it.</summary>
    public RawImage? widePicture;

    public Node stamp = null!;
    public Node card = null!;

    /// <summary>In an upright window it takes the picture's shape, and the card is only as high as that needs.</summary>
    public Node? frame;

    public SpriteAtlas platforms = null!;

    Action<ResponseState>? onAnswer;

    public static ShareWindow Open(PlatformType platform, string title, string message, Action<ResponseState> onAnswer)
    {
        Stage.Current.Live<ShareWindow>()?.Cancel();
        var window = Open<ShareWindow>(Stage.Current.Screen.UprightWidth is not null ? "ShareWindowUpright" : "ShareWindow");
        window.title.Value = title;
        window.message.Value = message;
        window.onAnswer = onAnswer;
        if (window.widePicture is { } wide && title + message == "")
        {
            window.picture.Node.Active = false;
            wide.Node.Active = true;
            window.picture = wide;
        }
        window.stamp.Require<Image>("Icon").Sprite = window.platforms.GetSprite($"{platform}");
        window.stamp.Require<Text>("Text").Value = platform.Caption();
        return window;
    }

    public void ShowPicture(Texture? texture)
    {
        if (IsDestroyed)
            return;
        picture.Texture = texture;
        if (frame == null || texture == null)
            return;
        var room = picture.Node.Size;
        var change = texture.Size * Math.Min(room.X / texture.Width, room.Y / texture.Height) - room;
        frame.Size += change;
        card.Height += change.Y;
    }

    public void Post() => Answer(ResponseState.Success, PostSeconds, -card.Height, Ease.InQuad);

    public void Refuse()
    {
        if (onAnswer != null)
            card.Shake(PostSeconds, 24);
        Answer(ResponseState.Fail, PostSeconds, 0, Ease.OutQuad);
    }

    public void Cancel() => Answer(ResponseState.Cancel, LeaveSeconds, card.Height, Ease.InQuad);

    void Answer(ResponseState state, float seconds, float cardTravel, Ease ease)
    {
        if (onAnswer is not { } tell)
            return;
        onAnswer = null;
        Close(seconds).Insert(0, card.TweenLocalPosition(new(0, cardTravel), seconds).Relative().Ease(ease));
        tell(state);
    }
}
