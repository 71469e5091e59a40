using System.Xml.Linq;
using Vesk.App.Notation;

namespace Vesk.Songs;

/// <summary>Writes the learner's part of a song as MusicXML.</summary>
public sealed class ScoreWriter(Song song)
{
    /// <summary>A knock has no pitch, but a score that opens with pitchless notes is read as opening with rests.</summary>
    static readonly Stop Knock = new(40, 0, 0, 0);

    static readonly (Marks Mark, string Element)[] Slurs = [(Marks.HammerOn, "hammer-on"), (Marks.PullOff, "pull-off")];

    readonly Tune tune = song.Tune;
    readonly Dictionary<int, string> words = song.Tune.Lyrics.SelectMany(line => line)
        .ToDictionary(word => word.Start, word => word.Text);
    readonly Dictionary<int, Marks> marksAt = song.Strokes.ToDictionary(stroke => stroke.Start, stroke => stroke.Marks);
    Chord? shownChord;

    public string Write()
    {
        var score = Node("score-partwise", With("version", "4.0"),
            Node("work", Node("work-title", tune.Title)),
            Node("credit", Node("credit-words", tune.Composer)),
            Node("part-list", Node("score-part", With("id", "P1"), Node("part-name", song.Name.Instrument))),
            Node("part", With("id", "P1"), Engraver.Bars(tune, song.Strokes).Select(Measure)));
        return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n" + score.ToString(SaveOptions.DisableFormatting);
    }

    XElement Measure(Sign[] signs, int index) =>
        Node("measure", With("number", index + 1), index == 0 ? Opening() : ScaleName(), signs.SelectMany(Elements));

    XElement? ScaleName() => song.Arrangement.Scale && Spelling.MajorKey(tune.Sharps) is { } key ? Rehearsal($"{key}") : null;

    XElement?[] Opening() =>
    [
        Node("attributes",
            Node("divisions", Ticks.Quarter),
            Node("key", Node("fifths", tune.Sharps)),
            Node("time", Node("beats", tune.Beats), Node("beat-type", tune.BeatType)),
            Node("clef", Node("sign", song.Strings == null ? "G" : "TAB")),
            song.Strings is { } strings ? Tuning(strings) : null),
        Node("direction", Node("direction-type",
            Node("metronome", Node("beat-unit", "quarter"), Node("per-minute", tune.Tempo)))),
        song is { Arrangement.Plectrum: true, Strings.IsUkulele: false } ? Rehearsal("P") : null,
    ];

    static XElement Rehearsal(string mark) => Node("direction", Node("direction-type", Node("rehearsal", mark)));

    static XElement Tuning(StringInstrument strings) => Node("staff-details",
        Node("staff-lines", strings.Open.Length),
        strings.Open.Reverse().Select(pitch => Spelling.Of(pitch, 0)).Select((open, index) =>
            Node("staff-tuning", With("line", index + 1), Node("tuning-step", open.Letter), Node("tuning-octave", open.Octave))));

    IEnumerable<XElement> Elements(Sign sign)
    {
        if (sign.Stroke is not { } stroke)
        {
            yield return Rest(sign);
            yield break;
        }
        if (stroke.Shape is { } shape && shape.Chord != shownChord)
        {
            shownChord = shape.Chord;
            yield return Harmony(shape);
        }
        if (stroke.Has(Marks.Broken))
            yield return Rehearsal("BC");
        foreach (var (index, stop) in stroke.Stops.DefaultIfEmpty(Knock).Index())
            yield return Note(sign, stroke, stop, isFirst: index == 0);
    }

    XElement Rest(Sign sign) => sign.Length == tune.Bar
        ? Node("note", Node("rest", With("measure", "yes")), Node("duration", sign.Length), Node("voice", 1),
            Node("type", "whole"))
        : Node("note", Node("rest"), Node("duration", sign.Length), Value(sign));

    XElement Harmony(ChordShape shape) => Node("harmony",
        Node("root",
            Node("root-step", shape.Chord.RootName[0]),
            shape.Chord.RootName is [_, var sign] ? Node("root-alter", sign == '#' ? 1 : -1) : null),
        Node("kind", shape.Chord.Kind),
        Node("frame",
            Node("frame-strings", song.Strings!.Open.Length),
            Node("frame-frets", ChordShape.DiagramFrets),
            Node("first-fret", shape.FirstFret),
            shape.Stops.Select(stop =>
                Node("frame-note", Node("string", stop.String), Node("fret", stop.Fret), Fingering(stop)))));

