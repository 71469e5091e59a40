/*
 * Gives a block its size, place, colour and labels. OnCreate finds the parts once; ResetLook then
 * fits them to the current note and undoes what a chord left behind. SetFret squeezes or centres
 * the labels by the block's width, so the width has to be set before it. UseChordSprites turns a
 * reset block into a tall one and empties those labels.
 */
using Vesk.App.Notation;

namespace Vesk.App.Practice;

// The block's own picture is the thin background. The coloured bar lies over it, held at the right, and shrinks as it is played.
public sealed partial class Roll
{
    const float rollHeight = 38;
    const float heightOffest = 38;
    const float heightMax = 224;
    const float LabelInset = 20;
    const float FretFont = 50;
    const float NarrowHarmonicFont = 45;
    const float NoteNameFont = 26;

    static readonly string[] FretNumbers = [.. Enumerable.Range(0, 37).Select(fret => $"{fret}")];
    /// <summary>
    /// Has to stand below FretNumbers, as static fields are initialised in the order they are
    /// written.
    /// </summary>
    static readonly string[] HarmonicNumbers = [.. FretNumbers.Select(fret => $"<{fret}>")];

    public Sprite? rollNoteSptire;
    public Sprite? noteSprite;
    public Sprite? chordBackSprite;
    public Sprite? chordNoteSprite;
    public Sprite? chordNoteSpriteDown;

    CanvasGroup canvasGroup = null!;
    Image rollImage = null!;
    Mask noteMask = null!;
    CachedText fretText = null!;
    CachedText noteNameText = null!;

    public Image noteImage { get; private set; } = null!;

    static float heightDistance => GlobalData.IsGuitar ? 89 : 148;

    float BarHeight => Node.Height + heightOffest;

    /// <summary>
    /// Covers each font size that SetFret and ResetHitMarker can give a fret label; a new size
    /// there needs a line here.
    /// </summary>
    internal static void PrepareLabels(Note_Node note)
    {
        CachedText.Prepare(FretLabelOf(note), FretFont);
        CachedText.Prepare(FretLabelOf(note), NarrowHarmonicFont);
        CachedText.Prepare(FretLabelOf(note), NarrowMarkerFont);
        CachedText.Prepare(note.step ?? "", NoteNameFont);
    }

    protected override void OnCreate()
    {
        canvasGroup = Node.Require<CanvasGroup>();
        rollImage = Node.Require<Image>();
        noteImage = Node.Require<Image>("_noteImage");
        noteMask = Node.Require<Mask>("_noteImage");
        fretText = Node.Require<CachedText>("_fret");
        noteNameText = Node.Require<CachedText>("_noteName");
        FindMarks();
        FindChordParts();
        FindEffectParts();
    }

    /// <summary>
    /// String 1 lies highest, at 224; string 3 on guitar is at 224 - 89 * 2 = 46. The string may be
    /// a fraction, which lets a chord be centred between two.
    /// </summary>
    static float LaneY(float _string) => heightMax - heightDistance * (_string - 1);

    static string FretLabelOf(Note_Node note) =>
        note.fret < 0 || note.fret >= FretNumbers.Length ? "" : (note.isHarmonic ? HarmonicNumbers : FretNumbers)[note.fret];

    void ResetLook(float noteWidth, float notePosX)
    {
        // A note with isResets is laid out like the others but drawn fully transparent.
        canvasGroup.Alpha = note.isResets ? 0 : 1;
        rollImage.Sprite = rollNoteSptire;
        noteImage.Sprite = noteSprite;
        noteImage.Color = BarColor();
        noteMask.Enabled = false;
        SetRtf(noteWidth, rollHeight, notePosX, LaneY(note._string));
        ResetChord();
    }

    void SetRtf(float noteWidth, float height, float x, float y)
    {
        Node.Size = new Vector2(noteWidth, height);
        Node.AnchoredPosition = new Vector2(x, y);
        // BarHeight reads the node's height, so the node must be sized first.
        noteImage.Node.Size = new Vector2(noteWidth, BarHeight);
    }

    Color BarColor()
    {
        // The order of the cases matters: an open string wins over its fingering. A percussive
        // note at fret 0 counts as open only if it has a fingering.
        if (note.fret == 0 && (note.isHasFirngering || !note.isPercussive))
            return VeskTools.OpenStringColor;
        if (note.isHasFirngering || note.isPercussive)
            return VeskTools.GetNoteColor(note);
        // A broken-chord note takes the finger its chord uses on that string. A negative harmonyId
        // is no index into the list and falls through.
        if (note.isBrokenChord && note.harmonyId >= 0)
            return VeskTools.FingerColor(ChordLook.Of(tablatureVC.musicData.harmonyList[note.harmonyId]).FingerOn(note._string));
        if (GlobalData.hasTestNoteColor && note is { isResets: false, fret: > 0, harmonyId: < 0 })
            WarnOfMissingFingering();
        return VeskTools.GetNoteColor(note);
    }

    void WarnOfMissingFingering()
    {
        // The flag lives on the shared controller, so one warning serves all of its blocks until
        // the flag is cleared.
        if (tablatureVC.hasPushHintNoteMessage)
            return;
        tablatureVC.hasPushHintNoteMessage = true;
        MessageBox.Instance.Show(true).Set("这是一个报错弹窗，提醒编曲师大大你有单音指法没有标哦", "好的", MessageBoxPanel.Style.Blue);
    }

    void SetFret()
    {
        var width = Node.Width;
        var isCentred = note.isHarmonic ? width <= 102 : width < 75;
        fretText.Value = FretLabelOf(note);
        fretText.FontSize = note.isHarmonic && isCentred ? NarrowHarmonicFont : FretFont;

        // Two digits on a very short note are squeezed into it, so that they don't run into the next.
        var label = fretText.Node;
        // With a width of 52 and a label of 50 the squeeze is 40 / 50 = 0.8, and centring puts the
        // label at (52 - 4 - 40) / 2 = 4. It stops at half size.
        var squeeze = Math.Clamp((width - 12) / Math.Max(1, fretText.PreferredWidth), 0.5f, 1);
        var centred = (width - 4 - fretText.PreferredWidth * squeeze) / 2;
        label.Width = fretText.PreferredWidth;
        label.SetScale(squeeze);
        label.X = isCentred ? centred : Math.Min(LabelInset, centred);

        // The name is set before the check, which measures it, and emptied again if the block is
        // too short to leave 10 free behind it.
        noteNameText.Value = note.step ?? "";
        if (width <= (note.isHarmonic ? 150 : 75) || !CheckNoteStepShow())
            noteNameText.Value = "";
    }

    bool CheckNoteStepShow() =>
        fretText.Node.X + fretText.Node.Width + noteNameText.Node.X + noteNameText.PreferredWidth <= Node.Width - 10;

    /// <summary>Makes it one of the tall blocks, which carry a mark or a chord's name in place of a fret.</summary>
    void UseChordSprites()
    {
        rollImage.Sprite = chordBackSprite;
        noteImage.Sprite = chordNoteSpriteDown;
        fretText.Value = "";
        noteNameText.Value = "";
        // ResetLook switches both off again, the shine by way of ResetChord, when the block is
        // used for another note.
        noteMask.Enabled = shine.Active = true;
    }
}
