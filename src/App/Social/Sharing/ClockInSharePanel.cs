using Vesk.App.Practice;

namespace Vesk.App.Social;

/// <summary>The card of a finished plan day.</summary>
public sealed class ClockInSharePanel : PerformanceSharePanel
{
    const float SecondsToTear = 0.2f;
    // The letterbox still covers the card when it has been posted.
    const float SecondsOfPost = 0.35f;
    const float TornUp = 40;
    const float TornRight = -3;

    public Node bgRtf = null!;

    protected override Node Card => bgRtf;

    protected override ShareContent? MadePage => Run is { uploadState: UploadState.uploaded } run
        ? new ShareContent(run.imgUrl, run.pageUrl, run.title, run.msg)
        : null;

    public override void OnOpen()
    {
        base.OnOpen();
        Node.Require<Image>().Color = bgRtf.Require<PlanDayCard>().Look.ground;
        shareMusic.Node.Active = shareMusic.mp3Path != "";
    }

    protected override void OnShared(PlatformType platform)
    {
        bgRtf.Require<PlanDayCard>().CheckIn();
        bgRtf.Leave(SecondsToTear, Ease.InQuad, (leaf, share) =>
        {
            leaf.Shift = new(0, TornUp * share);
            leaf.Tilt = TornRight * share;
            leaf.Opacity = 1 - share;
        }).Delay(SecondsOfPost);
    }
}
