/*
 * Translates keyboard songs, trainers and lesson texts into the terms that CourseCheck compares,
 * and sets the limits for how much may be new or hard. NeedsOf gathers the terms of a song from
 * its rhythm, its accidentals, the movement of each hand and its keys. TaughtBy reads the terms of
 * a trainer from the names of its items. The methods keep no state; what the learner has met is
 * passed in. Terms may be returned repeatedly, and the caller removes the duplicates.
 */
using Vesk.Server;

namespace Vesk.Songs;

/// <summary>Reads the songs and trainers of the keyboard.</summary>
public sealed class KeyboardSyllabus : Syllabus
{
    const int MostNew = 2;
    const int MostNewKeys = 4;
    const int MiddleC = 60;
    const double LeastStep = 0.5;
    const double LeastStepWithHalfBeats = 0.3;
    const string LeftHand = "left hand";
    const string BassClef = "bass clef";

    static readonly string HalfBeat = Length(Ticks.Eighth);
    static readonly string Dotted = Length(Ticks.Quarter * 3 / 2);

    /// <summary>
    /// What a Chinese lesson text may mention, with the term that must then occur in the lesson.
    /// Two wordings can lead to the same term.
    /// </summary>
    static readonly Dictionary<string, string> Words = new()
    {
        ["全音符"] = Length(Ticks.Whole), ["二分"] = Length(Ticks.Half), ["四分"] = Length(Ticks.Quarter), ["八分音符"] = HalfBeat,
        ["附点"] = Dotted, ["休止符"] = "rest", ["弱起"] = "pickup", ["三拍"] = "3/4time", ["3/4 拍"] = "3/4time",
        ["升号"] = "sharp", ["降号"] = "flat", ["低音谱号"] = BassClef, ["两手"] = "hands together",
    };

    /// <summary>What is taught by the signs that name the items of a rhythm trainer.</summary>
    static readonly Dictionary<char, string[]> Signs = new()
    {
        ['w'] = [Length(Ticks.Whole)], ['h'] = [Length(Ticks.Half)], ['q'] = [Length(Ticks.Quarter)],
        ['d'] = [Dotted, Length(Ticks.Quarter * 3)], ['e'] = [HalfBeat], ['r'] = ["rest"], ['3'] = ["3/4time"], ['L'] = [LeftHand],
    };

    public override IEnumerable<string> NeedsOf(Song song)
    {
        var strokes = song.Strokes;
        // One entry for each hand that plays, so a song for one hand has a length of 1.
        bool[] hands = [.. strokes.SelectMany(stroke => stroke.Stops).Select(stop => stop.IsLeftHand).Distinct()];
        foreach (var term in Rhythm(song).Concat(Accidentals(song)).Concat(hands.SelectMany(isLeft => Movement(song, isLeft))))
            yield return term;
        foreach (var stop in strokes.SelectMany(stroke => stroke.Stops))
        {
            // Only white keys count as places to learn; black ones are covered by "sharp" and
            // "flat".
            if (Spelling.Of(stop.Pitch, 0).Alter == 0)
                yield return Key(stop.Pitch);
        }
        // A first note off the bar line, such as on the fourth beat, means an incomplete bar.
        if (strokes[0].Start % song.Tune.Bar != 0)
            yield return "pickup";
        if (hands.Contains(true))
        {
            yield return LeftHand;
            yield return hands.Length == 1 ? BassClef : "hands in turn";
        }
        if (song.PlaysHandsTogether)
            yield return "hands together";
    }

    /// <summary>
    /// The signs follow the prefix: "rhythm-qh" teaches the quarter and the half note. A sign
    /// without an entry teaches nothing.
    /// </summary>
    public override IEnumerable<string> TaughtBy(GameLesson trainer) => trainer.Items.SelectMany(item =>
        trainer.GameType == GameLesson.RhythmTrainer
            ? item.Tune["rhythm-".Length..].SelectMany(sign => Signs.GetValueOrDefault(sign, []))
            : TaughtByKey(item.Tune["key-".Length..]));

    /// <summary>
    /// These may appear in a song without having been taught, but they still count towards too much
    /// at once.
    /// </summary>
    public override bool ComesWithSongs(string term) => term.StartsWith("key ") || term is "pickup" or "hands in turn";

    public override bool IsTooMuch(Song song, IReadOnlyList<string> added, IReadOnlySet<string> known) => added.Count > MostNew;

    /// <summary>
    /// Keys and rhythms have separate limits, and other terms are not counted. The sign "d" adds
    /// two terms, of which only the dotted quarter counts.
    /// </summary>
    public override bool IsTooMuch(GameLesson trainer, IReadOnlyList<string> added) =>
        added.Count(term => term.StartsWith("key ")) > MostNewKeys
        || added.Count(term => term == "rest" || term == HalfBeat || term == Dotted) > MostNew;

