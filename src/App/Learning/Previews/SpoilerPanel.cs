/*
 * Fills the dropping card with the current course's texts and, if the course has a video, offers
 * it with a banner and a button. VideoInit puts both into their starting state; OfferVideo then
 * unrolls and wobbles the banner, and fades in and wobbles the button. A click requests a
 * protected URL and plays it.
 */
using System.Collections;

namespace Vesk.App.Learning;

/// <summary>The preview of a course that is still locked, with its preview video if it has one.</summary>
public sealed class SpoilerPanel : PreviewPanel
{
    const float RestY = -52;
    const float LiftedY = -42;
    const float Tilt = 2.3f;
    const float Beat = 0.15f;

    static readonly Vector2 BannerSize = new(433.4f, 84.9f);

    VeskCourse course = new();

    Node titleMask => bgRect["TitleMask"];

    Node VideoButton => bgRect["spoilerVideo"];

    public override void OnOpen()
    {
        course = app.playgroundManager.GetCourseData() ?? course;
        var before = app.playgroundManager.GetLastCourseData();
        var title = before is null ? "" : StrRes.Format("301905", before.chineseName);
        var hasVideo = course.spoilerVideo != "";
        // With a video the title becomes the last line of the description, as its own text is
        // hidden below.
        Fill(bgRect, course.chineseName, title, hasVideo ? $"{course.spoilerDescription}\n{title}" : course.spoilerDescription);
        if (hasVideo)
        {
            bgRect["TitleText"].Active = false;
            VideoInit();
            RestartRoutine(OfferVideo());
        }
        PullDownWindow();
        LogDuration(course.id, "enter");
    }

    public override void OnClose() => LogDuration(course.id, "exit");

    public void VideoInit()
    {
        titleMask.KillTweens();
        VideoButton.KillTweens();
        titleMask.Size = BannerSize with { X = 0 };
        // Pivoting on the left edge makes the banner unroll to the right.
        titleMask.Pivot = new Vector2(0, 0.5f);
        titleMask.AnchoredPosition = new Vector2(-235.17f, RestY);
        VideoButton.Require<Image>().Color = Color.White.WithAlpha(0);
        VideoButton.Y = RestY;
        titleMask.Active = VideoButton.Active = true;
    }

    void OnVideoClick()
    {
        new Http_videoWithProtectedURL { staticFileId = course.spoilerVideo }.Send(reply => app.PlayVideo(reply.protectedUrl));
        TallyoSender.Send_Click(Funnels.CourseEvent, $"{course.chineseName}/剧透视频");
    }

    IEnumerator OfferVideo()
    {
        yield return Wait.Seconds(0.5f);
        yield return titleMask.TweenSize(BannerSize, 1);
        yield return Wait.Seconds(0.25f);
        titleMask.Pivot = new Vector2(0.5f);
        // With the pivot now in the middle, x moves by half the width to keep the banner in place:
        // -235.17 + 433.4 / 2 is about -18.45. It starts 10 higher, and Wobble lowers it again.
        titleMask.AnchoredPosition = new Vector2(-18.45f, LiftedY);
        yield return Wobble(titleMask, Beat / 3);
        VideoButton.Require<Image>().TweenAlpha(1, Beat);
        yield return Wait.Seconds(Beat);
        VideoButton.TweenY(LiftedY, Beat);
        yield return Wobble(VideoButton, Beat);
    }

    static IEnumerator Wobble(Node node, float secondSwing)
    {
        foreach (var (angle, wait) in new[] { (-Tilt, Beat), (Tilt, secondSwing), (-Tilt, Beat) })
        {
            node.TweenRotation(angle, Beat);
            // A wait shorter than the tween, such as 0.05 against 0.15 seconds in the banner's
            // second swing, starts the next swing early.
            yield return Wait.Seconds(wait);
        }
        node.TweenRotation(0, Beat);
        node.TweenY(RestY, Beat);
    }
}
