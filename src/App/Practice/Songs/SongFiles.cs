using System.Text;
using Vesk.App.Learning;
using Vesk.App.Notation;
using Vesk.Protocol;

namespace Vesk.App.Practice;

/// <summary>Brings a screen the score, the track and the words of a song. A damaged file in the cache is fetched again.</summary>
/// <param name="leave">What the screen does once the learner has been told that the song can't be loaded.</param>
public sealed class SongFiles(VeskElement screen, Action leave)
{
    /// <summary>The stored setting with the folder on the test server that replaces every song.</summary>
    public const string TestFolderKey = "InputFileXml_Mp3";

    LessonFile? scoreFile;
    LessonFile? trackFile;
    LessonFile? lyricFile;

    /// <summary>May throw a <see cref="ScoreFormatException"/>, which counts the file as damaged.</summary>
    public required Action<string> OnScore { get; init; }

    public required Action<byte[]> OnTrack { get; init; }

    /// <summary>May throw a <see cref="FormatException"/>; the song is then played without its words.</summary>
    public required Action<string> OnLyric { get; init; }

    public Action<float>? OnScoreProgress { get; init; }

    public Action<float>? OnTrackProgress { get; init; }

    public bool HasLyric => lyricFile != null;

    public bool HasFailed { get; private set; }

    public void Load(VeskPractice song)
    {
        Directory.CreateDirectory(LessonFile.Folder);
        var folder = StoredSettings.GetString(TestFolderKey);
        if (folder != "" && screen.app is { resServer: not "", isLoadResServer: true })
            LoadTestFiles(folder);
        else
            LoadLessonFiles(song);
    }

    /// <summary>The engine couldn't open the track.</summary>
    public void ReplaceTrack() => Replace(trackFile, "The track can't be opened.");

    /// <summary>
    /// Leaves the plain track where the engine reads it; false when the disk is full, which the learner is told.
    /// </summary>
    public bool StorePlainTrack(byte[] track)
    {
        AtomicFile.TryDelete(LessonFile.decreptedPath);
        if (LessonFile.TryStore(LessonFile.decreptedPath, track))
            return true;
        GiveUp("There is no room for the track.", Disk.NotSavedText);
        return false;
    }

    public void GiveUp(string reason, string textId = LessonFile.UnreadableText)
    {
        HasFailed = true;
        AppLog.Error($"The lesson can't be loaded: {reason}");
        MessageBox.Tell(textId).SetRightButtonAction(leave);
    }

    // Score and track may both fail.
    void Abandon()
    {
        if (!HasFailed && !screen.IsDestroyed)
            leave();
        HasFailed = true;
    }

    void LoadLessonFiles(VeskPractice song)
    {
        var xmlName = $"{song.tablatureId}{song.tablatureHash}.txt";
        var mp3Name = $"{song.mp3Id}{song.mp3Hash}.dat";
        var lyricName = $"{song.lyricId}{song.lyricHash}.txt";
        Logger.Log("net", $"{LessonFile.Folder}: {xmlName} {mp3Name} {lyricName}");
        if (!AreFileNames(xmlName, mp3Name, lyricName))
            return;

        scoreFile = new(screen, song.tablatureId, xmlName, file => TakeScore(() => MusicXML.Decode(file)), OnScoreProgress)
        {
            OnFailure = Abandon,
        };
        trackFile = new(screen, song.mp3Id, mp3Name, OnTrack, OnTrackProgress) { OnFailure = Abandon };
        if (!string.IsNullOrEmpty(song.lyricId))
            lyricFile = new(screen, song.lyricId, lyricName, TakeLyric, share => Logger.Log("lyric", $"{share}"));
        scoreFile.Load();
        trackFile.Load();
        lyricFile?.Load();
    }

    void LoadTestFiles(string folder)
    {
        if (!AreFileNames(folder))
            return;
        var server = $"{screen.app.resServer}{folder}/";
        var cache = $"{LessonFile.Folder}/TestLoad/";
        var xmlName = $"{folder}.xml";
        var mp3Name = $"{folder}.mp3";
        var loader = screen.Node.GetOrAdd<PracticeLoadXML_Mp3>();
        if (AtomicFile.TryReadBytes(cache + xmlName) is { } score)
            TakeScore(() => MusicXML.Decode(score));
        else
            loader.StartRoutine(loader.LoadXmlFromServer(server, xmlName, cache, () => TakeScore(() => loader.textFile)));
        loader.StartRoutine(loader.LoadMp3FromServer(server, mp3Name, cache, () => OnTrack(loader.bytes)));
    }

    bool AreFileNames(params string[] names)
    {
        if (Array.Find(names, name => !LessonFile.IsPlainName(name)) is not { } refused)
            return true;
        GiveUp($"\"{refused}\" is no file name.");
        return false;
    }

    void TakeScore(Func<string> read)
    {
        try
        {
            OnScore(read());
        }
        catch (ScoreFormatException failure)
        {
            Replace(scoreFile, failure.Message);
        }
    }

    void TakeLyric(byte[] file)
    {
        try
        {
            var words = Encoding.UTF8.GetString(file);
            OnLyric(AppConst.IsRegion_HK ? HongKong.Lyrics(words) : words);
        }
        catch (FormatException failure)
        {
            AppLog.Warn($"The lyric can't be read: {failure.Message}");
            lyricFile!.Replace();
        }
    }

    void Replace(LessonFile? file, string reason)
    {
        if (file?.Replace() != true)
            GiveUp(reason);
    }
}
