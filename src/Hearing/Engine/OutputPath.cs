namespace Vesk.Hearing;

/// <summary>Keeps the speaker fed, remembers what it was given, and knows which frame is leaving it.</summary>
sealed class OutputPath
{
    // The echo canceller needs to know this much of what is yet to be heard, and the devices need a little slack.
    const int LeastFramesAhead = 2 * (EchoCanceller.Window + Listener.ReferenceLead + Listener.Hop);
    const int History = 1 << 17;
    const double ClockJump = 0.05;
    const double ClockPull = 0.02;

    readonly ISpeaker speaker;
    readonly IAudioClock clock;
    readonly float[] block = new float[2 * Timeline.BlockFrames];
    double origin;

    public OutputPath(SoundDevices devices, Timeline timeline)
    {
        speaker = devices.Speaker;
        clock = devices.Clock;
        origin = clock.Seconds;
        Player = new Player(timeline);
    }

    public Player Player { get; }

    public SampleRing Left { get; } = new(History);

    public SampleRing Right { get; } = new(History);

    /// <summary>The frame that is leaving the speaker's queue now, free of the device's steps. Readable on any thread.</summary>
    public double Leaving => (clock.Seconds - Volatile.Read(ref origin)) * Sound.DeviceRate;

    public void Pump(LatencyMeter? meter)
    {
        var connected = speaker.IsConnected;
        var played = connected ? Left.Count - speaker.QueuedFrames : Math.Min(Leaving, Left.Count);
        var error = (Leaving - played) / Sound.DeviceRate;
        Volatile.Write(ref origin, origin + (Math.Abs(error) > ClockJump || !connected ? error : error * ClockPull));

        var wanted = Math.Max(played, Leaving) + Math.Max(LeastFramesAhead, speaker.FramesAhead);
        while (Left.Count < wanted)
        {
            Player.RenderBlock(block);
            meter?.AddClicks(Left.Count, block);
            for (var i = 0; i < block.Length; i += 2)
            {
                Left.Add(block[i]);
                Right.Add(block[i + 1]);
            }
            if (connected)
                speaker.Write(block);
        }
    }
}
