/*
 * Turns a placed note into a Note_Node and links it to the notes around it. ReadNote fixes the
 * order: fields, transposition, pending mark, tie and last the entry. Each node goes to
 * score.allNotes, while score.notes holds the entries, which gather further notes of the same
 * onset in samePosXNoteList, and the rests before the first entry. tiedNoteList and lastOnString
 * live on across measures; ReadMeasure clears lastEntryOnset for each.
 */
namespace Vesk.App.Notation;

sealed partial class ScoreReader
{
    /// <summary>
    /// A letter's index is its number of semitones above C, with blanks for the black keys: D is 2,
    /// F is 5, B is 11.
    /// </summary>
    const string Letters = "C D EF G A B";

    /// <summary>More open ties than any instrument has keys are ties that never end.</summary>
    const int MostOpenTies = 128;

    /// <summary>In quarter notes; durations of tuplets are rounded.</summary>
    const double TieTolerance = 0.05;

    readonly List<Note_Node> tiedNoteList = [];

    /// <summary>The latest note on each string, for slurs to find the note they come from.</summary>
    readonly Dictionary<int, Note_Node> lastOnString = [];
    /// <summary>
    /// In beats, and null until the measure has an entry. Kept over the bar line, it would let a
    /// note join an entry of the measure before at the same offset.
    /// </summary>
    float? lastEntryOnset;

    void ReadNote(ScorePart.Placed item)
    {
        var note = new Note_Node
        {
            id = score.allNotes.Count,
            measureId = measure.measureId,
            modeName = measure.modeName ?? "",
            duration = (float)item.Duration,
            type = NoteValue.Drawable(item.Length),
            xOffset = Beats(item.Onset),
            width = Beats(item.Length),
        };
        // The id is the count before this line, so it is the node's index in allNotes, which Enter
        // relies on.
        score.allNotes.Add(note);
        // This goes first, because ReadFields leads to hammer-ons and slides, which need the fret
        // and string.
        ReadNestedFields(item.Element, note);
        ReadFields(item.Element, note);
        // A rest has no Midi and keeps none, since adding to null gives null.
        note.Midi += item.Transposition;

        measure.duration += note.duration;
        measure.allNoteIsRests &= note.Midi == null;
        score.totalQuote += (int)item.Duration;
        // The last harmony read so far applies; before the first one this gives -1.
        if (note.isChord)
            note.harmonyId = score.harmonyList.Count - 1;

        TakePendingMark(note);
        LinkTie(note);
        Enter(note);
        // This comes last, so that ComesFrom could still find the earlier note on the string.
        lastOnString[note._string] = note;
    }

    void ReadFields(ScoreElement element, Note_Node note)
    {
        foreach (var child in element.Children)
        {
            switch (child.Tag)
            {
                case "chord":
                    note.isChord = true;
                    break;
                case "vibrato":
                    note.isVibrato = true;
                    break;
                case "dot":
                    note.hasDot = true;
                    break;
                case "voice":
                    note.voice = (int?)ScoreElement.TryNumber(child.OwnText) ?? note.voice;
                    break;
                case "type" when NoteValue.Quarters(child.OwnText) is { } quarters:
                    note.type = NoteValue.Drawable(quarters);
                    break;
                case "beam":
                    ReadBeam(child, note);
                    break;
                case "tie":
                    ReadTie(child, note);
                    break;
                case "unpitched":
                    note.isPercussive = true;
                    break;
                case "notations":
                    ReadNotations(child, note);
                    break;
            }
        }
    }

    // Programs nest these differently, so each counts wherever it first stands inside the note.
    void ReadNestedFields(ScoreElement element, Note_Node note)
    {
        // This must come before ReadPitch, which accepts an unknown step only from a percussive
        // note.
        ReadPercussion(element.Text("percussive"), note);
        ReadMute(element.Text("mute"), note);
        ReadPitch(element, note);
        ReadPlace(element, note);
    }

    static void ReadBeam(ScoreElement beam, Note_Node note)
    {
        var level = (int?)ScoreElement.TryNumber(beam.Attribute("number")) ?? 1;
        // Levels count from 1, so beam 2 goes to index 1. A level beyond the array is ignored.
        if (level < 1 || level > note.beams.Length)
            return;
        note.beams[level - 1] = beam.OwnText switch
        {
            "begin" => Beam.Beam_begin,
            "continue" => Beam.Beam_continue,
            "end" => Beam.Beam_end,
            _ => Beam.Beam_none,
        };
    }

    static void ReadPitch(ScoreElement element, Note_Node note)
    {
        var pitch = element.Child("pitch") ?? element;
        if (pitch.Integer("octave") is not { } octave)
            return;
        var letter = pitch.Text("step")?.ToUpperInvariant();
        var semitone = letter is { Length: 1 } ? Letters.IndexOf(letter[0]) : -1;
        if (semitone < 0 && !note.isPercussive)
            throw pitch.Error($"\"{letter}\" is no step");
        if (octave is < -1 or > 10)
            throw pitch.Error($"{octave} is no octave");

        var written = pitch.WithText("alter");
        var alter = (int)Math.Round(written?.AsNumber() ?? 0);
        note.alter = written?.OwnText;
        note.step = alter == 0 ? letter : letter + Accidental(alter);
        note.octave = octave;
        // C in octave 4 gives 12 * 5 + 0 = 60, and F sharp gives 12 * 5 + 5 + 1 = 66. A percussive
        // note with no known step counts as C.
        note.Midi = 12 * (octave + 1) + Math.Max(semitone, 0) + alter;
    }

