/*
 * Takes the current lesson from the click to its screen. LoadLesson asks for the microphone unless
 * the lesson is a video, and goes on through CheckMicrophoneCallback to EnterLesson, which
 * branches by lesson type. A song or game has its details fetched first, unless a song already
 * holds them; a video asks for its address and plays in a routine. Replies for songs and games
 * open a screen only if their lesson is still the current one. Abandoned tells waiting listeners
 * that none will open.
 */
using System.Collections;
using Vesk.App.Guidance;
using Vesk.App.Practice;
using Vesk.App.Worlds;
using MapNames = Vesk.App.Learning.MapName;

namespace Vesk.App.Learning;

// Starting the current lesson by its kind.
public sealed partial class PlaygroundManager
{
    const float VideoDelay = 0.5f;
    const string VideoSplash = "PlayVideoLoading";
    const string OfferSheetText = "994035";
    const string LaterText = "994010";
    const string ReadSheetText = "990701";

    /// <summary>The lesson was opened by somebody who has just refused the microphone, or has none.</summary>
    public bool IsMicrophoneRefused { get; private set; }

    /// <summary>
    /// The microphone's answer comes back through CheckMicrophoneCallback, so this may return
    /// before the lesson has begun. A video is entered at once and leaves IsMicrophoneRefused as
    /// the last question set it.
    /// </summary>
    public void LoadLesson()
    {
        app.audioManager.PlaySFXOnClickLessonItem();
        if (GetLessonData()?.lessonType == LessonType.Video)
        {
            AppLog.Info("正常登入");
            EnterLesson();
            return;
        }
        app.GetPermission(PermissionUtils.Microphone, CheckMicrophoneCallback);
    }

    /// <summary>Starts a song that was found outside the courses.</summary>
    public void LoadSong(SongInfo song)
    {
        var state = new PracticeState();
        state.SetPlayMapLessonState(song);
        PlayMapLesson = GlobalData.IsKeyboard ? new VeskKeyboardPractice() : new VeskPractice();
        PlayMapLesson.id = song._id;
        PlayMapLesson.chineseName = song.chineseName;
        (PlayMapLesson as VeskSong)?.degree = song.degree;
        PlayMapLessonState = state;
        // The position must already be outside the courses, on the play map or in the favourites.
        // Otherwise GetLessonData goes by CourseIndex, and a course's lesson would start instead
        // of this song.
        LoadLesson();
    }

    /// <summary>Back to the screen from which the current lesson was started.</summary>
    public void LeaveLesson()
    {
        GlobalData.json_VeskShowPractices = null;
        if (IsOutsideCourses)
            app.canvasManager.SwitchToWishOrCollectionLastPanel();
        else
            app.canvasManager.SwitchToCoursePanel();
    }

    /// <summary>
    /// An answer other than SUCCESS counts as a refusal. A keyboard goes in all the same; otherwise
    /// Abandoned is raised and, if the lesson is a VeskPractice, its sheet is offered.
    /// </summary>
    public void CheckMicrophoneCallback(string state)
    {
        IsMicrophoneRefused = state != PermissionUtils.SUCCESS;

        // A keyboard's keys can be clicked as well.
        if (!IsMicrophoneRefused || GlobalData.IsKeyboard)
        {
            EnterLesson();
            return;
        }
        Abandoned?.Invoke();
        if (GetLessonData() is VeskPractice song)
            OfferSheet(song);
    }

    public void RecordPermissionCallback(string state) => CheckMicrophoneCallback(state);

    public void LoadDataAndEnterGame(VeskLesson lesson)
    {
        // Both the trimmed gameType and the class of the lesson must fit. A "normal" lesson that
        // is no VeskGame falls to the default and is abandoned, while "chordTrainer" takes a
        // lesson of whatever class.
        switch (lesson.gameType.Trim(), lesson)
        {
            case ("chordTrainer", _):
                EnterChordTrainer(lesson);
                break;
            case ("normal", VeskGame game):
                FetchGame<Json_MiniLessonDetails>(game, game.SetData, () => game.panel);
                break;
            case ("pitchTrainer", VeskPitchTrainer trainer):
                FetchGame<Json_PitchTrainerLessonDetails>(trainer, trainer.SetData, () => VeskPanel.PianoTrainerPanel);
                break;
            case ("rhythmTrainer", VeskRhythmTrainer trainer):
                FetchGame<Json_RhythmTrainerLessonDetails>(trainer, trainer.SetData, () => VeskPanel.PianoTrainerPanel);
                break;
            default:
                Abandon($"There is no game of the kind \"{lesson.gameType}\".");
                break;
        }
    }

    public void OnLoadVideo(Json_videoWithProtectedURL reply)
    {
        StudyCourseManager.GetInstance()?.CurrentShowLessonItem?.GrowStill();
        StartRoutine(PlayVideoAsync(reply.protectedUrl));
    }

    /// <summary>The lesson counts as watched as soon as its first picture is there.</summary>
    public IEnumerator PlayVideoAsync(string url)
    {
        // Kept from before the wait, so that the first picture of this video can't finish another
        // lesson: FinishCurrentLesson reports whatever is current when it is called.
        var lesson = GetLessonData();

        // A second click would start and report the lesson again.
        HoldMask(true);
        yield return Wait.Seconds(VideoDelay);
        HoldMask(false);
        app.PlayVideo(url);
        // PlayVideo comes first, as the handler is hung on the player that is current after it. If
        // there is none, nothing is reported.
        FullScreenVideo.Current?.player.Prepared.Add(() =>
        {
            if (lesson == GetLessonData())
                FinishCurrentLesson();
        });
        app.canvasManager.SetLoadingSplash(true, VideoSplash);
        yield return null;
        app.canvasManager.SetLoadingSplash(false, VideoSplash);
    }

