/*
 * Draws a chord's shape on a card and unfolds it. OnCreate stocks the pieces; CreateChart takes
 * back those of the former chord, sets name and colours from ChordLook, and draws lines, signs and
 * dots if there is a shape. Update then drives the unfolding. ChordController asks Shows whether a
 * coming chord can keep the diagram, and if so only moves noteId on.
 */
using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>
/// One chord diagram. Its pieces are anchored at shares of the grid, so they follow when the card changes its size.
/// </summary>
public sealed class ChordChart : Component
{
    public const string Template = "_chart";

    const float ballWidthOffest = 2.2f;
    const float LargestDot = 27;
    const int MostStrings = 6;

    /// <summary>The card takes that long, and then its content.</summary>
    const float UnfoldSeconds = 1 / 6f;

    readonly PracticeParts parts = new();
    /// <summary>
    /// Holds what was taken from the stock for the present chord, so that Clear can give it back.
    /// </summary>
    readonly List<Node> pieces = new(24);
    CanvasGroup canvasGroup = null!;
    Node contentRtf = null!;
    Node fretRtf = null!;
    Node stringTf = null!;
    Node ballTf = null!;
    Node statusTf = null!;
    float unfolded;

    /// <summary>The block whose arrival ends the diagram.</summary>
    public int noteId { get; internal set; }

    public string chordName { get; private set; } = "";

    public string chordFingerKindName { get; private set; } = "";

    public List<ChordPoint> chordPointList { get; } = new(MostStrings);

    internal float Opacity { set => canvasGroup.Alpha = value; }

    /// <summary>Chords of one shape share a diagram; those that come without a shape differ by their names.</summary>
    public bool Shows(Harmony_Node harmony)
    {
        var look = ChordLook.Of(harmony);
        // A frame of zeros only is no shape, so there the names must agree too. With a real shape
        // the card keeps the name it was drawn with.
        return look.Shape == chordFingerKindName && (look.Name == chordName || harmony.frame_notes.ContainsAnyExcept(0));
    }

    /// <summary>Draws the chord, and lets first the card and then its content unfold.</summary>
    public void CreateChart(Harmony_Node harmony, int noteId)
    {
        Clear();
        var look = ChordLook.Of(harmony);
        this.noteId = noteId;
        chordName = look.Name;
        chordFingerKindName = look.Shape;
        // A reused card may have been faded out by the controller.
        Opacity = 1;
        var name = Node.Require<CachedText>("_Name");
        name.Value = look.Name;
        name.Color = look.Ink;
        Node.Require<Image>("_nameBg").Color = look.Color;
        Node.Require<CachedText>("_FirstFret").Value = look.FirstFret;
        Node["Nut"].Active = harmony.first_frets <= 1;
        // The limits also guard DrawShape, which divides by the frets and by the strings less one.
        Node["Grid"].Active = harmony is { frame_frets: > 0, frame_strings: > 1 } && harmony.frame_notes.ContainsAnyExcept(0);
        if (Node["Grid"].Active)
            DrawShape(harmony, look);
        Unfold(0);
    }

    protected override void OnCreate()
    {
        canvasGroup = Node.Require<CanvasGroup>();
        contentRtf = Node["_content"];
        fretRtf = Node["_fret"];
        stringTf = Node["_string"];
        ballTf = Node["_ball"];
        statusTf = Node["_status"];
        parts.Stock(fretRtf, "Chord_fret", 4);
        // The two outer strings get no line of their own, hence two fewer.
        parts.Stock(stringTf, "Chord_string", MostStrings - 2);
        parts.Stock(ballTf, "Chord_ball", MostStrings);
        parts.Stock(statusTf, "Chord_status", 3);
    }

    protected override void Update() => Unfold(Math.Min(unfolded + Clock.DeltaTime / UnfoldSeconds, 2));

    /// <param name="progress">Up to 1 for the card, up to 2 for its content.</param>
    void Unfold(float progress)
    {
        unfolded = progress;
        // At 0.5 the card has half its width and no content; at 1.5 it is full and the content at
        // half size.
        Node.Scale = new Vector2(Math.Min(progress, 1), 1);
        contentRtf.SetScale(Math.Max(progress - 1, 0));
    }

    void Clear()
    {
        foreach (var piece in pieces)
            parts.Return(piece);
        pieces.Clear();
        chordPointList.Clear();
    }

    void DrawShape(Harmony_Node harmony, ChordLook look)
    {
        var frets = harmony.frame_frets;
        var strings = Math.Min(harmony.frame_strings, GlobalData.IsGuitar ? MostStrings : 4);
        // Four frets and six strings make a cell of 0.25 by 0.2 of the grid.
        var cell = new Vector2(1f / frets, 1f / (strings - 1));
        for (var k = 1; k < frets; k++)
            CreateOne(fretRtf, "Chord_fret", new Vector2(cell.X * k, 0), new Vector2(cell.X * k, 1));
        for (var k = 1; k < strings - 1; k++)
            CreateOne(stringTf, "Chord_string", new Vector2(0, cell.Y * k), new Vector2(1, cell.Y * k));

        // The tighter side of a cell sets the size: 50 by 24 gives 24 - 2.2 = 21.8, while 50 by 30
        // would give 27.8 and is held at 27.
        var dotSize = Math.Min(LargestDot, Math.Min(cell.X * fretRtf.Width, cell.Y * stringTf.Height) - ballWidthOffest);
        for (var index = 0; index < strings; index++)
        {
            var value = harmony.frame_notes[index];
            // Values are the fret + 1. With the first fret 1, a value of 4 lands at 0.25 * 2.5 =
            // 0.625, the middle of the third cell. Index 0 is the top string.
            var place = new Vector2(cell.X * (value - harmony.first_frets - 0.5f), 1 - cell.Y * index);
            // A string without a fret would land left of the grid, so its sign is put on the edge.
            if (value == 0)
                CreateOne(statusTf, "Chord_status", place with { X = 0 }, place with { X = 0 });
            // A value of 1 is the open string, which gets neither sign nor dot.
            if (value < 2)
                continue;
            // BarreEnd counts strings from 1. For a finger across all six, the lowest string's
            // piece reaches from 0 to 1; without a barre both anchors agree and leave a dot.
            var barreEnd = place with { Y = 1 - cell.Y * (look.BarreEnd(harmony, index + 1) - 1) };
            var point = CreateOne(ballTf, "Chord_ball", place, barreEnd).Require<ChordPoint>();
            point.Init(index, value, look.FingerOn(index + 1), dotSize);
            chordPointList.Add(point);
        }
    }

    Node CreateOne(Node parent, string template, Vector2 anchorMin, Vector2 anchorMax)
    {
        var piece = parts.Take(parent, template);
        piece.AnchorMin = anchorMin;
        piece.AnchorMax = anchorMax;
        pieces.Add(piece);
        return piece;
    }
}
