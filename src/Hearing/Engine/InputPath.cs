namespace Vesk.Hearing;

/// <summary>Takes the microphone's sound, lines it up with the output, and hands it to the listener hop by hop.</summary>
sealed class InputPath(IMicrophone microphone, OutputPath output, Timeline timeline)
{
    const int Pause = 1 << 15;
    const int LongestStall = Sound.DeviceRate / 4;
    const int MostBacklog = Sound.DeviceRate / 4;

    readonly float[] buffer = new float[1024];
    readonly float[] hop = new float[Listener.Hop];
    readonly DcBlocker blocker = new();
    readonly Alignment alignment = new();

    public Listener Listener { get; } = new();

    public SampleRing Raw { get; } = new(1 << 17);

    /// <summary>How loud the learner is to be in recordings.</summary>
    public RecordingLevel Level { get; } = new();

    /// <summary>The output frame that left the queue when the microphone's frame 0 was read.</summary>
    public long Offset => alignment.Offset;

    public int RoundTripFrames { get; set; }

    /// <summary>Puts silence after what was heard before a pause, which must not pass for the last moments.</summary>
    public void Resume()
    {
        for (var i = 0; i < Pause; i++)
            Raw.Add(0);
        Realign();
        while (TryHearHop())
            Listener.ForgetRoom();
    }

    public void Realign()
    {
        alignment.Restart((long)Math.Round(output.Leaving) - Raw.Count);
        timeline.MicrophoneShift = Offset - RoundTripFrames;
        Listener.ForgetRoom();
    }

    public void Read()
    {
        var before = Raw.Count;
        var connected = microphone.IsConnected;
        for (int count; connected && Raw.Count - before < MostBacklog && (count = microphone.Read(buffer)) > 0;)
        {
            foreach (var sample in buffer.AsSpan(0, count))
                Raw.Add(blocker.Filter(float.IsFinite(sample) ? Math.Clamp(sample, -4, 4) : 0));
        }

        var missing = (long)output.Leaving - Offset - Raw.Count;
        if (Raw.Count > before && alignment.Observe((long)Math.Round(output.Leaving), Raw.Count))
            Listener.ForgetRoom();
        if (Raw.Count == before && (!connected || missing > LongestStall))
        {
            for (var i = 0; i < Math.Min(missing, 2 * LongestStall); i++)
                Raw.Add(0);
        }
        timeline.MicrophoneShift = Offset - RoundTripFrames;
    }

    public bool TryHearHop()
    {
        if (2 * (Listener.Count + Listener.Hop) + HalfRate.Reach > Raw.Count)
            return false;
        while (Listener.Reference.Count < Listener.ReferenceNeeded)
        {
            var frame = 2 * (Listener.Reference.Count + Listener.ReferenceLead) + timeline.MicrophoneShift;
            Listener.Reference.Add((HalfRate.Decimate(output.Left, frame) + HalfRate.Decimate(output.Right, frame)) / 2);
        }
        for (var i = 0; i < hop.Length; i++)
            hop[i] = HalfRate.Decimate(Raw, 2 * (Listener.Count + i));
        Listener.Hear(hop);
        return true;
    }

    /// <summary>
    /// Adds the last hop to the takes: the microphone without the echo, and the track as the learner heard it then.
    /// </summary>
    public void Record(Recording? run, Recording? film)
    {
        Span<float> instrument = stackalloc float[2 * Listener.Hop];
        var first = 2 * Listener.Count - HalfRate.Reach - instrument.Length;
        HalfRate.Interpolate(Listener.Removed, first, instrument);
        for (var i = 0; i < instrument.Length; i++)
            instrument[i] = Raw[first + i] - instrument[i];
        Level.Hear(Listener.Count / Listener.Hop, instrument);
        foreach (ref var sample in instrument)
            sample *= Level.Gain;
        var sinceNote = first - 2 * Level.LastNote;
        run?.Add(instrument, output, timeline, first + timeline.MicrophoneShift, sinceNote);
        film?.Add(instrument, output, timeline, first + timeline.MicrophoneShift, sinceNote);
    }
}
