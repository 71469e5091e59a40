namespace Vesk.App.Social;

/// <summary>
/// The services that something can be shared with. It stays open until the learner leaves it or something is posted.
/// </summary>
public sealed class SharePlatformPanel : VeskElement, IDrawScope
{
    const float StampDelay = 0.05f;

    public SpriteAtlas? platformAtlas;

    public SharePlatformPanel SetPlatformItems(PlatformType[] platforms, ShareContent content)
    {
        foreach (var (index, (stamp, platform)) in Node["Platforms"].CopyFirstChild(platforms.Length).Zip(platforms).Index())
        {
            stamp.Require<Arrival>().delay = index * StampDelay;
            stamp.Name = platform.ToString();
            stamp.Require<Text>("Text").Value = stamp.Name;
            stamp.Require<Image>("Icon").Sprite = platformAtlas?.GetSprite(stamp.Name);
            stamp.Require<Button>().OnClick.SafeAddListener(() => PlatformItemClick(platform, content));
        }
        return this;
    }

    public void PlatformItemClick(PlatformType platform, ShareContent content) => app.socialSdk.Share(platform, content);

    public void Exit() => Node.Destroy();
}
