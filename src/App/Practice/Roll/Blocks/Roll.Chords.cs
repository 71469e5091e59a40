/*
 * Turns a block into one tall chord or mute block, or joins separate blocks that sound together.
 * ResetChord brings the block back to a single string; SetChord and SetLeftMute then stretch it by
 * one more note through Widen, which keeps the outermost strings so far in minString and
 * maxString. Name, arrow and mute mark are placed from the size that results. ArrangeStack handles
 * the separate blocks instead, reading their positions from moreRollList and adding dots between
 * them.
 */
using Vesk.App.Notation;

namespace Vesk.App.Practice;

// Strummed and muted notes share one tall block; other notes that sound together keep their own, joined by dots.
public sealed partial class Roll
{
    const float ChordNameTop = -17;
    const float MostMarkSize = 124;

    static readonly Color BrushedMuteColor = Color.FromBytes(0, 189, 255);
    static readonly Color StringMuteColor = Color.FromBytes(135, 195, 82);

    public Sprite? chordDirectionUp;
    public Sprite? chordDirectionDown;
    public Sprite? arpeggioSprite;

    readonly List<RollPoint> pointImags = new(20);
    CachedText chordNameText = null!;
    Image directionImage = null!;
    Node muteRTF = null!;
    Node leftMute = null!;
    Node stringMute = null!;
    Node pointRtf = null!;
    Node shine = null!;
    int minString;
    int maxString;

    /// <summary>The least span of strings over which a chord shows that it is rolled or muted.</summary>
    static int minStringCount => GlobalData.IsGuitar ? 2 : 1;

    void FindChordParts()
    {
        chordNameText = Node.Require<CachedText>("_chordName");
        directionImage = Node.Require<Image>("_directionImage");
        muteRTF = Node["_muteImage"];
        leftMute = Node["_leftMute"];
        stringMute = Node["_stringMute"];
        pointRtf = Node["_point"];
        shine = Node["Shine"];

        // Spare dots stay with the block that had them last, so any number of them may gather here.
        pointRtf.ReserveChildren(RollPoint.Stock);
    }

    void ResetChord()
    {
        // Both ends start at the note's own string; otherwise a block used again would keep the
        // span of its last chord.
        minString = maxString = note._string;
        chordNameText.Value = "";
        SetInk(Ink.Dark);
        directionImage.Node.Active = muteRTF.Active = shine.Active = false;
    }

    void SetChord(Note_Node chordNote, Harmony_Node harmony)
    {
        var look = ChordLook.Of(harmony);
        // Comes first because the name, the arrow and the mute mark are all fitted to the width
        // and height it sets.
        Widen(chordNote, look.Color, look.Ink);
        var nameDepth = SetChordName(look.Name);
        var isWide = maxString - minString >= minStringCount;
        // The wavy arrow needs enough span and no mute: on guitar strings 2 to 4 span 2 and
        // qualify, strings 2 and 3 do not.
        SetDirection(chordNote.direction, isRolled: isWide && chordNote is { isArpeggiate: true, isMute: false }, nameDepth);
        muteRTF.Active = false;
        if (isWide && chordNote.isMute && chordNote.direction != Direction.none)
            ShowMuteMark(stringMute, BarHeight - 48);
    }

    void SetLeftMute(Note_Node chordNote)
    {
        Widen(chordNote, chordNote.isBrush ? BrushedMuteColor : StringMuteColor, Ink.Dark);
        // A mute sets no name, so a fixed depth is kept free for the mark, which hangs at 42.
        SetDirection(chordNote.direction, isRolled: false, takenDepth: 66);
        ShowMuteMark(chordNote.isBrush ? leftMute : stringMute, 42);
    }

    void SetInk(Color ink) =>
        chordNameText.Color = hitText.Color = directionImage.Color = stringMute.Require<Image>().Color = ink;

    void Widen(Note_Node chordNote, Color color, Color ink)
    {
        minString = Math.Min(minString, chordNote._string);
        maxString = Math.Max(maxString, chordNote._string);
        var span = maxString - minString;
        // Strings 2 to 5 on guitar span 3, which gives a height of 89 * 3 + 38 = 305, centred on
        // LaneY(3.5) = 1.5.
        SetRtf(tablatureVC.WidthOf(chordNote), heightDistance * span + rollHeight, Node.X, LaneY(minString + span / 2f));
        UseChordSprites();
        noteImage.Color = color;
        SetInk(ink);
        // Must follow UseChordSprites, which has just set the picture for the other direction.
        if (chordNote.direction == Direction.up)
            noteImage.Sprite = chordNoteSprite;
    }

