namespace Vesk.Hearing;

/// <summary>Tells how likely it is that a note, or any stroke at all, begins at a frame, and exactly where.</summary>
sealed class Ear
{
    /// <summary>Below this answer of one net the next, dearer one is not asked.</summary>
    public const float Hopeless = -6;

    const float LeastProminenceDb = 5;
    const float DoubtPerDb = 1.5f;

    readonly Net glance = Net.Glance;
    readonly Net quick = Net.Quick;
    readonly Net careful = Net.Careful;
    readonly float[] values = new float[Features.CarefulCount];

    public Ear(Listener listener, Timeline timeline)
    {
        (Listener, Timeline) = (listener, timeline);
        Features = new Features(listener);
        Tuning = new TuningTracker(Features);
    }

    public Listener Listener { get; }

    public Timeline Timeline { get; }

    public Features Features { get; }

    public TuningTracker Tuning { get; }

    public PitchDetector Voice { get; } = new(length: 1536);

    public float Quickly(long frame, Target target) => HasChance(frame, target) ? Ask(quick, frame, target) : Curve.Never;

    public float Carefully(long frame, Target target) => HasChance(frame, target) ? Ask(careful, frame, target) : Curve.Never;

    /// <summary>
    /// On the nets' scale, how much a note looks like a remnant of the backing track. The nets have learnt that too, but
    /// only for rooms like those they have met.
    /// </summary>
    public float EchoDoubt(long frame, Target target)
    {
        if (!Listener.HasEchoSince(frame * Listener.Hop))
            return 0;
        var prominenceDb = 10 * MathF.Log10(Features.Brief.Prominence(frame, target, Features.Tuning));
        return DoubtPerDb * Math.Max(0, LeastProminenceDb - prominenceDb);
    }

    /// <summary>
    /// On the nets' scale, how clearly the treble jumps at a frame above what was there and what the speaker adds.
    /// </summary>
    public float Stroke(long frame)
    {
        const int After = 3 * Listener.Hop;
        const int Before = 6 * Listener.Hop;
        const float TrebleHertz = 1000;
        const float LeastRiseDb = 6;

        var start = frame * Listener.Hop;
        var echo = 2 * Listener.LeakPower(start, 8 * Listener.Hop, TrebleHertz) + 0.3f * Treble(Listener.Removed, start, After);
        var rise = Treble(Listener.Clean, start, After) / (Treble(Listener.Clean, start - Before, Before) + echo + 1e-9f);
        return 10 * MathF.Log10(rise + 1e-9f) - LeastRiseDb;
    }

    /// <summary>The sample near a frame at which the treble's steepest rise gets under way; null when it hardly rises.</summary>
    public long? Onset(long frame)
    {
        const int Step = 6;
        const int Width = 48;
        const int StepsBefore = 56;
        const int Steps = 136;
        const int RiseSteps = 16;
        const float LeastRise = 0.7f;
        const float ShareOfRise = 0.4f;

        var first = frame * Listener.Hop - StepsBefore * Step;
        var floor = 0.3f * Treble(Listener.Clean, first - 8 * Width, 8 * Width) + 1e-12f;
        Span<float> level = stackalloc float[Steps];
        for (var step = 0; step < Steps; step++)
            level[step] = MathF.Log(Treble(Listener.Clean, first + step * Step - Width / 2, Width) + floor);

        var (steepest, rise) = (-1, LeastRise);
        for (var step = 0; step + RiseSteps < Steps; step++)
            if (level[step + RiseSteps] - level[step] > rise)
                (steepest, rise) = (step, level[step + RiseSteps] - level[step]);
        if (steepest < 0)
            return null;
        var onset = steepest;
        while (level[onset] < level[steepest] + ShareOfRise * rise)
            onset++;
        return first + onset * Step + Width / 4;
    }

    static float Treble(SampleRing signal, long start, int length) => Dsp.Treble(signal.Slice(start - 1, length + 1));

    bool HasChance(long frame, Target target) => Ask(glance, frame, target) > Hopeless;

    float Ask(Net net, long frame, Target target)
    {
        var inputs = values.AsSpan(0, net.Inputs);
        Features.Describe(frame, target, inputs);
        return net.Run(inputs);
    }
}
