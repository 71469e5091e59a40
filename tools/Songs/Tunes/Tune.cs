namespace Vesk.Songs;

/// <summary>A melody with its chords and words, bar for bar from the count-in to the end.</summary>
public sealed record Tune
{
    public string Title { get; init; } = "";
    public string Composer { get; init; } = "";

    /// <summary>Quarter notes a minute.</summary>
    public int Tempo { get; init; }
    public int Beats { get; init; }
    public int BeatType { get; init; }

    /// <summary>The key signature; flat keys have fewer than 0 sharps.</summary>
    public int Sharps { get; init; }
    public int Bars { get; init; }
    public IReadOnlyList<Note> Notes { get; init; } = [];
    public IReadOnlyList<(int Start, Chord Chord)> Chords { get; init; } = [];
    public IReadOnlyList<Word[]> Lyrics { get; init; } = [];

    public int Beat => Ticks.Whole / BeatType;

    /// <summary>What is felt as one beat: three eighths in 3/8 and 6/8.</summary>
    public int Pulse => BeatType == 8 ? 3 * Beat : Beat;

    public int Bar => Beats * Beat;

    public int Length => Bars * Bar;

    public double Seconds => SecondsAt(Length);

    public bool HasShortBars => Bar <= Ticks.Half;

    /// <summary>The length by which phrases and rows are measured: one bar, or two short ones.</summary>
    public int LongBar => HasShortBars ? 2 * Bar : Bar;

    /// <summary>Where the count-in ends: at the bar line nearest to the first note, so that a pickup lies before it.</summary>
    public int CountIn => Math.Max(LongBar, (Notes[0].Start + Bar / 2) / Bar * Bar);

    public int LastBar => Length - Bar;

    public double SecondsAt(double ticks) => Ticks.ToSeconds(ticks, Tempo);

    public Chord ChordAt(int tick) => Chords.LastOrDefault(change => change.Start <= tick, Chords[0]).Chord;

    public bool IsInKey(int pitch)
    {
        var note = Spelling.Of(pitch, Sharps);
        return note.Alter == Spelling.AlterInKey(note.Letter, Sharps);
    }

    /// <summary>Notes below the lowest string sound an octave higher, as ukulele players have them.</summary>
    public Tune Above(int lowest) => this with
    {
        Notes = [.. Notes.Select(note => note.Top < lowest ? note with { Pitches = [.. note.Pitches.Select(pitch => pitch + 12)] } : note)],
    };

    public Tune Transposed(int semitones) => this with
    {
        Sharps = Spelling.ClassOf(Sharps + 7 * semitones + 6) - 6,
        Notes = [.. Notes.Select(note => note with { Pitches = [.. note.Pitches.Select(pitch => pitch + semitones)] })],
        Chords = [.. Chords.Select(change => (change.Start, change.Chord.Transposed(semitones)))],
    };
}
