namespace Vesk.Hearing;

/// <summary>One expected note within its chord: the places in the spectrum that tell whether it begins.</summary>
sealed class Target
{
    public const int Partials = 12;
    public const float HighestHertz = 8100;

    /// <summary>The steps of <see cref="Explained"/>, which reaches 3 kHz.</summary>
    public const float ExplainedStep = Listener.Rate / 4096f;
    public const int ExplainedSteps = 512;

    /// <summary>
    /// Multiples of the pitch: the partials, their neighbours, and where the partials of lower notes would lie.
    /// </summary>
    static readonly float[] Ratios =
    [
        .. Enumerable.Range(1, Partials).Select(partial => (float)partial),
        .. from partial in Enumerable.Range(1, Partials)
           from semitones in (float[])[-2, -1, -0.5f, 0.5f, 1, 2]
           where partial <= 8 || Math.Abs(semitones) < 2
           select partial * MathF.Pow(2, semitones / 12),
        1 / 2f, 3 / 2f, 5 / 2f, 7 / 2f, 1 / 3f, 2 / 3f, 4 / 3f, 5 / 3f,
    ];

    public Target(int midi, ReadOnlySpan<int> chord)
    {
        Midi = midi;
        ChordSize = chord.Length;
        var hertz = (float)Pitch.ToHertz(midi);
        Places = [.. Ratios.Select(ratio => ratio * hertz)];
        foreach (var note in chord)
        {
            var fundamental = (float)Pitch.ToHertz(note);
            for (var partial = 1; partial <= Partials; partial++)
                Mark(fundamental * partial, isOther: note != midi && partial <= 10);
        }
    }

    public static int PlaceCount => Ratios.Length;

    public int Midi { get; }

    public int ChordSize { get; }

    /// <summary>In hertz; the first <see cref="Partials"/> are the partials.</summary>
    public float[] Places { get; }

    /// <summary>For each place, whether a partial of another note of the chord lies there.</summary>
    public bool[] Shared { get; } = new bool[PlaceCount];

    /// <summary>1 where any note of the chord has a partial, else 0.</summary>
    public float[] Explained { get; } = new float[ExplainedSteps];

    /// <summary>The chord with one note moved by each of some steps, as far as that makes a note which it doesn't have.</summary>
    public static Target[] Rivals(int midi, int[] chord, int[] steps) =>
    [
        .. from step in steps
           where !chord.Contains(midi + step)
           select new Target(midi + step, [.. chord.Select(note => note == midi ? midi + step : note)]),
    ];

    void Mark(float hertz, bool isOther)
    {
        var width = Math.Max(14, hertz * 0.02f);
        var last = Math.Min(ExplainedSteps - 1, (int)((hertz + width) / ExplainedStep));
        for (var step = Math.Max(0, (int)((hertz - width) / ExplainedStep) + 1); step <= last; step++)
            Explained[step] = 1;
        for (var place = 0; isOther && place < Places.Length; place++)
            Shared[place] |= Math.Abs(Places[place] - hertz) < Math.Max(12, hertz * 0.023f);
    }
}
