using System.Collections;
using Metre = Vesk.Hearing.Metre;

namespace Vesk.App.Practice;

/// <summary>Metre, tempo and length of a sing exercise.</summary>
public sealed record SingMusicXml(int Beats = 0, int BeatType = 0, int Bpm = 0, int MeasureCount = 0);

/// <summary>Plays the backing track of a sing exercise for its script, and listens meanwhile.</summary>
[Scriptable]
public sealed class SingPanel : ExercisePanel
{
    public PlayStatus state = PlayStatus.Stopped;

    SingMusicXml singMusicXml = new();
    string decryptedPath = "";
    float playTime;
    bool mp3Loaded;

    public enum PlayStatus { Downloading, Initializing, Playing, Pause, Seeking, Ending, Stopped, Empty, CountDown }

    /// <summary>Whether any tone has reached the microphone, right or wrong.</summary>
    public bool HasHeard { get; private set; }

    /// <summary>What most of the missed notes have in common, as the learner is told; null when they have nothing.</summary>
    public string? MissReason => !HasHeard
        ? StrRes.GetText("996640")
        : PeluAU.Engine.MissReason switch
        {
            Vesk.Hearing.MissReason.SungTooLow => StrRes.GetText("996655"),
            Vesk.Hearing.MissReason.SungTooHigh => StrRes.GetText("996656"),
            Vesk.Hearing.MissReason.SungOnOnePitch => StrRes.GetText("996661"),
            Vesk.Hearing.MissReason.Drowned => StrRes.GetText("996662"),
            Vesk.Hearing.MissReason.SungElsewhere => StrRes.GetText("996663"),
            _ => null,
        };

    /// <summary>Whether the reason may be a speaker that is later than the app believes.</summary>
    public bool MayBeLate => HasHeard && PeluAU.Engine.MissReason == Vesk.Hearing.MissReason.SungElsewhere;

    public static SingPanel? instance => Stage.Current.Live<SingPanel>();

    static string sourceFilePath => LessonFile.Folder;

    public override void OnOpen()
    {
        AppLog.Info("SingPanel CS -----");
        // There is one song and one microphone, so an older sing panel has to go.
        foreach (var older in app.canvasManager.mainViews.GetAllBelow<SingPanel>().Where(panel => panel != this))
            app.canvasManager.Discard(older);
        Directory.CreateDirectory(sourceFilePath);
        decryptedPath = Path.Combine(sourceFilePath, "singDecrypted.dat");
        base.OnOpen();
    }

    public void SetMusicXmlData(int beats, int beatType, int bpm, int measureCount)
    {
        singMusicXml = new SingMusicXml(beats, beatType, bpm, measureCount);
        AppLog.Info(singMusicXml.ToString());
    }

    /// <param name="audioDataBytes">Not used: the file must already hold the plain track.</param>
    public void SetAudioBytesForLua(byte[]? audioDataBytes, string path) => SetAudioBytes(audioDataBytes, path);

    public void SetAudioBytes(byte[]? audioDataBytes, string path)
    {
        decryptedPath = path;
        StartRoutine(HandOverTrack());
    }

    public bool Mp3Loaded() => mp3Loaded;

    public void OpenAccompaniment() => PeluAU.OpenAccompaniment(true);

    public void PlayMusic()
    {
        PeluAU.Play();
        state = PlayStatus.Playing;
    }

    public void SeekPlay(float seek)
    {
        PeluAU.SeekPlay(seek);
        state = PlayStatus.Playing;
        playTime = seek;
    }

    public void StopMusic()
    {
        PeluAU.Stop();
        state = PlayStatus.Stopped;
        playTime = 0;
    }

    public void EndExercise() => PeluAU.EndExercise();

    public bool IsEnding() => state == PlayStatus.Ending;

    /// <summary>The playing time as of this frame.</summary>
    public float GetPlayTime() => playTime;

    public float GetReferenceTime() => PeluAU.GetElapsedFrames();

    public void OnPlaying() => playTime = GetReferenceTime();

    protected override void Update()
    {
        if (state == PlayStatus.Playing)
            OnPlaying();
    }

    IEnumerator HandOverTrack()
    {
        yield return null;
        AppLog.Info($"decryptedPath = {decryptedPath}");
        PeluAU.SetData_Path(decryptedPath, new Metre(singMusicXml.Bpm, singMusicXml.Beats, singMusicXml.BeatType), status =>
        {
            if (status == SongStatus.Ended)
                state = PlayStatus.Ending;
        });
        OpenAccompaniment();
        PeluAU.Engine.Listening = true;
        PeluAU.WatchKeys(reading => HasHeard |= reading.Keys.Length > 0);
        mp3Loaded = true;
    }
}