    public void LoadPracticeLessonTeachVideo(string url) => app.PlayVideo(url);

    static Http_videoWithProtectedURL VideoRequest(VeskLesson lesson) => new() { staticFileId = lesson.id };

    void EnterLesson()
    {
        if (GetLessonData() is not { lessonType: not LessonType.Null_Invalid } lesson)
        {
            Abandon("Error:LessonType");
            return;
        }
        var kind = lesson.lessonType switch { LessonType.Video => "video", LessonType.Practice => "song", _ => "game" };
        // A song of order 3 in course 2 is sent as "2-3-song-" and its name.
        TallyoSender.Send_EnterCourse($"{CourseIndex}-{lesson.order}-{kind}-{lesson.chineseName}");
        switch (lesson.lessonType)
        {
            case LessonType.Video:
                LoadLessonTallyoLog();
                Ask(VideoRequest(lesson), OnLoadVideo);
                break;
            case LessonType.Practice:
                FetchSong(lesson, OnLoadPractice);
                break;
            default:
                LoadDataAndEnterGame(lesson);
                break;
        }
    }

    // The sheet needs no microphone, but is otherwise reached only through the song's screen.
    void OfferSheet(VeskPractice song) => MessageBox.Instance.Show()
        .Set(StrRes.GetText(OfferSheetText), StrRes.GetText(LaterText), StrRes.GetText(ReadSheetText), MessageBoxPanel.Style.Blue)
        .SetRightButtonAction(() => FetchSong(song, () => app.canvasManager.SwitchPanel(VeskPanel.TablaturePanel)));

    void OnLoadPractice() =>
        app.canvasManager.SwitchPanel(GlobalData.IsKeyboard ? VeskPanel.PianoMusicalNotationPanel : VeskPanel.PracticePanel);

    void FetchSong(VeskLesson lesson, Action then)
    {
        SongPlace.Forget();
        TallyoSender.Send_PracticeInfo(
            $"第{CourseIndex}课：{GetCourseData()?.chineseName}——第{LessonIndex}个Content {lesson.chineseName}");
        // Details that the lesson already holds are used again, and then runs at once within this
        // call, without a request.
        if (lesson.isDetail)
        {
            then();
        }
        else if (lesson is VeskPractice song)
        {
            FetchDetail<Json_PracticeLessonDetails>(song, song.SetData, then);
        }
        else if (lesson is VeskKeyboardPractice piece)
        {
            FetchDetail<Json_PianoPracticeLessonDetails>(piece, piece.SetData, () =>
            {
                AppLog.Info($"lessonKeyboard{piece.chineseName} practice{piece.name}");
                then();
            });
        }
    }

    /// <summary>
    /// The panel is passed as a function because it is asked for only when take has stored the
    /// details; a plain value would be the one from before the reply.
    /// </summary>
    void FetchGame<T>(VeskLesson lesson, Action<T> take, Func<VeskPanel> panel) where T : class, new() =>
        FetchDetail(lesson, take, () =>
        {
            if (panel() == VeskPanel.NullPanel)
                Abandon($"The game {lesson.chineseName} has no screen.");
            else
                app.canvasManager.SwitchPanel(panel());
        });

    /// <summary>
    /// The details are kept in the lesson even if the learner has moved on; the screen then stays
    /// shut and Abandoned is raised. The server gets the type in lower case: Practice is sent as
    /// "practice".
    /// </summary>
    void FetchDetail<T>(VeskLesson lesson, Action<T> take, Action then) where T : class, new()
    {
        var request = new Http_listOneLessonByLessonInfo<T>
        {
            userId = ServerInterface.getUserId(), lessonId = lesson.id, lessonType = ServerName(lesson.lessonType),
        };
        Ask(request, detail =>
        {
            take(detail);
            if (lesson == GetLessonData())
                then();
            else
                Abandoned?.Invoke();
        });
    }

    // No splash covers this request, so the learner may have gone elsewhere by the time it is answered.
    void EnterChordTrainer(VeskLesson lesson)
    {
        var asker = app.canvasManager.ReturnTopPanel();
        Ask(HttpRequest.Get("/game/listOneById").set("gameId", lesson.id).setOnResponse(reply =>
        {
            Logger.Log("chord", $"JO:{reply}");
            // If no panel was on top when the request went out, asker is null and only the lesson
            // is compared.
            if (asker is { IsDestroyed: true } || lesson != GetLessonData())
            {
                Abandoned?.Invoke();
                return;
            }
            // This reply isn't stored in the lesson but handed over through the canvas manager, so
            // it must be set before the panel opens.
            app.canvasManager.setParam(reply);
            app.canvasManager.SwitchPanel(VeskPanel.ChordTrainerPanel);
        }));
    }

    void LoadLessonTallyoLog()
    {
        if (IsMatch(MapNames.StudyMap, 0, 0))
            GuideFunnel.FirstVideo.Report(Funnels.Grade);
    }
}
