/*
 * Renders each note as soon as it is asked for and keeps its samples with the frame at which they
 * start. AddTo mixes what falls into the next block and moves the clock on by its length, so
 * delays count from the end of the last block. Pitches sound through a PluckedString or, for the
 * voice, Sing; a stroke without pitch comes from Slap.
 */
namespace Vesk.Hearing;

/// <summary>A learner made of arithmetic. The same notes always give the same samples.</summary>
public sealed class SynthPlayer
{
    const int Rate = Sound.DeviceRate;
    const double ReleaseSeconds = 0.03;
    const double StrumSeconds = 0.006;
    const double LongestSeconds = 8;
    const float Loudness = 0.3f;

    /// <summary>
    /// Voice has no entry, so Play must turn to Sing before it looks here.
    /// </summary>
    static readonly Dictionary<Timbre, PluckedString> Strings = new()
    {
        [Timbre.Guitar] = new(0.17, 0.8, 5, 0.15, 2e-5, 0.4, [(105, 1.5), (210, 1.5), (2000, 0.6)]),
        [Timbre.Ukulele] = new(0.23, 1.1, 3, 0.3, 2e-5, 0.3, [(260, 1.5), (520, 1)]),
        [Timbre.Piano] = new(0.12, 1, 8, 0.1, 1e-4, 0.15, [(400, 0.6)]),
    };

    readonly List<(long Start, float[] Samples)> sounds = [];
    /// <summary>
    /// The fixed seed repeats the same noise for each new player, but calls in another order draw
    /// other numbers.
    /// </summary>
    readonly Random random = new(1);
    long now;

    /// <summary>How far the whole instrument is out of tune.</summary>
    public double Cents { get; set; }

    /// <summary>A whole performance, with half a second after its last note.</summary>
    public static Sound Render(Timbre timbre, IEnumerable<ScoreNote> notes)
    {
        var player = new SynthPlayer();
        var end = 0.0;
        foreach (var note in notes)
        {
            player.Play(timbre, note.Pitches, note.Duration, note.Time);
            end = Math.Max(end, note.Time + note.Duration);
        }
        // The clock still stands at 0, so note times serve as delays. Without notes this is half a
        // second of silence.
        var samples = new float[(int)((end + 0.5) * Rate)];
        player.AddTo(samples);
        return new Sound(samples, 1, Rate);
    }

    /// <summary>Plays a note, strums a chord from its lowest string or, without any pitch, slaps the strings.</summary>
    /// <param name="cents">How far out of tune it is, beside the instrument.</param>
    public void Play(Timbre timbre, IEnumerable<int> pitches, double duration, double delay = 0, double cents = 0)
    {
        // Numbers of 0 or less are dropped, so a chord of nothing else is a slap too.
        var notes = pitches.Where(midi => midi > 0).Order().ToArray();
        if (notes.Length == 0)
            Play(Slap(), delay);
        // Four notes get half the gain of a single one, 0.15 each.
        var gain = Loudness / MathF.Sqrt(notes.Length);
        // A voice asked for 1 s lasts 1.015 s, and its fade passes one half at 1 s.
        var seconds = Math.Clamp(duration, ReleaseSeconds, LongestSeconds) + ReleaseSeconds / 2;
        for (var i = 0; i < notes.Length; i++)
        {
            var midi = notes[i] + (Cents + cents) / 100;
            var samples = timbre == Timbre.Voice ? Sing(midi, seconds) : Strings[timbre].Render(midi, seconds, 0.7, Rate, random);
            for (var frame = 0; frame < samples.Length; frame++)
                samples[frame] *= gain * (float)Math.Min(1, (samples.Length - frame) / (ReleaseSeconds * Rate));
            // The sixth note of a strum starts 30 ms after the first; piano notes start together.
            Play(samples, delay + (timbre == Timbre.Piano ? 0 : i * StrumSeconds));
        }
    }

    /// <summary>Damps everything, and drops what was yet to come.</summary>
    public void Silence() => sounds.Clear();

    internal void Play(float[] samples, double delay) => sounds.Add((now + (long)Math.Round(delay * Rate), samples));

    internal void AddTo(Span<float> air)
    {
        // Runs backwards, so that removing a sound shifts only those already mixed.
        for (var i = sounds.Count - 1; i >= 0; i--)
        {
            var (start, samples) = sounds[i];
            // For a sound that starts after this block, end lies at or before start: nothing is
            // added and it stays listed.
            var end = Math.Min(now + air.Length, start + samples.Length);
            for (var frame = Math.Max(now, start); frame < end; frame++)
                air[(int)(frame - now)] += samples[frame - start];
            if (end == start + samples.Length)
                sounds.RemoveAt(i);
        }
        now += air.Length;
    }

    static float[] Sing(double midi, double seconds)
    {
        const double SwellSeconds = 0.03;
        const double VibratoHertz = 5.5;
        const double VibratoDepth = 0.008;

        ReadOnlySpan<double> vowel = [0.4, 0.3, 0.25, 0.12, 0.05, 0.04, 0.02];
        var samples = new float[(int)(seconds * Rate)];
        var step = Math.Tau * Pitch.ToHertz(midi) / Rate;
        var phase = 0.0;
        for (var frame = 0; frame < samples.Length; frame++)
        {
            var time = (double)frame / Rate;
            // Summing the phase bends the pitch by 0.8% either way without a jump in the wave.
            phase += step * (1 + VibratoDepth * Math.Sin(Math.Tau * VibratoHertz * time));
            for (var partial = 0; partial < vowel.Length; partial++)
                samples[frame] += (float)(Math.Min(1, time / SwellSeconds) * vowel[partial] * Math.Sin((partial + 1) * phase));
        }
        return samples;
    }

    /// <summary>
    /// A twelfth of a second of noise that falls to about 37% every 12 ms.
    /// </summary>
    float[] Slap() =>
        [.. Enumerable.Range(0, Rate / 12).Select(frame => (random.NextSingle() - 0.5f) * MathF.Exp(-frame / (0.012f * Rate)))];
}
