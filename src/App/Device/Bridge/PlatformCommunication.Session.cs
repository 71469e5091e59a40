using Vesk.Hearing;

namespace Vesk.App.Device;

// The practice session that scripts hold with the music engine. Times are in seconds.
public sealed partial class PlatformCommunication
{
    Action<float[], int[], int>? lua_onChordResult;
    Action? lua_onStopEvent;
    Action<float>? lua_onProgressUpdate;
    Action<int[], float>? lua_onMIDIKeyUpdate;
    bool inSession;
    Instrument instrument;

    /// <summary>0 in practice, 1 in a performance; the engine hears both alike.</summary>
    public int SessionMode { get; private set; }

    static string RecordingPath => Path.Combine(UConfig.DataFolder, "record.mp3");

    /// <param name="songTime">The length of a session without a song; 0 for no end.</param>
    /// <param name="mp3path">Empty for a session that only listens.</param>
    /// <param name="instrumentType">In musicality the notes are sung; keyboard and guitar report what sounds.</param>
    /// <param name="onChordResult">For each pitch the milliseconds it was late and 1 if it was heard, then the position.</param>
    public void Engo_InitAIPractice(
        float songTime, string? mp3path, Instrument instrumentType, int sessionMode, Action<float[], int[], int>? onChordResult,
        Action? onStopEvent, Action<float>? onProgressUpdate, Action<int[], float>? onMIDIKeyUpdate)
    {
        lua_onChordResult = onChordResult;
        lua_onStopEvent = onStopEvent;
        lua_onProgressUpdate = onProgressUpdate;
        lua_onMIDIKeyUpdate = onMIDIKeyUpdate;
        inSession = true;
        instrument = instrumentType;
        SessionMode = sessionMode;
        if (string.IsNullOrEmpty(mp3path))
            PeluAU.SetSilence(songTime, cs_onStopEvent);
        else
            PeluAU.SetData_Path(mp3path, default, cs_onStopEvent);
        PeluAU.Engine.Listening = instrumentType != Instrument.Null;
        if (instrumentType is Instrument.Keyboard or Instrument.Guitar)
            PeluAU.WatchKeys(cs_onMIDIKeyUpdate);
    }

    public void Engo_EndAIPractice()
    {
        inSession = false;
        MobileBridgeUtils.EndMp3Record();
        PeluAU.EndExercise();
    }

    public void Engo_AIPracticeSetSessionMode(int mode) => SessionMode = mode;

    /// <param name="clearRunners">Other than 0 forgets the open questions.</param>
    public void Engo_AIPracticeSeek(float seek, int clearRunners)
    {
        if (clearRunners != 0)
            PeluAU.Engine.ForgetRequests();
        PeluAU.Seek(seek, keepRequests: true);
    }

    /// <summary>
    /// Plays from the beginning to that second again and again, from then on without the accompaniment; 0 plays on to the end.
    /// </summary>
    public void Engo_AIPracticeSetLoop(float end) => PeluAU.SetLoop(end > 0 ? (0, end, true) : null);

    public void Engo_AIPracticePlay() => PeluAU.Play();

    public void Engo_AIPracticePause() => PeluAU.Stop();

    public void Engo_AIPracticePlayOffRecordOn() => PeluAU.PlayOffRecordOn();

    public void Engo_AIPracticeSetRatio(float ratio) => PeluAU.SetRatio(ratio);

    public void Engo_AIPracticeInitMetronome(float bpm, int beats, int beatsType) =>
        PeluAU.Engine.Metre = new Metre(bpm, beats, beatsType);

    public void Engo_AIPracticeSetMetronomeOn(bool flag) => PeluAU.OpenMetronome(flag);

    public void Engo_AIPracticeSetAccompaniment(bool isOpen) => PeluAU.OpenAccompaniment(isOpen);

    /// <summary>Asks for a chord that may be <paramref name="precision"/> early or late; 0 waits for it without limit.</summary>
    /// <param name="duration">The length of a sung note.</param>
    /// <param name="due">The second of the song; without one, it is due <paramref name="precision"/> from now.</param>
    public void Native_AIPracticeSniffChord(int[] midi, int absIdx, float precision, float duration = 0, float? due = null)
    {
        var request = new NoteRequest(absIdx, midi)
        {
            Time = due,
            Window = precision,
            Duration = duration,
            Sung = instrument == Instrument.Musicality,
            Accompanied = instrument == Instrument.Keyboard,
        };
        PeluAU.TryNotes(request, cs_onChordResult);
    }

    /// <summary>Starts the recording. The notes are judged one by one, so their list is not needed here.</summary>
    public void Engo_PerformanceModeStart(int[] midis, int[] nums, int count) => MobileBridgeUtils.StartMp3Record(RecordingPath);

    public void Engo_PerformanceModeStop(int shouldUpload)
    {
        MobileBridgeUtils.EndMp3Record();
        AIPracticeOnCloseFile(RecordingPath);
    }

    public void AIPracticeOnCloseFile(string fileName) =>
        LuaUtils.CallGlobal("StaffPracticePanel.OnGetRecordingFilePath", fileName);

    // Scripts may call these two; only another platform needs them.
    public void Engo_AIPracticeSetAudioSession(string category) { }

    public void Engo_AIPracticeSetupPeluAu() { }

    void ReportProgress()
    {
        if (inSession && PeluAU.Engine.State != PlayState.Stopped)
            lua_onProgressUpdate?.Invoke(PeluAU.GetElapsedFrames());
    }

    // A song that can't be read stops as well, so that no script waits for it for ever.
    void cs_onStopEvent(SongStatus status) => lua_onStopEvent?.Invoke();

    void cs_onChordResult(Verdict verdict) => lua_onChordResult?.Invoke(
        [.. verdict.Pitches.Select(pitch => pitch.OnsetMs)],
        [.. verdict.Pitches.Select(pitch => pitch.Heard ? 1 : 0)],
        verdict.Slot);

    void cs_onMIDIKeyUpdate(KeyReading reading) => lua_onMIDIKeyUpdate?.Invoke(reading.Keys, reading.Volume);
}
