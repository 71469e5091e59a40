namespace Vesk.Hearing;

/// <summary>All the peaks in a stretch of sound, with the totals that a series is measured against.</summary>
readonly ref struct Peaks
{
    public Peaks(ReadOnlySpan<Peak> all)
    {
        All = all;
        foreach (var peak in all)
        {
            Strongest = peak.Fresh > Strongest.Fresh ? peak : Strongest;
            FreshPower += Dsp.Square(peak.Fresh);
            Prominence += peak.Prominence;
        }
    }

    /// <summary>Lowest first.</summary>
    public ReadOnlySpan<Peak> All { get; }

    public Peak Strongest { get; }

    public double FreshPower { get; }

    public double Prominence { get; }

    /// <param name="next">The index at which the search begins, and at which the one for a higher peak can go on.</param>
    public Peak StrongestNear(ref int next, double hertz, double reach)
    {
        var found = default(Peak);
        for (; next < All.Length && All[next].Hertz < hertz + reach; next++)
            if (All[next].Hertz > hertz - reach && All[next].Fresh > found.Fresh)
                found = All[next];
        return found;
    }
}
