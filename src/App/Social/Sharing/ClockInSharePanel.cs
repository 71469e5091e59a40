using Vesk.App.Practice;

namespace Vesk.App.Social;

/// <summary>The card of a finished plan day.</summary>
public sealed class ClockInSharePanel : PerformanceSharePanel
{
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

    protected override void OnShared(PlatformType platform) => ReportPlanDay();
}
