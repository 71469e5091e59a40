/*
 * Gives each new block its background box and takes boxes back once they leave the window. AddOne
 * calls ShowRollBg for a block just made, which widens a box that already covers the note or takes
 * one from the pool. OfferChords runs after each move of the view and reads the blocks then live.
 */
using Vesk.App.Notation;

namespace Vesk.App.Practice;

// The boxes behind runs of notes, and the chords that are offered to the diagrams.
public sealed partial class TablatureViewController
{
    const float OfferedShareOfView = 0.75f;

    BrokenChord? lastMuteChord;

    /// <summary>The boxes on show.</summary>
    public List<BrokenChord> brokenChordList { get; } = new(16);

    /// <summary>An arranger is told once a song that a note lacks its fingering.</summary>
    internal bool hasPushHintNoteMessage { get; set; }

    /// <summary>The shapes that an arranger was told are missing from the chord library.</summary>
    internal HashSet<string> chordControllerLackChordstr { get; } = [];

    void ShowRollBg(Note_Node note, float x, float width)
    {
        if (note.isBrokenChord && note.harmonyId >= 0)
        {
            var harmony = musicData.harmonyList[note.harmonyId];
            BoxFor(note, x).SetBrokenChord(x, width, harmony, note.harmonyId, Session.IsPerformance, note.measureId);
        }
        else if (note.modeName != "")
        {
            BoxFor(note, x).SetMode(x, width, note.measureId, note.modeName, Session.IsPerformance);
        }
        else if (note.isRightMute)
        {
            // Muted notes of one measure share a box. A plain note that is no chord ends the run,
            // while an unmuted chord leaves it open.
            lastMuteChord = lastMuteChord?.measureId == note.measureId ? lastMuteChord : BoxFor(note, x);
            lastMuteChord.SetRightMute(x, width, note.measureId);
        }
        else if (!note.isChord)
        {
            lastMuteChord = null;
        }
    }

    BrokenChord BoxFor(Note_Node note, float x)
    {
        foreach (var box in brokenChordList)
        {
            if (box.IsFor(note, x))
                return box;
        }
        brokenChordList.Add(Parts.Take(brokenChordBgRTF, BrokenChord.Template).Require<BrokenChord>());
        return brokenChordList[^1];
    }

    void RecycleBoxes()
    {
        // Runs backwards because RemoveOne shortens the list.
        for (var i = brokenChordList.Count - 1; i >= 0; i--)
        {
            var box = brokenChordList[i].Node;
            // The last test catches boxes left beyond the final block when the song moves back.
            if (rollList.Count == 0 || box.X + box.Width < leftScreenToRollPosX || box.X > rollList[^1].Node.X)
                RemoveOne(brokenChordList[i]);
        }
    }

    void RemoveOne(BrokenChord box)
    {
        // A returned box may be handed out for other notes, so the muted run must not keep hold of
        // it.
        if (box == lastMuteChord)
            lastMuteChord = null;
        brokenChordList.Remove(box);
        box.Reset();
        Parts.Return(box.Node);
    }

    void OfferChords()
    {
        if (Session.IsPerformance || !Session.IsPlaying() || Session.Diagrams is not { } diagrams)
            return;
        foreach (var roll in rollList)
        {
            var note = roll.note;
            var x = roll.Node.X;
            // Blocks are in song order, so the first one too far right ends the search. With a
            // view 1000 wide, that is 750 from its left edge.
            if (x > leftScreenToRollPosX + OfferedShareOfView * Node.Width)
                return;
            if (x <= timeLineToRollPosX + Roll.ArrivalDistance || note.harmonyId < 0)
                continue;
            var harmony = musicData.harmonyList[note.harmonyId];
            // A broken chord is offered at its first note alone, not again at each note of the
            // run.
            if (!note.isBrokenChord || note.noteId == harmony.firstNoteId)
                diagrams.ShowChord(harmony, note.noteId);
        }
    }
}
