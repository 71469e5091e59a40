namespace Vesk.Hearing;

/// <summary>All the peaks in a stretch of sound, with the totals that a series is measured against.</summary>
readonly ref struct Peaks
{
    public Peaks(ReadOnlySpan<Peak> all)
    {
        All = all;
        Loud = MeanOfStrongest(all);
        foreach (var peak in all)
        {
            Strongest = peak.Fresh > Strongest.Fresh ? peak : Strongest;
            FreshPower += Dsp.Square(peak.Fresh);
        }
    }

    /// <summary>Lowest first.</summary>
    public ReadOnlySpan<Peak> All { get; }

    public Peak Strongest { get; }

    public double FreshPower { get; }

    /// <summary>The fresh amplitude of the few strongest. One alone is no measure: the body may lift it by 20 dB.</summary>
    public double Loud { get; }

    public double ProminenceOfLowest(int count)
    {
        var sum = 0.0;
        foreach (var peak in All[..count])
            sum += peak.Prominence;
        return sum;
    }

    /// <param name="next">The index at which the search begins, and at which the one for a higher peak can go on.</param>
    public Peak StrongestNear(ref int next, double hertz, double reach)
    {
        var found = default(Peak);
        for (; next < All.Length && All[next].Hertz < hertz + reach; next++)
        {
            if (All[next].Hertz > hertz - reach && All[next].Fresh > found.Fresh)
                found = All[next];
        }
        return found;
    }

    static double MeanOfStrongest(ReadOnlySpan<Peak> peaks)
    {
        const int Few = 5;

        // Loudest first. The library's sort would allocate when it is first used.
        Span<double> levels = stackalloc double[Math.Min(Few, peaks.Length)];
        foreach (var peak in peaks)
        {
            var passed = peak.Fresh;
            foreach (ref var level in levels)
                (level, passed) = (Math.Max(level, passed), Math.Min(level, passed));
        }
        var mean = 1.0;
        foreach (var level in levels)
            mean *= Math.Pow(level, 1.0 / levels.Length);
        return mean;
    }
}
