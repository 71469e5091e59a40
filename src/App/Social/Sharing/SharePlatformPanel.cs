namespace Vesk.App.Social;

/// <summary>
/// The services that something can be shared with. It stays open until the learner leaves it or something is posted.
/// </summary>
public sealed class SharePlatformPanel : VeskElement, IDrawScope
{
    const float StampDelay = 0.05f;

    static readonly float[] turns = [2, -1.5f, 1.5f, -2];

    public SpriteAtlas? platformAtlas;

    public SharePlatformPanel SetPlatformItems(PlatformType[] platforms, ShareContent content)
    {
        foreach (var (index, (stamp, platform)) in Node["Platforms"].CopyFirstChild(platforms.Length).Zip(platforms).Index())
        {
            stamp.Require<Arrival>().delay = index * StampDelay;
            stamp.Rotation = turns[index % turns.Length];
            stamp.Name = platform.ToString();
            stamp.Require<Image>("Face").Color = FaceOf(platform);
            stamp.Require<Text>("Text").Value = platform.Caption();
            stamp.Require<Image>("Icon").Sprite = platformAtlas?.GetSprite(stamp.Name);
            stamp.Require<Button>().OnClick.SafeAddListener(() => PlatformItemClick(platform, content));
        }
        return this;
    }

    public void PlatformItemClick(PlatformType platform, ShareContent content) => app.socialSdk.Share(platform, content);

    public void Exit() => Node.Destroy();

    static Color FaceOf(PlatformType platform) => Color.Rgb(platform switch
    {
        PlatformType.WeChat or PlatformType.Line => 0xDDF5DF,
        PlatformType.WeChatMoments => 0xD9F6F2,
        PlatformType.QZone => 0xFFF1C4,
        PlatformType.Instagram => 0xFFE2DC,
        _ => 0xDCEBFF,
    });
}