    static string Accidental(double? alter) => alter switch { 1 => "#", -1 => "b", _ => "" };

    static void ReadPlace(ScoreElement element, Note_Node note)
    {
        // In scores without tablature a string may be named in any way, such as "IV".
        var fret = element.Integer("fret");
        // A fret or string of -1 means that none was given; ReadTechnical and Enter test for it.
        note.fret = fret ?? -1;
        note._string = (fret != null ? element.Integer("string") : (int?)ScoreElement.TryNumber(element.Text("string"))) ?? -1;
        if (ScoreElement.TryNumber(element.Text("fingering")) is { } finger)
        {
            note.fingering = (int)finger;
            note.isHasFirngering = true;
        }
    }

    static void ReadPercussion(string? hit, Note_Node note)
    {
        note.isPercussive = hit != null;
        note.percussiveType = hit switch
        {
            "up" => PercussiveType.forefinger,
            "down" => PercussiveType.thumb,
            _ => PercussiveType.none,
        };
    }

    void ReadMute(string? mute, Note_Node note)
    {
        note.isChopped = mute == "straight";
        note.isLeftMute = note.isChopped && !isUkulele;
        note.isRightMute = mute == "palm" && !isUkulele;
        // This needs the lines above: "straight" and "palm" are left and right mutes, but on a
        // ukulele both end up here as a plain mute.
        note.isMute = mute is not (null or "off") && !note.isLeftMute && !note.isRightMute;
    }

    void TakePendingMark(Note_Node note)
    {
        // One note uses up one mark of ReadDirection. When both wait, the broken chord goes first
        // and the other stays for the measure's next note.
        if (measure.nextIsBrokenChord)
        {
            note.isBrokenChord = true;
            note.harmonyId = score.harmonyList.Count - 1;
            measure.nextIsBrokenChord = false;
        }
        else if (measure.nextMayBeMore)
        {
            note.mayBeMore = true;
            note.harmonyId = -1;
            measure.nextMayBeMore = false;
        }
    }

    void LinkTie(Note_Node note)
    {
        if (note.isTieStop && OpenTieTo(note) is { } start)
        {
            start.tieNote = note;
            tiedNoteList.Remove(start);
        }
        if (note.isTieStart)
            tiedNoteList.Add(note);
        if (tiedNoteList.Count > MostOpenTies)
            tiedNoteList.RemoveAt(0);
    }

    /// <summary>
    /// The oldest open tie of the note's pitch that reaches up to it, else the latest nearby. Scores have ties that never end,
    /// and after a repeat ends that never began; joining those would swallow a note.
    /// </summary>
    Note_Node? OpenTieTo(Note_Node note)
    {
        var nearby = tiedNoteList.FindAll(open => open.Midi == note.Midi && open.measureId >= note.measureId - 1);
        var onset = score.OnsetQuarters(note);
        // An open note at quarter 2 that is 1.98 quarters wide ends at 3.98, near enough to an
        // onset at 4 to be joined.
        return nearby.Find(open => Math.Abs(score.OnsetQuarters(open) + score.Quarters(open.width) - onset) < TieTolerance)
            ?? nearby.FindLast(open => score.OnsetQuarters(open) < onset);
    }

    void Enter(Note_Node note)
    {
        // Rests count only until the first entry; a later plain rest matches no branch and stays
        // in allNotes alone.
        if (note.Midi == null && score.noteTotalCount == 0)
        {
            note.isResets = true;
            score.AddNote(note);
        }
        else if (note.isTieStop)
        {
            // While the measure has no entry, a tied chord note hands its harmony to the note read
            // just before it. The first note of all has none before it.
            if (lastEntryOnset == null && note.IsPartOfChord && note.id > 0)
                score.allNotes[note.id - 1].harmonyId = note.harmonyId;
        }
        else if (note._string > 0 || note.isPercussive)
        {
            // Notes struck together share one snapped onset, so the floats can be compared
            // exactly. A match means that score.notes ends with that entry.
            if (note.xOffset == lastEntryOnset)
                JoinEntry(score.notes[^1], note);
            else
                AddEntry(note);
        }
    }

    static void JoinEntry(Note_Node entry, Note_Node note)
    {
        entry.samePosXNoteList.Add(note);
        if (note.IsPartOfChord)
            entry.harmonyId = note.harmonyId;
    }

    void AddEntry(Note_Node note)
    {
        note.idInTotalCount = score.noteTotalCount++;
        lastEntryOnset = note.xOffset;
        // Duration_none means that no type has been set yet, so the first one is taken without
        // comparing.
        if (score.minNoteType == DurationType.Duration_none || note.type < score.minNoteType)
            score.minNoteType = note.type;
        score.AddNote(note);
    }
}
