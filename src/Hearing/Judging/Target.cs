namespace Vesk.Hearing;

/// <summary>One expected note within its chord: the places in the spectrum that tell whether it begins.</summary>
sealed class Target
{
    public const int Partials = 12;

    /// <summary>How many of the places lie at or beside a partial, or at the partials of the notes most like this one.</summary>
    public const int NearPlaces = 84;
    public const float HighestHertz = 8100;

    /// <summary>The steps of <see cref="Explained"/>, which reaches 3 kHz.</summary>
    public const float ExplainedStep = Listener.Rate / 4096f;
    public const int ExplainedSteps = 512;

    /// <summary>
    /// Multiples of the pitch: the partials, their neighbours, where the partials of lower notes would lie, and the
    /// semitones between them, where any other note would show.
    /// </summary>
    static readonly float[] Ratios =
    [
        .. Enumerable.Range(1, Partials).Select(partial => (float)partial),
        .. from partial in Enumerable.Range(1, Partials)
           from semitones in (float[])[-2, -1, -0.5f, 0.5f, 1, 2]
           where partial <= 8 || Math.Abs(semitones) < 2
           select partial * MathF.Pow(2, semitones / 12),
        1 / 2f, 3 / 2f, 5 / 2f, 7 / 2f, 1 / 3f, 2 / 3f, 4 / 3f, 5 / 3f,
        .. from semitones in (int[])[-24, -18, -17, -16, -15, -14, -13, -11, -10, -9, -8, -6, -5, -4, -3, 3, 4, 6, 8, 15]
           select MathF.Pow(2, semitones / 12f),
    ];

    public Target()
    {
    }

    public Target(int midi, ReadOnlySpan<int> chord) => Aim(midi, chord);

    public static int PlaceCount => Ratios.Length;

    public int Midi { get; private set; }

    public int ChordSize { get; private set; }

    /// <summary>In hertz; the first <see cref="Partials"/> are the partials.</summary>
    public float[] Places { get; } = new float[PlaceCount];

    /// <summary>For each place, whether a partial of another note of the chord lies there.</summary>
    public bool[] Shared { get; } = new bool[PlaceCount];

    /// <summary>1 where any note of the chord has a partial, else 0.</summary>
    public float[] Explained { get; } = new float[ExplainedSteps];

    public void Aim(int midi, ReadOnlySpan<int> chord)
    {
        (Midi, ChordSize) = (midi, chord.Length);
        var hertz = (float)Pitch.ToHertz(midi);
        for (var place = 0; place < Places.Length; place++)
            Places[place] = Ratios[place] * hertz;
        Array.Clear(Shared);
        Array.Clear(Explained);
        foreach (var note in chord)
        {
            var fundamental = (float)Pitch.ToHertz(note);
            for (var partial = 1; partial <= Partials; partial++)
                Mark(fundamental * partial, isOther: note != midi && partial <= 10);
        }
    }

    /// <summary>Aims at the wrong note that sounds when one note of a chord is played some semitones off.</summary>
    public Target AimBeside(int midi, int step, ReadOnlySpan<int> chord)
    {
        Span<int> wrong = stackalloc int[chord.Length];
        chord.Replace(wrong, midi, midi + step);
        Aim(midi + step, wrong);
        return this;
    }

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
