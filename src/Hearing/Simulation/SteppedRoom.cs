namespace Vesk.Hearing;

/// <summary>
/// An engine with a speaker, a microphone and a player that live in stepped time: fast, and the same in every run.
/// </summary>
public sealed class SteppedRoom
{
    const int StepFrames = 192;

    readonly SampleRing queued = new(1 << 16);
    readonly SampleRing air = new(1 << 16);
    readonly float[] step = new float[StepFrames];
    SongFollower? follower;
    double seconds;
    long taken;
    bool capturing;

    public SteppedRoom()
    {
        var devices = new Devices(this);
        Engine = new MusicEngine(new SoundDevices(devices, devices, devices));
    }

    /// <summary>What leaves the speaker, in mono, piece by piece.</summary>
    public event Action<ReadOnlySpan<float>>? Sounded;

    public MusicEngine Engine { get; }

    public SynthPlayer Player { get; } = new();

    /// <summary>How loud the speaker is in the microphone; 0 for headphones.</summary>
    public float Leak { get; set; }

    /// <summary>Seconds, at most 1, that the speaker takes without telling the engine.</summary>
    public double RoundTrip { get; set; }

    /// <summary>The devices take and deliver this many frames at a time, as real ones do.</summary>
    public int DeviceBlock { get; set; } = 1;

    /// <summary>Frames that the microphone has taken but not yet handed over, as on a busy system.</summary>
    public int Backlog { get; set; }

    public string SpeakerName { get; set; } = "Stepped";

    public bool SpeakerConnected { get; set; } = true;

    public bool SpeakerTooLoud { get; set; }

    public bool MicrophoneConnected { get; set; } = true;

    /// <summary>What comes out beyond full scale is cut off, as in a real one.</summary>
    public float MicrophoneGain { get; set; } = 1;

    /// <summary>The song second that is really heard, whatever latency the engine reckons with.</summary>
    public double HeardPosition => Engine.Position - (RoundTrip - Engine.OutputLatency) * Engine.Speed;

    /// <summary>Plays a recording into the microphone, from now on.</summary>
    public void Play(Sound sound) => Player.Play(sound.ToMicrophone().Samples, 0);

    /// <summary>From now on the player follows the engine's song with these notes, in place of any earlier ones.</summary>
    /// <param name="awaited">The notes that a held song may wait for, if the player leaves some of them out.</param>
    public void PlayAlong(Timbre timbre, IEnumerable<ScoreNote> notes, IEnumerable<ScoreNote>? awaited = null) =>
        follower = new SongFollower(this, timbre, [.. notes.OrderBy(note => note.Time)], [.. awaited ?? notes]);

    /// <summary>Lets time pass. Events wait for <see cref="MusicEngine.Dispatch"/>.</summary>
    public void Advance(double duration)
    {
        seconds += duration;
        Engine.Pump();
        for (long left; (left = (long)Math.Round(seconds * Sound.DeviceRate) - air.Count) > 0;)
        {
            Step(step.AsSpan(0, (int)Math.Min(left, StepFrames)));
            Engine.Pump();
        }
    }

    void Step(Span<float> samples)
    {
        follower?.Step((double)samples.Length / Sound.DeviceRate);
        while (queued.Count < air.Count + samples.Length)
            queued.Add(0);
        var sounding = queued.Slice(air.Count - (long)Math.Round(RoundTrip * Sound.DeviceRate), samples.Length);
        Sounded?.Invoke(sounding);
        for (var i = 0; i < samples.Length; i++)
            samples[i] = Leak * sounding[i];
        Player.AddTo(samples);
        for (var i = 0; i < samples.Length && MicrophoneGain != 1; i++)
            samples[i] = Math.Clamp(MicrophoneGain * samples[i], -1, 1);
        if (!capturing || !MicrophoneConnected)
            taken = air.Count + samples.Length;
        air.Add(samples);
    }

    sealed class Devices(SteppedRoom room) : ISpeaker, IMicrophone, IAudioClock
    {
        string ISpeaker.Name => room.SpeakerName;

        string IMicrophone.Name => "Stepped";

        public double Latency => 0;

        public double Seconds => (double)room.air.Count / Sound.DeviceRate;

        public int FramesAhead => 0;

        public int QueuedFrames =>
            (int)(room.queued.Count - (room.air.Count + room.DeviceBlock - 1) / room.DeviceBlock * room.DeviceBlock);

        bool ISpeaker.IsConnected => room.SpeakerConnected;

        public bool IsTooLoud => room.SpeakerTooLoud;

        bool IMicrophone.IsConnected => room.MicrophoneConnected;

        public void Write(ReadOnlySpan<float> stereo)
        {
            for (var i = 0; i < stereo.Length; i += 2)
                room.queued.Add((stereo[i] + stereo[i + 1]) / 2);
        }

        public void Start() => room.capturing = true;

        public void Stop() => room.capturing = false;

        public int Read(Span<float> mono)
        {
            var ready = room.air.Count / room.DeviceBlock * room.DeviceBlock - room.Backlog;
            var count = (int)Math.Clamp(ready - room.taken, 0, mono.Length);
            room.air.Slice(room.taken, count).CopyTo(mono);
            room.taken += count;
            return count;
        }
    }
}
