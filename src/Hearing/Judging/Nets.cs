namespace Vesk.Hearing;

/// <summary>
/// What the judge has learnt. The glance tells cheaply where a note cannot begin. Elsewhere one net sums up each partial, the
/// next a note from its partials, and the last all the notes that are asked for together.
/// </summary>
sealed record Nets(Net Glance, Net Partial, Net Note, Net Chord)
{
    /// <summary>Below this answer of the glance the other nets are not asked.</summary>
    public const float Hopeless = -6;
    public const int PartialSummary = 32;

    /// <summary>
    /// The values of a note's summary. It opens with the log-odds that the note begins at the frame, and that a strum has reached
    /// it by then, or the note a fret below or above it.
    /// </summary>
    public const int NoteSummary = 64;

    /// <summary>Frames in each of the steps in which the chord net tells times.</summary>
    public const float TimeStep = 4;

    static readonly Lazy<Nets> Embedded = new(() =>
    {
        using var reader = new BinaryReader(typeof(Nets).Assembly.GetManifestResourceStream("judge.net")!);
        return new Nets(Net.Read(reader), Net.Read(reader), Net.Read(reader), Net.Read(reader));
    });

    public static Nets Trained => Embedded.Value;

    /// <summary>A note's description: the close-ups, then the outline.</summary>
    public static int DescriptionLength => Target.Multiples.Length * CloseUp.Count + Outline.Count;

    public static int NoteInputs => Target.Multiples.Length * PartialSummary + Outline.Count;

    /// <summary>The log-odds that a note begins, from the first values of its outline.</summary>
    public float GlanceAt(ReadOnlySpan<float> outline)
    {
        var answer = 0f;
        Glance.Run(outline[..Outline.GlanceCount], new Span<float>(ref answer));
        return answer;
    }

    public void Summarise(Span<float> description, Span<float> summary)
    {
        Span<float> inputs = stackalloc float[NoteInputs];
        Partial.Run(description[..^Outline.Count], inputs[..^Outline.Count], Target.Multiples.Length);
        description[^Outline.Count..].CopyTo(inputs[^Outline.Count..]);
        Note.Run(inputs, summary);
    }

    /// <param name="summaries">Those of the notes, one after the other.</param>
    public Opinion Conclude(ReadOnlySpan<float> summaries)
    {
        Span<float> pooled = stackalloc float[2 * NoteSummary], outputs = stackalloc float[4];
        Pool(summaries, pooled);
        Chord.Run(pooled, outputs);
        return new Opinion(outputs[0], TimeStep * outputs[1], TimeStep * outputs[2], outputs[3]);
    }

    /// <summary>The greatest of each value, then its mean: the same for any number and order of notes.</summary>
    public static void Pool(ReadOnlySpan<float> summaries, Span<float> pooled)
    {
        summaries[..NoteSummary].CopyTo(pooled);
        pooled[NoteSummary..].Clear();
        for (var i = 0; i < summaries.Length; i++)
        {
            pooled[i % NoteSummary] = float.MaxNative(pooled[i % NoteSummary], summaries[i]);
            pooled[NoteSummary + i % NoteSummary] += summaries[i] * NoteSummary / summaries.Length;
        }
    }

    public Net[] Each => [Glance, Partial, Note, Chord];

    public void Save(string path)
    {
        using var writer = new BinaryWriter(File.Create(path));
        foreach (var net in Each)
            net.Write(writer);
    }
}
