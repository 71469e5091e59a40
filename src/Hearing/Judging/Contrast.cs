using System.Numerics;

namespace Vesk.Hearing;

/// <summary>Compares the spectrum just after a frame with the one just before it, at one length of window.</summary>
/// <remarks>Echo that may be left is added to both sides, so that it can never look like a rise.</remarks>
sealed class Contrast
{
    const int Lead = 96;
    const int Kept = 32;
    const float Floor = 1e-11f;
    const float Neutral = -2.5f;
    const float LowestHertz = 65;

    readonly Listener listener;
    readonly Spectrogram removed;
    readonly Sides[] kept;
    readonly int coarseness;

    public Contrast(Listener listener, int length, int size, double taper = 1)
    {
        this.listener = listener;
        coarseness = (int)MathF.Round(Listener.Rate / Target.ExplainedStep / size);
        FramesBack = length / Listener.Hop + 2;
        var bins = ((int)(Target.HighestHertz * size / Listener.Rate) / 16 + 1) * 16;
        Heard = new Spectrogram(listener.Clean, length, size, Lead, bins, taper);
        removed = new Spectrogram(listener.Removed, length, size, Lead, bins, taper);
        kept = [.. Enumerable.Range(0, Kept).Select(_ => new Sides(bins, Target.ExplainedSteps / coarseness))];
    }

    public static int FeatureCount => 2 * Target.NearPlaces + 3 * Target.Partials + 4;

    public static int WideFeatureCount => 3 * Target.PlaceCount + 2 * Target.Partials;

    public Spectrogram Heard { get; }

    /// <summary>How many frames earlier the window lies that ends before an attack.</summary>
    public int FramesBack { get; }

    /// <summary>Writes <see cref="FeatureCount"/> values, of the places that the chord's other notes leave free.</summary>
    public void Describe(long frame, Target target, float tuning, ref FeatureWriter features)
    {
        var sides = At(frame);
        var scale = tuning * Heard.BinsPerHertz;
        var loudest = Floor;
        for (var place = 0; place < Target.NearPlaces; place++)
            if (Counts(target, place))
                loudest = Math.Max(loudest, Read(sides.After, target.Places[place] * scale));

        for (var place = 0; place < Target.NearPlaces; place++)
        {
            var bin = target.Places[place] * scale;
            var after = Read(sides.After, bin);
            features.Add(Counts(target, place) ? Level(after, loudest) : Neutral);
            features.Add(Counts(target, place) ? Ratio(after, Read(sides.Before, bin)) : 0);
        }
        DescribePartials(frame, target, scale, sides, ref features);
        DescribeWhole(target, sides, ref features);
    }

    /// <summary>Writes <see cref="WideFeatureCount"/> values, of all places. Returns the power of the loudest partial.</summary>
    public float DescribeWidely(long frame, Target target, float tuning, ref FeatureWriter features)
    {
        var sides = At(frame);
        var scale = tuning * Heard.BinsPerHertz;
        var loudest = Floor;
        foreach (var hertz in target.Places.AsSpan(0, Target.Partials))
            loudest = Math.Max(loudest, Read(sides.After, hertz * scale));

        foreach (var hertz in target.Places)
        {
            var (after, before) = (Read(sides.After, hertz * scale), Read(sides.Before, hertz * scale));
            var isHeard = hertz < Target.HighestHertz;
            features.Add(isHeard ? Level(after, loudest) : Neutral);
            features.Add(isHeard ? Ratio(after, before) : 0);
            features.Add(isHeard ? Surprise(frame, Nearest(hertz * scale), sides) : 0);
        }
        foreach (var hertz in target.Places.AsSpan(0, Target.Partials))
        {
            features.Add(Offset(frame, hertz * tuning));
            features.Add(Offset(frame - FramesBack, hertz * tuning));
        }
        return loudest;
    }

    /// <summary>Writes one value for each near place: its level at a later frame against an earlier loudest partial.</summary>
    public void DescribeLevels(long frame, Target target, float tuning, float loudest, ref FeatureWriter features)
    {
        var power = Heard[frame].Power;
        foreach (var hertz in target.Places.AsSpan(0, Target.NearPlaces))
            features.Add(Level(Read(power, hertz * tuning * Heard.BinsPerHertz) + Floor, loudest));
    }

    /// <summary>The share of a frame's power that was not there before it.</summary>
    public float Novelty(long frame) => At(frame).NewPower / At(frame).Power;

    /// <summary>By what factor a note's partials exceed the echo that could be there, the strong ones counting most.</summary>
    /// <remarks>
    /// What the microphone itself lacks is no note: a canceller that has mistaken the learner for its echo adds sound.
    /// </remarks>
    public float Prominence(long frame, Target target, float tuning)
    {
        const float Plenty = 10;
        const float RemovedShare = 0.2f;

        // A real note and a real echo may also cancel each other, by this much.
        const float Cancelling = 4;

        var sides = At(frame);
        float sum = 0, weights = 0;
        foreach (var hertz in target.Places.AsSpan(0, Target.Partials))
        {
            var bin = hertz * tuning * Heard.BinsPerHertz;
            var nearest = Nearest(bin);
            var unfiltered = (float)Dsp.Power(Heard[frame][nearest] + removed[frame][nearest]);
            var heard = Math.Min(Read(Heard[frame].Power, bin), Cancelling * unfiltered) + Floor;
            var echo = RemovedShare * Read(removed[frame].Power, bin) + Read(sides.Leak, bin) + Floor;
            sum += MathF.Sqrt(heard) * Math.Min(Plenty, heard / echo);
            weights += MathF.Sqrt(heard);
        }
        return sum / weights;
    }

