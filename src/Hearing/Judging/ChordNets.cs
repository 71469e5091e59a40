namespace Vesk.Hearing;

/// <summary>
/// What the chord trainer has learnt: one net sums up each partial, the next a string, and the last compares it with the others.
/// </summary>
sealed record ChordNets(Net Partial, Net Note, Net Chord)
{
    public const int PartialSummary = 32;
    public const int NoteSummary = Nets.NoteSummary;
    public const int NoteInputs = ChordView.Partials * PartialSummary + ChordView.RestLength;
    public const int ChordInputs = 3 * NoteSummary;

    static readonly Lazy<ChordNets> Embedded = new(() =>
    {
        using var reader = new BinaryReader(typeof(ChordNets).Assembly.GetManifestResourceStream("chord.net")!);
        return new ChordNets(Net.Read(reader), Net.Read(reader), Net.Read(reader));
    });

    public static ChordNets Trained => Embedded.Value;

    public Net[] Each => [Partial, Note, Chord];

    /// <summary>For each string of a chord, the log-odds that it sounds its own note.</summary>
    /// <param name="descriptions">Those of the strings, one after the other.</param>
    public void Answer(ReadOnlySpan<float> descriptions, Span<float> answers)
    {
        Span<float> summaries = stackalloc float[answers.Length * NoteSummary];
        Span<float> note = stackalloc float[NoteInputs], chord = stackalloc float[ChordInputs];
        for (var i = 0; i < answers.Length; i++)
        {
            var description = descriptions.Slice(i * ChordView.Length, ChordView.Length);
            Partial.Run(description[..^ChordView.RestLength], note[..^ChordView.RestLength], ChordView.Partials);
            description[^ChordView.RestLength..].CopyTo(note[^ChordView.RestLength..]);
            Note.Run(note, summaries.Slice(i * NoteSummary, NoteSummary));
        }
        Nets.Pool(summaries, chord[NoteSummary..]);
        for (var i = 0; i < answers.Length; i++)
        {
            summaries.Slice(i * NoteSummary, NoteSummary).CopyTo(chord);
            Chord.Run(chord, answers.Slice(i, 1));
        }
    }

    public void Save(string path)
    {
        using var writer = new BinaryWriter(File.Create(path));
        foreach (var net in Each)
            net.Write(writer);
    }
}
