/*
 * Reads a MusicXML text into the score passed to the constructor. ParseMusicXMLFile takes the head
 * first, because metre and tempo feed the later time sums, then settles on one part and reads its
 * measures in order. The current measure, the divisions and songPosition, which counts quarter
 * notes, live in fields and carry over from one measure to the next. Nothing resets them, so one
 * reader serves one parse.
 */
using System.Text.RegularExpressions;

namespace Vesk.App.Score;

/// <summary>Fills a <see cref="MusicXML"/> with what the app can use of a MusicXML text.</summary>
sealed partial class ScoreReader(MusicXML score, bool isUkulele)
{
    const int CommonTime = 4;

    Measure_Node measure = new();
    double divisions = 1;
    double quartersPerMeasure;
    double songPosition;

    /// <summary>In a part with a tablature staff, that staff; the others only repeat its notes.</summary>
    string? tablatureStaff;

    public void ParseMusicXMLFile(string xmlContent)
    {
        // Once the wrapper is gone, what stood inside the GP7 processing instruction is parsed as
        // ordinary elements.
        var text = xmlContent.Replace("<?GP7 <root>", "").Replace("</root>?>", "");
        // An XML declaration is only valid at the very start, and NUL is no XML character, so both
        // ends are trimmed before parsing.
        var root = ScoreElement.Parse(text.TrimStart('\uFEFF', ' ', '\t', '\r', '\n').TrimEnd('\0'));
        ReadHead(root);

        var measures = ChoosePart(root);
        // The first fretted note of the part decides the staff; it stays null if there is no such
        // note or the note names no staff.
        tablatureStaff = measures.Select(FindFrettedNote).FirstOrDefault(note => note != null)?.Text("staff");
        for (var index = 0; index < measures.Count; index++)
            if (measures[index] is { } element)
                ReadMeasure(element, index, isFirstOfSeveral: score.measures.Count == 0 && index < measures.Count - 1);
        // songPosition now stands at the end of the last measure, so it is the whole length in
        // quarters.
        score.LengthSeconds = songPosition * score.QuarterSeconds;
    }

    void ReadHead(ScoreElement root)
    {
        score.songName = root.Text("work-title") ?? root.Text("movement-title");
        score.performer = root.Text("credit-words");
        // A missing tempo, or one below 1, leaves per_minute as it was.
        if (ReadTempo(root) is >= 1 and var tempo)
            score.per_minute = (int)Math.Round(tempo);
        (score.beats, score.beatType) = ReadMetre(root) ?? (CommonTime, CommonTime);
        // 6/8 gives 6 * 4 / 8 = 3 quarters.
        quartersPerMeasure = score.beats * 4.0 / score.beatType;
    }

    static double? ReadTempo(ScoreElement root)
    {
        // A metronome mark is free text, such as "c. 96" or "96-104".
        var written = ScoreElement.TryNumber(FirstNumber().Match(root.Text("per-minute") ?? "").Value);
        // The tempo attribute of a sound is in quarter notes per minute by the standard, so it
        // needs no conversion.
        if (written == null)
            return ScoreElement.TryNumber(root.Find("sound", sound => sound.Attribute("tempo") != null)?.Attribute("tempo"));

        // Passes over a metronome without a number, such as one that equates two note values. The
        // unit scales the number to quarters per minute: a half note at 60 becomes 120.
        var mark = root.Find("metronome", metronome => metronome.Text("per-minute") != null);
        var unit = NoteValue.Quarters(mark?.Text("beat-unit")) ?? 1;
        return written * NoteValue.Dotted(unit, mark?.ChildrenNamed("beat-unit-dot").Count ?? 0);
    }

    static (int Beats, int BeatType)? ReadMetre(ScoreElement within)
    {
        // Null lets ReadHead fall back to 4/4.
        if (within.WithText("beats") is not { } beats)
            return null;
        // "3+2" adds up to 5. A group that is no number turns the sum into NaN, which fails the
        // comparison below and so ends in the exception.
        var count = beats.Value!.Split('+').Sum(group => ScoreElement.TryNumber(group) ?? double.NaN);
        var unit = within.Integer("beat-type") ?? CommonTime;
        return count >= 1 && unit >= 1
            ? ((int)Math.Ceiling(count), unit)
            : throw beats.Error($"{beats.Value}/{unit} is no metre");
    }

