/*
 * Finishes the current lesson without playing it and reports it through the same NewReport, Send
 * and OpenNextLesson as a real run. LoadLesson_dev fetches a video's address or a song's details
 * and then calls FinishCurrentLesson_dev; a game is only opened. The callback given to
 * LoadLesson_dev waits in onLoad until the report is answered.
 */
using System.Collections;

namespace Vesk.App.Learning;

// The developers' way through a course: videos and songs are finished without playing them.
public sealed partial class PlaygroundManager
{
    // No real run reaches it, so these reports can be told apart.
    const float TestScore = 7.7f;

    Action? onLoad;

    public void LoadLesson_dev(Action? onLoad = null)
    {
        this.onLoad = onLoad;
        app.audioManager.PlaySFXOnClickLessonItem();
        switch (GetLessonData())
        {
            case { lessonType: LessonType.Video } video:
                Ask(VideoRequest(video), reply => StartRoutine(PassVideo(reply.protectedUrl)));
                break;
            case { lessonType: LessonType.Practice } song:
                FetchSong(song, FinishCurrentLesson_dev);
                break;
            case { lessonType: LessonType.Game } game:
                LoadDataAndEnterGame(game);
                break;
            default:
                Abandon("Error:LessonType");
                break;
        }
    }

    public void FinishCurrentLesson_dev()
    {
        GetLessonState()?.Finish();
        SendProgress_dev(GetLessonData()?.lessonType ?? LessonType.Null_Invalid);
        // Goes by the score that SendProgress_dev has just set on a song, so it must come after
        // it.
        OpenNextLesson();
    }

    public void SendProgress_dev(LessonType lessonType)
    {
        var song = GetLessonState() as PracticeState;
        song?.score = TestScore;
        if (NewReport(lessonType) is not { } report)
            return;
        // Takes the place of what the state of an unplayed song holds. Without a song, NewReport's
        // -1, -1 and 1 stand.
        if (song != null)
            report.pitch = report.rhythm = report.progress = "1";
        report.duration = "";
        Send(report, OnSendProgress_dev);
    }

    public void OnSendProgress_dev(Json_progress reply)
    {
        // The callback runs before Announce writes the reply into the state.
        invokdeOnload_dev();
        if (reply.lessonType.Equals("video", StringComparison.OrdinalIgnoreCase))
            EndQuietly();
        else
            Announce(reply, GetLessonState());
    }

    public void invokdeOnload_dev() => onLoad?.Invoke();

    IEnumerator PassVideo(string url)
    {
        FullScreenVideo.Open(url);
        yield return null;
        FinishCurrentLesson_dev();
    }
}
