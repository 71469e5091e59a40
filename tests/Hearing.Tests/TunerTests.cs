/*
 * Measures how exactly, how soon and how steadily the tuner reads a pitch, given as a MIDI number
 * with a fraction, where 0 means that no pitch was found. The first test listens to the live
 * engine's TunerRead event; the others feed a finished recording to Offline.Tune and look at the
 * readings inside a time window chosen by Between. Tones, Clipped and loops that mix samples in by
 * hand make the hard cases: weak or shifted partials, overdriven input, hum, noise, speech and a
 * second string.
 */
namespace Vesk.Hearing.Tests;

public class TunerTests
{
    [Theory]
    [InlineData(Timbre.Guitar, 28, 0)]
    [InlineData(Timbre.Guitar, 35, 0)]
    [InlineData(Timbre.Guitar, 40, -31)]
    [InlineData(Timbre.Guitar, 55, 4)]
    [InlineData(Timbre.Piano, 45, 0)]
    [InlineData(Timbre.Ukulele, 69, 22)]
    [InlineData(Timbre.Ukulele, 86, 0)]
    public void It_is_right_within_a_cent_fifty_times_a_second_soon_after_the_pluck(Timbre timbre, int midi, double cents)
    {
        var lesson = new Lesson { Engine = { TunerOn = true } };
        var readings = new List<TunerReading>();
        lesson.Engine.TunerRead += readings.Add;
        lesson.Room.Player.Play(timbre, [midi], 2, delay: 0.2, cents);

        lesson.Run(1);

        // One second at fifty readings a second gives 50, with one to spare on either side.
        Assert.InRange(readings.Count, 49, 51);
        Assert.All(readings[..9], reading => Assert.Equal(default, reading));
        // Readings come 20 ms apart and the pluck is at 0.2 s. Index 15 is thus due about 0.12 s
        // after it, and index 17, which lower notes are allowed, about 0.16 s. A tolerance of 0.01
        // semitone is one cent.
        Assert.All(readings[(midi < 60 ? 17 : 15)..], reading => Assert.Equal(midi + cents / 100, reading.Midi, 0.01));
    }

    [Theory]
    [InlineData(45, 50)]
    [InlineData(40, 64)]
    [InlineData(40, 59)]
    [InlineData(57, 45)]
    [InlineData(55, 55)]
    public void It_follows_the_string_struck_last_while_another_rings(int first, int second)
    {
        var readings = Offline.Tune(SynthPlayer.Render(Timbre.Guitar, [new(0, [first], 2), new(0.6, [second], 1.4)]));

        Assert.All(Between(readings, 0.1, 0.55), midi => Assert.Equal(first, midi, 0.01));
        Assert.All(Between(readings, 0.67, 1.5), midi => Assert.Equal(second, midi, 0.02));
        // Both notes end at second 2, since 0.6 + 1.4 = 2, so the tuner must have let go 50 ms
        // later.
        Assert.All(Between(readings, 2.05, 3), midi => Assert.Equal(0, midi));
        // This covers the moments between the windows too, so even a single reading of a wrong
        // octave during the change of strings fails.
        Assert.All(readings, one => Assert.Contains(Math.Round(one.Reading.Midi), new double[] { 0, first, second }));
    }

    [Fact]
    public void A_short_note_does_not_fall_back_to_the_string_that_rings_two_octaves_below()
    {
        var low = SynthPlayer.Render(Timbre.Guitar, [new(0, [45], 2)]);
        // Note 69 is 440 Hz, exactly the fourth partial of the ringing 110 Hz string, so its
        // partials coincide with some of the lower note's.
        var high = new PluckedString(0.3, 2, 1.6, 0.3, 0, 0.1, []).Render(69, 1, 0.5, low.SampleRate, new Random(1));
        for (var i = 0; i < high.Length; i++)
            low.Samples[low.SampleRate * 6 / 10 + i] += 0.4f * high[i];

        Assert.All(Between(Offline.Tune(low), 0.7, 0.9), midi => Assert.Equal(69, midi, 0.1));
    }

    [Theory]
    [InlineData(40, 64, 0.15f)]
    [InlineData(45, 69, 0.2f)]
    [InlineData(40, 59, 0.15f)]
    [InlineData(50, 50, 0.3f)]
    public void A_soft_dull_note_is_read_on_the_partials_of_a_loud_string(int first, int second, float gain)
    {
        // The offset tells the two notes apart: a reading taken from the loud string's own
        // partials would miss by about 0.1 or more, beyond the tolerance of 0.06.
        const double Cents = 12;

        // In the row with equal notes the first one stops at 0.55 s. The entry without notes
        // stands at second 2, because the recording has to go on while the soft note is mixed in
        // from 0.6 s.
        var loud = SynthPlayer.Render(Timbre.Guitar, [new(0, [first], first == second ? 0.55 : 2), new(2, [], 0)]);
        var soft = new PluckedString(0.3, 2.5, 4, 0.3, 0, 0, []).Render(second + Cents / 100, 1, 0.5, loud.SampleRate, new(1));
        var level = gain * loud.Samples.Max();
        for (var i = 0; i < soft.Length; i++)
            loud.Samples[loud.SampleRate * 6 / 10 + i] += level * soft[i];

        Assert.All(Between(Offline.Tune(loud), 0.7, 1.2), midi => Assert.Equal(second + Cents / 100, midi, 0.06));
    }

