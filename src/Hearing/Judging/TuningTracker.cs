namespace Vesk.Hearing;

/// <summary>Follows how far the whole instrument is out of tune, from the notes that were right.</summary>
/// <remarks>Each pitch has one vote, so that a single sharp or stiff string cannot move all the others.</remarks>
sealed class TuningTracker(Spectra spectra)
{
    const int Remembered = 15;
    const int LeastNotes = 3;
    const float MostCents = 40;
    const float Reach = 1.03f;

    readonly float[] offsets = new float[Remembered];
    readonly int[] pitches = new int[Remembered];
    int count;

    public void Reset()
    {
        count = 0;
        spectra.Tuning = 1;
    }

    public void Learn(long frame, Target target)
    {
        var heard = spectra.Brief.Heard;
        float[] after = heard[frame].Power, before = heard[frame - spectra.Brief.FramesBack].Power;
        Span<float> cents = stackalloc float[Remembered];
        var found = 0;
        foreach (var hertz in target.Places.AsSpan(1, Target.Partials - 1))
        {
            if (hertz is < 400 or > 3000)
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
        if (found < 2)
            return;

        var known = pitches.AsSpan(..Math.Min(count, Remembered)).IndexOf(target.Midi);
        var slot = known >= 0 ? known : count++ % Remembered;
        (pitches[slot], offsets[slot]) = (target.Midi, Median(cents[..found]));
        offsets.CopyTo(cents);
        var usual = Math.Clamp(Median(cents[..Math.Min(count, Remembered)]), -MostCents, MostCents);
        if (count >= LeastNotes)
            spectra.Tuning = MathF.Pow(2, usual / 1200);
    }

    static float Median(Span<float> values)
    {
        values.Sort();
        return values[values.Length / 2];
    }
}
