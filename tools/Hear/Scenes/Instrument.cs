namespace Vesk.Hear;

enum Family
{
    Guitar,
    Ukulele,
    Piano,
}

/// <summary>Recorded notes at the listener's rate, each with peak 1 and its attack at <see cref="Lead"/>.</summary>
sealed record Instrument(string Name, Family Family, IReadOnlyList<Instrument.Sample> Samples)
{
    public const int Lead = Listener.Rate / 100;
    public const int Length = Listener.Rate * 5 / 2;

    /// <summary>Whole recordings, with the thumps and resonances that a sound font would have been cleaned of.</summary>
    public bool IsRaw { get; init; }

    /// <summary>
    /// Cuts a recording to size; null when it is silent. The attack is where it first reaches a tenth of its peak.
    /// </summary>
    public static Sample? Cut(double midi, float[] recording)
    {
        var peak = recording.Max(Math.Abs);
        if (peak < 1e-4f)
            return null;
        var start = Array.FindIndex(recording, sample => Math.Abs(sample) > 0.1f * peak) - Lead;
        var samples = new float[Math.Min(Length, recording.Length - start)];
        for (var i = Math.Max(0, -start); i < samples.Length; i++)
        {
            var fade = Math.Min(1, Math.Min(2f * i / Lead, (samples.Length - i) / (0.2f * Listener.Rate)));
            samples[i] = recording[start + i] / peak * fade;
        }
        return new Sample(midi, samples);
    }

    /// <summary>Adds a note to a signal, made from one of the nearest samples.</summary>
    public void Play(float[] signal, Stroke stroke, Random random)
    {
        var sample = Samples.MinBy(sample => Math.Abs(sample.Midi - stroke.Midi) + random.NextDouble())!;
        var step = Math.Pow(2, (stroke.Midi + stroke.Cents / 100 - sample.Midi) / 12);
        var start = (int)(stroke.Time * Listener.Rate - Lead / step);
        var place = 0.0;

        // A hammered note has no pick: it begins with the string already in motion.
        if (stroke.Hammered)
        {
            start = (int)(stroke.Time * Listener.Rate);
            place = Lead + 0.04 * Listener.Rate;
        }
        var bent = step;
        var gain = 0f;
        for (var i = start; i < signal.Length && place < sample.Values.Length - 3; i++, place += bent)
        {
            var time = (double)i / Listener.Rate - stroke.Time;
            var release = 1 - Math.Max(0, time - stroke.Duration) / stroke.Release;
            if (release <= 0)
                break;
            if (stroke.Bend is { } bend && i % 32 == 0)
                bent = step * Math.Pow(2, bend(time) / 12);
            gain = stroke.Hammered ? Math.Min(1, gain + 0.01f) : 1;
            if (i >= 0 && place >= 1)
                signal[i] += (float)(stroke.Gain * gain * release) * Cubic(sample.Values, place);
        }
    }

    /// <summary>Plays strokes in a room with a little noise.</summary>
    public Sound Record(List<Stroke> strokes, double seconds, Random random)
    {
        var sound = new float[(int)(seconds * Listener.Rate)];
        foreach (var stroke in strokes)
            Play(sound, stroke, random);
        sound = Acoustics.InRoom(sound, random.Gain(-24, -8), random);
        Acoustics.Mix(sound, Acoustics.Hiss(sound.Length, random), 0.01f * Dsp.Rms(sound));
        return new Sound(sound, 1, Listener.Rate);
    }

    public static float Cubic(float[] values, double place)
    {
        var i = (int)place;
        var t = (float)(place - (int)place);
        var a = values[i - 1];
        var b = values[i];
        var c = values[i + 1];
        var d = values[i + 2];
        return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
    }

    public sealed record Sample(double Midi, float[] Values);
}

/// <summary>One string being set in motion.</summary>
sealed record Stroke(double Time, int Midi, double Duration, double Gain)
{
    public int String { get; init; }

    /// <summary>What the string should have sounded, if not this.</summary>
    public int? Meant { get; init; }

    /// <summary>How long after the first string of its strum it comes.</summary>
    public double AfterFirst { get; init; }

    public double Cents { get; init; }

    public double Release { get; init; } = 0.05;

    public bool Hammered { get; init; }

    /// <summary>Semitones up, for each second since the attack.</summary>
    public Func<double, double>? Bend { get; init; }

    /// <summary>In the order in which they begin. A string stops when it is struck again.</summary>
    public static List<Stroke> OnStrings(List<Stroke> strokes, Random random) =>
    [
        .. from stroke in strokes
           let next = strokes.Find(other => other.String == stroke.String && other.Time > stroke.Time)
               is { Hammered: false } struck ? struck.Time : (double?)null
           let room = next - stroke.Time - random.OneOf(0.002, 0.002, 0.02, 0.04) ?? double.MaxValue
           orderby stroke.Time
           select room < stroke.Duration ? stroke with { Duration = room, Release = 0.008 } : stroke,
    ];
}
