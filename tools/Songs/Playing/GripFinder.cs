namespace Vesk.Songs;

/// <summary>One way to hold a note or chord, with the first finger at the fret <paramref name="Position"/>.</summary>
public sealed record Grip(Stop[] Stops, int Position, double Cost);

/// <summary>Lists the ways to hold some pitches and how awkward each is.</summary>
/// <param name="isRiff">Double stops are struck, not plucked, so they should lie on neighbouring strings.</param>
public sealed class GripFinder(StringInstrument instrument, bool allStrings, bool isRiff)
{
    public const double PerPosition = 0.25;
    const int HighestPosition = 12;
    const int MostGrips = 60;
    const double Fretted = 0.5;
    const double PerFret = 0.06;
    const double ReachInFirstPosition = 1.2;
    const double Reach = 2;
    const double ReachOverNarrowFrets = 1;
    const int FirstOfNarrowFrets = 8;
    const double ClosingUp = 0.5;
    const double LittleFingerInDoubleStop = 0.6;
    const double Barre = 1;
    const double WiderBarre = 0.2;
    const double FingerJump = 2;
    const double WideSpan = 3;
    const double MelodyOnFourthString = 2;
    const double Impossible = 8;

    readonly Dictionary<string, Grip[]> known = [];

    public StringInstrument Instrument => instrument;

    /// <param name="beats">The pitches of each beat. The lowest of all rings on, the others until the next beat.</param>
    public Grip[] Find(int[][] beats)
    {
        var key = string.Join('|', beats.Select(pitches => string.Join(' ', pitches)));
        if (!known.TryGetValue(key, out var grips))
        {
            int[] all = [.. beats.SelectMany(pitches => pitches).Distinct().Order()];
            known[key] = grips = [.. Layouts(all, []).SelectMany(GripsOf).OrderBy(grip => grip.Cost).Take(MostGrips)];
        }
        return grips;

        IEnumerable<Stop[]> Layouts(int[] pitches, Stop[] placed) => placed.Length == pitches.Length
            ? [placed]
            : Enumerable.Range(1, instrument.Open.Length)
                .Select(number => instrument.At(number, pitches[placed.Length] - instrument.Open[number - 1]))
                .Where(stop => stop.Fret is >= 0 and <= StringInstrument.HighestFret && IsFree(stop, placed, pitches.Length))
                .SelectMany(stop => Layouts(pitches, [.. placed, stop]));

        bool IsFree(Stop stop, Stop[] placed, int count) => instrument.IsUkulele
            ? placed.All(other => other.String != stop.String) && (stop.String < 4 || allStrings || count > 1)
            : placed.All(other => other.String > stop.String || other.String == stop.String && other != placed[0]
                && !beats.Any(pitches => pitches.Contains(stop.Pitch) && pitches.Contains(other.Pitch)));
    }

    IEnumerable<Grip> GripsOf(Stop[] layout)
    {
        var held = layout.Where(stop => stop.Fret > 0).OrderBy(stop => stop.Fret).ThenByDescending(stop => stop.String).ToArray();
        for (var position = 1; position <= HighestPosition; position++)
        {
            if (held.Length > 0 && (position > held[0].Fret || held[^1].Fret > position + 4))
                continue;
            var (fingered, strain) = BestFingers(layout, held, position, []);
            if (strain > Impossible)
                continue;
            var stops = layout.Select(stop => fingered.FirstOrDefault(other => other.Pitch == stop.Pitch, stop));
            var height = PerPosition * (position - 1) * (held.Length > 0 ? 1 : 0.2);
            yield return new Grip([.. stops], position, strain + height + LayoutCost(layout, held));
        }
    }

    double LayoutCost(Stop[] layout, Stop[] held)
    {
        var cost = held.Sum(stop => Fretted + PerFret * stop.Fret);
        if (layout is [var low, var high] && high.Pitch - low.Pitch < 12)
            cost += (isRiff ? 4 : 1) * (Math.Abs(low.String - high.String) - 1);
        if (held.Length > 0 && held[^1].Fret - held[0].Fret > 3)
            cost += WideSpan;

        // The ukulele's fourth string is as high as the second, but a melody doesn't leap there and back.
        if (instrument.IsUkulele && !allStrings && layout.Length > 1 && layout[^1].String == 4)
            cost += MelodyOnFourthString;
        return cost;
    }

    static (Stop[] Stops, double Strain) BestFingers(Stop[] layout, Stop[] held, int position, Stop[] done)
    {
        if (done.Length == held.Length)
            return (done, 0);
        (Stop[] Stops, double Strain) best = ([], double.PositiveInfinity);
        for (var finger = 1; finger <= 4; finger++)
        {
            var stop = held[done.Length] with { Finger = finger };
            var strain = Strain(stop, position) + (finger == 4 && layout.Length == 2 ? LittleFingerInDoubleStop : 0)
                + StrainBeside(done, stop, layout);
            if (strain > Impossible)
                continue;
            var rest = BestFingers(layout, held, position, [.. done, stop]);
            if (strain + rest.Strain < best.Strain)
                best = (rest.Stops, strain + rest.Strain);
        }
        return best;
    }

    static double Strain(Stop stop, int position) => (stop.Fret - position + 1 - stop.Finger) switch
    {
        > 1 => double.PositiveInfinity,
        1 => position == 1 ? ReachInFirstPosition : position < FirstOfNarrowFrets ? Reach : ReachOverNarrowFrets,
        var frets => ClosingUp * -frets,
    };

    static double StrainBeside(Stop[] done, Stop stop, Stop[] layout)
    {
        var jump = done.Any(other => other.String == stop.String && other.Finger == stop.Finger) ? FingerJump : 0;
        if (Array.FindLast(done, other => other.String != stop.String) is not { Finger: > 0 } before)
            return jump;
        if (stop.Finger > before.Finger)
            return stop.Fret - before.Fret > stop.Finger - before.Finger + 1 ? double.PositiveInfinity : jump;
        var coversOpenString = layout.Any(other => other.Fret == 0 && other.String < before.String);
        if (before.Finger != 1 || stop.Fret != before.Fret || coversOpenString)
            return double.PositiveInfinity;
        return done.Count(other => other.Finger == 1) > 1 ? WiderBarre : Barre;
    }
}
