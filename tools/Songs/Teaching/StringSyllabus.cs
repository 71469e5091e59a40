/*
 * Translates songs, chord trainers and lesson texts for guitar and ukulele into the terms that
 * CourseCheck compares, and sets the limits for them. NeedsOf reads an accompaniment by its chords
 * and its pattern, and a melody stroke by stroke through TermsOf. NotPlayed uses TermsOf and
 * SignsOf in the other direction, to find which taught terms a series of touches leaves out. The
 * instrument decides whether guides must have been shown and how many new terms are allowed.
 */
using System.Text.RegularExpressions;
using Vesk.Server;

namespace Vesk.Songs;

/// <summary>Reads the songs and chord trainers of guitar and ukulele.</summary>
public sealed partial class StringSyllabus(StringInstrument instrument) : Syllabus
{
    const int MostNew = 2;
    const int MostNewHighUp = 4;
    const int FifthPosition = 4;
    const int NinthPosition = 7;
    const string HighUp = "position5";

    /// <summary>Shares of the shortest step and of the tempo that were played before. What goes beyond is too hard.</summary>
    const double ShortestStep = 0.64;
    const double QuickestTempo = 1.3;

    /// <summary>Seconds that a chord must last before the hand takes the next one.</summary>
    const double ShortestChord = 0.9;

    static readonly (Marks Any, string Term)[] Techniques =
    [
        (Marks.HammerOn, "HammerOn"), (Marks.PullOff, "PullOff"), (Marks.Slide, "Slide"), (Marks.Vibrato, "Vibrato"),
        (Marks.PalmMute, "PalmMute"), (Marks.Bend, "bend"), (Marks.Knock, "knock"), (Marks.Roll, "roll"),
        (Marks.Accent | Marks.Staccato, "accent"),
    ];

    /// <summary>
    /// Terms that single touches can't prove, because they depend on the time, the key or the whole
    /// song. NotPlayed leaves them out.
    /// </summary>
    static readonly string[] TakesMoreThanStrokes = ["rest", "accidental", "barre", StringPart.MelodyWithBass];

    public override bool NeedsGuidesShown => !instrument.IsUkulele;

    public override IEnumerable<string> NeedsOf(Song song) => song.Name.IsAccompaniment ? Accompaniment(song) : Melody(song);

    public override IEnumerable<string> TaughtBy(GameLesson trainer) => trainer.Chords.Select(chord => Chord(chord));

    public override bool ComesWithSongs(string term) =>
        IsPlace(term) || term.StartsWith("length") || term.EndsWith("time")
        || term is "triplet" or "rest" or "tie" or "offbeat" or "accent" or "w3";

    /// <summary>
    /// In drills, new places on the neck are not counted. The ukulele gets the higher limit only
    /// once the fifth position is known.
    /// </summary>
    public override bool IsTooMuch(Song song, IReadOnlyList<string> added, IReadOnlySet<string> known) =>
        added.Count(term => song.Arrangement.Band != BandStyle.Drill || !IsPlace(term))
            > (instrument.IsUkulele && known.Contains(HighUp) ? MostNewHighUp : MostNew);

    public override bool IsTooMuch(GameLesson trainer, IReadOnlyList<string> added) => added.Count > MostNew;

    public override IEnumerable<string> TooHard(Song song, Experience learner)
    {
        var step = Experience.ShortestStepOf(song);
        // If the quickest step so far was 0.5 s, the limit is 0.32 s, so a sudden doubling of the
        // speed is reported.
        if (step < ShortestStep * learner.ShortestStep)
            yield return $"notes follow within {step:0.00} s, so far within {learner.ShortestStep:0.00} s";
        // A tune that was not played before gets a limit beyond reach, so the lookup in the
        // message finds a tempo whenever it runs. After 80 beats a minute, 100 passes and 110 does
        // not.
        if (song.Tune.Tempo > QuickestTempo * learner.Tempos.GetValueOrDefault(song.Name.Tune, int.MaxValue))
            yield return $"{song.Tune.Tempo} beats a minute, last time {learner.Tempos[song.Name.Tune]}";
        if (song.Name.IsAccompaniment)
        {
            var held = ShortestChordOf(song);
            if (held < ShortestChord)
                yield return $"a chord is held for only {held:0.00} s";
        }
    }

    public override IEnumerable<string> Missing(string text, IReadOnlySet<string> held)
    {
        // Single letters can also name notes, so they are read as chords only where the lesson
        // deals with chords. The barre form of a chord fulfils the promise too.
        var isAboutChords = held.Any(term => term.StartsWith(Chord("")));
        return ChordName().Matches(text).Select(name => Chord(name.Value))
            .Where(term => isAboutChords && !held.Contains(term) && !held.Contains($"{term}_barre"));
    }

