using System.Collections;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.App.Notation;

// The lesson's files are mostly in the cache already, since the sheet is opened from the practice screen.
public sealed partial class TablaturePanel
{
    const float LongestLoad = 30;

    SongFiles files = null!;
    string? xmlFile;
    string? lyricFile;
    byte[]? mp3File;
    float songLengthInSeconds;
    bool mp3ClipReady;
    bool hasFailed;

    bool HasAllFiles => xmlFile != null && mp3File != null && (lyricFile != null || !files.HasLyric);

    void InitTab()
    {
        files = new SongFiles(this, ReturnBack)
        {
            OnScore = TakeScore,
            OnTrack = track => mp3File = track,
            OnLyric = words => lyricFile = words,
        };
        if (practice is not { tablatureId: not "" } song)
        {
            GiveUp("谱子id为空");
            return;
        }
        songName.Value = song.chineseName;
        files.Load(song);
        StartRoutine(SetAudioData());
    }

    // Reading it at once lets a damaged file be fetched again.
    void TakeScore(string text)
    {
        _ = new MusicXML(text);
        xmlFile = text;
    }

    IEnumerator SetAudioData()
    {
        var deadline = Clock.Time + LongestLoad;
        yield return Wait.Until(() => HasAllFiles || files.HasFailed || Clock.Time > deadline);
        if (BuildSheet() is not { } score || mp3File == null)
        {
            GiveUp("The song's files are missing or damaged.");
            yield break;
        }
        if (!files.StorePlainTrack(mp3File))
        {
            ShowSplash(false);
            yield break;
        }
        var metre = new Metre(score.per_minute, score.beats, score.beatType);
        PeluAU.SetData_Path(LessonFile.decreptedPath, metre, OnPlaybackStatuschanged);
        yield return Wait.Until(() => (songLengthInSeconds = PeluAU.GetDuration()) > 0 || hasFailed || Clock.Time > deadline);
        if (songLengthInSeconds <= 0)
        {
            GiveUp("The track can't be opened.");
            yield break;
        }
        mp3ClipReady = true;
        tabView.SetSongLength(songLengthInSeconds);
        seekToTime = SongPlace.SheetTime;
        tabView.ShowTime(seekToTime);
        ShowSplash(false);
        RestoreSettings(score);
    }

    MusicXML? BuildSheet()
    {
        try
        {
            tabView.InitView(xmlFile ?? "", lyricFile ?? "");
            return tabView.musicData;
        }
        catch (ScoreFormatException failure)
        {
            AppLog.Warn(failure.Message);
            return null;
        }
    }

    void OnPlaybackStatuschanged(SongStatus status)
    {
        isEnd |= status == SongStatus.Ended;
        hasFailed |= status == SongStatus.Failed;
    }

    void GiveUp(string reason)
    {
        ShowSplash(false);
        if (!files.HasFailed)
            files.GiveUp(reason);
    }
}
