/*
 * Fetches a lesson's score, words and track, and tells when the song can start. Init starts
 * SongFiles, whose callbacks bring in the texts and bytes and report progress; SetScoreText parses
 * the score, and the coroutine SetAudioData waits for it before it stores the track and hands it
 * to the engine. Each path ends by setting its ready flag, and OnDownloading starts the song when
 * both are set. ForgetLessonFiles clears flags and progress for the next load.
 */
using System.Collections;
using Vesk.Hearing;

namespace Vesk.App.Practice;

// From the lesson's record to a score on the roll, words on the strip and a track in the engine.
public sealed partial class PracticeManager
{
    const float XML_WEIGHT = 0.1f;
    const float MP3_WEIGHT = 0.9f;
    const int HandOffFrames = 9;

    bool xmlLoadReady;
    bool mp3ClipReady;
    bool audioInit;
    float xmlDownloadProgress;
    float mp3DownloadProgress;
    SongFiles files = null!;

    /// <summary>Null until it is loaded.</summary>
    public MusicXML? Score => tablatureVC.musicData;

    static string sourceFilePath => LessonFile.Folder;

    static string decreptedPath => LessonFile.PlainTrack;

    public void Init()
    {
        if (practice == null)
            return;
        InitOnAwake();
        state = E_States.Downloading;
        SendLoadingLog();
        if (practice.tablatureId == "")
            AppLog.Error($"The lesson {practice.id} has no tablatureId.");

        files = new SongFiles(this, ReturnBack)
        {
            OnScore = SetScoreText,
            OnTrack = SetAudioBytes,
            OnLyric = words => lyricManager.Init(true, words),
            OnScoreProgress = share => xmlDownloadProgress = share,
            OnTrackProgress = share => mp3DownloadProgress = share,
        };
        files.Load(practice);
    }

    void SetScoreText(string text)
    {
        tablatureVC.LoadSongXml(text);
        xmlDownloadProgress = 1;
        xmlLoadReady = true;
    }

    void SetAudioBytes(byte[] track)
    {
        // Zero means that the length isn't known yet. An old length would let the loop in
        // SetAudioData end before the engine has read the new track.
        songLengthInSeconds = 0;
        RestartRoutine(SetAudioData(track));
    }

    IEnumerator SetAudioData(byte[] track)
    {
        // The engine needs the metre from the score, so the track waits for it, for one frame at
        // the least.
        do
            yield return null;
        while (!xmlLoadReady);

        // The engine is given a path and not the bytes, so nothing can play unless this write
        // succeeds.
        if (!AtomicFile.TryWrite(decreptedPath, track))
        {
            files.GiveUp("The track could not be stored.");
            yield break;
        }
        var score = Score!;
        PeluAU.SetData_Path(decreptedPath, new Metre(score.per_minute, score.beats, score.beatType), OnPlaybackStatuschanged);
        audioInit = true;

        // The percentage creeps on while the engine reads the track.
        var originProgress = mp3DownloadProgress;
        for (var progressCount = 0; songLengthInSeconds <= 0 || progressCount < HandOffFrames;)
        {
            progressCount = Math.Min(progressCount + 1, HandOffFrames);
            // Dividing by one more than the cap keeps the share below 1 until the clip is ready:
            // from 0.5, the first frame gives 0.55 and the ninth and later ones 0.95.
            mp3DownloadProgress = float.Lerp(originProgress, 1, progressCount / (HandOffFrames + 1f));
            songLengthInSeconds = PeluAU.GetDuration();
            yield return null;
        }

        AppLog.Info($"Track of {songLengthInSeconds} s, score of {score.LengthSeconds} s at {score.per_minute} bpm");
        mp3ClipReady = true;
        mp3DownloadProgress = 1;
        foreach (var clip in guidesVideo)
            practiceProccessSliderC.CreateVideoWidth(clip.startAt, clip.endAt);
    }

    void OnPlaybackStatuschanged(SongStatus status)
    {
        if (status == SongStatus.Ended && isInit)
        {
            state = E_States.Ending;
        }
        else if (status == SongStatus.Failed)
        {
            // Stopped first, or the loop would go on asking the engine for the length of the
            // failed track.
            StopRoutine(nameof(SetAudioData));
            files.ReplaceTrack();
        }
    }

    void OnDownloading()
    {
        // The weights add up to 1: a loaded score and half a track show 0.1 + 0.45 = 0.55.
        loadingImage.SetPercent(xmlDownloadProgress * XML_WEIGHT + mp3DownloadProgress * MP3_WEIGHT);
        if (xmlLoadReady && mp3ClipReady && !isInit)
            InitAndPlaySong();
        loadingImage.CheckReady();
        if (!isInit || loadingImage.Node.Active)
            return;
        CloseLoadingLog();
        state = E_States.Initializing;
    }

    void ForgetLessonFiles()
    {
        (songLengthInSeconds, xmlDownloadProgress, mp3DownloadProgress) = (0, 0, 0);
        xmlLoadReady = mp3ClipReady = false;
        loadingImage.OnClear();
        StopRoutine(nameof(SetAudioData));
        if (audioInit)
            PeluAU.EndExercise();
        audioInit = false;
    }
}
