namespace Vesk.Songs;

/// <summary>One attack of a phrase: a stroke of a rhythm (no keys), a note, or a named chord.</summary>
/// <param name="Names">The keys as they are written, such as "Eb4".</param>
public sealed record Attack(int Start, int Length, int[] Keys, string[] Names)
{
    public string? Chord { get; init; }

    /// <summary>Its word in simplified and in traditional characters, if it has one.</summary>
    public string[] Wordings { get; init; } = [];

    public static Attack Stroke(int start, int length) => new(start, length, [], []);

    public static Attack Of(int start, int length, int[] keys, int sharps) =>
        new(start, length, keys, [.. keys.Select(key => NameOf(Spelling.Of(key, sharps)))]);

    /// <summary>As scripts read it: start and length in quarters, then pitch and words, or "[chord]" and its pitches.</summary>
    public object[] Describe()
    {
        object[] time = [Phrase.Quarters(Start), Phrase.Quarters(Length)];
        return Chord != null ? [.. time, $"[{Chord}]", Names]
            : Wordings.Length > 0 ? [.. time, Names[0], .. Wordings]
            : [.. time, .. Names];
    }

    static string NameOf(Spelling note) => $"{note.Letter}{note.Alter switch { > 0 => "#", < 0 => "b", _ => "" }}{note.Octave}";
}

/// <summary>A stretch of music in an exercise.</summary>
public sealed record Phrase(int Length, IReadOnlyList<Attack> Attacks)
{
    public int Sharps { get; init; }

    /// <summary>Only the bars of a tune bring a tempo of their own.</summary>
    public int? Tempo { get; init; }

    /// <summary>When a band plays it, all of its parts, the melody among them.</summary>
    public IReadOnlyList<Part> Band { get; init; } = [];

    /// <summary>The letter that is sung as do.</summary>
    public string Tonic => Spelling.Of(Spelling.ClassOf(7 * Sharps), Sharps).Letter.ToString();

    public bool HasRests => Attacks.Sum(attack => attack.Length) < Length;

    public static double Quarters(int ticks) => Math.Round((double)ticks / Ticks.Quarter, 4);

    public IEnumerable<Attack> At(int tick) => Attacks.Select(attack => attack with { Start = attack.Start + tick });

    public Phrase Then(Phrase next) => this with { Length = Length + next.Length, Attacks = [.. Attacks, .. next.At(Length)] };

    /// <summary>The attacks that begin in a span, counted from its start and cut at its end.</summary>
    public Phrase Slice(int from, int to) => this with
    {
        Length = to - from,
        Attacks =
        [
            .. At(-from).Where(attack => attack.Start >= 0 && attack.Start < to - from)
                .Select(attack => attack with { Length = Math.Min(attack.Length, to - from - attack.Start) }),
        ],
    };
}
