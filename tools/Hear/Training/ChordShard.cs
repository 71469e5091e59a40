/*
 * Runs batches of chords forward through three nets and their errors back again, leaving the
 * gradients in its passes for the caller's descent step. Partials are summed up into notes, and
 * each note is judged beside a pool of its whole chord; on the way back each net's input errors
 * become the output errors of the one before, so the order in Learn is fixed. The buffers are
 * reused from batch to batch, so a shard belongs to one thread at a time.
 */
namespace Vesk.Hear;

/// <summary>One thread's share of a step: the way of <see cref="ChordNets"/> for many chords at once, and back.</summary>
/// <param name="nets">The layers of the partial, note and chord net.</param>
sealed class ChordShard(Layer[][] nets, Random random)
{
    const int Notes = 64;
    const int Rows = ChordView.Partials;
    const int Summary = ChordNets.NoteSummary;
    const double DroppedPartials = 0.05;
    const float Blur = 0.1f;

    // Where the two can't be told apart, right playing comes first.
    const float WeightOfRight = 2;

    readonly Pass partial = new(nets[0], Notes * Rows);
    readonly Pass note = new(nets[1], Notes);
    readonly Pass chord = new(nets[2], Notes);
    readonly float[] description = new float[ChordView.Length];
    readonly float[] noise = [.. Enumerable.Range(0, 1 << 14).Select(_ => Blur * random.Noise())];

    public Pass[] Passes => [partial, note, chord];

    /// <summary>Adds the gradients of as many examples, picked at random, as fill a batch.</summary>
    public void Learn(ChordExample[] examples)
    {
        var batch = new List<(ChordExample Example, int First)>();
        var count = 0;
        // The first example that doesn't fit is dropped and ends the batch: chords of six notes
        // stop at 60, as 66 would pass 64. No example may have more than 64 notes.
        for (var example = random.OneOf(examples); count + example.Notes.Length <= Notes; example = random.OneOf(examples))
        {
            batch.Add((example, count));
            foreach (var one in example.Notes)
                Put(one, count++);
        }
        partial.Forward(count * Rows);
        // The summaries of a note's partials fill the front of its input; Put has already written
        // the rest at the back.
        for (var i = 0; i < count; i++)
            partial.Output(i * Rows, Rows).CopyTo(note.Input(i));
        note.Forward(count);
        foreach (var (example, first) in batch)
            Join(first, example.Notes.Length);
        chord.Forward(count);

        foreach (var (example, first) in batch)
        {
            foreach (var (index, sounds) in example.Sound.Index())
            {
                var weight = sounds == true ? WeightOfRight : 1;
                chord.Error(first + index)[0] = weight * Shard.Error(chord.Output(first + index)[0], sounds);
            }
        }
        chord.Backward(toInputs: true);
        foreach (var (example, first) in batch)
            BlameNotes(first, example.Notes.Length);
        note.Backward(toInputs: true);
        for (var i = 0; i < count; i++)
            note.InputError(i)[..^ChordView.RestLength].CopyTo(partial.Error(i * Rows, Rows));
        partial.Backward(toInputs: false);
    }

    /// <summary>
    /// Noise is added before partials are dropped, so that a dropped one is exactly zero. The
    /// values at the end, which belong to no partial, get noise but are never dropped.
    /// </summary>
    void Put(sbyte[] packed, int at)
    {
        Shard.Unpack(packed, description);
        Dsp.Add(noise.AsSpan(random.Next(noise.Length - description.Length), description.Length), description);
        for (var row = 0; row < Rows; row++)
        {
            var values = description.AsSpan(row * ChordView.PartialLength, ChordView.PartialLength);
            if (random.Sometimes(DroppedPartials))
                values.Clear();
            values.CopyTo(partial.Input(at * Rows + row));
        }
        description.AsSpan(^ChordView.RestLength..).CopyTo(note.Input(at)[^ChordView.RestLength..]);
    }

    /// <summary>
    /// Each note's input becomes its own summary, then the greatest and then the mean of each unit
    /// over its chord. Notes of other chords in the batch stay out of the pool.
    /// </summary>
    void Join(int first, int length)
    {
        for (var i = first; i < first + length; i++)
        {
            note.Output(i).CopyTo(chord.Input(i));
            Nets.Pool(note.Output(first, length), chord.Input(i)[Summary..]);
        }
    }

    /// <summary>
    /// Undoes Join. All notes of a chord were given the same pool, so its errors are summed over
    /// them first. The blame for a maximum goes to the note that supplied it, or whole to each that
    /// ties; that for a mean is shared equally, a sixth each among six notes.
    /// </summary>
    void BlameNotes(int first, int length)
    {
        Span<float> greatest = chord.Input(first).Slice(Summary, Summary), blame = stackalloc float[2 * Summary];
        blame.Clear();
        for (var i = first; i < first + length; i++)
            Dsp.Add(chord.InputError(i)[Summary..], blame);
        for (var i = first; i < first + length; i++)
        {
            Span<float> output = note.Output(i), error = note.Error(i), own = chord.InputError(i);
            for (var unit = 0; unit < Summary; unit++)
                error[unit] = own[unit] + (output[unit] == greatest[unit] ? blame[unit] : 0) + blame[Summary + unit] / length;
        }
    }
}