    XElement Note(Sign sign, Stroke stroke, Stop stop, bool isFirst)
    {
        var pitch = Spelling.Of(stop.Pitch, tune.Sharps);
        var word = isFirst && !song.Name.IsAccompaniment ? words.GetValueOrDefault(sign.Start) : null;
        return Node("note",
            If(!isFirst, "chord"),
            Node("pitch", Node("step", pitch.Letter), If(pitch.Alter != 0, "alter", pitch.Alter), Node("octave", pitch.Octave)),
            Node("duration", sign.Length),
            Edges("tie", sign.EndsTie, sign.StartsTie),
            Value(sign),
            sign.Beams.Select((beam, level) =>
                If(isFirst && beam != Beam.Beam_none, "beam", With("number", level + 1), NameOf(beam))),
            Notations(sign, stroke, stop, isFirst),
            If(word != null, "lyric", Node("text", word)),
            If(stroke.Has(Marks.Vibrato), "vibrato"),
            If(stroke.Has(Marks.Knock), "percussive", stroke.Has(Marks.ThumbKnock) ? "down" : "up"),
            If(stroke.Has(Marks.PalmMute | Marks.Chop), "play", Node("mute", stroke.Has(Marks.Chop) ? "straight" : "palm")));
    }

    static XElement?[] Value(Sign sign) =>
    [
        Node("voice", 1),
        Node("type", NameOf((DurationType)sign.Value)),
        If(sign.IsDotted, "dot"),
        If(sign.IsTriplet, "time-modification", Node("actual-notes", 3), Node("normal-notes", 2)),
    ];

    XElement Notations(Sign sign, Stroke stroke, Stop stop, bool isFirst)
    {
        // Slurs, slides and bends belong to the melody, which is the top note.
        var isTop = stop == stroke.Stops.LastOrDefault();
        var own = isTop && !sign.EndsTie ? stroke.Marks : Marks.None;
        var next = isTop && !sign.StartsTie ? marksAt.GetValueOrDefault(stroke.End) : Marks.None;
        var isTriplet = isFirst && sign.IsTriplet;
        return Node("notations",
            Edges("tied", sign.EndsTie, sign.StartsTie),
            Edges("tuplet", isTriplet && sign.End % (3 * sign.Length) == 0, isTriplet && sign.Start % (3 * sign.Length) == 0),
            If(stroke.Has(Marks.Down | Marks.Up), "brush", With("type", stroke.Has(Marks.Up) ? "up" : "down")),
            If(stroke.Has(Marks.Roll), "arpeggiate", With("direction", "up")),
            Edges("slide", own.HasFlag(Marks.Slide), next.HasFlag(Marks.Slide)),
            If((own & (Marks.Accent | Marks.Staccato)) != 0, "articulations",
                If(own.HasFlag(Marks.Accent), "accent"), If(own.HasFlag(Marks.Staccato), "staccato")),
            Node("technical",
                Slurs.Select(slur => If(own.HasFlag(slur.Mark), slur.Element, With("type", "stop"))),
                Slurs.Select(slur => If(next.HasFlag(slur.Mark), slur.Element, With("type", "start"))),
                If((own & Marks.Bend) != 0, "bend", Node("bend-alter", own.HasFlag(Marks.FullBend) ? 2 : 1)),
                Fingering(stop),
                If(stop.String > 0, "string", stop.String),
                If(stop.String > 0, "fret", stop.Fret)));
    }

    static XElement? Fingering(Stop stop) => If(stop.Finger > 0, "fingering", stop.Finger);

    static XElement?[] Edges(string name, bool stops, bool starts) =>
        [If(stops, name, With("type", "stop")), If(starts, name, With("type", "start"))];

    static string NameOf(Enum member) => member.ToString().Split('_')[1];

    static XElement Node(string name, params object?[] content) => new(name, content);

    static XElement? If(bool condition, string name, params object?[] content) => condition ? Node(name, content) : null;

    static XAttribute With(string name, object value) => new(name, value);
}
