namespace Vesk.Songs;

public sealed partial class Band
{
    const int LowestBass = 28;

    IEnumerable<Hit> BassLine(List<Span> spans)
    {
        var root = bassFloor + 5;
        foreach (var span in spans)
        {
            root = BassNote(span.Chord.Root, root);
            var next = BassNote(tune.ChordAt(Math.Min(span.End, tune.Length - 1)).Root, root);
            IEnumerable<Hit> hits =
                span.Start >= tune.LastBar ? [new Hit(span.Start, span.Length * 0.7, root, 92)]
                : span.Start < tune.CountIn && !tune.HasShortBars ? [new Hit(span.Start, span.Length * 0.45, root, 92)]
                : style.BassWalks && span.Length == Ticks.Whole ? Walk(span, root, next)
                : RootAndFifth(span, root, next);
            foreach (var hit in hits)
                yield return hit;
        }
    }

    int BassNote(int pitchClass, int near) => Nearest(pitchClass, near, bassFloor, 12);

    IEnumerable<Hit> RootAndFifth(Span span, int root, int next)
    {
        var middle = tune.Beats switch { 3 => tune.Bar, 5 => 3 * tune.Beat, _ => tune.Bar / 2 };
        var lead = Approach(span, root, next);
        var end = lead?.Start ?? span.End;
        yield return new Hit(span.Start, Math.Min(end - span.Start, middle) * 0.92, root, 94);
        if (end - span.Start - middle >= Ticks.Eighth)
        {
            yield return new Hit(span.Start + middle, (end - span.Start - middle) * 0.9,
                Nearest(span.Chord.Fifth, root - 5, bassFloor, 14), 82);
        }
        if (lead != null)
            yield return lead;
    }

    /// <summary>The note of the key from which the bass steps to the next root, on the side where it is.</summary>
    Hit? Approach(Span span, int root, int next)
    {
        var isWanted = style.BassLeadsFromStart || ThirdOfSong(span.Start) > 0;
        if (!isWanted || next % 12 == root % 12 || span.Length < tune.Bar || tune.Bar < Ticks.Half || span.End >= tune.LastBar)
            return null;

        var side = next > root ? -1 : 1;
        var key = next + side;
        while (!tune.IsInKey(key))
            key += side;
        var length = tune.BeatType == 8 || tune.HasShortBars ? Ticks.Eighth : Ticks.Quarter;
        return key == root || key < LowestBass || Rubs(key, span.End - length)
            ? null
            : new Hit(span.End - length, length * 0.9, key, 80);
    }

    IEnumerable<Hit> Walk(Span span, int root, int next)
    {
        var last = next % 12 == root % 12 ? root + 9 : Rubs(next - 1, span.End - Ticks.Quarter) ? next + 2 : next - 1;
        int[] keys = [root, root + Spelling.ClassOf(span.Chord.Tones[1] - root), root + 7, last];
        return keys.Select((key, beat) => new Hit(span.Start + beat * Ticks.Quarter, 0.9 * Ticks.Quarter,
            key > bassFloor + 13 ? key - 12 : Math.Max(LowestBass, key), beat % 2 == 0 ? 92 : 84));
    }
}
