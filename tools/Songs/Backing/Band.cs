namespace Vesk.Songs;

/// <summary>Arranges a backing that stays out of the learner's octave and grows with each third of the song.</summary>
public sealed partial class Band
{
    const int MiddleC = 60;
    const int HighestChordFloor = 74;
    const int HighestMelodyNote = 91;

    readonly Tune tune;
    readonly BandStyle style;
    readonly bool learnerHasChords;

    /// <summary>The lowest notes of the chords' octave and of the bass.</summary>
    readonly int chordFloor;
    readonly int bassFloor;
    readonly bool learnerPlaysLow;

    /// <param name="played">The pitches that the learner plays or sings, each as often as it occurs.</param>
    public Band(Tune tune, BandStyle style, IEnumerable<int> played, bool learnerHasChords)
    {
        this.tune = tune;
        this.style = style;
        this.learnerHasChords = learnerHasChords;
        var pitches = played.Order().ToArray();
        var low = pitches[pitches.Length / 10];
        var high = pitches[pitches.Length * 9 / 10];
        chordFloor = high + 2 <= HighestChordFloor ? Math.Max(high + 2, MiddleC) : Math.Max(MiddleC - 12, low - 13);
        bassFloor = style.Bass == Voice.Cello ? 36 : low >= 53 ? 33 : LowestBass;
        learnerPlaysLow = low < MiddleC - 12;
    }

    /// <param name="melodyLevel">Loudness of the melody against all other parts, in LU.</param>
    public List<Part> Arrange(double melodyLevel)
    {
        List<Part> parts =
        [
            Part.OfDrums(DrumKit.Standard, CountIn()) with { Level = 2, Reverb = 0.08f },
            Part.OfDrums(style.Kit, Drums()) with { Level = -4, Pan = 0.1f, Reverb = 0.24f, Wobble = 3 },
            Part.Of(style.Melody, Melody()) with
            {
                Level = style.Demonstrates ? 3 : melodyLevel, IsLead = true, Pan = -0.1f, Reverb = 0.35f, Wobble = 2,
            },
        ];
        if (tune.Chords.Count > 0)
            parts.AddRange(Harmony());
        return parts.FindAll(part => part.Hits.Count > 0);
    }

    Part[] Harmony()
    {
        var spans = Spans();

        // The font's warm pad and its low strings lie off zero, which would eat headroom and thump at every chord.
        float? padLowCut = style.Pad == Voice.WarmPad || chordFloor < MiddleC ? 80 : null;
        return
        [
            Part.Of(style.Bass, BassLine(spans)) with { Level = learnerPlaysLow ? -3 : 0, Reverb = 0.1f, Wobble = 3 },
            Part.Of(style.Chords, spans.SelectMany(Chords)) with
            {
                Level = learnerHasChords ? -5 : -1, Pan = -0.3f, Reverb = 0.35f, Wobble = 6,
            },
            Part.Of(style.Pad, spans.SelectMany(Pad)) with { Level = -7, Pan = 0.3f, Reverb = 0.55f, LowCut = padLowCut },
            Part.Of(style.Answers, Answers()) with { Level = -4, Pan = 0.4f, Reverb = 0.47f, Wobble = 5 },
        ];
    }

    /// <summary>
    /// An octave above the learner, where it cannot be taken for his playing; of broken chords only each beat's top.
    /// </summary>
    IEnumerable<Hit> Melody()
    {
        var line = tune.Notes.Where(note => !note.Has(Marks.Knock)).ToList();
        var up = style.Demonstrates || line.Max(note => note.Top) + 12 > HighestMelodyNote ? 0 : 12;
        if (line.Zip(line.Skip(1), (from, to) => Math.Abs(from.Top - to.Top)).DefaultIfEmpty().Average() > 4)
        {
            var tops = line.GroupBy(note => note.Start / Ticks.Quarter, (_, beat) => beat.MaxBy(note => note.Top)!).ToList();
            var ends = tops.Skip(1).Select(next => next.Start).Append(tune.Length);
            line = [.. tops.Zip(ends, (note, end) => note with { Length = Math.Min(Ticks.Half, end - note.Start) })];
        }
        return line.Select(note => new Hit(note.Start, note.Length * (note.Has(Marks.Staccato) ? 0.5 : 0.94), note.Top + up,
            Velocity: note.Start % tune.Bar == 0 ? 92 : 84));
    }

    int ThirdOfSong(int tick) => Math.Clamp(3 * (tick - tune.CountIn) / Math.Max(1, tune.Length - tune.CountIn), 0, 2);

    /// <summary>Whether the pitch lies a semitone from the melody note that sounds, in any octave.</summary>
    bool Rubs(int pitch, int tick) => tune.Notes.Any(note => note.Start <= tick && tick < note.End && Rubs(pitch, note));

    static bool Rubs(int pitch, Note note) => note.Pitches.Any(other => Spelling.ClassOf(other - pitch) is 1 or 11);

    static int Nearest(int pitchClass, int to, int lowest, int range) =>
        Enumerable.Range(lowest, range + 1).Where(pitch => pitch % 12 == pitchClass).MinBy(pitch => Math.Abs(pitch - to));

    string ForMetre(string inFour, string inThree, string inSix) =>
        tune.BeatType == 8 ? inSix : tune.Beats == 3 ? inThree : inFour;

    char SignAt(string pattern, int tick) => pattern == "" ? '.' : pattern[tick % tune.Bar / Ticks.Eighth % pattern.Length];
}
