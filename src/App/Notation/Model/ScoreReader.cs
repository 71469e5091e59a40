namespace Vesk.App.Notation;

/// <summary>
/// Fills a <see cref="MusicXML"/> with what the app can use of a MusicXML text: the notes of one part, measure by measure
/// as they are written, so without unfolding repeats, and without grace and cue notes.
/// </summary>
sealed partial class ScoreReader(MusicXML score, bool isUkulele)
{
    Measure_Node measure = new();
    ScorePart part = null!;
    double songPosition;

    /// <summary>In a part with a tablature staff, that staff; the others only repeat its notes.</summary>
    string? tablatureStaff;

    public void ParseMusicXMLFile(string xmlContent)
    {
        using var document = new ScoreDocument(xmlContent);
        var root = document.Root;
        score.songName = root.Text("work-title") ?? root.Text("movement-title");
        score.performer = root.Text("credit-words");
        (score.beats, score.beatType) = ScorePart.FirstMetre(root);

        var parts = ScorePart.AllOf(root);
        part = ChoosePart(parts) ?? throw root.Error("there is no <part>");
        tablatureStaff = part.FirstNoteWith("fret")?.Text("staff");
        for (var index = 0; index < part.Measures.Count; index++)
        {
            parts.RemoveAll(other => other.Measures.Count <= index || !TryPlace(other, index));
            if (part.Measures[index] is not { } element)
                continue;
            ReadMeasure(element, index);
            PassMeasure(parts.FindAll(other => other.Measures[index] != null), isLast: index == part.Measures.Count - 1);
        }
        SetSeconds();
    }

    /// <summary>The first part with tablature, else the first with a pitch, else the first.</summary>
    static ScorePart? ChoosePart(List<ScorePart> parts) =>
        parts.Find(part => part.FirstNoteWith("fret") != null)
        ?? parts.Find(part => part.FirstNoteWith("octave") != null)
        ?? parts.FirstOrDefault();

    /// <summary>The other parts only help to keep the time, so one with a fault is dropped.</summary>
    bool TryPlace(ScorePart any, int index)
    {
        try
        {
            if (any.Measures[index] is { } element)
                any.Place(element);
            return true;
        }
        catch (ScoreFormatException) when (any != part)
        {
            return false;
        }
    }

    void ReadMeasure(ScoreElement element, int index)
    {
        measure = new Measure_Node { measureId = index, firstNoteId = score.notes.Count, StartQuarters = songPosition };
        score.AddMeasure(measure);
        score.capo = element.Integer("capo") ?? score.capo;
        score.hasPlectrum |= element.Text("rehearsal") == "P";
        lastEntryOnset = null;

        foreach (var item in part.Items)
        {
            if (item.Element.Tag == "note" && IsForPlayer(item.Element))
                ReadNote(item);
            else if (item.Element.Tag == "harmony")
                ReadHarmony(item);
            else if (item.Element.Tag == "direction")
                ReadDirection(item.Element);
        }

        measure.divisions = (int)Math.Ceiling(part.Divisions);
        measure.lastNoteId = score.notes.Count - 1;
        measure.noteCount = score.notes.Count - measure.firstNoteId;
        score.maxDivisions = Math.Max(score.maxDivisions, measure.divisions);
    }

    /// <summary>A measure lasts as long as its fullest part, also a pickup or a split bar. Any part may set the tempo.</summary>
    void PassMeasure(List<ScorePart> parts, bool isLast)
    {
        var marks = parts.SelectMany(any => any.Items.FindAll(item => item.Element.Tag is "direction" or "sound"));
        foreach (var mark in marks.OrderBy(mark => mark.Onset))
            score.Tempo.Follow(mark.Element, songPosition + mark.Onset);
        var filled = parts.Max(any => any.Filled);
        songPosition += filled == 0 || isLast ? Math.Max(filled, part.QuartersPerMeasure) : filled;
    }

    // The first tempo may stand anywhere, so it is known only now.
    void SetSeconds()
    {
        score.per_minute = (int)Math.Round(score.Tempo.First);
        score.LengthSeconds = score.Tempo.SecondsAt(songPosition);
        score.measureDuration = (float)(measure.duration / part.Divisions * score.QuarterSeconds);
        foreach (var note in score.allNotes)
            note.durationTime = note.isChord ? 0 : (float)(note.width * score.BeatSeconds);
    }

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

    bool IsForPlayer(ScoreElement note) =>
        !note.Has("cue") && (tablatureStaff == null || (note.Child("staff")?.OwnText ?? tablatureStaff) == tablatureStaff);

    float Beats(double quarters) => (float)(quarters * score.beatType / 4);
}
