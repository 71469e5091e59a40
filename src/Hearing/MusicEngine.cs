namespace Vesk.Hearing;

/// <summary>Plays a song, keeps its clock, and listens to the learner.</summary>
/// <remarks>
/// <see cref="Pump"/> does the work, on an <see cref="AudioThread"/> or stepped by a <see cref="SteppedRoom"/>. Everything else
/// belongs to one controlling thread, on which <see cref="Dispatch"/> raises all events.
/// </remarks>
public sealed partial class MusicEngine : IDisposable
{
    readonly SoundDevices devices;
    readonly AudioPath audio;
    readonly Queue<Order> unsentOrders = [];
    (bool, bool, string, string) knownDevices;

    public MusicEngine(SoundDevices devices)
    {
        this.devices = devices;
        audio = new AudioPath(devices);
        knownDevices = CurrentDevices;
        SendLatency();
    }

    /// <summary>A device was plugged in, unplugged or replaced.</summary>
    public event Action? DevicesChanged;

    public bool HasSpeaker => devices.Speaker.IsConnected;

    /// <summary>The speaker drowns whatever is played beside it.</summary>
    public bool IsTooLoud => devices.Speaker.IsTooLoud;

    public bool HasMicrophone => devices.Microphone.IsConnected;

    /// <summary>Names the pair of devices, for storing its <see cref="RoundTrip"/>.</summary>
    public string DeviceKey => $"{devices.Speaker.Name}|{devices.Microphone.Name}";

    (bool, bool, string, string) CurrentDevices => (HasSpeaker, HasMicrophone, devices.Speaker.Name, devices.Microphone.Name);

    /// <summary>
    /// Feeds the speaker and hears the microphone; to be called every few milliseconds. Neither allocates nor locks.
    /// </summary>
    public void Pump() => audio.Pump();

    /// <summary>Raises the events for all that has happened since the last call; to be called once a frame.</summary>
    public void Dispatch()
    {
        SendOrders();
        WatchDevices();
        recording?.Encode();
        songRecording?.Encode();
        while (audio.Reports.TryTake(out var report))
            Raise(report);
        WatchLoop();
    }

    /// <summary>Finishes a recording and releases the microphone.</summary>
    public void Dispose()
    {
        Close();
        TunerOn = KeysOn = false;
        StopChord();
        CancelLatencyMeasurement();
        StopRecording();
        StopSongRecording();
    }

    void Order(Action action) => Send(new Order(action));

    void Send(Order order)
    {
        unsentOrders.Enqueue(order);
        SendOrders();
    }

    void SendOrders()
    {
        while (unsentOrders.TryPeek(out var order) && audio.Orders.TryPost(order))
            unsentOrders.Dequeue();
    }

    void WatchDevices()
    {
        if (RoundTrip is null && ReportedRoundTrip != reportedRoundTrip)
            SendLatency();
        if (knownDevices == CurrentDevices)
            return;
        knownDevices = CurrentDevices;
        SendLatency();
        Order(audio.Input.Realign);
        DevicesChanged?.Invoke();
        FailMeasurement();
    }

    void Raise(Report report)
    {
        switch (report.Kind)
        {
            case ReportKind.Ended when report.Number == order && State == PlayState.Playing:
                State = PlayState.Stopped;
                position = Duration;
                Ended?.Invoke();
                break;
            case ReportKind.Judged when report.Source is Question question:
                TakeBack(question);
                break;
            case ReportKind.Tuner when TunerOn:
                TunerRead?.Invoke(report.Reading);
                break;
            case ReportKind.Chord when report.Source == chord:
                ChordRead?.Invoke(new ChordReading((int)report.Number));
                break;
            case ReportKind.Keys when report.Source == keys:
                RaiseKeys(report.Number, report.Reading.Volume);
                break;
            case ReportKind.Latency when report.Source == meter:
                RaiseLatency((int)report.Number);
                break;
        }
    }
}
