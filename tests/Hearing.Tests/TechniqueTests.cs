/*
 * Plays pitch changes that come without a second attack, and nearly pure harmonics, to the note
 * judge and checks its verdicts. Pluck builds the recordings by replaying one synthesised note at
 * a varying speed, so a slur, bend or vibrato is just a function from seconds after the pluck to
 * semitones. Slurs and harmonics are judged offline, while bends run through the live engine of a
 * Lesson, where the request names the technique.
 */
namespace Vesk.Hearing.Tests;

/// <summary>One pluck at second 1, after which the left hand alone changes the pitch.</summary>
public class TechniqueTests
{
    const int Plucked = 57;

    [Theory]
    [InlineData(2, 0, 2, true)]
    [InlineData(-2, 0, -2, true)]
    [InlineData(1, 0, 1, true)]
    [InlineData(4, 0.09, 4, true)]
    [InlineData(-3, 0.07, -3, true)]
    [InlineData(0, 0, 2, false)]
    [InlineData(1, 0, 2, false)]
    public void A_slurred_note_counts_when_the_string_arrives_at_its_fret(int frets, double slideSeconds, int asked, bool matched)
    {
        const double Arrival = 0.4;
        // A slide climbs fret by fret: 4 frets over 0.09 s give 4 * (1 - 0.045 / 0.09) = 2
        // halfway. With slideSeconds 0 the second branch takes all times before Arrival, so the
        // division is not reached.
        var recording = Pluck(time => time >= Arrival ? frets
            : time <= Arrival - slideSeconds ? 0
            : Math.Truncate(frets * (1 - (Arrival - time) / slideSeconds)));

        var verdicts = Offline.Judge([new(1, [Plucked], Arrival), new(1 + Arrival, [Plucked + asked], 0.4)], recording);

        Assert.Equal([true, matched], verdicts.Select(verdict => verdict.Matched));
        Assert.Equal(0, verdicts[1].OnsetMs, 25.0);
    }

    [Theory]
    [InlineData(Technique.HalfBend, 1, 0, true)]
    [InlineData(Technique.FullBend, 2, 0, true)]
    [InlineData(Technique.FullBend, 2, 1, false)]
    [InlineData(Technique.Vibrato, 0.3, 0, true)]
    public void A_bent_note_counts_by_the_pitch_at_which_it_begins(Technique technique, double semitones, int askedAbove, bool matched)
    {
        var lesson = new Lesson { Engine = { Listening = true } };
        // Bends start 0.03 s after the pluck and are complete at 0.18 s. A full bend therefore
        // passes the pitch one semitone up, yet a request for that pitch must fail.
        lesson.Room.Play(Pluck(time => semitones * (technique == Technique.Vibrato
            ? Math.Sin(Math.Tau * 5 * time)
            : Math.Clamp((time - 0.03) / 0.15, 0, 1))));
        lesson.Engine.Play();

        lesson.Engine.Expect(new NoteRequest(0, [Plucked + askedAbove]) { Time = 1, Technique = technique });
        lesson.Run(1.6);

        Assert.Equal(matched, Assert.Single(lesson.Verdicts).Matched);
    }

    [Theory]
    [InlineData(52)]
    [InlineData(71)]
    [InlineData(88)]
    public void A_harmonic_counts_though_it_is_almost_a_pure_tone(int midi)
    {
        var harmonic = new PluckedString(0.3, 3, 4, 0.3, 0, 0.1, []).Render(midi, 1, 0.5, Sound.DeviceRate, new Random(1));
        float[] samples = [.. new float[Sound.DeviceRate], .. harmonic.Select(sample => 0.1f * sample)];
        var recording = new Sound(samples, 1, Sound.DeviceRate);

        Assert.True(Offline.Judge([new(1, [midi], 1)], recording)[0].Matched);
        Assert.False(Offline.Judge([new(1, [midi - 1], 1)], recording)[0].Matched);
    }

    static Sound Pluck(Func<double, double> semitonesAt)
    {
        var note = SynthPlayer.Render(Timbre.Guitar, [new(0, [Plucked], 2)]).Samples;
        var samples = new float[2 * Sound.DeviceRate];
        var place = 0.0;
        for (var frame = 0; frame < Sound.DeviceRate; frame++)
        {
            samples[Sound.DeviceRate + frame] = float.Lerp(note[(int)place], note[(int)place + 1], (float)(place % 1));
            // Twelve semitones advance two source frames per output frame. The largest rise used
            // here, 4 semitones, advances about 1.26, so one second of output stays inside the
            // two-second note.
            place += Math.Pow(2, semitonesAt((double)frame / Sound.DeviceRate) / 12);
        }
        return new Sound(samples, 1, Sound.DeviceRate);
    }
}