    public static float Read(float[] spectrum, float bin)
    {
        bin = Math.Min(bin, spectrum.Length - 1.01f);
        var lower = (int)bin;
        return spectrum[lower] + (spectrum[lower + 1] - spectrum[lower]) * (bin - lower);
    }

    static bool Counts(Target target, int place) =>
        target.Places[place] < Target.HighestHertz && (place < Target.Partials || !target.Shared[place]);

    public static float Level(float power, float loudest) => Math.Clamp(0.3f * MathF.Log(power / loudest), -3, 1) + 1;

    static float Ratio(float one, float other) => Math.Clamp(0.3f * MathF.Log(one / other), -2.5f, 2.5f);

    void DescribePartials(long frame, Target target, float scale, Sides sides, ref FeatureWriter features)
    {
        foreach (var hertz in target.Places.AsSpan(0, Target.Partials))
        {
            var bin = Nearest(hertz * scale);
            features.Add(Surprise(frame, bin, sides));
            features.Add(Ratio(sides.Leak[bin] + 1e-3f * sides.After[bin], sides.After[bin]) + 2);
            features.Add(sides.HasEcho ? EchoRise(frame, bin, sides.After[bin]) : 0);
        }
    }

    int Nearest(float bin) => Math.Min((int)(bin + 0.5f), kept[0].After.Length - 1);

    /// <summary>A string that rings on keeps its phase; struck again it loses it, even when it gets no louder.</summary>
    float Surprise(long frame, int bin, Sides sides)
    {
        var before = Heard[frame - FramesBack][bin];
        var turn = before * Complex.Conjugate(Heard[frame - FramesBack - FramesBack / 3][bin]);
        turn /= Math.Sqrt(Dsp.Power(turn)) + 1e-30;
        var unforeseen = (float)Dsp.Power(Heard[frame][bin] - before * turn * turn * turn);
        return Ratio(unforeseen + Floor, sides.After[bin] + sides.Before[bin]);
    }

    /// <summary>How far from a frequency the tone lies that prevails there: its phase tells that better than any level.</summary>
    float Offset(long frame, float hertz)
    {
        var bin = Nearest(hertz * Heard.BinsPerHertz);
        var turns = (Heard[frame][bin] * Complex.Conjugate(Heard[frame - 1][bin])).Phase / Math.Tau;
        var off = Math.IEEERemainder(turns - hertz * Listener.FrameSeconds, 1) / Listener.FrameSeconds;
        return Math.Clamp((float)off / Math.Clamp(0.04f * hertz, 5, 15), -2, 2);
    }

    float EchoRise(long frame, int bin, float heard) =>
        Ratio(removed[frame].Power[bin] + 0.1f * heard, removed[frame - FramesBack].Power[bin] + 0.1f * heard);

    void DescribeWhole(Target target, Sides sides, ref FeatureWriter features)
    {
        float amplitude = 0, power = 0, expected = 0;
        for (var bin = 0; bin < sides.New.Length; bin++)
        {
            var explained = target.Explained[bin * coarseness];
            amplitude += explained * sides.New[bin];
            power += explained * sides.New[bin] * sides.New[bin];
            expected += explained;
        }
        features.Add(4 * amplitude / sides.NewAmplitude - 2);
        features.Add(4 * power / sides.NewPower - 2);
        features.Add(Ratio(sides.NewPower, sides.Power));
        features.Add(2 * expected / sides.New.Length - 1);
    }

    Sides At(long frame)
    {
        var sides = kept[frame & (Kept - 1)];
        if (sides.Frame == frame)
            return sides;
        sides.Frame = frame;
        FillLeak(frame, sides);
        float[] after = Heard[frame].Power, before = Heard[frame - FramesBack].Power;
        for (var bin = 0; bin < after.Length; bin++)
        {
            sides.After[bin] = after[bin] + sides.Leak[bin] + Floor;
            sides.Before[bin] = before[bin] + sides.Leak[bin] + Floor;
        }

        (sides.NewAmplitude, sides.NewPower, sides.Power) = (1e-7f, 1e-14f, Floor);
        for (var bin = (int)(LowestHertz * Heard.BinsPerHertz); bin < sides.New.Length; bin++)
        {
            var rise = sides.New[bin] = Math.Max(0, MathF.Sqrt(sides.After[bin]) - MathF.Sqrt(sides.Before[bin]));
            sides.NewAmplitude += rise;
            sides.NewPower += rise * rise;
            sides.Power += sides.After[bin];
        }
        return sides;
    }

    void FillLeak(long frame, Sides sides)
    {
        sides.HasEcho = listener.HasEchoSince(Heard.Start(frame - FramesBack));
        if (!sides.HasEcho)
        {
            Array.Clear(sides.Leak);
            return;
        }
        var missed = listener.LeakBefore(Heard.End(frame));
        float[] after = removed[frame].Power, before = removed[frame - FramesBack].Power;
        var scale = Listener.LeakBinsPerHertz / Heard.BinsPerHertz;
        for (var bin = 0; bin < after.Length; bin++)
            sides.Leak[bin] = Read(missed, bin * scale) + Listener.RemainingShare * Math.Max(after[bin], before[bin]);
    }

    sealed class Sides(int bins, int newBins)
    {
        public readonly float[] After = new float[bins];
        public readonly float[] Before = new float[bins];
        public readonly float[] Leak = new float[bins];
        public readonly float[] New = new float[newBins];
        public long Frame = long.MinValue;
        public bool HasEcho;
        public float NewAmplitude;
        public float NewPower;
        public float Power;
    }
}