    [Theory]
    [InlineData(44, new[] { 1.03, 1.987, 3, 4, 5, 6, 7, 8, 9 }, new[] { -15, 0, -33, -25, -27, -33, -36, -29, -38 })]
    [InlineData(44, new[] { 1, 1.987, 3, 4, 5, 6, 7, 8, 9 }, new[] { -28, 0, -33, -25, -27, -33, -36, -29, -38 })]
    [InlineData(62, new[] { 0.99, 1.965, 3.015, 4.02, 5.04, 6.05, 7.06, 8.08 }, new[] { -8, 0, -5, -3, -15, -16, -11, -11 })]
    public void A_string_keeps_its_octave_when_the_body_lifts_its_second_partial_and_pulls_the_lowest_aside(
        int note, double[] partials, int[] levels)
    {
        var readings = Offline.Tune(Tones(note, partials, levels));

        // A first partial at 1.03 is about 51 cents sharp, so neither following it alone nor
        // jumping to the octave of the strong second partial stays within 25 cents.
        Assert.All(Between(readings, 0.3, 0.9), midi => Assert.Equal(note, midi, 0.25));
    }

    [Theory]
    [InlineData(68, new[] { 0.503, 1, 2 }, new[] { -24, 0, -25 })]
    [InlineData(76, new[] { 0.335, 1, 2 }, new[] { -20, 0, -25 })]
    [InlineData(44, new[] { 1.0, 2, 3, 4, 5, 6, 7 }, new[] { -15, 0, -20, -18, -22, -25, -28 })]
    public void Clipping_neither_makes_a_lower_note_of_the_body_nor_hides_a_soft_first_partial(int note, double[] partials, int[] levels)
    {
        // In the first two rows the partial near a half or a third of the note stands for a
        // resonance that is not the note. In the last row the lowest partial is the real one,
        // though 15 dB below the second.
        var readings = Offline.Tune(Clipped(Tones(note, partials, levels), times: 4));

        Assert.All(Between(readings, 0.3, 0.9), midi => Assert.Equal(note, midi, 0.05));
    }

    [Theory]
    [InlineData(59, 64)]
    [InlineData(69, 64)]
    [InlineData(67, 60)]
    [InlineData(60, 64)]
    public void Two_strings_that_are_clipped_together_are_not_read_as_their_difference(int first, int second)
    {
        // Clipping a mixture adds tones at the differences of its frequencies. For 59 and 64 that
        // is about 330 - 247 = 83 Hz, close to note 40, which nobody played.
        var strings = SynthPlayer.Render(Timbre.Ukulele, [new(0, [first], 2), new(0.6, [second], 1.4)]);

        Assert.All(Between(Offline.Tune(Clipped(strings, times: 4)), 0.7, 1.2), midi => Assert.Equal(second, midi, 0.05));
    }

    [Fact]
    public void It_follows_a_peg_that_is_turned()
    {
        const double SemitonesASecond = 1.5;

        var samples = new float[96000];
        var phase = 0.0;
        for (var i = 0; i < samples.Length; i++)
        {
            // Adding up the phase keeps the wave continuous while its frequency moves; multiplying
            // the current frequency by the elapsed time would give a different pitch.
            phase += Math.Tau * Pitch.ToHertz(43 + SemitonesASecond * i / 48000) / 48000;
            samples[i] = (float)Enumerable.Range(1, 12).Sum(partial => 0.1 * Math.Sin(partial * phase) / partial);
        }

        var readings = Offline.Tune(new Sound(samples, 1, 48000)).Where(one => one.Seconds is > 0.1 and < 1.9);

        // At 1.5 semitones a second the pitch moves 0.1 in about 67 ms, so a reading may not trail
        // its time stamp by more than that.
        Assert.All(readings, one => Assert.Equal(43 + SemitonesASecond * one.Seconds, one.Reading.Midi, 0.1));
    }

