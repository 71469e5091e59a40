using Vesk.Hearing;
using Track = Vesk.Hearing.Track;

namespace Vesk.App.Device;

/// <summary>Hands the engine's events to whoever uses it now, and holds back orders while a song is being read.</summary>
sealed class EngineLink
{
    readonly Stage stage = Stage.Current;
    readonly MusicEngine engine = PeluAU.Engine;
    readonly Dictionary<int, Action<Verdict>> verdictListeners = new(capacity: 32);
    readonly Queue<Action> heldOrders = [];
    Action<SongStatus>? onStatus;
    Job<Track>? loading;

    public EngineLink()
    {
        engine.Ended += () => Tell(onStatus, SongStatus.Ended);
        engine.TunerRead += reading => Tell(OnTuner, reading);
        engine.ChordRead += reading => Tell(OnChord, reading, reading.Count > 0);
        engine.KeysChanged += reading => Tell(OnKeys, reading, reading.Keys.Length > 0);
        engine.Judged += verdict =>
            Tell(verdictListeners.Remove(verdict.Slot, out var listener) ? listener : null, verdict, verdict.Matched);
    }

    /// <summary>The clock's time at which a note of the learner was last heard.</summary>
    public double LastNote { get; private set; }

    public Action<TunerReading>? OnTuner { get; set; }

    public Action<ChordReading>? OnChord { get; set; }

    public Action<KeyReading>? OnKeys { get; set; }

    public void Open(Func<Track> read, Metre metre, Action<SongStatus>? statusListener)
    {
        Close();
        stage.Shared<LatencyMeasureUtils>().ApplyLearnerPower();
        engine.Metre = metre;
        engine.Speed = 1;
        engine.AccompanimentOn = true;
        engine.MetronomeOn = false;
        onStatus = statusListener;
        loading = stage.Background(read, Opened);
    }

    public void Close()
    {
        loading = null;
        onStatus = null;
        OnKeys = null;
        heldOrders.Clear();
        verdictListeners.Clear();
        engine.KeysOn = false;
        engine.Close();
    }

    public void WhenOpen(Action order)
    {
        if (loading == null)
            order();
        else
            heldOrders.Enqueue(order);
    }

    public void Expect(NoteRequest request, Action<Verdict> onVerdict)
    {
        verdictListeners[request.Slot] = onVerdict;
        if (loading == null)
            engine.Expect(request);
        else
            HoldBack(request with { Pitches = [.. request.Pitches] });
    }

    // Apart from Expect, which would otherwise make the closure for every note.
    void HoldBack(NoteRequest request) => heldOrders.Enqueue(() => engine.Expect(request));

    void Opened(Job<Track> job)
    {
        // Whoever closes a song early may have taken its file away.
        var error = job.Error;
        if (job != loading)
            return;
        loading = null;
        if (error is not null)
        {
            AppLog.Warn($"The song can't be opened: {error.Message}");
            heldOrders.Clear();
            onStatus?.Invoke(SongStatus.Failed);
            return;
        }

        engine.Open(job.Result);
        while (heldOrders.TryDequeue(out var order))
            order();
    }

    // A failing listener must not keep the frame's other reports from theirs.
    void Tell<T>(Action<T>? listener, T report, bool hasNote = false)
    {
        if (hasNote)
            LastNote = stage.Clock.Time;
        try
        {
            listener?.Invoke(report);
        }
        catch (Exception failure)
        {
            stage.Report(failure);
        }
    }
}
