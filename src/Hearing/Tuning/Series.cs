using static Vesk.Hearing.Dsp;

namespace Vesk.Hearing;

/// <summary>The peaks that are the partials of one pitch.</summary>
/// <param name="Weight">That of its peaks, each counting the less the further it lies from its place.</param>
/// <param name="Fill">The share of its partials, up to the last strong one, that are there.</param>
/// <param name="Clearness">The sum of the powers of its partials, each measured in that of the noise around it.</param>
readonly record struct Series(double Hertz, double Weight, double Power, double FreshPower, double Fill, double Clearness)
{
    const int MostPartials = 32;
    const int MeasuredPartials = 16;

    // Against the loud peaks: a partial that counts as fully there, and one that counts as strong.
    const double Present = 0.25;
    const double Strong = 0.05;

    /// <summary>Its share of the fresh power of all the peaks.</summary>
    public double Share { get; init; }

    /// <summary>Its share of the prominence of the peaks, as far up as it was followed.</summary>
    public double Coverage { get; init; }

    /// <summary>It has a partial that the notes of a chord, which may all be partials of one deep string, leave out.</summary>
    public bool IsOneString { get; init; }

    /// <summary>Climbs from partial to partial, which on a stiff string lie ever further apart.</summary>
    public static Series Follow(Peaks peaks, double hertz)
    {
        const double Guessed = 0.003;

        // A resonance of the body pulls a loud low partial aside, which must not lead the climb astray.
        const double PulledHertz = 2;

        var strongest = peaks.Strongest;
        var line = new PartialLine();
        line.Add(1, hertz, Guessed * hertz, expected: hertz);
        Span<(int Number, Peak Peak)> partials = stackalloc (int, Peak)[MeasuredPartials];
        double weight = 0, power = 0, freshPower = 0, prominence = 0, clearness = 0, present = 0, possible = 0, fill = 0;
        var next = 0;
        var count = 0;
        var isOneString = false;

        // The first partial of a slack string lies below all peaks, and so isn't missed.
        for (var number = hertz < PeakFinder.LowestHertz ? 2 : 1; number <= MostPartials && next < peaks.All.Length; number++)
        {
            var place = line.PlaceOf(number);
            var importance = 1.0 / (number + 3);
            var reach = Math.Min(0.2 * hertz, 2 + 0.6 * strongest.Width + 0.009 * place);
            var found = peaks.StrongestNear(ref next, place, reach);
            possible += importance;
            if (found.Amplitude == 0)
                continue;

            if (number <= MeasuredPartials || count == 0)
                partials[count++] = (number, found);
            var fit = 1 - Square((found.Hertz - place) / reach);
            weight += fit * found.Weight;
            power += Square(found.Amplitude);
            freshPower += Square(found.Fresh);
            prominence += found.Prominence;
            clearness += Square(found.Amplitude / found.Noise);
            present += fit * importance * Presence(found, peaks.Loud);
            fill = found.Fresh > Strong * peaks.Loud || fill == 0 ? present / possible : fill;
            isOneString |= number is 7 or 11 or 13 && fit > 0.8 && found.Fresh > Strong * peaks.Loud;
            line.Add(number, found.Hertz, found.Blur(strongest.Amplitude) + PulledHertz, place);
        }
        return count == 0 ? default : new(Refine(line, partials[..count], strongest), weight, power, freshPower, fill, clearness)
        {
            Share = freshPower / peaks.FreshPower,
            Coverage = prominence / peaks.ProminenceOfLowest(next),
            IsOneString = isOneString,
        };
    }

    public bool IsNear(double hertz, double share) => Math.Abs(Hertz - hertz) < share * Hertz;

    /// <summary>It lies octaves below a note, and its other partials rang before: they are those of another string.</summary>
    public bool AddsOnlyOldTo(Series note) =>
        Hertz < 0.6 * note.Hertz && FreshPower - note.FreshPower < 0.05 * (Power - note.Power);

    /// <summary>From 0 to 1. A partial that rang before may belong to another string, and fills its place less well.</summary>
    static double Presence(Peak partial, double loud) =>
        Math.Min(1, Math.Sqrt(partial.Fresh / loud / Present)) * Math.Min(1, 0.7 + 0.45 * partial.Fresh / partial.Amplitude);

    /// <summary>
    /// Draws the line anew, now that it is known which partials lie beside it. Those of a real string disagree by a few cents,
    /// and the ear goes by the loud ones.
    /// </summary>
    static double Refine(PartialLine line, ReadOnlySpan<(int Number, Peak Peak)> partials, Peak strongest)
    {
        const double BySoftness = 0.0007;

        for (var round = 0; round < 2; round++)
        {
            var rough = line;
            line = default;
            foreach (var (number, peak) in partials)
            {
                var blur = peak.Blur(strongest.Amplitude) + BySoftness * peak.Hertz * strongest.Amplitude / peak.Amplitude;
                line.Add(number, peak.Hertz, blur, rough.PlaceOf(number));
            }
        }
        return line.Hertz;
    }
}
