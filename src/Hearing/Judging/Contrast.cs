using System.Numerics;

namespace Vesk.Hearing;

/// <summary>Compares the spectrum just after a frame with one before it, at one length of window.</summary>
/// <remarks>Echo that may be left is added to both sides, so that it can never look like a rise.</remarks>
sealed class Contrast
{
    public const float Floor = 1e-11f;

    const int Lead = 96;
    const int Kept = 32;
    const float LowestHertz = 65;

    readonly Listener listener;
    readonly Sides[] kept;
    readonly int coarseness;

    public Contrast(Listener listener, int length, int size, double taper = 1)
        : this(listener, Of(listener.Clean, length, size, taper), Of(listener.Removed, length, size, taper),
            framesBack: length / Listener.Hop + 2)
    {
    }

    Contrast(Listener listener, Spectrogram heard, Spectrogram removed, int framesBack)
    {
        this.listener = listener;
        Heard = heard;
        Removed = removed;
        FramesBack = framesBack;
        coarseness = (int)MathF.Round(1 / (Target.ExplainedStep * heard.BinsPerHertz));
        kept = [.. Enumerable.Range(0, Kept).Select(_ => new Sides(heard.Bins, Target.ExplainedSteps / coarseness))];
    }

    public Spectrogram Heard { get; }

    public Spectrogram Removed { get; }

    /// <summary>How many frames earlier the other window lies; it ends before an attack.</summary>
    public int FramesBack { get; }

    public Sides this[long frame]
    {
        get
        {
            var sides = kept[frame & (Kept - 1)];
            if (sides.Frame != frame)
                Fill(sides, frame);
            return sides;
        }
    }

    public static float Read(float[] spectrum, float bin)
    {
        bin = float.MinNative(bin, spectrum.Length - 1.01f);
        var lower = float.ConvertToIntegerNative<int>(bin);
        return spectrum[lower] + (spectrum[lower + 1] - spectrum[lower]) * (bin - lower);
    }

    /// <summary>The same spectra, compared with one still earlier.</summary>
    public Contrast FurtherBack(int frames) => new(listener, Heard, Removed, FramesBack + frames);

    /// <summary>The share of a frame's power that was not there before it.</summary>
    public float Novelty(long frame) => this[frame].NewPower / this[frame].Power;

    /// <summary>
    /// The power that the sound before does not account for. A string that rings on keeps its phase; struck again it loses
    /// it, even when it gets no louder.
    /// </summary>
    public float Surprise(long frame, int bin)
    {
        var before = Heard[frame - FramesBack][bin];
        var turn = before * Complex.Conjugate(Heard[frame - FramesBack - FramesBack / 3][bin]);
        turn /= Math.Sqrt(Dsp.Power(turn)) + 1e-30;
        return (float)Dsp.Power(Heard[frame][bin] - before * turn * turn * turn) + Floor;
    }

    /// <summary>Whether any of a note's first partials has become louder, without which no string has been struck.</summary>
    public bool Rises(long frame, Target target, float tuning)
    {
        const int FirstPartials = 4;
        const float LeastRise = 1.3f;

        var sides = this[frame];
        foreach (var hertz in target.Places.AsSpan(0, FirstPartials))
        {
            var bin = Heard.Nearest(hertz * tuning);
            if (sides.After[bin] > LeastRise * sides.Before[bin])
                return true;
        }
        return false;
    }

    /// <summary>Writes 5 values: how much is new, and how much of it the chord explains.</summary>
    public void DescribeWhatIsNew(long frame, Target target, ref FeatureWriter features)
    {
        var sides = this[frame];
        float amplitude = 0, power = 0, expected = 0, stray = 0;
        for (var bin = 1; bin < sides.New.Length - 1; bin++)
        {
            var explained = target.Explained[bin * coarseness];
            var fresh = sides.New[bin];
            amplitude += explained * fresh;
            power += explained * fresh * fresh;
            expected += explained;
            if (fresh > stray && explained == 0 && fresh >= sides.New[bin - 1] && fresh >= sides.New[bin + 1])
                stray = fresh;
        }
        features.Add(4 * amplitude / sides.NewAmplitude - 2);
        features.Add(4 * power / sides.NewPower - 2);
        features.Add(2 * expected / sides.New.Length - 1);
        features.AddRatio(sides.NewPower, sides.Power);
        features.AddLevel(stray * stray, sides.NewPower);
    }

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

        float sum = 0, weights = 0;
        foreach (var hertz in target.Places.AsSpan(0, Target.Partials))
        {
            var bin = hertz * tuning * Heard.BinsPerHertz;
            var nearest = Heard.Nearest(hertz * tuning);
            var unfiltered = (float)Dsp.Power(Heard[frame][nearest] + Removed[frame][nearest]);
            var heard = Math.Min(Read(Heard[frame].Power, bin), Cancelling * unfiltered) + Floor;
            var echo = RemovedShare * Read(Removed[frame].Power, bin) + Read(this[frame].Leak, bin) + Floor;
            sum += MathF.Sqrt(heard) * Math.Min(Plenty, heard / echo);
            weights += MathF.Sqrt(heard);
        }
        return sum / weights;
    }

    static Spectrogram Of(SampleRing signal, int length, int size, double taper) =>
        new(signal, length, size, Lead, bins: ((int)(Target.HighestHertz * size / Listener.Rate) / 16 + 1) * 16, taper);

    void Fill(Sides sides, long frame)
    {
        sides.Frame = frame;
        FillLeak(sides, frame);
        Span<Vector<float>> heard = Dsp.Lanes(Heard[frame].Power), earlier = Dsp.Lanes(Heard[frame - FramesBack].Power);
        Span<Vector<float>> after = Dsp.Lanes(sides.After), before = Dsp.Lanes(sides.Before), leak = Dsp.Lanes(sides.Leak);
        for (var i = 0; i < after.Length; i++)
        {
            after[i] = heard[i] + leak[i] + Vector.Create(Floor);
            before[i] = earlier[i] + leak[i] + Vector.Create(Floor);
        }

        var fresh = Dsp.Lanes(sides.New);
        for (var i = 0; i < fresh.Length; i++)
            fresh[i] = Vector.MaxNative(Vector.SquareRoot(after[i]) - Vector.SquareRoot(before[i]), Vector<float>.Zero);
        var lowest = Heard.Nearest(LowestHertz);
        sides.New.AsSpan(..lowest).Clear();
        sides.NewAmplitude = Dsp.Sum(sides.New) + 1e-7f;
        sides.NewPower = Dsp.Dot(sides.New, sides.New) + 1e-14f;
        sides.Power = Dsp.Sum(sides.After.AsSpan(lowest..sides.New.Length));
    }

    void FillLeak(Sides sides, long frame)
    {
        Array.Clear(sides.Leak);
        sides.HasEcho = listener.HasEchoSince(Heard.Start(frame - FramesBack));
        if (!sides.HasEcho)
            return;
        var missed = listener.LeakBefore(Heard.End(frame));
        float[] after = Removed[frame].Power, before = Removed[frame - FramesBack].Power;
        var scale = Listener.LeakBinsPerHertz / Heard.BinsPerHertz;
        for (var bin = 0; bin < after.Length; bin++)
            sides.Leak[bin] = Read(missed, bin * scale) + Listener.RemainingShare * float.MaxNative(after[bin], before[bin]);
    }

    /// <summary>Powers, but for <see cref="New"/>: the rise in amplitude, up to 3 kHz.</summary>
    public sealed class Sides(int bins, int newBins)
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
