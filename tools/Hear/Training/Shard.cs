/*
 * Works out the gradients of four nets for a random batch of examples, without changing a weight.
 * Learn loads and spoils the notes with Put, then goes forward from the partial to the note to the
 * chord net; the glance net runs beside them. BlameChord and BlameNotes write the errors at the
 * outputs, and the input errors of one net become output errors of the net before it. The
 * gradients stay in Passes for Descent to add up, use and clear.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Vesk.Hear;

/// <summary>One thread's share of a step: the way of <see cref="Nets"/> for many examples at once, and back.</summary>
/// <param name="nets">The layers of the glance, partial, note and chord net.</param>
/// <param name="mean">Of each value of a description; it is taken off.</param>
sealed class Shard(Layer[][] nets, float[] mean, Random random)
{
    /// <summary>
    /// A multiple of Matrix.RowMultiple, so that a full batch still fits when Pass rounds its rows
    /// up.
    /// </summary>
    const int Notes = 64;
    const float DroppedValues = 0.04f;
    const float DroppedPartials = 0.08f;
    const float Blur = 0.12f;
    const double CarefulShare = 0.25;
    const float NoteWeight = 0.3f;
    const float TimeWeight = 0.05f;
    const float SlipWeight = 1;

    // What the glance overlooks is lost, while a false alarm only costs time.
    const float GlanceKeenness = 6;

    static readonly int Rows = Target.Multiples.Length;

    // Each description is spoilt by a stretch of these, so that it cannot be learnt by heart.
    static readonly float[] Kept = Table(random => random.Sometimes(DroppedValues) ? 0 : 1 / (1 - DroppedValues));
    static readonly float[] Noise = Table(random => Blur * random.Noise());

    readonly Pass glance = new(nets[0], Notes);
    readonly Pass partial = new(nets[1], Notes * Rows);
    readonly Pass note = new(nets[2], Notes);
    readonly Pass chord = new(nets[3], Notes);
    readonly float[] description = new float[Nets.DescriptionLength];

    /// <summary>
    /// Must be in the order of nets, as Descent matches the two by index.
    /// </summary>
    public Pass[] Passes => [glance, partial, note, chord];

    /// <summary>How much likelier some log-odds make a thing than it is.</summary>
    public static float Error(float odds, bool? truth) => truth is { } holds ? 1 / (1 + MathF.Exp(-odds)) - (holds ? 1 : 0) : 0;

    public static void Unpack(sbyte[] packed, Span<float> values)
    {
        var wide = Dsp.Lanes(values);
        var at = 0;
        // The cast leaves out an incomplete vector, so the packed length must be a multiple of the
        // vector's size. A packed 40 becomes 40 / 40 = 1.
        foreach (var bytes in MemoryMarshal.Cast<sbyte, Vector<sbyte>>(packed))
        {
            foreach (var shorts in (ReadOnlySpan<Vector<short>>)[Vector.WidenLower(bytes), Vector.WidenUpper(bytes)])
            {
                wide[at++] = Vector.ConvertToSingle(Vector.WidenLower(shorts)) * Example.Step;
                wide[at++] = Vector.ConvertToSingle(Vector.WidenUpper(shorts)) * Example.Step;
            }
        }
    }

    /// <summary>Adds the gradients of as many examples, picked at random, as fill a batch.</summary>
    public void Learn(IReadOnlyList<Example> examples)
    {
        var batch = new List<(Example Example, int First)>();
        var count = 0;
        for (var example = Draw(); count + example.Notes.Length <= Notes; example = Draw())
        {
            batch.Add((example, count));
            // Drawn once for an example, so its notes are either all careful or all quick.
            var careful = random.Sometimes(CarefulShare);
            foreach (var one in example.Notes)
                Put(one, careful, count++);
        }
        glance.Forward(count);
        partial.Forward(count * Rows);
        // The partial outputs fill the front of a note's input; Put has already written the
        // outline behind them.
        for (var i = 0; i < count; i++)
            partial.Output(i * Rows, Rows).CopyTo(note.Input(i));
        note.Forward(count);
        foreach (var (row, (example, first)) in batch.Index())
            Nets.Pool(note.Output(first, example.Notes.Length), chord.Input(row));
        chord.Forward(batch.Count);

        foreach (var (row, (example, _)) in batch.Index())
            BlameChord(example, row);
        chord.Backward(toInputs: true);
        foreach (var (row, (example, first)) in batch.Index())
            BlameNotes(example, row, first);
        note.Backward(toInputs: true);
        for (var i = 0; i < count; i++)
            note.InputError(i)[..^Outline.Count].CopyTo(partial.Error(i * Rows, Rows));
        partial.Backward(toInputs: false);
        glance.Backward(toInputs: false);

        Example Draw() => examples[random.Next(examples.Count)];
    }

    /// <summary>
    /// The seed is fixed, so each run has the same 65536 values; variety comes from the random
    /// offsets in Put.
    /// </summary>
    static float[] Table(Func<Random, float> value) => [.. Enumerable.Repeat(new Random(1), 1 << 16).Select(value)];

    void Put(Example.Note one, bool careful, int at)
    {
        Unpack(one.Description, description);
        if (!careful)
            CloseUp.MakeQuick(description);
        // This has to come before the dropping, so that a value set to zero stands for the average
        // one.
        Dsp.Add(mean, description, -1);
        // A kept value is scaled by 1 / 0.96, which leaves the expected value as it was.
        Dsp.Product(description, Kept.AsSpan(random.Next(Kept.Length - description.Length)), description);
        Dsp.Add(Noise.AsSpan(random.Next(Noise.Length - description.Length), description.Length), description);
        for (var row = 0; row < Rows; row++)
        {
            if (random.Sometimes(DroppedPartials))
                CloseUp.Row(description, row).Clear();
            CloseUp.Row(description, row).CopyTo(partial.Input(at * Rows + row));
        }
        description.AsSpan(^Outline.Count..).CopyTo(note.Input(at)[^Outline.Count..]);
        description.AsSpan(^Outline.Count..)[..Outline.GlanceCount].CopyTo(glance.Input(at));
    }

    void BlameChord(Example example, int row)
    {
        Span<float> output = chord.Output(row), error = chord.Error(row);
        error[0] = example.Weight * Error(output[0], example.IsPlayed);
        error[3] = example.Weight * SlipWeight * Error(output[3], example.IsSlip);
        // Errors 1 and 2 then stay zero, as Forward left them.
        if (example.Times is not (var first, var last))
            return;
        // A miss counts as one frame at most, so that outliers don't take over: 6 predicted where
        // 2 is true gives 1 × 0.05 × the weight.
        error[1] = example.Weight * TimeWeight * Math.Clamp(Nets.TimeStep * output[1] - first, -1, 1);
        error[2] = example.Weight * TimeWeight * Math.Clamp(Nets.TimeStep * output[2] - last, -1, 1);
    }

    void BlameNotes(Example example, int row, int first)
    {
        Span<float> pooled = chord.Input(row), blame = chord.InputError(row);
        foreach (var (index, one) in example.Notes.Index())
        {
            Span<float> output = note.Output(first + index), error = note.Error(first + index);
            // The way back through the pooling: the first part of the blame goes whole to each
            // note whose output was picked, even on a tie. The second part is shared out as for a
            // mean, so 0.6 over three notes gives 0.2 each.
            for (var i = 0; i < error.Length; i++)
                error[i] = (output[i] == pooled[i] ? blame[i] : 0) + blame[Nets.NoteSummary + i] / example.Notes.Length;
            // The first outputs also have answers of their own, whose errors are added to the
            // chord's blame; an unknown answer adds nothing.
            error[0] += example.Weight * NoteWeight * Error(output[0], one.Begins);
            for (var i = 1; i <= one.AreStruck.Length; i++)
                error[i] += example.Weight * NoteWeight * Error(output[i], one.AreStruck[i - 1]);
            glance.Error(first + index)[0] =
                example.Weight * (one.Begins == true ? GlanceKeenness : 1) * Error(glance.Output(first + index)[0], one.Begins);
        }
    }
}
