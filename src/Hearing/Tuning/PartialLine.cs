namespace Vesk.Hearing;

/// <summary>Tells where the partials of a string belong, from those that are known.</summary>
/// <remarks>
/// Stiffness makes a partial sharp by the square of its number. A line through all of them tells where the first belongs better
/// than that one itself, which may be soft, or pulled aside by the body, by hum or by another string.
/// </remarks>
struct PartialLine
{
    const double MostStretch = 6e-4;
    const double Mistrust = 0.3;

    // Keeps the line level when there are only a few blurred partials to draw it through.
    const double LikelyStretch = 5e-4;

    double total, sumX, sumY, sumXx, sumXy, stretch;

    public double Hertz { get; private set; }

    public readonly double PlaceOf(int number) => number * (Hertz + stretch * (number * number - 1));

    /// <param name="blur">The hertz by which the partial may be off.</param>
    /// <param name="expected">Where it was looked for. The further it lies from there, the less say it has.</param>
    public void Add(int number, double hertz, double blur, double expected)
    {
        var (x, y) = (number * number - 1.0, hertz / number);
        var say = number * number / (Dsp.Square(blur) + Mistrust * Dsp.Square(hertz - expected));
        total += say;
        sumX += say * x;
        sumY += say * y;
        sumXx += say * x * x;
        sumXy += say * x * y;
        var (meanX, meanY) = (sumX / total, sumY / total);
        var slope = (sumXy - meanX * sumY) / (sumXx - meanX * sumX + 1 / Dsp.Square(LikelyStretch * meanY));
        stretch = Math.Clamp(slope, 0, MostStretch * meanY);
        Hertz = meanY - stretch * meanX;
    }
}
