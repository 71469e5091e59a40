using Vesk.App.Notation;

namespace Vesk.App.Practice;

// Only the notes in view, and one beyond the right edge, have a block.
public sealed partial class TablatureViewController
{
    // Signs and grade icons stand out of their block by less than this.
    const float Overhang = 60;

    // The loop's ends come from fractions of the song; a note exactly on one must not fall out through rounding.
    const float LoopSlack = 0.05f;

    float[] noteStarts = [];

    /// <summary>For each note, the furthest that anything drawn for it or an earlier note reaches; it never falls.</summary>
    float[] noteReaches = [];
    bool isLoopChanged;
    float shownWidth;

    /// <summary>The live blocks without gaps, by rising note id; attached blocks are not listed.</summary>
    public List<Roll> rollList { get; } = new(128);

    public float startPosX { get; private set; }

    public float endPosX { get; private set; } = float.MaxValue;

    public void SetStartPosX(float startTime) => SetLoop(speed * startTime + timeLinePosX, endPosX);

    public void SetEndPosX(float endTime) => SetLoop(startPosX, speed * endTime + timeLinePosX);

    public Roll? GetRollByShowId(int showId) => rollList.Find(roll => roll.note.noteId == showId);

    public float WidthOf(Note_Node note) => beatWidth * note.GetNoteWidth();

    public void ClearNotes()
    {
        while (rollList.Count > 0)
            rollList[^1].Destroy();
        while (brokenChordList.Count > 0)
            RemoveOne(brokenChordList[^1]);
    }

    internal Roll CreateRoll(Note_Node note, float noteWidth, float notePosX)
    {
        var roll = Parts.Take(measures_rollsRTF, Roll.Template).Require<Roll>();
        roll.Init(this, note, noteWidth, notePosX);
        return roll;
    }

    internal void RemoveOne(Roll roll) => rollList.Remove(roll);

    protected override void LateUpdate()
    {
        if (isLoopChanged)
            ClearNotes();

        // A song that stands still is not moved, which would fill a window that was made wider.
        if (speed > 0 && (isLoopChanged || Node.Width != shownWidth))
            UpdateView();
        isLoopChanged = false;
        shownWidth = Node.Width;
        for (var i = 0; i < rollList.Count; i++)
            rollList[i].Step();
    }

    /// <summary>The index of the first value above x, in values that never fall.</summary>
    static int FirstAbove(float[] values, float x)
    {
        var low = 0;
        var high = values.Length;
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (values[middle] > x)
                high = middle;
            else
                low = middle + 1;
        }
        return low;
    }

    void SetLoop(float start, float end)
    {
        isLoopChanged |= (start, end) != (startPosX, endPosX);
        startPosX = start;
        endPosX = end;
    }

    bool IsInLoop(float x) => x > startPosX - LoopSlack && x <= endPosX + LoopSlack;

    void LocateNotes()
    {
        noteStarts = [.. musicData.notes.Select(note => timeLinePosX + measureWidth * note.measureId + note.xOffset * beatWidth)];
        noteReaches = new float[noteStarts.Length];
        var reach = 0f;
        foreach (var note in musicData.notes)
        {
            var end = noteStarts[note.noteId] + note.samePosXNoteList.Append(note).Max(WidthOf);
            noteReaches[note.noteId] = reach = Math.Max(reach, Math.Max(end, TrailEndOf(note.noteId)));
        }
    }

    void UpdateWindow()
    {
        var firstInView = FirstAbove(noteReaches, leftScreenToRollPosX - Overhang);
        var lastInView = FirstAbove(noteStarts, leftScreenToRollPosX + Node.Width);
        var first = Math.Max(firstInView, FirstAbove(noteStarts, startPosX - LoopSlack));
        var last = Math.Min(lastInView, FirstAbove(noteStarts, endPosX + LoopSlack) - 1);

        while (rollList.Count > 0 && rollList[0].note.noteId < first)
            rollList[0].Destroy();
        while (rollList.Count > 0 && rollList[^1].note.noteId > last)
            rollList[^1].Destroy();
        RecycleBoxes();
        DetectNextNote(first, last);
        DetecLastNote(first);
    }

    void DetectNextNote(int first, int last)
    {
        for (var noteId = rollList.Count > 0 ? rollList[^1].note.noteId + 1 : first; noteId <= last; noteId++)
            AddOne(noteId, rollList.Count);
    }

    void DetecLastNote(int first)
    {
        while (rollList.Count > 0 && rollList[0].note.noteId > first)
            AddOne(rollList[0].note.noteId - 1, 0);
    }

    void AddOne(int noteId, int place)
    {
        var note = musicData.GetNote(noteId);
        var roll = CreateRoll(note, WidthOf(note), noteStarts[noteId]);
        rollList.Insert(place, roll);
        ShowRollBg(note, noteStarts[noteId], WidthOf(note));
        LayTrails(roll);
    }
}
