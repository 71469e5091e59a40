namespace Vesk.Hearing;

/// <summary>One expected note within its chord: the places in the spectrum that tell whether it begins.</summary>
sealed class Target
{
    public const int Partials = 12;
    public const float HighestHertz = 8100;

    /// <summary>The steps of <see cref="Explained"/>, which reaches 3 kHz.</summary>
    public const float ExplainedStep = Listener.Rate / 4096f;
    public const int ExplainedSteps = 512;

    /// <summary>The multiples of the pitch that are looked at closely: its partials, and those of the octave below.</summary>
    public static readonly float[] Multiples = [.. Enumerable.Range(1, 13).Select(partial => (float)partial), 0.5f, 1.5f, 2.5f];

    /// <summary>Where the spectrum is read around each of those, the nearest first.</summary>
    public static readonly float[] Surroundings =
        [.. new[] { 0, -1, 1, -0.5f, 0.5f, -2, 2, -0.25f, 0.25f }.Select(semitones => MathF.Pow(2, semitones / 12))];

    /// <summary>The partials, their neighbours, and where the partials of lower notes would lie.</summary>
    static readonly float[] Ratios =
    [
        .. Multiples[..Partials],
        .. from partial in Multiples[..Partials] from beside in Surroundings[1..(partial <= 8 ? 7 : 5)] select partial * beside,
        1 / 2f, 3 / 2f, 5 / 2f, 7 / 2f, 1 / 3f, 2 / 3f, 4 / 3f, 5 / 3f,
    ];

    public Target()
    {
    }

    public Target(int midi, ReadOnlySpan<int> chord) => Aim(midi, chord);

    public static int PlaceCount => Ratios.Length;

    public int Midi { get; private set; }

    public int ChordSize { get; private set; }

    /// <summary>What a glance takes in, in hertz; the first <see cref="Partials"/> are the partials.</summary>
    public float[] Places { get; } = new float[PlaceCount];

    /// <summary>For each place, whether a partial of another note of the chord lies there.</summary>
    public bool[] Shared { get; } = new bool[PlaceCount];

    /// <summary>For the surroundings of each multiple, how near such a partial lies, from 0 to 1.</summary>
    public float[] Crowding { get; } = new float[Multiples.Length * Surroundings.Length];

    /// <summary>1 where any note of the chord has a partial, else 0.</summary>
    public float[] Explained { get; } = new float[ExplainedSteps];

    public void Aim(int midi, ReadOnlySpan<int> chord)
    {
        Midi = midi;
        ChordSize = chord.Length;
        var hertz = (float)Pitch.ToHertz(midi);
        for (var place = 0; place < Places.Length; place++)
            Places[place] = Ratios[place] * hertz;
        Array.Clear(Shared);
        Array.Clear(Crowding);
        Array.Clear(Explained);
        foreach (var note in chord)
        {
            var fundamental = (float)Pitch.ToHertz(note);
            Explain(fundamental);
            if (note != midi)
                ShareWith(fundamental);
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

    static float ToNearestPartial(float hertz, float fundamental, int partials) =>
        Math.Abs(hertz - fundamental * Math.Clamp(MathF.Round(hertz / fundamental), 1, partials));

    void Explain(float fundamental)
    {
        for (var partial = 1; partial <= Partials; partial++)
        {
            var hertz = partial * fundamental;
            var width = Math.Max(14, hertz * 0.02f);
            var last = Math.Min(ExplainedSteps - 1, (int)((hertz + width) / ExplainedStep));
            for (var step = Math.Max(0, (int)((hertz - width) / ExplainedStep) + 1); step <= last; step++)
                Explained[step] = 1;
        }
    }

    void ShareWith(float fundamental)
    {
        for (var place = 0; place < Places.Length; place++)
            Shared[place] |= ToNearestPartial(Places[place], fundamental, 10) < Math.Max(12, Places[place] * 0.023f);
        for (var i = 0; i < Crowding.Length; i++)
        {
            var hertz = Places[0] * Multiples[i / Surroundings.Length] * Surroundings[i % Surroundings.Length];
            var nearness = 1 - ToNearestPartial(hertz, fundamental, 16) / Math.Max(30, 0.03f * hertz);

            // High partials are mostly weak, and hide less.
            Crowding[i] = Math.Max(Crowding[i], nearness / (1 + 0.06f * Math.Max(0, hertz / fundamental - 1)));
        }
    }
}