    /// <summary>A name too long for its block stands upright. Returns how far down from the top it reaches.</summary>
    float SetChordName(string name)
    {
        var label = chordNameText.Node;
        chordNameText.Value = name;
        // The font is set before the width is read, since the fit is judged at the block size; an
        // upright name is measured again in the small font.
        chordNameText.FontSize = ChordLook.BlockFont;
        var isLevel = Node.Width >= chordNameText.PreferredWidth + LabelInset;
        if (!isLevel)
            chordNameText.FontSize = ChordLook.SmallFont;
        var length = chordNameText.PreferredWidth;
        var middle = (Node.Width - 4) / 2;
        label.Rotation = isLevel ? 0 : -90;
        label.X = isLevel ? Math.Min(LabelInset, middle - length / 2) : Math.Min(35, middle);
        label.Y = heightOffest / 2 + ChordNameTop - (isLevel ? ChordLook.BlockFont / 2 : 0);
        return -ChordNameTop + (isLevel ? ChordLook.BlockFont : length);
    }

    /// <summary>The arrow stands in the middle of the block, or as near to it as the name or mark above allows.</summary>
    void SetDirection(Direction direction, bool isRolled, float takenDepth)
    {
        var mark = directionImage.Node;
        mark.Active = direction != Direction.none;
        directionImage.Sprite = isRolled ? arpeggioSprite : direction == Direction.up ? chordDirectionUp : chordDirectionDown;
        // The arrow takes 1.15 block widths or the height left below the name, whichever is less.
        // On guitar a span of 1 makes the bar 165 high; with 66 taken and a width of 100 the size
        // is 165 - 66 - 12 = 87, and the arrow moves down 27 from the middle.
        var size = Math.Clamp(Math.Min(Node.Width * 1.15f, BarHeight - takenDepth - 12), 0, MostMarkSize);
        mark.Size = new Vector2(size);
        // There is one arpeggio picture for both directions, mirrored for up; plain arrows have a
        // picture each and stay unscaled.
        mark.Scale = new Vector2(1, isRolled && direction == Direction.up ? -1 : 1);
        mark.AnchoredPosition = new Vector2(-Node.Width / 2 - 2, Math.Min(0, BarHeight / 2 - takenDepth - size / 2));
    }

    void ShowMuteMark(Node mark, float depth)
    {
        muteRTF.Active = true;
        muteRTF.Width = Node.Width;
        leftMute.Active = mark == leftMute;
        stringMute.Active = mark == stringMute;
        mark.AnchoredPosition = new Vector2(Math.Min(40, (Node.Width - 4) / 2), -depth);
    }

    void ArrangeStack()
    {
        var lowest = Node.Y;
        var highest = Node.Y;
        var sum = Node.Y;
        foreach (var attached in moreRollList)
        {
            lowest = Math.Min(lowest, attached.Node.Y);
            highest = Math.Max(highest, attached.Node.Y);
            sum += attached.Node.Y;
        }
        // The icon sits at the mean height of the stack, relative to this block: with blocks at
        // 224 and 46 the mean is 135, so from the upper one it is -89.
        resultImage.Node.AnchoredPosition = new Vector2(ResultInset, sum / (moreRollList.Count + 1) - Node.Y);
        // Tries a dot at every quarter of the string distance. For single blocks on guitar strings
        // 1 and 3 the eight tries leave five dots, from 90.5 to 179.5.
        for (var y = lowest; y < highest; y += heightDistance / 4)
        {
            if (IsBetweenBlocks(y))
                CreateOnePoint(y - Node.Y);
        }
    }

    bool IsBetweenBlocks(float y)
    {
        // This block is not in moreRollList, so it supplies the starting values for the clearance
        // and for the nearest neighbour on its side.
        var clearance = Math.Abs(y - Node.Y) - BarHeight / 2;
        var below = y >= Node.Y ? Node.Y : float.MinValue;
        var above = y < Node.Y ? Node.Y : float.MaxValue;
        foreach (var attached in moreRollList)
        {
            var at = attached.Node.Y;
            clearance = Math.Min(clearance, Math.Abs(y - at) - attached.BarHeight / 2);
            if (y >= at)
                below = Math.Max(below, at);
            else
                above = Math.Min(above, at);
        }
        // A dot must lie clear of each bar and in a gap of more than one string; neighbouring
        // strings are exactly heightDistance apart and get none.
        return clearance > 0 && above - below > heightDistance;
    }

    void CreateOnePoint(float y)
    {
        var point = tablatureVC.Parts.Take(pointRtf, RollPoint.Template).Require<RollPoint>();
        point.Node.AnchoredPosition = new Vector2(Math.Min(LabelInset + 14, Node.Width / 2), y);
        point.InitColor(Color.White);
        // Kept in the list so that later repainting of the background reaches the dot too.
        pointImags.Add(point);
    }
}
