using Vesk.Server;

namespace Vesk.Songs;

/// <summary>
/// Reads what the songs and trainers of one instrument ask for and teach. Each such thing is a term: "3/2" is a place on the
/// neck, "key C4" a key, "length1.5" a dotted quarter, "chord Em" a chord, "s4" a pattern of strums.
/// </summary>
public abstract class Syllabus
{
    /// <summary>Whether a clip must have been a lesson before a song shows it as a guide.</summary>
    public virtual bool NeedsGuidesShown => true;

    public static Syllabus Of(string instrument) => instrument == World.Keyboard
        ? new KeyboardSyllabus()
        : new StringSyllabus(StringInstrument.All.Single(strings => strings.Name == instrument.ToLowerInvariant()));

    public abstract IEnumerable<string> NeedsOf(Song song);

    public abstract IEnumerable<string> TaughtBy(GameLesson trainer);

    /// <summary>Whether a song may be the first to use it; all else comes from clips and trainers.</summary>
    public abstract bool ComesWithSongs(string term);

    public abstract bool IsTooMuch(Song song, IReadOnlyList<string> added, IReadOnlySet<string> known);

    public abstract bool IsTooMuch(GameLesson trainer, IReadOnlyList<string> added);

    /// <summary>Which strings, keys and strokes a clip doesn't play although it is said to teach them.</summary>
    public abstract IEnumerable<string> NotPlayed(IEnumerable<string> taught, IEnumerable<Touch> played);

    /// <summary>What a text names although the lessons it speaks of don't hold it.</summary>
    public abstract IEnumerable<string> Missing(string text, IReadOnlySet<string> held);

    /// <summary>What asks too much of hands that have played only the songs before.</summary>
    public abstract IEnumerable<string> TooHard(Song song, Experience learner);

    public static string Length(int ticks) => FormattableString.Invariant($"length{ticks / (double)Ticks.Quarter}");

    /// <summary>The metre, and how long notes and rests last.</summary>
    protected static IEnumerable<string> Rhythm(Song song)
    {
        foreach (var metre in Metre(song.Tune))
            yield return metre;
        if (song.Strokes.Zip(song.Strokes.Skip(1)).Any(pair => pair.First.End < pair.Second.Start))
            yield return "rest";
        foreach (var stroke in song.Strokes.Where(stroke => !IsTied(stroke, song.Tune)))
            yield return stroke.Length % (Ticks.Sixteenth / 2) == 0 ? Length(stroke.Length) : "triplet";
    }

    protected static IEnumerable<string> Metre(Tune tune) =>
        tune is { Beats: 2 or 4, BeatType: 4 } ? [] : [$"{tune.Beats}/{tune.BeatType}time"];

    /// <summary>Whether it is held over a bar line.</summary>
    protected static bool IsTied(Stroke stroke, Tune tune) => stroke.Start / tune.Bar != (stroke.End - 1) / tune.Bar;
}
