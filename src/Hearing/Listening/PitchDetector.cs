/*
 * Turns a block of samples into one TunerReading. Detect takes the spectrum's peaks from the
 * PeakFinder, guesses fundamentals by dividing the stronger peaks by small whole numbers, and has
 * Follow gather the peaks that fit each guess into a Series. The best-scoring Series gives the
 * pitch, which is reported only if it holds enough of the sound.
 */
namespace Vesk.Hearing;

/// <summary>
/// Finds the pitch of one string or voice: the series of partials that explains most of the spectrum's peaks with the fewest
/// gaps. The pitch is then read from its lowest strong partials, because stiffness makes the higher ones sharp.
/// </summary>
sealed class PitchDetector(int length)
{
    const double HighestHertz = 1400;
    const int MostPartials = 32;
    /// <summary>
    /// A strong peak is tried as partial 1 to 6, so a weak or missing fundamental can still be
    /// found: 330 Hz as a third partial suggests 110 Hz.
    /// </summary>
    const int DividedBy = 6;
    const double Quietest = 1e-5;
    const double LeastShare = 0.6;
    const double LeastShareOfVolume = 0.1;
    const double Leniency = 0.25;

    readonly PeakFinder finder = new(length);

    public int Length => length;

    /// <inheritdoc cref="PeakFinder.Disregard"/>
    public void Disregard(ReadOnlySpan<float> samples) => finder.Disregard(samples);

    /// <param name="favouredMidi">What was sounding a moment ago; it wins when the octave is in doubt.</param>
    public TunerReading Detect(ReadOnlySpan<float> samples, float favouredMidi = 0)
    {
        var volume = Dsp.Rms(samples);
        if (volume < Quietest)
            return new TunerReading(0, 0, volume);
        var peaks = finder.Find(samples);

        double strongest = 0, totalWeight = 0, totalPower = 0;
        foreach (var peak in peaks)
        {
            strongest = Math.Max(strongest, peak.Amplitude);
            totalWeight += peak.Weight;
            totalPower += peak.NewPower;
        }

        var (best, bestScore) = (default(Series), 0.0);
        foreach (var peak in peaks)
            for (var partial = 1; partial <= DividedBy && peak.Amplitude > 0.25 * strongest; partial++)
            {
                if (peak.Hertz / partial is < PeakFinder.LowestHertz or > HighestHertz)
                    continue;
                var series = Follow(peaks, peak.Hertz / partial, strongest);
                var favoured = Math.Abs(Pitch.ToMidi(series.Hertz) - favouredMidi) < 0.5;
                // Fill counts against guesses that are too low. If 200 Hz is taken for 100 Hz,
                // only even partials are there: after four, (1/3 + 1/5) / (1/2 + 1/3 + 1/4 + 1/5)
                // = 0.42.
                var score = series.Weight / totalWeight * Math.Pow(series.Fill, 0.6) * (favoured ? 1.25 : 1);
                if (score > bestScore)
                    (best, bestScore) = (series, score);
            }

        // Without peaks the score stays 0, and the test avoids 0 / 0.
        var share = bestScore == 0 ? 0 : best.NewPower / totalPower;
        var goesOn = share > 0 && Math.Abs(Pitch.ToMidi(best.Hertz) - favouredMidi) < 0.5;
        var demand = goesOn ? Leniency : 1;
        // For a pitch that goes on, the limits fall from 0.6 to 0.15 and from 0.1 to 0.025.
        var isClear = share > demand * LeastShare && best.Power / 2 > demand * LeastShareOfVolume * volume * volume;
        return new TunerReading(isClear ? (float)Pitch.ToMidi(best.Hertz) : 0, (float)(10 * share), volume);
    }

    static Series Follow(ReadOnlySpan<Peak> peaks, double hertz, double strongest)
    {
        double weight = 0, power = 0, newPower = 0, present = 0, possible = 0, fill = 0, pitchSum = 0, pitchWeight = 0;
        var next = 0;
        for (var partial = 1; partial <= MostPartials; partial++)
        {
            // The cap keeps the windows of neighbouring partials apart. At 100 Hz the reach is 3.2
            // Hz for the first partial and 20 Hz from the fifteenth on.
            var reach = Math.Min(0.2 * hertz, 2 + 0.012 * partial * hertz);
            var found = default(Peak);
            // The index only moves forward, so the peaks must come in ascending frequency, and
            // none serves two partials.
            for (; next < peaks.Length && peaks[next].Hertz < partial * hertz + reach; next++)
                if (peaks[next].Hertz > partial * hertz - reach && peaks[next].Amplitude > found.Amplitude)
                    found = peaks[next];
            possible += 1.0 / (partial + 1);
            if (found.Amplitude == 0)
                continue;

            present += Math.Min(1, Math.Sqrt(found.Amplitude / strongest / 0.05)) / (partial + 1);
            weight += found.Weight;
            power += found.Amplitude * found.Amplitude;
            newPower += found.NewPower;
            // Gaps above the last strong partial leave the fill as it was.
            fill = found.Amplitude > 0.03 * strongest || fill == 0 ? present / possible : fill;
            var say = found.Amplitude * found.Amplitude / (partial * partial);
            pitchSum += say * found.Hertz / partial;
            pitchWeight += say;
            // A running weighted mean, so that the next windows follow what was found; the first
            // partial found replaces the guess entirely.
            hertz = double.Lerp(hertz, found.Hertz / partial, found.Weight / weight);
        }
        return new Series(pitchWeight > 0 ? pitchSum / pitchWeight : hertz, weight, power, newPower, fill);
    }

    /// <param name="Fill">The share of its partials, up to the last strong one, that are there.</param>
    readonly record struct Series(double Hertz, double Weight, double Power, double NewPower, double Fill);
}
