/*
 * Turns one instrument into another: habits are drawn once for the whole instrument, then each
 * kept sample is bent in pitch, comb-filtered with a softer attack, equalised, levelled, and given
 * a thump and a scrape. Settling and Replucked return new arrays, so the later steps, which write
 * in place, leave the given instrument's samples as they were. Lead is taken as the index where
 * the pluck begins.
 */
namespace Vesk.Hear;

/// <summary>Makes another instrument of one, with the habits of real strings that sound fonts have been cleaned of.</summary>
static class Variations
{
    const int Rate = Listener.Rate;
    const int Lead = Instrument.Lead;

    /// <summary>Fewer samples stretched further, each plucked a little differently.</summary>
    public static Instrument Vary(this Instrument instrument, Random random)
    {
        var every = random.OneOf(1, 2, 2, 4);
        var first = random.Next(4);
        var place = random.Between(0.1, 0.5);
        var depth = (float)random.Between(-0.9, 0.9);
        var darkness = random.OneOf(0, 0, 0.6f, 0.9f);
        var rise = random.OneOf(1f, 1, 1, 100, 100, 250, 250, 500);
        var sharpness = random.OneOf(0, 0, 15, 35);
        var thumpDb = random.OneOf(-60, -16, -6);
        var scrapeDb = random.OneOf(-60, -22, -10);
        // Sets under 16 samples stay whole. Otherwise, with every 4 and first 1, samples 3, 7, 11
        // and so on are kept.
        var kept = instrument.Samples.Where((_, index) => instrument.Samples.Count < 16 || (index + first) % every == 0);
        return instrument with { Samples = [.. kept.Select(sample => sample with { Values = Vary(sample) })] };

        float[] Vary(Instrument.Sample sample)
        {
            var hertz = Pitch.ToHertz(sample.Midi);
            var values = Settling(sample.Values, random.Between(0, sharpness));
            // The delay is a share of the note's period, so the same partials suffer at any pitch:
            // at half a period and depth 0.9, even ones shrink to a tenth and odd ones nearly
            // double.
            values = Replucked(values, (int)(place * random.Between(0.8, 1.2) * Rate / hertz), depth, darkness, rise);
            Acoustics.Equalise(values, hertz * random.OneOf(1, 1, 2, 3), random.Gain(-14, 8));
            // Comes after the filters, which change the loudness, and before thump and scrape, so
            // that their decibels count from the same level in each sample.
            Acoustics.Scale(values, 0.2f / (Dsp.Rms(values.AsSpan(0, Math.Min(values.Length, Rate / 5))) + 1e-9f));
            AddThump(values, thumpDb, random);
            Acoustics.Mix(values, Acoustics.Knock(random), 0.1f * random.Gain(scrapeDb - 15, scrapeDb), Lead);
            return values;
        }
    }

    /// <summary>A string struck hard begins some cents sharp.</summary>
    static float[] Settling(float[] values, double cents)
    {
        const double Seconds = 0.07;

        var settled = new float[values.Length];
        var place = 1.0;
        var excess = Math.Pow(2, cents / 1200) - 1;
        // The reading place runs ahead of i by a shrinking excess: 15 cents begin 0.87% too fast
        // and end some 0.6 ms ahead. The last few values stay zero.
        for (var i = 1; i < settled.Length && place < values.Length - 3; i++, place += 1 + excess)
        {
            settled[i] = Instrument.Cubic(values, place);
            excess *= 1 - 1 / (Seconds * Rate);
        }
        return settled;
    }

    /// <summary>Plucked at another place, perhaps darker and with a softer finger.</summary>
    static float[] Replucked(float[] values, int delay, float depth, float darkness, float rise)
    {
        var replucked = new float[values.Length];
        var smooth = 0f;
        for (var i = 0; i < values.Length; i++)
        {
            smooth = darkness * smooth + values[i] - (i < delay ? 0 : depth * values[i - delay]);
            // The gain is 0.3 up to Lead and reaches 1 after 0.7 * rise samples, so after 70 for a
            // rise of 100.
            replucked[i] = smooth * Math.Clamp((i - Lead) / rise + 0.3f, 0.3f, 1);
        }
        return replucked;
    }

    /// <summary>A pluck also knocks on the body, whose low modes ring for a moment whatever the note.</summary>
    static void AddThump(float[] values, double loudestDb, Random random)
    {
        foreach (var hertz in new[] { random.Between(90, 125), random.Between(170, 280), random.Between(300, 500) })
        {
            var gain = random.Gain(loudestDb - 25, loudestDb);
            var seconds = random.Between(0.01, 0.07);
            // After four time constants less than 2% of the mode is left, so it can stop there.
            for (var i = 0; i < Math.Min(4 * seconds * Rate, values.Length - Lead); i++)
                values[Lead + i] += gain * (float)(Math.Exp(-i / (seconds * Rate)) * Math.Sin(Math.Tau * hertz * i / Rate));
        }
    }
}
