namespace Vesk.App.Learning;

/// <summary>Shows the signed-in user's picture and its frame.</summary>
public sealed class AvatarImage : VeskElement
{
    /// <summary>The frame, if the picture has one.</summary>
    public Image? touXiangKuangImage;

    public void SetPictureFrame() =>
        touXiangKuangImage?.Sprite = app.userManager.GetAvatarFrameByOrder(app.userManager.me?.AvatarFrameOrder ?? 0);

    public void UpdateAvatar(RefreshAvatarMessage message) => Node.Require<RawImage>().Texture = message.avatarTex;

    protected override void OnStart()
    {
        Listen<RefreshAvatarMessage>(UpdateAvatar);
        Listen<RefreshUserProfileMessage>(_ => SetPictureFrame());
        if (UserManager.Instance?.me is not { } user)
            return;
        Node.Require<RawImage>().Texture = user.AvatarTex;
        SetPictureFrame();
    }
}
