using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>Shows the diagram of the coming chord in a large slot, and that of the one after it in a smaller one.</summary>
public sealed partial class ChordController : VeskMono
{
    const int fixedFrame = 10;

    static readonly Vector2 pos1 = new(265.82f, -0.93f);
    static readonly Vector2 size1 = new(288.36f, 199.1f);
    static readonly Vector2 pos2 = new(488.23f, -0.93f);
    static readonly Vector2 size2 = new(198.77f, 199.1f);

    readonly PracticeParts parts = new();
    ChordChart? lastChart;
    int harmonId = -1;
    int leavingFrame;

    public ChordChart? Current { get; private set; }

    public ChordChart? Next { get; private set; }

    /// <summary>Offers the chord of a coming block. True when a diagram was made for it.</summary>
    public bool ShowChord(Harmony_Node harmony, int noteId)
    {
        if (Next != null)
            return false;
        if (Current != null && Current.Shows(harmony))
        {
            Current.noteId = noteId;
            harmonId = harmony.id;
            return false;
        }
        if (harmony.id <= harmonId)
            return false;

        harmonId = harmony.id;
        var chart = parts.Take(Node, ChordChart.Template).Require<ChordChart>();
        Place(chart, Current == null ? 1 : 0);
        chart.CreateChart(harmony, noteId);
        if (Current == null)
            Current = chart;
        else
            Next = chart;
        return true;
    }

    /// <summary>Lets the current diagram go and the next move up.</summary>
    public void DisableChord(ChordChart chart)
    {
        if (chart != Current)
            return;
        Clear(lastChart);
        lastChart = Current;
        Current = Next;
        Next = null;
        leavingFrame = 0;
        Current?.Node.MoveToFront();
    }

    public void Clear()
    {
        Clear(lastChart);
        Clear(Current);
        Clear(Next);
        lastChart = null;
        Current = null;
        Next = null;
        harmonId = -1;
    }

    protected override void OnCreate()
    {
        parts.Stock(Node, ChordChart.Template, 3);
        Listen<HitMsg>(OnChordRollHitTimeLine);
    }

    protected override void Update()
    {
        if (lastChart == null)
            return;
        var share = (float)++leavingFrame / fixedFrame;
        lastChart.Opacity = 1 - share;

        // A diagram that came only after the last one began to leave stands in the large slot already.
        if (Current != null && Current.Node.X > pos1.X)
            Place(Current, share);
        if (leavingFrame < fixedFrame)
            return;
        Clear(lastChart);
        lastChart = null;
    }

    /// <param name="share">0 is the small slot, 1 the large one.</param>
    static void Place(ChordChart chart, float share)
    {
        chart.Node.AnchoredPosition = Vector2.Lerp(pos2, pos1, share);
        chart.Node.Size = Vector2.Lerp(size2, size1, share);
    }

    void OnChordRollHitTimeLine(HitMsg message)
    {
        if (Current != null && message.roll.note.noteId >= Current.noteId)
            DisableChord(Current);
    }

    void Clear(ChordChart? chart)
    {
        if (chart != null)
            parts.Return(chart.Node);
    }
}