    /// <summary>
    /// The children of the first part with tablature, else of the first part; null for those that are no measure.
    /// </summary>
    static List<ScoreElement?> ChoosePart(ScoreElement root)
    {
        var parts = root.Tag == "score-timewise" ? TimewiseParts(root) : root.ChildrenNamed("part").ConvertAll(MeasuresOf);
        // Find gives null when no part has a fret, so the first part is taken; only a score
        // without parts throws.
        return parts.Find(part => part.Exists(measure => FindFrettedNote(measure) != null))
            ?? parts.FirstOrDefault()
            ?? throw root.Error("there is no <part>");
    }

    static List<ScoreElement?> MeasuresOf(ScoreElement part)
    {
        // A null still takes up an index, so measureId is the position among the part's children.
        var measures = new List<ScoreElement?>();
        foreach (var child in part.Children)
            measures.Add(child.Tag == "measure" ? child : null);
        return measures;
    }

    /// <summary>
    /// Here the measures contain the parts, so grouping by id turns the nesting round. GroupBy
    /// keeps the order of the source, which leaves each part's measures in sequence.
    /// </summary>
    static List<List<ScoreElement?>> TimewiseParts(ScoreElement root) =>
    [
        .. root.ChildrenNamed("measure").SelectMany(measure => measure.ChildrenNamed("part"))
            .GroupBy(part => part.Attribute("id"), (_, measures) => measures.ToList<ScoreElement?>()),
    ];

    static ScoreElement? FindFrettedNote(ScoreElement? measure) => measure?.Find("note", note => note.Text("fret") != null);

    void ReadMeasure(ScoreElement element, int index, bool isFirstOfSeveral)
    {
        measure = new Measure_Node { measureId = index, firstNoteId = score.notes.Count, StartQuarters = songPosition };
        // A measure without a capo keeps the value read so far.
        score.capo = element.Integer("capo") ?? score.capo;
        score.hasPlectrum |= element.Text("rehearsal") == "P";
        BeginMeasureNotes();

        var (items, filled) = PlaceInTime(element);
        foreach (var item in items)
        {
            if (item.Element.Tag == "note")
                ReadNote(item);
            else if (item.Element.Tag == "harmony")
                ReadHarmony(item);
            else
                ReadDirection(item.Element);
        }

        // A short measure moves the song on only by what it holds. In 4/4 a pickup of one quarter
        // adds 1, while an ordinary measure holding 3 still adds 4 and an overfull one holding 5
        // adds 5. An empty pickup counts as a full measure.
        var mayBeShort = isFirstOfSeveral || element.Attribute("implicit") == "yes";
        songPosition += mayBeShort && filled > 0 ? filled : Math.Max(filled, quartersPerMeasure);
        measure.divisions = (int)Math.Ceiling(divisions);
        // With 10 notes before and 4 in this measure, the ids run from 10 to 13. Without notes,
        // the last id is one below the first and the count is 0.
        measure.lastNoteId = score.notes.Count - 1;
        measure.noteCount = score.notes.Count - measure.firstNoteId;
        score.maxDivisions = Math.Max(score.maxDivisions, measure.divisions);
        score.measureDuration = (float)(measure.duration / divisions * score.QuarterSeconds);
        score.AddMeasure(measure);
    }

    /// <summary>
    /// BC and MA only set a flag on the current measure; other text becomes its mode, and a later
    /// one replaces an earlier one. Without a rehearsal mark nothing changes.
    /// </summary>
    void ReadDirection(ScoreElement direction)
    {
        switch (direction.Text("rehearsal"))
        {
            case "BC":
                measure.nextIsBrokenChord = true;
                break;
            case "MA":
                measure.nextMayBeMore = true;
                break;
            case { } mode:
                measure.modeName = mode;
                break;
        }
    }

    /// <summary>
    /// Counts in the metre's own unit: 3 quarters in 6/8 are 3 * 8 / 4 = 6 beats.
    /// </summary>
    float Beats(double quarters) => (float)(quarters * score.beatType / 4);

    [GeneratedRegex(@"[0-9]+(\.[0-9]+)?")]
    private static partial Regex FirstNumber();
}
