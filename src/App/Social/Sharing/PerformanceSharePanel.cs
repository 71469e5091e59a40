using System.Collections;
using Vesk.App.Practice;

namespace Vesk.App.Social;

/// <summary>
/// A card about a performance. With the recording it becomes a page that plays it: recording and picture are sent, the server
/// makes the page, and that is shared. Without it the picture is shared.
/// </summary>
public abstract class PerformanceSharePanel : SharingPanel
{
    const string Splash = "default";

    public SelectShareMusic shareMusic = null!;
    public Node failure = null!;

    string audioDownloadLink = "";
    string imageDownloadLink = "";

    /// <summary>The part of the screen that becomes the picture.</summary>
    protected abstract Node Card { get; }

    /// <summary>The page of this very card, if it has been made before.</summary>
    protected virtual ShareContent? MadePage => null;

    protected static PracticeManager? Run => PracticeManager.GetInstance();

    public virtual void OnShareButtonClick()
    {
        failure.Active = false;
        shareMusic.Pause();
        if (shareMusic.isUploadMp3 && MadePage is { } page)
            Offer(page);
        else
            StartRoutine(CaptureAsync());
    }

    public void CloseFailure() => failure.Active = false;

    public IEnumerator CaptureAsync() => Photograph(Card, HandOn, shareMusic.Node);

    protected virtual void LogOffer() => TallyoSender.Send_Share(GetType().Name);

    public override void OnClose()
    {
        base.OnClose();
        app.canvasManager.SetLoadingSplash(false, Splash);
    }

    void HandOn()
    {
        Run?.imagePath = PicturePath;
        Run?.imageLength = UploadSignUtils.LengthOf(PicturePath);
        if (!shareMusic.isUploadMp3)
        {
            LogOffer();
            Offer(new ShareContent(PicturePath));
            return;
        }
        shareButton.Interactable = false;
        app.canvasManager.SetLoadingSplash(true, Splash);
        audioDownloadLink = UploadSignUtils.UploadFile(shareMusic.mp3Path, shareMusic.Length, ".mp3", _ => { },
            SendPicture, Fail);
    }

    void SendPicture()
    {
        if (!IsDestroyed)
        {
            imageDownloadLink = UploadSignUtils.UploadFile(
                PicturePath, UploadSignUtils.LengthOf(PicturePath), ".png", _ => { }, AskForPage, Fail);
        }
    }

    void AskForPage()
    {
        if (IsDestroyed)
            return;
        HttpRequest.Post("/audioShare/createOneFromLink")
            .set("userId", ServerInterface.getUserId())
            .set("audioLink", audioDownloadLink)
            .set("imageLink", imageDownloadLink)
            .set("courseId", app.playgroundManager.GetCourseData()?.id)
            .set("practiceId", app.playgroundManager.GetLessonData()?.id)
            .setOnResponse(reply =>
            {
                if (reply["errorFlag"].AsBool)
                    Fail();
                else
                    ShareFileLink(reply["payload"]);
            })
            .setOnError(_ => Fail())
            .setOnNetError(Fail)
            .send();
    }

    void ShareFileLink(JsonTree data)
    {
        if (IsDestroyed)
            return;
        var page = new ShareContent(data["imgUrl"].Text, data["pageUrl"].Text, data["title"].Text, data["msg"].Text);
        if (Run is { } run)
        {
            run.pageUrl = page.PageUrl;
            run.title = page.Title;
            run.msg = page.Text;
            run.imgUrl = page.Picture;
            run.uploadState = UploadState.uploaded;
        }
        EndWaiting();
        LogOffer();
        Offer(page);
    }

    void Fail()
    {
        if (IsDestroyed)
            return;
        EndWaiting();
        failure.Active = true;
    }

    void EndWaiting()
    {
        app.canvasManager.SetLoadingSplash(false, Splash);
        shareButton.Interactable = true;
    }
}
