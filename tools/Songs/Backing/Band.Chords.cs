namespace Vesk.Songs;

public sealed partial class Band
{
    const int RollStep = 10;

    /// <summary>A stretch of one chord inside one bar, and the three notes the band plays for it.</summary>
    sealed record Span(int Start, int End, Chord Chord, int[] Voicing)
    {
        public int Length => End - Start;
    }

    List<Span> Spans()
    {
        var cuts = tune.Chords.Select(change => change.Start)
            .Union(Enumerable.Range(0, tune.Bars + 1).Select(bar => bar * tune.Bar))
            .Order().ToArray();
        int[] voicing = [chordFloor + 2, chordFloor + 6, chordFloor + 10];
        var spans = new List<Span>();
        foreach (var (start, end) in cuts.Zip(cuts.Skip(1)))
        {
            var chord = tune.ChordAt(start);
            voicing = NearestVoicing(chord, voicing);
            spans.Add(new Span(start, end, chord, voicing));
        }
        return spans;
    }

    int[] NearestVoicing(Chord chord, int[] last)
    {
        int[] tones = chord.Tones switch
        {
            [var root, var third, _, var seventh] => [root, third, seventh],
            [var root, var fifth] => [root, fifth, root],
            var triad => triad,
        };
        var keys = Enumerable.Range(chordFloor, 16).Where(key => tones.Contains(key % 12)).ToArray();
        var voicings =
            from low in keys
            from middle in keys
            from high in keys
            where middle >= low + 3 && high >= middle + 3
            select new[] { low, middle, high };
        return voicings.Where(voicing => voicing.Select(key => key % 12).Order().SequenceEqual(tones.Order()))
            .MinBy(Movement) ?? [.. keys.Take(2), keys[0] + 12];

        double Movement(int[] voicing) =>
            voicing.Zip(last, (to, from) => Math.Abs(to - from)).Sum() + 0.2 * Math.Abs(voicing[1] - chordFloor - 6);
    }

    IEnumerable<Hit> Chords(Span span)
    {
        if (span.Start >= tune.LastBar || span.Start < tune.CountIn)
        {
            return IsPickup(span)
                ? []
                : span.Voicing.Select((key, index) => new Hit(span.Start + RollStep * index, span.Length * 0.6, key, 78));
        }

        var pattern = (tune.Beats, tune.BeatType) switch
        {
            (3, 8) => ".cc",
            (5, _) => style.InFour + "..",
            _ => ForMetre(style.InFour, style.InThree, style.InSix),
        };
        return Ticks.Steps(span.Start, span.End, Ticks.Eighth).SelectMany(tick => ChordHits(span, SignAt(pattern, tick), tick));
    }

    IEnumerable<Hit> ChordHits(Span span, char sign, int tick)
    {
        int[] keys = sign switch
        {
            '.' => [],
            'c' or 'C' => learnerHasChords ? span.Voicing[1..] : span.Voicing,
            _ => [span.Voicing[sign - '1']],
        };
        var length = Math.Min(span.End - tick, Ticks.Quarter * sign switch { 'C' => 1.4, 'c' => 0.42, _ => 0.95 });
        var velocity = (tick % tune.Bar == 0 ? 84 : 74) + 4 * ThirdOfSong(tick);
        return keys.Where(key => !Rubs(key, tick)).Select(key => new Hit(tick, length, key, velocity));
    }

    IEnumerable<Hit> Pad(Span span)
    {
        if (IsPickup(span) || ThirdOfSong(span.Start) == 0 && !learnerHasChords && !style.PadFromStart)
            yield break;
        foreach (var key in span.Voicing.Where(key => !Rubs(key, span.Start)).Take(2))
        {
            var clash = tune.Notes.FirstOrDefault(note =>
                note.Start > span.Start && note.Start < span.End && note.Length >= Ticks.Quarter && Rubs(key, note));
            yield return new Hit(span.Start,
                ((clash?.Start ?? span.End) - span.Start) * (span.Start >= tune.LastBar ? 0.65 : 0.98), key, 60);
        }
    }

    /// <summary>Two or three high chord notes while the learner holds a long one, every second time.</summary>
    IEnumerable<Hit> Answers()
    {
        var floor = chordFloor > MiddleC + 12 ? chordFloor : chordFloor + 10;
        var held = tune.Notes.Where(note =>
            !learnerHasChords && ThirdOfSong(note.Start) > 0 && note.Length >= Math.Min(Ticks.Half, tune.Bar)
                && note.End <= tune.LastBar);
        foreach (var note in held.Where((_, index) => index % 2 == 0))
        {
            var tones = tune.ChordAt(note.Start + Ticks.Quarter).Tones;
            for (var index = 0; index < (note.Length >= 3 * Ticks.Quarter ? 3 : 2); index++)
            {
                var key = Nearest(tones[index % tones.Length], floor + 4 * index, floor, 14);
                var tick = note.Start + Ticks.Quarter + index * Ticks.Eighth;
                if (!Rubs(key, tick))
                    yield return new Hit(tick, 0.6 * Ticks.Quarter, key, 70 - 4 * index);
            }
        }
    }

    bool IsPickup(Span span) => span.Start > 0 && span.Start < tune.CountIn && !tune.HasShortBars;
}