    public override IEnumerable<string> NotPlayed(IEnumerable<string> taught, IEnumerable<Touch> played)
    {
        // Start and length are placeholders, as TermsOf and SignsOf look only at stops, marks and
        // shape.
        var strokes = played.Select(touch => new Stroke(0, 1, touch.Stops, touch.Marks, touch.Shape)).ToList();
        // A pattern is known by what follows the last hyphen of its name, the same piece that
        // Accompaniment takes from the style.
        var patterns = StringPart.PatternsOf(strokes.SelectMany(SignsOf).ToHashSet()).Select(pattern => pattern.Split('-')[^1]);
        return taught.Where(term => !term.StartsWith("length") && !term.EndsWith("time") && !TakesMoreThanStrokes.Contains(term))
            .Except(strokes.SelectMany(TermsOf)).Except(patterns);
    }

    /// <summary>The signs that <see cref="StringPart"/> has for it.</summary>
    static string SignsOf(Stroke stroke) =>
        stroke.Has(Marks.Chop) ? "x"
        : stroke.Has(Marks.Down) ? "↓"
        : stroke.Has(Marks.Up) ? "↑"
        : stroke.Has(Marks.Roll) ? "r"
        : stroke.Has(Marks.FingerKnock) ? "k"
        : stroke is { Stops: [var stop], Shape: { } shape } ? (stop == shape.Stops[0] ? "B" : "") + stop.String
        : "";

    static double ShortestChordOf(Song song)
    {
        // Keeps the strokes at which the chord changes, so repeated strums count as one chord. The
        // last chord has no successor and is not measured; a song with one chord gives infinity.
        // Strokes need a shape here, which is why only accompaniments are passed in.
        var changes = song.Strokes.Where((stroke, index) =>
            index == 0 || stroke.Shape!.Chord != song.Strokes[index - 1].Shape!.Chord).ToList();
        return changes.Zip(changes.Skip(1), (from, to) => song.Tune.SecondsAt(to.Start - from.Start))
            .DefaultIfEmpty(double.PositiveInfinity).Min();
    }

    static IEnumerable<string> Accompaniment(Song song)
    {
        var shapes = song.Strokes.Select(stroke => stroke.Shape!).Distinct().ToList();
        // Movable shapes count as barre chords only if the song's name asks for full barres;
        // otherwise they are listed as plain chords.
        var barres = song.Name.FullBarre ? shapes.Where(shape => shape.IsMovable) : [];
        return
        [
            .. Metre(song.Tune),
            song.Name.Style.Split('-')[^1],
            .. shapes.Except(barres).Select(shape => Chord(shape.Chord.Name)),
            .. barres.SelectMany(shape => new[] { "barre", Chord($"{shape.Chord.Name}_barre") }),
        ];
    }

    static IEnumerable<string> Melody(Song song)
    {
        var tune = song.Tune;
        foreach (var term in Rhythm(song))
            yield return term;
        if (song.Name.Style == StringPart.MelodyWithBass)
            yield return StringPart.MelodyWithBass;
        foreach (var stroke in song.Strokes)
        {
            foreach (var term in TermsOf(stroke))
                yield return term;
            if (IsTied(stroke, tune))
                yield return "tie";
            // A note of at least one beat that starts half a beat late sounds across the next
            // beat.
            if (stroke.Length >= Ticks.Quarter && stroke.Start % tune.Bar % Ticks.Quarter == Ticks.Eighth)
                yield return "offbeat";
            // Only the last stop of the stroke is checked for an accidental.
            if (stroke.Stops is [.., var top] && Spelling.Of(top.Pitch, tune.Sharps).Alter != 0)
                yield return "accidental";
        }
    }

    /// <summary>Its techniques, and either the strummed chord or the places on the neck.</summary>
    static IEnumerable<string> TermsOf(Stroke stroke)
    {
        foreach (var (any, term) in Techniques)
        {
            if (stroke.Has(any))
                yield return term;
        }
        // A strum is learned as a whole chord, so its strings and frets are not listed as places.
        if (stroke is { Shape: { } shape } && stroke.Has(Marks.Down | Marks.Up | Marks.Chop | Marks.Roll))
        {
            yield return "s1";
            yield return Chord(shape.Chord.Name);
            yield break;
        }
        if (stroke.Stops.Length > 1)
            yield return stroke.Stops.Length == 2 ? "together2" : "together3";
        foreach (var stop in stroke.Stops)
        {
            // This is the fret under the first finger: fret 7 with finger 3 gives 5 and counts as
            // "position5", while fret 3 with finger 3 gives 1 and stays a place of its own, such
            // as "2/3".
            yield return (stop.Fret - stop.Finger + 1) switch
            {
                >= NinthPosition when stop.Fret > 0 => "position9",
                >= FifthPosition when stop.Fret > 0 => HighUp,
                _ => $"{stop.String}/{stop.Fret}",
            };
        }
    }

    static string Chord(string name) => $"chord {name}";

    /// <summary>
    /// A metre such as "3/4time" starts with a digit too and has to be ruled out.
    /// </summary>
    static bool IsPlace(string term) => char.IsAsciiDigit(term[0]) && !term.EndsWith("time");

    /// <summary>
    /// Finds names such as "Am", "F#m" or "G7". The conditions around it keep out words, notes with
    /// an octave such as "C4", and keys such as "G大调".
    /// </summary>
    [GeneratedRegex("(?<![A-Za-z升降])[A-G][#b]?m?7?(?![A-Za-z0-9♯♭]|大调|小调)")]
    private static partial Regex ChordName();
}
