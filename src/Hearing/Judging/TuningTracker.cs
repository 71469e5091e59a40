namespace Vesk.Hearing;

/// <summary>Follows how far the whole instrument is out of tune, from all that is struck near what is asked for.</summary>
/// <remarks>Each pitch has one vote, so that a single sharp or stiff string cannot move all the others.</remarks>
sealed class TuningTracker(Spectra spectra)
{
    const int Remembered = 9;
    const int LeastNotes = 3;
    const float MostCents = 50;
    const float LeastNovelty = 0.3f;

    readonly float[] offsets = new float[Remembered];
    readonly int[] pitches = new int[Remembered];
    int count;

    public bool IsKnown => count >= LeastNotes;

    public void Reset()
    {
        count = 0;
        spectra.Tuning = 1;
    }

    /// <summary>Until enough is known of the whole instrument, each note is heard as it is tuned itself.</summary>
    public void Learn(long frame, Target target)
    {
        var slot = pitches.AsSpan(..Math.Min(count, Remembered)).IndexOf(target.Midi);
        if (spectra.Brief.Novelty(frame) >= LeastNovelty && OffsetOf(target, frame) is { } offset)
        {
            slot = slot >= 0 ? slot : count++ % Remembered;
            (pitches[slot], offsets[slot]) = (target.Midi, offset);
        }
        Span<float> votes = stackalloc float[Math.Min(count, Remembered)];
        offsets.AsSpan(..votes.Length).CopyTo(votes);
        var own = slot >= 0 && Math.Abs(offsets[slot]) < MostCents ? offsets[slot] : 0;
        spectra.Tuning = MathF.Pow(2, Math.Clamp(IsKnown ? Median(votes) : own, -MostCents, MostCents) / 1200);
    }

    static float Median(Span<float> values)
    {
        values.Sort();
        return values[values.Length / 2];
    }

    /// <summary>How many cents a note's new partials lie beside their places; null unless most of them agree.</summary>
    float? OffsetOf(Target target, long frame)
    {
        const float Reach = 1.08f;
        const float LargestOffset = 60;
        const float Agreement = 12;
        const int LeastPartials = 3;
        const float LeastShare = 0.6f;

        var heard = spectra.Brief.Heard;
        float[] after = heard[frame].Power, before = heard[frame - spectra.Brief.FramesBack].Power;
        Span<float> cents = stackalloc float[Target.Partials];
        var found = 0;
        foreach (var hertz in target.Places.AsSpan(..Target.Partials))
        {
            if (hertz is < 400 or > 4500)
                continue;
            var bin = hertz * heard.BinsPerHertz;
            int low = (int)(bin / Reach), high = (int)(bin * Reach) + 1, peak = low;
            for (var other = low; other <= high; other++)
                peak = after[other] > after[peak] ? other : peak;
            if (peak == low || peak == high || after[peak] < 6 * before[peak] + 1e-10f)
                continue;
            var exact = peak + Dsp.PeakOffset(Math.Log(after[peak - 1]), Math.Log(after[peak]), Math.Log(after[peak + 1]));
            cents[found++] = (float)(1200 * Math.Log2(exact / bin));
        }
        if (found < LeastPartials || Median(cents[..found]) is var median && Math.Abs(median) > LargestOffset)
            return null;
        var agreeing = 0;
        foreach (var offset in cents[..found])
            agreeing += Math.Abs(offset - median) < Agreement ? 1 : 0;
        return agreeing >= Math.Max(LeastPartials, LeastShare * found) ? median : null;
    }
}
