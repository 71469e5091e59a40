/*
 * Builds a synthetic guitar or ukulele from a seed. Make draws its character once, as a
 * PluckedString model or a loop of delayed noise, and the returned function renders each pitch
 * with it. That function goes on drawing from the same Random, so the pitches must be rendered in
 * a fixed order for a seed to give the same instrument again.
 */
namespace Vesk.Hear;

/// <summary>Instruments that never existed, so that the nets meet more kinds of string than there are samples of.</summary>
static class MadeStrings
{
    const double Seconds = (double)Instrument.Length / Listener.Rate;

    public static Instrument Make(int seed)
    {
        var random = new Random(seed);
        var family = random.OneOf(Family.Guitar, Family.Guitar, Family.Guitar, Family.Ukulele);
        var render = random.Sometimes(0.7) ? Partials(random) : Waveguide(random);
        // Pitches 37 to 88 in steps of 3, rendered when the list is built below.
        var samples = Enumerable.Range(0, 18).Select(step => 37 + 3 * step).Select(midi => Instrument.Cut(midi, render(midi))!);
        return new Instrument($"made:{seed}", family, [.. samples]);
    }

    static Func<int, float[]> Partials(Random random)
    {
        (double, double)[] body =
        [
            (random.Between(90, 130), random.Between(0, 3)), (random.Between(180, 280), random.Between(0, 5)),
            (random.Between(350, 900), random.Between(0, 4)), (random.Between(1000, 3000), random.Between(0, 2)),
        ];

        // The darkest stand for harmonics, which are almost pure tones.
        var darkness = random.Sometimes(0.15) ? random.Between(1.8, 3.5) : random.Between(0.2, 1.8);
        var model = new PluckedString(
            random.Between(0.08, 0.4), darkness, random.Between(1, 7), random.Between(0.05, 0.5),
            Math.Pow(10, random.Between(-5.2, -3.6)), random.Between(0, 0.6), body)
        {
            RiseSeconds = random.Between(0.0003, 0.004),
            Split = random.Between(0, 0.002),
        };
        // Only the place of the pick is varied from note to note, between 0.056 and 0.5; the rest
        // of the model belongs to the instrument.
        return midi => (model with { PickPlace = model.PickPlace * random.Between(0.7, 1.25) })
            .Render(midi, Seconds, random.NextDouble(), Listener.Rate, random);
    }

    static Func<int, float[]> Waveguide(Random random)
    {
        // Applied once a period, so it must stay below 1 for the note to die away; high notes fade
        // sooner.
        var loss = random.Between(0.985, 0.998);
        var damping = random.Between(0.1, 0.5);
        var softness = random.Between(0, 0.92);
        return midi =>
        {
            var period = Listener.Rate / Pitch.ToHertz(midi);
            var samples = new float[Instrument.Length];
            var pick = 0.0;
            var mean = 0.0;
            for (var i = 0; i < samples.Length; i++)
            {
                // Noise enters for the first period only, and then the loop feeds on itself.
                pick = softness * pick + (i < period ? random.Noise() : 0);
                // A slow average, subtracted below to keep a constant offset out of the loop.
                mean += 0.01 * (pick - mean);
                // The blend below reads damping samples late on one side and 1 - damping early on
                // the other, which averages to exactly one period and keeps the pitch true.
                var back = i - period + damping;
                // Cubic reads one value before its place, so back - 1 has to be at least 1.
                var returned = back < 2
                    ? 0
                    : double.Lerp(Instrument.Cubic(samples, back), Instrument.Cubic(samples, back - 1), damping);
                samples[i] = (float)(pick - mean + loss * returned);
            }
            return samples;
        };
    }
}
