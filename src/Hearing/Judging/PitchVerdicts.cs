/*
 * Holds up to NoteRequest.MostPitches verdicts inline, with Count marking how many of them are in
 * use.
 */
using System.Collections;
using System.Runtime.CompilerServices;

namespace Vesk.Hearing;

/// <summary>A short list that lies within its <see cref="Verdict"/>, so that judging makes no garbage.</summary>
public readonly record struct PitchVerdicts : IReadOnlyList<PitchVerdict>
{
    readonly Items items;

    public PitchVerdicts(ReadOnlySpan<PitchVerdict> verdicts)
    {
        // Throws if there are more verdicts than places.
        verdicts.CopyTo(items);
        Count = verdicts.Length;
    }

    public int Count { get; }

    /// <summary>
    /// Cutting to Count first makes an index into the unused places throw.
    /// </summary>
    public PitchVerdict this[int index] => items[..Count][index];

    public bool Equals(PitchVerdicts other) => items[..Count].SequenceEqual(other.items[..other.Count]);

    /// <summary>
    /// Lists that differ only after the first verdict share a hash; Equals tells them apart.
    /// </summary>
    public override int GetHashCode() => HashCode.Combine(Count, items[0]);

    /// <summary>
    /// The iterator is an object on the heap; a loop over Count and the indexer needs none.
    /// </summary>
    public IEnumerator<PitchVerdict> GetEnumerator()
    {
        for (var index = 0; index < Count; index++)
            yield return this[index];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    [InlineArray(NoteRequest.MostPitches)]
    struct Items
    {
        PitchVerdict first;
    }
}