    public override IEnumerable<string> TooHard(Song song, Experience learner)
    {
        // The song's own terms are not known yet, so a song that brings the first half beats is
        // held to the slower limit unless something before it taught them.
        var least = learner.Known.Contains(HalfBeat) ? LeastStepWithHalfBeats : LeastStep;
        foreach (var (stroke, next) in song.Strokes.Zip(song.Strokes.Skip(1)))
        {
            var step = song.Tune.SecondsAt(next.Start - stroke.Start);
            // Repeating a key may go quicker, as the hand stays where it is. The comparison takes
            // the first key of each stroke.
            if (step < least && stroke.Stops[0].Pitch != next.Stops[0].Pitch)
                yield return $"two keys follow within {step:0.00} s";
            if (stroke.Stops is [var stop] && next.Stops is [var again] && stop.Pitch == again.Pitch && stop.Finger != again.Finger)
                yield return $"bar {next.Start / song.Tune.Bar + 1} changes fingers on one key";
        }
        foreach (var bar in FingeredAnew(song))
            yield return $"bar {bar} comes back with other fingers";
    }

    public override IEnumerable<string> Missing(string text, IReadOnlySet<string> held) =>
        Words.Where(word => text.Contains(word.Key) && !held.Contains(word.Value)).Select(word => word.Value);

    /// <summary>
    /// Touches show only which keys were pressed, so terms for rhythm or hands are not judged.
    /// </summary>
    public override IEnumerable<string> NotPlayed(IEnumerable<string> taught, IEnumerable<Touch> played) =>
        taught.Where(term => term.StartsWith("key ")).Except(played.SelectMany(touch => touch.Stops).Select(stop => Key(stop.Pitch)));

    /// <summary>Bars that follow the same bar as before, but not with the same fingers.</summary>
    static IEnumerable<int> FingeredAnew(Song song)
    {
        var before = "";
        var known = new Dictionary<string, string>();
        foreach (var bar in song.Strokes.GroupBy(stroke => stroke.Start / song.Tune.Bar))
        {
            var notes = string.Join(' ', bar.SelectMany(stroke => stroke.Stops.Select(stop => (stroke.Start % song.Tune.Bar, stop.Pitch))));
            var fingers = string.Concat(bar.SelectMany(stroke => stroke.Stops).Select(stop => stop.Finger));
            // The bar before is part of the key because the hand arrives from there: in A B A B,
            // the two B bars must agree, but the first A and the second may differ. The fingers of
            // the first occurrence remain the measure.
            if (!known.TryAdd($"{before}|{notes}", fingers) && known[$"{before}|{notes}"] != fingers)
                yield return bar.Key + 1;
            before = notes;
        }
    }

    static string[] TaughtByKey(string name)
    {
        var pitch = Spelling.Pitch(name.Replace('s', '#'));
        // A key below middle C is taken to be played by the left hand and read in the bass clef.
        return pitch < MiddleC ? [Key(pitch), LeftHand, BassClef] : [Key(pitch)];
    }

    static string Key(int pitch)
    {
        var note = Spelling.Of(pitch, 0);
        return $"key {note.Letter}{note.Octave}";
    }

    static IEnumerable<string> Accidentals(Song song)
    {
        var tune = song.Tune;
        // Holds the last alteration of each step in a bar, since an accidental lasts until the bar
        // line.
        var signs = new Dictionary<(int Bar, int Step), int>();
        if (tune.Sharps != 0)
            yield return "signature";
        foreach (var (bar, stop) in song.Strokes.SelectMany(stroke => stroke.Stops.Select(stop => (stroke.Start / tune.Bar, stop))))
        {
            var note = Spelling.Of(stop.Pitch, tune.Sharps);
            if (note.Alter != 0)
                yield return note.Alter > 0 ? "sharp" : "flat";
            else if (signs.GetValueOrDefault((bar, note.Step), Spelling.AlterInKey(note.Letter, tune.Sharps)) != 0)
                yield return "natural";
            signs[(bar, note.Step)] = note.Alter;
        }
    }

    /// <summary>How one hand gets from key to key.</summary>
    static IEnumerable<string> Movement(Song song, bool isLeft)
    {
        var stops = song.Strokes.SelectMany(stroke => stroke.Stops.Where(stop => stop.IsLeftHand == isLeft).Take(1)).ToList();
        foreach (var (from, to) in stops.Zip(stops.Skip(1)).Where(pair => pair.First.Pitch != pair.Second.Pitch))
        {
            // Left-hand fingers are numbered downwards in pitch, so the sign is turned to make
            // both hands comparable.
            var keys = (Spelling.Of(to.Pitch, 0).Step - Spelling.Of(from.Pitch, 0).Step) * (isLeft ? -1 : 1);
            var fingers = to.Finger - from.Finger;
            if (fingers == 0)
                yield return "hand moves";
            else if (keys * fingers < 0)
                yield return "thumb under";
            else if (Math.Abs(keys) > Math.Abs(fingers))
                yield return "hand opens";
        }
    }
}
