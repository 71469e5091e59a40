namespace Vesk.App.Account;

/// <summary>Shows any user's picture by its address, of a GIF the first frame; until then, the default one.</summary>
[Scriptable]
public sealed class AvatarLoader : Component
{
    const int PlaceholderSide = 8;

    string? wanted;

    /// <summary>Whether this is the chequer that stands for a picture that couldn't be read.</summary>
    public static bool IsQuestionMark(Texture texture) => texture is { Width: PlaceholderSide, Height: PlaceholderSide };

    /// <summary>Hands over the avatar at that address, or null if there is none that can be shown.</summary>
    [NotScriptable]
    public static void Fetch(string url, Action<Texture?> onLoaded) =>
        WebPictures.Load(url, picture => onLoaded(picture is null || IsQuestionMark(picture) ? null : picture));

    public void Init(string? avatarUrl)
    {
        loadDefault();
        wanted = avatarUrl;
        Fetch(avatarUrl ?? "", picture =>
        {
            if (picture is not null && wanted == avatarUrl && !IsDestroyed)
                Node.Require<RawImage>().Texture = picture;
        });
    }

    public void loadDefault() => Node.Require<RawImage>().Texture = UserManager.Instance?.defaultAvatar;

    protected override void OnDisable() => wanted = null;
}
