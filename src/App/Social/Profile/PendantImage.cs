namespace Vesk.App.Social;

/// <summary>The pendant on the learner's picture, hidden while there is none.</summary>
public sealed class PendantImage : VeskElement
{
    public void refreshImg(RefreshUserProfileMessage message) => Show();

    protected override void OnCreate() => Listen<RefreshUserProfileMessage>(refreshImg);

    protected override void OnStart() => Show();

    void Show()
    {
        var name = app.userManager.me?.getRawData()?.avatarPendant ?? "";
        Node.Active = name != "";
        if (name != "")
            Node.Require<Image>().Sprite = app.userManager.getPendantSprite(name);
    }
}
