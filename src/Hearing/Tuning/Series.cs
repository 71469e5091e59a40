namespace Vesk.Hearing;

/// <summary>The peaks that are the partials of one pitch.</summary>
/// <param name="Weight">That of its peaks, each counting the less the further it lies from its place.</param>
/// <param name="Fill">The share of its partials, up to the last strong one, that are there.</param>
/// <param name="Clearness">The sum of the powers of its partials, each measured in that of the noise around it.</param>
readonly record struct Series(double Hertz, double Weight, double Power, double FreshPower, double Fill, double Clearness)
{
    const int MostPartials = 32;
    const int MeasuredPartials = 12;

    // Against the strongest peak: a partial that counts as fully there, and one that counts as strong.
    const double Present = 0.05;
    const double Strong = 0.03;

    /// <summary>Its share of the fresh power of all the peaks.</summary>
    public double Share { get; init; }

    /// <summary>Climbs from partial to partial, which on a stiff string lie ever further apart.</summary>
    public static Series Follow(ReadOnlySpan<Peak> peaks, double hertz)
    {
        const double Inertia = 0.3;

        var (strongest, allPower) = Survey(peaks);
        Span<(int Number, Peak Peak)> partials = stackalloc (int, Peak)[MeasuredPartials];
        double weight = 0, power = 0, freshPower = 0, clearness = 0, present = 0, possible = 0, fill = 0;
        var (next, count) = (0, 0);
        for (var number = 1; number <= MostPartials && next < peaks.Length; number++)
        {
            var reach = Math.Min(0.2 * hertz, 2 + 0.012 * number * hertz);
            var found = StrongestNear(peaks, ref next, number * hertz, reach);
            possible += 1.0 / (number + 1);
            if (found.Amplitude == 0)
                continue;

            if (number <= MeasuredPartials || count == 0)
                partials[count++] = (number, found);
            var fit = 1 - Square((found.Hertz - number * hertz) / reach);
            weight += fit * found.Weight;
            power += Square(found.Amplitude);
            freshPower += Square(found.Fresh);
            clearness += Square(found.Amplitude / found.Noise);
            present += fit * Math.Min(1, Math.Sqrt(found.Fresh / strongest.Fresh / Present)) / (number + 1);
            fill = found.Fresh > Strong * strongest.Fresh || fill == 0 ? present / possible : fill;
            hertz = double.Lerp(hertz, found.Hertz / number, found.Weight / (weight + Inertia * strongest.Weight));
        }
        return count == 0
            ? default
            : new(Fundamental(partials[..count]), weight, power, freshPower, fill, clearness) { Share = freshPower / allPower };
    }

    public static (Peak Strongest, double FreshPower) Survey(ReadOnlySpan<Peak> peaks)
    {
        var (strongest, power) = (default(Peak), 0.0);
        foreach (var peak in peaks)
            (strongest, power) = (peak.Fresh > strongest.Fresh ? peak : strongest, power + Square(peak.Fresh));
        return (strongest, power);
    }

    public bool IsNear(double hertz, double share) => Math.Abs(Hertz - hertz) < share * Hertz;

    /// <summary>It lies octaves below a note, and its other partials rang before: they are those of another string.</summary>
    public bool AddsOnlyOldTo(Series note) =>
        Hertz < 0.6 * note.Hertz && FreshPower - note.FreshPower < 0.05 * (Power - note.Power);

    static Peak StrongestNear(ReadOnlySpan<Peak> peaks, ref int next, double hertz, double reach)
    {
        var found = default(Peak);
        for (; next < peaks.Length && peaks[next].Hertz < hertz + reach; next++)
            if (peaks[next].Hertz > hertz - reach && peaks[next].Fresh > found.Fresh)
                found = peaks[next];
        return found;
    }

    /// <summary>
    /// Stiffness makes a partial sharp by the square of its number. A line through all of them tells where the first belongs
    /// better than that one itself, which may be soft, or pulled aside by the body, by hum or by another string.
    /// </summary>
    static double Fundamental(ReadOnlySpan<(int Number, Peak Peak)> partials)
    {
        const double Agreement = 0.002;
        const double NoiseHertz = 10_000;
        const double MostStretch = 6e-4;

        // Keeps the line level when there are only a few low partials to draw it through.
        const double Levelling = 50;

        double pitch = 0, stretch = 0;
        for (var round = 0; round < 2; round++)
        {
            double total = 0, sumX = 0, sumY = 0, sumXx = 0, sumXy = 0;
            foreach (var (number, peak) in partials)
            {
                var (x, y) = (number * number - 1.0, peak.Hertz / number);
                var disagreement = round == 0 ? 0 : (y - pitch - stretch * x) / pitch / Agreement;
                var blur = NoiseHertz / peak.Hertz * peak.Noise / peak.Amplitude;
                var say = Math.Sqrt(peak.Fresh) / (1 + Square(disagreement)) / (1 + Square(blur));
                (total, sumX, sumY) = (total + say, sumX + say * x, sumY + say * y);
                (sumXx, sumXy) = (sumXx + say * x * x, sumXy + say * x * y);
            }
            var (meanX, meanY) = (sumX / total, sumY / total);
            var slope = (sumXy / total - meanX * meanY) / (sumXx / total - meanX * meanX + Levelling);
            stretch = Math.Clamp(slope, 0, MostStretch * meanY);
            pitch = meanY - stretch * meanX;
        }
        return pitch;
    }

    static double Square(double value) => value * value;
}
