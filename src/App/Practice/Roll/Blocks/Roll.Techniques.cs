/*
 * Dresses a block with the signs of its note's techniques. FindMarks looks up the nodes that the
 * setters write to, so it has to come first. Init runs SetTechniques before it adds the
 * companions, and SetArticulations once the stack is arranged. Blocks are reused, so the setters
 * also switch off what an earlier note left on.
 */
using Vesk.App.Notation;

namespace Vesk.App.Practice;

public sealed partial class Roll
{
    const float BendInset = 78.25f;
    const float PercussiveHeight = 216;
    const float LeastVibratoWidth = 150;
    const float WaveLength = 40;

    public Sprite? noteStartSprite;
    public Sprite? noteContinueSprite;
    public Sprite? noteStopSprite;
    public Sprite? hammerTitleSprite;
    public Sprite? slideUpSprite;
    public Sprite? slideDownSprite;

    Canvas soundMarkCanvas = null!;
    Image markImage = null!;
    CachedText markTitle = null!;
    CachedText bendTypeText = null!;
    Node bendImage = null!;
    Node vibratoRTF = null!;
    Node vibratoIcon = null!;
    Node percussiveRTF = null!;
    Node percussiveFingerRtf = null!;
    Node articulationsRect = null!;
    Node accenRect = null!;
    Node staccatoRect = null!;

    static bool IsArrival(string? edge) => edge is "stop" or "continue";

    void FindMarks()
    {
        soundMarkCanvas = Node.Require<Canvas>("_soundMark");
        markImage = Node.Require<Image>("_markImage");
        markTitle = Node.Require<CachedText>("_markTitle/Text");
        bendImage = Node["_bendImage"];
        bendTypeText = Node.Require<CachedText>("_bendTypeText");
        vibratoRTF = Node["_vibratoRTF"];
        vibratoIcon = Node["_vibratoRTF/_icon"];
        percussiveRTF = Node["_percussiveRtf"];
        percussiveFingerRtf = Node["percussiveFinger"];
        articulationsRect = Node["articulationsRect"];
        accenRect = Node["accen"];
        staccatoRect = Node["staccato"];
    }

    void SetTechniques()
    {
        // JoinSlur only switches the sign on, so it has to be off before the first call.
        soundMarkCanvas.Node.Active = false;
        SetHammer();
        // Comes after the hammer, so when a note arrives by both, the slide's sign and title stay.
        SetSlide();
        SetBend();
        SetVibrato();
        SetPercussive();
    }

    void SetHammer()
    {
        if (note.hammer_On is { } hammer)
            JoinSlur(hammer.type, hammerTitleSprite, hammer.hammer_On ?? "");
    }

    void SetSlide()
    {
        if (note.slide is { } slide)
            JoinSlur(slide.type, slide.isUpSlide ? slideUpSprite : slideDownSprite, "S");
    }

    /// <summary>The bars of a slur grow together, and a sign stands over each joint.</summary>
    void JoinSlur(string? edge, Sprite? sign, string title)
    {
        // A note that ends a hammer and starts a slide is joined on both sides; by its edge alone,
        // the later slide call would give it the starting bar. A missing edge counts as a start
        // and gets no sign.
        var isInside = edge == "continue" || (note.isHammer && note.isSlide);
        noteImage.Sprite = isInside ? noteContinueSprite : edge == "stop" ? noteStopSprite : noteStartSprite;
        if (!IsArrival(edge))
            return;
        soundMarkCanvas.Node.Active = true;
        soundMarkCanvas.OverrideSorting = !Session.IsPerformance;
        markImage.Sprite = sign;
        markTitle.Value = title;
    }

    void SetBend()
    {
        bendImage.Active = note.isBend;
        if (!note.isBend)
            return;
        bendTypeText.Value = note.bendType switch { BendType.full => "1", BendType.semitones => "1/2", _ => "" };
        // A block 100 wide leaves 21.75 for the image, and one narrower than the inset leaves 0.
        bendImage.Width = Math.Max(0, Node.Width - BendInset);
        noteNameText.Value = "";
    }

    void SetVibrato()
    {
        vibratoRTF.Active = note.isVibrato;
        if (!note.isVibrato)
            return;
        noteMask.Enabled = true;
        noteNameText.Value = "";
        vibratoRTF.Width = Node.Width;
        vibratoIcon.Active = Node.Width >= LeastVibratoWidth;
        // Whole waves only: a width of 150 gives 40, and 200 gives 40 * (1 + 1) = 80. Below 150
        // this can fall to zero or less, but there the icon is hidden.
        vibratoIcon.Width = WaveLength * (1 + MathF.Round((Node.Width - LeastVibratoWidth) / WaveLength));
    }

    void SetPercussive()
    {
        percussiveRTF.Active = note.isPercussive;
        if (!note.isPercussive)
            return;
        SetRtf(Node.Width, PercussiveHeight, Node.X, LaneY(2));
        UseChordSprites();
        percussiveRTF.Width = Node.Width;
        percussiveFingerRtf.Y = note.percussiveType == PercussiveType.thumb ? 48 - BarHeight : -42;
    }

    void SetArticulations()
    {
        accenRect.Active = note.isAccent;
        staccatoRect.Active = note.isStaccato;
        // With both signs the accent rises by 24 and the common rect sinks by as much; otherwise
        // neither moves.
        accenRect.Y = note.IsAccentAndStaccato ? 24 : 0;
        // Narrow blocks use their middle. The position is set afresh, so the shift below does not
        // add up on reuse.
        articulationsRect.AnchoredPosition = new Vector2(Math.Min(LabelInset + 14, Node.Width / 2), -heightOffest / 2 - 17.2f);
        if (note.IsAccentAndStaccato)
            articulationsRect.Y -= accenRect.Y;
    }
}
