namespace Vesk.Hearing;

/// <summary>
/// Brings the learner to the loudness of the band, whatever the microphone. It follows so slowly that loud and soft remain, and
/// only while notes that were asked for are sounding, or the room would swell up in every rest.
/// </summary>
sealed class RecordingLevel
{
    // All tracks are equally loud, so this is a constant: the mean power of notes that sound as loud as the band in a take.
    const float BandPower = 0.0048f;
    const float MostGain = 40;
    const float GainStep = 0.02f;
    const int History = 256;

    // A note is recognised some time after its beginning.
    const int Delay = (int)(0.4 / Listener.FrameSeconds);
    const int NoteHops = (int)(0.25 / Listener.FrameSeconds);
    const int MostAveraged = (int)(10 / Listener.FrameSeconds);

    // In hops, and as a factor of power. A take's first notes tell whether the microphone has been turned up or down.
    const int FirstHops = 4 * NoteHops;
    const float ClearlyOther = 4;

    readonly float[] powers = new float[History];
    readonly bool[] hasNote = new bool[History];
    long examined;
    int averaged;
    float mean;
    int firstHops;
    float firstMean;
    float lastMean;

    /// <summary>The power of the learner's notes in the microphone; 0 while it is unknown.</summary>
    public float Mean
    {
        get => Volatile.Read(ref mean);
        set
        {
            averaged = value > 0 ? MostAveraged : 0;
            mean = value;
            Gain = WantedGain;
            BeginTake();
        }
    }

    public float Gain { get; private set; } = 1;

    /// <summary>The listener's sample at which the last note that was asked for began.</summary>
    public long LastNote { get; private set; } = long.MinValue / 4;

    float WantedGain => mean > 0 ? Math.Min(MathF.Sqrt(BandPower / mean), MostGain) : 1;

    public void AddNote(long sample)
    {
        LastNote = sample;
        var hop = sample / Listener.Hop;
        for (var i = Math.Max(hop, examined + 1); i < Math.Min(hop + NoteHops, examined + History); i++)
            hasNote[i % History] = true;
    }

    /// <param name="hop">Its number since the listener began.</param>
    public void Hear(long hop, ReadOnlySpan<float> instrument)
    {
        powers[hop % History] = Dsp.Dot(instrument, instrument) / instrument.Length;

        // Between two takes nothing is heard.
        if (examined < hop - Delay - 1)
        {
            Array.Clear(hasNote);
            examined = hop - Delay - 1;
            BeginTake();
        }
        Examine(++examined % History);
        Gain += GainStep * (WantedGain - Gain);
    }

    void BeginTake()
    {
        firstHops = 0;
        firstMean = 0;
        lastMean = mean;
    }

    void Examine(long hop)
    {
        if (!hasNote[hop])
            return;
        hasNote[hop] = false;
        averaged = Math.Min(averaged + 1, MostAveraged);
        Volatile.Write(ref mean, mean + (powers[hop] - mean) / averaged);
        if (firstHops == FirstHops)
            return;
        firstMean += (powers[hop] - firstMean) / ++firstHops;
        if (firstHops == FirstHops && lastMean > 0 && (firstMean > ClearlyOther * lastMean || lastMean > ClearlyOther * firstMean))
        {
            averaged = FirstHops;
            Volatile.Write(ref mean, firstMean);
        }
    }
}