    [Theory]
    [InlineData(Timbre.Guitar, 45, 50, 12)]
    [InlineData(Timbre.Guitar, 59, 52, -8)]
    [InlineData(Timbre.Ukulele, 69, 57, 8)]
    public void It_stays_with_a_string_that_rings_while_somebody_talks(Timbre timbre, int midi, double voice, double semitonesASecond)
    {
        var sound = SynthPlayer.Render(timbre, [new(0, [midi], 1.5)]);
        var phase = 0.0;
        // The voice lasts 14400 frames, from 0.5 to 0.8 s, and swells and fades with half a sine.
        // In the first row it glides from 50 up to 53.6.
        for (var i = 0; i < 14400; i++)
        {
            phase += Math.Tau * Pitch.ToHertz(voice + semitonesASecond * i / 48000) / 48000;
            var loudness = 0.05 * Math.Sin(Math.PI * i / 14400);
            sound.Samples[24000 + i] += (float)(loudness * Enumerable.Range(1, 8).Sum(partial => Math.Sin(partial * phase) / partial));
        }

        Assert.All(Between(Offline.Tune(sound), 0.2, 1.4), read => Assert.Equal(midi, read, 0.1));
    }

    [Theory]
    [InlineData(50, 0.01f, 0)]
    [InlineData(60, 0.01f, 0.001f)]
    [InlineData(0, 0, 0.05f)]
    public void Hum_and_noise_have_no_pitch_and_do_not_disturb_a_string(double mains, float hum, float noise)
    {
        var random = new Random(1);
        var samples = SynthPlayer.Render(Timbre.Guitar, [new(1, [43], 1), new(3, [], 0)]).Samples;
        for (var i = 0; i < samples.Length; i++)
        {
            samples[i] += noise * (random.NextSingle() - 0.5f)
                + hum * (float)Enumerable.Range(1, 5).Sum(partial => Math.Sin(Math.Tau * mains * partial * i / 48000) / partial);
        }

        var readings = Offline.Tune(new Sound(samples, 1, 48000));

        // The string sounds from second 1 to 2; the windows before and after it hold nothing but
        // hum and noise.
        Assert.All(Between(readings, 0, 0.95).Concat(Between(readings, 2.25, 4)), midi => Assert.Equal(0, midi));
        Assert.All(Between(readings, 1.1, 1.9), midi => Assert.Equal(43, midi, 0.01));
    }

    [Fact]
    public void Loud_noise_has_no_pitch()
    {
        var random = new Random(1);
        var noise = new Sound([.. Enumerable.Range(0, 96000).Select(_ => random.NextSingle() - 0.5f)], 1, 48000);

        Assert.All(Offline.Tune(noise), one => Assert.Equal(0, one.Reading.Midi));
    }

    [Fact]
    public void A_recording_whose_channels_cancel_is_still_heard()
    {
        var left = SynthPlayer.Render(Timbre.Guitar, [new(0.2, [50], 1)]).Samples;

        // Averaging these channels would leave (1 - 0.9) / 2 = 5 % of the signal. The volume is
        // checked as well as the pitch, since a pitch might still be found in so faint a rest.
        var readings = Offline.Tune(Sound.FromChannels(48000, left, [.. left.Select(sample => -0.9f * sample)]));

        Assert.All(Between(readings, 0.3, 1.1), midi => Assert.Equal(50, midi, 0.01));
        Assert.InRange(readings.Max(one => one.Reading.Volume), 0.03, 1);
    }

    /// <summary>Fading tones from 0.2 seconds on, at multiples of a note's frequency and at levels in decibels.</summary>
    static Sound Tones(int note, double[] partials, int[] levels)
    {
        var samples = new float[48000];
        foreach (var (number, decibels) in partials.Zip(levels))
        {
            for (var i = 0; i < 38400; i++)
            {
                // A level of -20 dB gives a tenth of the base amplitude, 0.02 instead of 0.2. The
                // fade brings each tone to 37 % after 0.625 s, and the 38400 frames fill the sound
                // to its end at second 1.
                samples[9600 + i] += (float)(0.2 * Math.Pow(10, decibels / 20.0) * Math.Exp(-i / 30000.0)
                    * Math.Sin(Math.Tau * number * Pitch.ToHertz(note) * i / 48000));
            }
        }
        return new Sound(samples, 1, 48000);
    }

    /// <param name="times">How much louder its peak is than the converter can take.</param>
    static Sound Clipped(Sound sound, float times)
    {
        // With times at 4, whatever exceeds a quarter of the original peak is flattened at 1 or
        // -1.
        var gain = times / sound.Samples.Max(Math.Abs);
        return new Sound([.. sound.Samples.Select(sample => Math.Clamp(gain * sample, -1, 1))], 1, sound.SampleRate);
    }

    /// <summary>
    /// Both bounds are exclusive and the times count from the start of the recording, not from a
    /// pluck.
    /// </summary>
    static IEnumerable<double> Between(IEnumerable<(double Seconds, TunerReading Reading)> readings, double from, double to) =>
        readings.Where(one => one.Seconds > from && one.Seconds < to).Select(one => (double)one.Reading.Midi);
}
