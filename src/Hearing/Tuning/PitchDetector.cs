namespace Vesk.Hearing;

/// <summary>Finds the pitch of a string or voice: the series of partials that explains most peaks with the fewest gaps.</summary>
sealed class PitchDetector(int length)
{
    /// <summary>Pitches that differ by less than this share, about half a semitone, are the same note.</summary>
    public const double SameNote = 0.03;

    const double HighestHertz = 1400;
    const int DividedBy = 6;
    const double LeastAgainstStrongest = 0.1;
    const double Favour = 1.05;
    const double Quietest = 1e-5;
    const double LeastShare = 0.6;
    const double LeastShareOfVolume = 0.1;

    readonly PeakFinder finder = new(length);

    public int Length => length;

    public TunerReading Detect(ReadOnlySpan<float> samples)
    {
        var volume = Dsp.Rms(samples);
        var (series, _) = volume < Quietest ? default : Explain(new Peaks(finder.Find(samples)));
        var isClear = series.Share > LeastShare && series.Power / 2 > LeastShareOfVolume * volume * volume;
        return new TunerReading(isClear ? (float)Pitch.ToMidi(series.Hertz) : 0, (float)(10 * series.Share), volume);
    }

    /// <summary>The best series, and how near the best one of another note comes to it, from 0 to 1.</summary>
    /// <param name="lowestHertz">May lie below what <see cref="PeakFinder"/> finds; other partials then tell the pitch.</param>
    /// <param name="favouredHertz">What was sounding a moment ago; it wins when the octave is in doubt.</param>
    public static (Series Series, double Doubt) Explain(
        Peaks peaks, double lowestHertz = PeakFinder.LowestHertz, double favouredHertz = 0)
    {
        var least = LeastAgainstStrongest * peaks.Strongest.Fresh;
        var best = default(Series);
        var bestScore = 0.0;
        var secondScore = 0.0;
        foreach (var peak in peaks.All)
        {
            for (var partial = 1; partial <= DividedBy && peak.Fresh > least; partial++)
            {
                var hertz = peak.Hertz / partial;
                if (hertz < lowestHertz || hertz > HighestHertz)
                    continue;
                var series = Series.Follow(peaks, hertz);
                if (hertz < PeakFinder.LowestHertz && !series.IsOneString)
                    continue;
                var favour = series.IsNear(favouredHertz, SameNote) ? Favour : 1;
                var score = favour * series.Weight * series.Fill;
                if (!series.IsNear(best.Hertz, SameNote))
                    secondScore = Math.Max(secondScore, Math.Min(score, bestScore));
                if (score > bestScore)
                {
                    best = series;
                    bestScore = score;
                }
            }
        }
        return (best, bestScore > 0 ? secondScore / bestScore : 1);
    }
}
