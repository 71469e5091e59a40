/*
 * Takes the sheet from its files to a playable state. InitTab starts the loads, whose callbacks
 * fill xmlFile, lyricFile and mp3File, while the routine SetAudioData waits for all three. It then
 * builds the sheet, opens the track, waits for its length and restores the settings last. A
 * missing file, a damaged score or a track that won't open ends in GiveUp.
 */
using System.Collections;
using System.Text;
using Vesk.Hearing;

namespace Vesk.App.Score;

// The lesson's files are in the cache already, since the sheet is opened from the practice screen.
public sealed partial class TablaturePanel
{
    const float LongestLoad = 30;

    /// <summary>
    /// Null means not there yet, which SetAudioData waits on; an empty array counts as arrived.
    /// </summary>
    byte[]? xmlFile, lyricFile, mp3File;
    float songLengthInSeconds;
    bool mp3ClipReady;
    bool hasFailed;

    void InitTab()
    {
        StartTimeStamp = Clock.Now.ToUnixTimeMilliseconds();
        if (practice is not { tablatureId: not "" } song)
        {
            GiveUp("谱子id为空");
            return;
        }
        songName.Value = song.chineseName;
        if (app.resServer != "" && app.isLoadResServer && StoredSettings.GetString("InputFileXml_Mp3", "") is not "" and var name)
            LoadTestFiles(name);
        else
            LoadLessonFiles(song);
        StartRoutine(SetAudioData());
    }

    void LoadLessonFiles(VeskPractice song)
    {
        Load(song.tablatureId, $"{song.tablatureHash}.txt", file => xmlFile = file);
        Load(song.mp3Id, $"{song.mp3Hash}.dat", file => mp3File = file);
        if (string.IsNullOrEmpty(song.lyricId))
            lyricFile = [];
        else
            Load(song.lyricId, $"{song.lyricHash}.txt", file => lyricFile = file);

        void Load(string id, string ending, Action<byte[]> keep)
        {
            // For a name that is refused the field stays null, and SetAudioData gives up at the
            // deadline.
            if (LessonFile.IsPlainName(id + ending))
                new LessonFile(this, id, $"{LessonFile.Folder}/{id}{ending}", keep, _ => { }).Load();
        }
    }

    void LoadTestFiles(string name)
    {
        var (server, cache) = ($"{app.resServer}{name}/", $"{LessonFile.Folder}/TestLoad/");
        var loader = Node.GetOrAdd<PracticeLoadXML_Mp3>();
        if (!LessonFile.IsPlainName(name))
            return;
        (xmlFile, lyricFile) = (AtomicFile.TryReadBytes($"{cache}{name}.xml"), []);
        // The score is fetched only if the cache lacks it, and the callback then reads it back
        // from there.
        if (xmlFile == null)
            StartRoutine(loader.LoadXmlFromServer(server, $"{name}.xml", cache, () => xmlFile = AtomicFile.TryReadBytes($"{cache}{name}.xml")));
        StartRoutine(loader.LoadMp3FromServer(server, $"{name}.mp3", cache, () => mp3File = loader.bytes));
    }

    IEnumerator SetAudioData()
    {
        // Both waits below share this one deadline, so together they take about 30 seconds at
        // most.
        var deadline = Clock.Time + LongestLoad;
        yield return Wait.Until(() => (xmlFile != null && lyricFile != null && mp3File != null) || Clock.Time > deadline);
        // The order matters: the track is written to disk only after the score has proved
        // readable. When the deadline has passed without a score, BuildSheet runs on empty bytes.
        if (BuildSheet() is not { } score || mp3File == null || !AtomicFile.TryWrite(LessonFile.PlainTrack, mp3File))
        {
            GiveUp("The song's files are missing or damaged.");
            yield break;
        }
        PeluAU.SetData_Path(LessonFile.PlainTrack, new Metre(score.per_minute, score.beats, score.beatType), OnPlaybackStatuschanged);
        // The condition also stores the length on each check, and it stays at zero or below until
        // the player knows it. A failure reported by the player ends the wait early.
        yield return Wait.Until(() => (songLengthInSeconds = PeluAU.GetDuration()) > 0 || hasFailed || Clock.Time > deadline);
        if (songLengthInSeconds <= 0)
        {
            GiveUp("The track can't be opened.");
            yield break;
        }
        (mp3ClipReady, practiceDuration) = (true, 0);
        tabView.SetSongLength(songLengthInSeconds);
        ShowSplash(false);
        RestoreSettings(score);
    }

    MusicXML? BuildSheet()
    {
        // Only a ScoreFormatException counts as a damaged score; other exceptions go on to the
        // caller.
        try
        {
            tabView.InitView(MusicXML.Decode(xmlFile ?? []), Encoding.UTF8.GetString(lyricFile ?? []));
            return tabView.musicData;
        }
        catch (ScoreFormatException failure)
        {
            AppLog.Warn(failure.Message);
            return null;
        }
    }

    /// <summary>
    /// Both flags only ever switch on here, so a later status can't wipe out an end or a failure.
    /// </summary>
    void OnPlaybackStatuschanged(SongStatus status)
    {
        isEnd |= status == SongStatus.Ended;
        hasFailed |= status == SongStatus.Failed;
    }

    void GiveUp(string reason)
    {
        AppLog.Error($"The sheet can't be loaded: {reason}");
        ShowSplash(false);
        MessageBox.Instance.Show(true).SetById("990750", "500101", MessageBoxPanel.Style.Blue).SetRightButtonAction(ReturnBack);
    }
}
