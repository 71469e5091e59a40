/*
 * Loads a lesson's files and reports when the song can be played. Load hands SongFiles a set of
 * callbacks: the score goes to the tablature, the words to the lyric manager, and the track to the
 * SetAudioData routine. That routine waits for the score, because the engine is given the metre
 * along with the track's path. The song counts as ready once the score is read and the engine has
 * reported the track's length.
 */
using System.Collections;
using Vesk.App.Learning;
using Vesk.Hearing;

namespace Vesk.App.Practice;

/// <summary>Turns the lesson's record into a score on the roll, words on the strip and a track in the engine.</summary>
public sealed class SongLoader : SongPart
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

    /// <summary>Score and track can be played; the words may still be missing.</summary>
    public bool IsReady => xmlLoadReady && mp3ClipReady;

    /// <summary>
    /// Runs from 0 to 1 because the weights add up to 1: a finished score and half a track give 0.1
    /// + 0.45 = 0.55.
    /// </summary>
    public float Progress => xmlDownloadProgress * XML_WEIGHT + mp3DownloadProgress * MP3_WEIGHT;

    public void Load(VeskPractice song)
    {
        if (song.tablatureId == "")
            AppLog.Error($"The lesson {song.id} has no tablatureId.");
        files = new SongFiles(this, Song.ReturnBack)
        {
            OnScore = SetScoreText,
            OnTrack = SetAudioBytes,
            OnLyric = words => Song.lyricManager.Init(true, words),
            OnScoreProgress = share => xmlDownloadProgress = share,
            OnTrackProgress = share => mp3DownloadProgress = share,
        };
        files.Load(song);
    }

    /// <summary>The engine lets go of the track.</summary>
    public void Unload()
    {
        StopRoutine(nameof(SetAudioData));
        // The exercise is ended only if SetAudioData got as far as handing the engine a track.
        if (audioInit)
            PeluAU.EndExercise();
        audioInit = false;
    }

    void SetScoreText(string text)
    {
        Song.tablatureVC.LoadSongXml(text);
        // A score from the cache reports no progress, so the share is completed here. If
        // LoadSongXml throws, neither line runs, and the track's routine goes on waiting while
        // SongFiles replaces the score.
        xmlDownloadProgress = 1;
        xmlLoadReady = true;
    }

    void SetAudioBytes(byte[] track)
    {
        // The length must be zero before the routine starts, since a positive value is its sign
        // that the engine has read the new track.
        Song.songLengthInSeconds = 0;
        RestartRoutine(SetAudioData(track));
    }

    IEnumerator SetAudioData(byte[] track)
    {
        do
            yield return null;
        while (!xmlLoadReady);

        if (!files.StorePlainTrack(track))
            yield break;
        var score = Song.Score!;
        var metre = new Metre(score.per_minute, score.beats, score.beatType);
        PeluAU.SetData_Path(LessonFile.decreptedPath, metre, OnPlaybackStatuschanged);
        audioInit = true;

        // The percentage creeps on while the engine reads the track.
        var originProgress = mp3DownloadProgress;
        // Ends only when the length is known and nine frames have passed. Starting from 0, the bar
        // climbs 0.1 a frame and then stays at 0.9 until the engine answers.
        for (var progressCount = 0; Song.songLengthInSeconds <= 0 || progressCount < HandOffFrames;)
        {
            progressCount = Math.Min(progressCount + 1, HandOffFrames);
            mp3DownloadProgress = float.Lerp(originProgress, 1, progressCount / (HandOffFrames + 1f));
            Song.songLengthInSeconds = PeluAU.GetDuration();
            yield return null;
        }

        AppLog.Info($"Track of {Song.songLengthInSeconds} s, score of {score.LengthSeconds} s at {score.per_minute} bpm");
        mp3ClipReady = true;
        mp3DownloadProgress = 1;
        foreach (var clip in Song.guidesVideo)
            Song.practiceProccessSliderC.CreateVideoWidth(clip.startAt, clip.endAt);
    }

    void OnPlaybackStatuschanged(SongStatus status)
    {
        if (status == SongStatus.Ended && Song.isInit)
        {
            Song.GameOver();
        }
        else if (status == SongStatus.Failed)
        {
            // The polling stops first, so that it can't go on waiting for the length of a track
            // that didn't open. A replacement comes in through SetAudioBytes and starts the
            // routine afresh.
            StopRoutine(nameof(SetAudioData));
            files.ReplaceTrack();
        }
    }
}
