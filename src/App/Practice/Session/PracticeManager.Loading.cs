using System.Collections;
using System.Text;
using Vesk.Hearing;

namespace Vesk.App.Practice;

// From the lesson's record to a score on the roll, words on the strip and a track in the engine.
public sealed partial class PracticeManager
{
    const float XML_WEIGHT = 0.1f;
    const float MP3_WEIGHT = 0.9f;
    const int HandOffFrames = 9;
    const string TestFolderKey = "InputFileXml_Mp3";

    bool xmlLoadReady;
    bool mp3ClipReady;
    bool audioInit;
    float xmlDownloadProgress;
    float mp3DownloadProgress;
    LessonFile? scoreFile;
    LessonFile? trackFile;
    LessonFile? lyricFile;

    /// <summary>Null until it is loaded.</summary>
    public MusicXML? Score => tablatureVC.musicData;

    static string sourceFilePath => LessonFile.Folder;

    static string decreptedPath => LessonFile.PlainTrack;

    public void Init()
    {
        if (practice == null)
            return;
        InitOnAwake();
        Directory.CreateDirectory(sourceFilePath);
        state = E_States.Downloading;
        SendLoadingLog();
        if (practice.tablatureId == "")
            AppLog.Error($"The lesson {practice.id} has no tablatureId.");

        if (app.resServer != "" && app.isLoadResServer && StoredSettings.GetString(TestFolderKey, "") is not "" and var folder)
            LoadTestFiles(folder);
        else
            LoadLessonFiles(practice);
    }

    void LoadLessonFiles(VeskPractice song)
    {
        var xmlName = $"{song.tablatureId}{song.tablatureHash}.txt";
        var mp3Name = $"{song.mp3Id}{song.mp3Hash}.dat";
        var lyricName = $"{song.lyricId}{song.lyricHash}.txt";
        Logger.Log("net", $"{sourceFilePath}: {xmlName} {mp3Name} {lyricName}");
        if (!AreFileNames(xmlName, mp3Name, lyricName))
            return;

        scoreFile = new(this, song.tablatureId, $"{sourceFilePath}/{xmlName}", SetScore, share => xmlDownloadProgress = share);
        trackFile = new(this, song.mp3Id, $"{sourceFilePath}/{mp3Name}", SetAudioBytes, share => mp3DownloadProgress = share);
        scoreFile.Load();
        trackFile.Load();
        if (string.IsNullOrEmpty(song.lyricId))
            return;
        lyricFile = new(this, song.lyricId, $"{sourceFilePath}/{lyricName}", SetLyric, share => Logger.Log("lyric", $"{share}"));
        lyricFile.Load();
    }

    void LoadTestFiles(string folder)
    {
        if (!AreFileNames(folder))
            return;
        var (server, cache) = ($"{app.resServer}{folder}/", $"{sourceFilePath}/TestLoad/");
        var (xmlName, mp3Name) = ($"{folder}.xml", $"{folder}.mp3");
        var loader = Node.GetOrAdd<PracticeLoadXML_Mp3>();
        if (AtomicFile.TryReadBytes(cache + xmlName) is { } score)
            SetScore(score);
        else
            StartRoutine(loader.LoadXmlFromServer(server, xmlName, cache, () => SetScoreText(loader.textFile)));
        StartRoutine(loader.LoadMp3FromServer(server, mp3Name, cache, () => SetAudioBytes(loader.bytes)));
    }

    bool AreFileNames(params string[] names)
    {
        if (Array.Find(names, name => !LessonFile.IsPlainName(name)) is not { } refused)
            return true;
        ReportUnreadable($"\"{refused}\" is no file name.");
        return false;
    }

    void SetScore(byte[] file)
    {
        try
        {
            SetScoreText(MusicXML.Decode(file));
        }
        catch (ScoreFormatException failure)
        {
            ReplaceDamaged(scoreFile, failure.Message);
        }
    }

    void SetScoreText(string text)
    {
        tablatureVC.LoadSongXml(text);
        xmlDownloadProgress = 1;
        xmlLoadReady = true;
    }

    // A song can be played without its words.
    void SetLyric(byte[] file)
    {
        try
        {
            lyricManager.Init(true, Encoding.UTF8.GetString(file));
        }
        catch (FormatException failure)
        {
            AppLog.Warn($"The lyric can't be read: {failure.Message}");
            lyricFile!.Replace();
        }
    }

    void SetAudioBytes(byte[] track)
    {
        songLengthInSeconds = 0;
        RestartRoutine(SetAudioData(track));
    }

    IEnumerator SetAudioData(byte[] track)
    {
        do
            yield return null;
        while (!xmlLoadReady);

        if (!AtomicFile.TryWrite(decreptedPath, track))
        {
            ReportUnreadable("The track could not be stored.");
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
            StopRoutine(nameof(SetAudioData));
            ReplaceDamaged(trackFile, "The track can't be opened.");
        }
    }

    void ReplaceDamaged(LessonFile? file, string reason)
    {
        if (file?.Replace() != true)
            ReportUnreadable(reason);
    }

    void ReportUnreadable(string reason)
    {
        AppLog.Error($"The lesson can't be loaded: {reason}");
        MessageBox.Instance.Show(true).SetById("990750", "500101", MessageBoxPanel.Style.Blue).SetRightButtonAction(ReturnBack);
    }

    void OnDownloading()
    {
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
