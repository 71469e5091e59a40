/*
 * Marks a run of notes in one measure with a tinted box and, except for palm mutes, a label. IsFor
 * tells whether a note belongs to the box, and one of the three Set methods is then called for its
 * block. Each goes through Cover, which widens the box every time but lets only the first block
 * choose kind, colour and text. Reset makes the box undressed again, so that the next block starts
 * a new run.
 */
using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>A tinted box behind a run of notes: a broken chord, a scale, or strokes muted with the palm.</summary>
public sealed class BrokenChord : Component
{
    public const string Template = "BrokenChord";

    const float LabelPadding = 18;
    const float LabelMargin = 10;

    Image image = null!;
    Image muteBG = null!;
    Image markImage = null!;
    Node label = null!;
    CachedText chordNameText = null!;
    CachedText markText = null!;
    Kind kind;
    int harmonyId;
    string modeName = "";

    /// <summary>
    /// None has to stay first: as the default value it marks a new box as undressed.
    /// </summary>
    enum Kind { None, Chord, Mode, Mute }

    /// <summary>
    /// IsFor treats an undressed box like a muted one, so it is the -1 here that keeps notes with a
    /// real measure out of it.
    /// </summary>
    public int measureId { get; private set; } = -1;

    /// <summary>Whether a note that needs a box belongs into this one.</summary>
    public bool IsFor(Note_Node note, float posX) => note.measureId == measureId && kind switch
    {
        Kind.Chord => note.isBrokenChord && note.harmonyId == harmonyId,
        Kind.Mode => !note.isBrokenChord && note.modeName == modeName,
        _ => !note.isBrokenChord && note.modeName == "" && posX >= Node.X && posX < Node.X + Node.Width - 1,
    };

    public void SetBrokenChord(float posX, float width, Harmony_Node harmony, int harmonyId, bool isPerformance, int measureId)
    {
        if (!Cover(Kind.Chord, posX, width, measureId))
            return;
        var look = ChordLook.Of(harmony);
        this.harmonyId = harmonyId;
        chordNameText.Value = look.Name;
        SetLabel(look.Color, isPerformance, "301140", chordNameText.PreferredWidth, height: 56, top: LabelMargin);
    }

    /// <param name="modeName">The scale's root: a capital for major, a small letter for minor.</param>
    public void SetMode(float posX, float width, int measureId, string modeName, bool isPerformance)
    {
        if (!Cover(Kind.Mode, posX, width, measureId))
            return;
        // One capital anywhere makes it major: "bB" is major, "bb" minor.
        var isMajor = modeName.AsSpan().ContainsAnyInRange('A', 'Z');
        this.modeName = modeName;
        markImage.Sprite = GetSprite(isMajor ? "major" : "minor", $"mark_{modeName}");
        // The last letter picks the colour, so "bB" and "bb" both take that of B. The name must
        // not be empty.
        markImage.Color = VeskTools.GetChordColor([char.ToUpperInvariant(modeName[^1])]);
        // Without a sprite for the scale the whole box is hidden, not just its mark.
        Node.Active = markImage.Sprite != null;
        // Scales climb to the thin strings, whose blocks would lie over the label.
        SetLabel(markImage.Color, isPerformance, isMajor ? "301123" : "301124", markImage.Node.Width, height: 38,
            top: Node.Height - LabelMargin - 38);
    }

    public void SetRightMute(float posX, float width, int measureId)
    {
        if (Cover(Kind.Mute, posX, width, measureId))
            image.Color = muteBG.Color.WithAlpha(0.5f);
    }

    internal void Reset()
    {
        kind = Kind.None;
        measureId = -1;
    }

    protected override void OnCreate()
    {
        image = Node.Require<Image>();
        muteBG = Node.Require<Image>("_muteBG");
        markImage = Node.Require<Image>("_mark");
        chordNameText = Node.Require<CachedText>("_chordName");
        markText = Node.Require<CachedText>("_markText");
        label = Node["_bg"];
        CachedText.Prepare(StrRes.GetText("301140"), markText.FontSize);
    }

    static Sprite? GetSprite(string atlasName, string spriteName) =>
        (VeskResLoader.LoadOneObject_Base($"practiceImg/{atlasName}") as SpriteAtlas)?.GetSprite(spriteName);

    /// <summary>Widens the box over a block. True for its first block, when it has yet to be dressed.</summary>
    bool Cover(Kind newKind, float posX, float width, int measure)
    {
        var isFirst = kind == Kind.None;
        // The first block replaces whatever position a former run left. Later ones extend it: a
        // box from 100 to 150 and a block from 140 to 200 give 100 to 200, a width of 100.
        var (start, end) = isFirst ? (posX, posX + width) : (Math.Min(Node.X, posX), Math.Max(Node.X + Node.Width, posX + width));
        Node.X = start;
        Node.Width = end - start;
        if (isFirst)
        {
            kind = newKind;
            measureId = measure;
            // Only a chord writes a name afterwards, so an old one would otherwise show beside a
            // scale's mark.
            chordNameText.Value = "";
            label.Active = kind != Kind.Mute;
            markImage.Node.Active = kind == Kind.Mode;
            muteBG.Node.Active = kind == Kind.Mute;
        }
        return isFirst;
    }

    void SetLabel(Color color, bool isPerformance, string captionId, float nameWidth, float height, float top)
    {
        image.Color = color.WithAlpha(color.A * (isPerformance ? 0.3f : 0.5f));
        chordNameText.Color = color;
        markText.Color = color;
        markText.Value = StrRes.GetText(captionId);
        // The caption follows the name or mark, and the label closes around both: a name 60 wide
        // puts the caption at 90, and a caption 100 wide makes the label 208. The text has to be
        // set before its width is read.
        markText.Node.X = LabelPadding + nameWidth + 12;
        label.Size = new Vector2(markText.Node.X + markText.PreferredWidth + LabelPadding, height);
        label.Y = -top;
    }
}
