namespace Vesk.Hearing;

/// <summary>Finds a finger a fret off by its partials, which no right string has, once a chord rings steadily.</summary>
sealed class StrayNotes(int[] chord)
{
    const int Length = 4096;
    const int Partials = 6;
    const double Explained = 0.024;
    const double Matching = 0.018;
    const double Audible = 0.015;
    const double LowestReliable = 100;
    const int LeastEvidence = 2;

    // A partial nearer than this many hertz to a right one may be hidden by it.
    const double Hidden = 14;

    // A fundamental this strong against the loudest partial is proof enough.
    const double Loud = 0.2;

    readonly PeakFinder finder = new(Length);
    readonly double[] pitches = [.. chord.Select(midi => Pitch.ToHertz(midi))];
    readonly List<(double Hertz, double Level, bool IsNew)> strays = new(PeakFinder.MostPeaks);

    public void BeginStrum(Listener listener, long sample) =>
        finder.Disregard(listener.Clean.Slice(sample - Length, Length), isBeforeListening: false);

    public void Listen(Listener listener)
    {
        var peaks = finder.Find(listener.Clean.Last(Length));
        var loudest = 0.0;
        foreach (var peak in peaks)
            loudest = Math.Max(loudest, peak.Amplitude);
        strays.Clear();
        foreach (var peak in peaks)
        {
            if (peak.Amplitude > Audible * loudest && !IsExplained(peak.Hertz))
                strays.Add((peak.Hertz, peak.Amplitude / loudest, peak.Amplitude > 2 * peak.Earlier));
        }
    }

    /// <summary>
    /// The lowest partial that could give it away must be there, and so must the lowest odd one, or the others belong to a
    /// higher note.
    /// </summary>
    /// <param name="onlyNew">What rang before the strum does not count.</param>
    public bool Include(Target note, bool onlyNew)
    {
        var (evidence, hasOdd) = (0, false);
        for (var number = 1; number <= Partials; number++)
        {
            var (hertz, isOdd) = (note.Places[number - 1], number % 2 == 1);
            var level = LevelAt(hertz, onlyNew);
            if (level > 0)
                (evidence, hasOdd) = (evidence + (number == 1 && level > Loud ? LeastEvidence : 1), hasOdd || isOdd);
            else if ((evidence == 0 || isOdd && !hasOdd) && hertz > LowestReliable && !IsExplained(hertz, Hidden))
                return false;
        }
        return evidence >= LeastEvidence;
    }

    double LevelAt(double hertz, bool onlyNew)
    {
        foreach (var stray in strays)
        {
            if (Math.Abs(stray.Hertz / hertz - 1) < Matching && (stray.IsNew || !onlyNew))
                return stray.Level;
        }
        return 0;
    }

    bool IsExplained(double hertz, double leastApart = 0)
    {
        foreach (var pitch in pitches)
        {
            if (Math.Abs(Math.IEEERemainder(hertz, pitch)) < Math.Max(leastApart, Explained * hertz))
                return true;
        }
        return false;
    }
}
