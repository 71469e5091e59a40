using Vesk.Hearing;
using Track = Vesk.Hearing.Track;

namespace Vesk.App.Device;

public enum SongStatus { Failed = -1, Ended = 1 }

/// <summary>The music engine as screens use it: one song, one tuner and one chord at a time, each with its listener.</summary>
public static class PeluAU
{
    public static MusicEngine Engine => Stage.Current.Get<MusicEngine>();

    /// <summary>The clock's time at which a note of the learner was last heard.</summary>
    public static double LastNote => Link.LastNote;

    static EngineLink Link => Stage.Current.Shared<EngineLink>();

    /// <summary>Ends the open song and reads a file in the background; orders given meanwhile wait for it.</summary>
    public static void SetData_Path(string path, Metre metre, Action<SongStatus>? onStatus) =>
        Link.Open(() => Track.Load(path), metre, onStatus);

    /// <summary>A song without sound; one of no length never ends.</summary>
    public static void SetSilence(double seconds, Action<SongStatus>? onStatus) =>
        Link.Open(() => Track.Silent(seconds), default, onStatus);

    /// <summary>0 until the song is ready.</summary>
    public static float GetDuration() => (float)Engine.Duration;

    /// <summary>The second of the song that is being heard.</summary>
    public static float GetElapsedFrames() => (float)Engine.Position;

    public static void Play() => Link.WhenOpen(Engine.Play);

    public static void Seek(float seconds, bool keepRequests = false) => Link.WhenOpen(() => Engine.Seek(seconds, keepRequests));

    public static void SeekPlay(float seconds)
    {
        Seek(seconds);
        Play();
    }

    /// <summary>Plays that stretch again and again; each time <see cref="SongStatus.Ended"/> asks for a seek to its start.</summary>
    public static void SetLoop((double Start, double End, bool IsSolo)? loop) => Link.WhenOpen(() => Engine.Loop = loop);

    public static void Stop() => Link.WhenOpen(Engine.Stop);

    /// <summary>Stands still in silence, and listens.</summary>
    public static void PlayOffRecordOn() => Link.WhenOpen(Engine.Hold);

    public static void SetRatio(float speed) => Engine.Speed = speed;

    public static void OpenAccompaniment(bool on) => Engine.AccompanimentOn = on;

    public static void OpenMetronome(bool on) => Engine.MetronomeOn = on;

    /// <summary>Drops the song and its open requests, and releases the microphone.</summary>
    public static void EndExercise() => Link.Close();

    /// <summary>Answers once, unless the song is moved or ended first or the request's slot is used again.</summary>
    public static void TryNotes(NoteRequest request, Action<Verdict> onVerdict) => Link.Expect(request, onVerdict);

    public static void InitTuner(Action<TunerReading> onReading)
    {
        Link.OnTuner = onReading;
        Engine.TunerOn = true;
    }

    public static void EndTuner()
    {
        Link.OnTuner = null;
        Engine.TunerOn = false;
    }

    public static void InitChordRec(Action<ChordReading> onReading) => Link.OnChord = onReading;

    public static void InitChordEnd()
    {
        Link.OnChord = null;
        Engine.StopChord();
    }

    /// <summary>Reports the sounding keys until the song is ended.</summary>
    public static void WatchKeys(Action<KeyReading> onKeys)
    {
        Link.OnKeys = onKeys;
        Engine.KeysOn = true;
    }
}
