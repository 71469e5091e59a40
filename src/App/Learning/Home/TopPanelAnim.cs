/*
 * Holds the entry animation of the home screen in two steps. Init chooses artwork and colours
 * through InitImage and puts every animated node into its hidden starting pose; StartAnim then
 * plays one sequence to the final pose. Init must therefore run before each StartAnim, or the
 * tweens would start from where the last run ended. InitImage may point some node fields at the
 * artwork of the other grade, and both steps work on whatever those fields hold.
 */
namespace Vesk.App.Learning;

/// <summary>Dresses the three entries of the home screen for the instrument and grade, and brings them in.</summary>
public sealed class TopPanelAnim : Component
{
    const float BarHeight = 526;
    const float StudyLeft = -960;
    const float StudyY = 10;
    /// <summary>
    /// The study entry starts its own width further left than this, so its size doesn't matter for
    /// hiding it.
    /// </summary>
    const float OffScreen = -1630;

    static readonly Color EdgeShade = new(0.8f, 0.8f, 0.8f);

    // Null keeps the colour of the template.
    static readonly Dictionary<(Instrument, CourseGrade), Palette> Palettes = new()
    {
        [(Instrument.Guitar, CourseGrade.Primary)] = new(0x0372FF, 0x0390FF, null, 0xBF3E1E, 0xF3C741, 0x82CDF7, null),
        [(Instrument.Guitar, CourseGrade.Intermediate)] = new(0x4B78F6, 0x4B78F6, null, 0xBD3E1E, 0xFCC80A, 0x4B78F6, null),
        [(Instrument.Ukulele, CourseGrade.Primary)] = new(0x2F4A96, 0x0F8444, 0x0F8444, 0xBF3E1E, 0xF3C741, 0x0F8444, 0xBF3E1E),
        [(Instrument.Ukulele, CourseGrade.Intermediate)] =
            new(0x0C9463, 0xF57722, 0xF57722, 0x0C9463, 0xF57722, 0x0C9463, 0x0C9463, Character: 0xF2C641),
    };

    public Node studyRtf = null!;
    public Node characterRtf = null!;
    public Node studyArrorRtf = null!;
    public Node practiceArrorRtf = null!;
    public Node playArrorRtf = null!;
    public Node practiceInnerCircleRtf = null!;
    public Node playInnerCircleRtf = null!;
    public Node practiceOutCircleRtf = null!;
    public Node playOutCircleRtf = null!;
    public Node playBg1Rtf = null!;
    public Node playBg2Rtf = null!;
    public CanvasGroup practiceCg = null!;
    public CanvasGroup[] words = [];
    public Image pinImage = null!;
    public Node[] primaryArtwork = [];
    public Node[] intermediateArtwork = [];

    /// <summary>
    /// Read through pinImage at each use, because InitImage can replace the pin.
    /// </summary>
    Node pinRtf => pinImage.Node;

    /// <summary>
    /// Built anew at each use for the same reason: the two outer circles depend on the grade.
    /// </summary>
    Node[] Circles => [practiceInnerCircleRtf, practiceOutCircleRtf, playInnerCircleRtf, playOutCircleRtf];

    /// <summary>Takes the pose from which the entries come in.</summary>
    public void Init()
    {
        // Must come first, since it may replace the circles and the pin that are reset below.
        InitImage();
        // The width is read here and has to be set beforehand. A width of 740 gives a start at
        // -1630 - 740 = -2370. The learner starts at the same point and is hidden with the world.
        studyRtf.AnchoredPosition = characterRtf.AnchoredPosition = new(OffScreen - studyRtf.Width, StudyY);
        playBg1Rtf.SizeDelta = playBg2Rtf.SizeDelta = new Vector2(0, BarHeight);
        foreach (var node in Circles.Concat([studyArrorRtf, practiceArrorRtf, playArrorRtf]))
            node.SetScale(0);
        foreach (var group in words.Append(practiceCg))
            group.Alpha = 0;
        pinImage.Color = Color.White.WithAlpha(0);
        pinRtf.Rotation = -45;
    }

    public void InitImage()
    {
        // The keyboard keeps the nodes and colours of the template.
        if (GlobalData.IsKeyboard)
            return;
        Array.ForEach(primaryArtwork, node => node.Active = GlobalData.IsPrimary);
        Array.ForEach(intermediateArtwork, node => node.Active = GlobalData.IsIntermediate);
        // A pair without a palette keeps its colours and node fields, though the artwork above has
        // already been switched.
        if (!Palettes.TryGetValue((GlobalData.CurrentInstrument, GlobalData.CurrentCourseGrade), out var palette))
            return;
        // The nodes of the higher grade carry a 1 in their names: PracticeImage for primary,
        // PracticeImage1 for intermediate.
        var suffix = GlobalData.IsPrimary ? "" : "1";
        practiceOutCircleRtf = Node[$"PracticeImage{suffix}"];
        playOutCircleRtf = Node[$"PlayImage{suffix}"];
        pinImage = Node.Require<Image>($"pin{suffix}");
        Paint(studyRtf["StudyImage/Image1"], palette.Study);
        Paint(practiceArrorRtf, palette.PracticeArrow);
        Paint(practiceInnerCircleRtf, palette.PracticeCircle);
        Paint(playArrorRtf, palette.PlayArrow);
        Paint(playBg1Rtf, palette.PlayBar);
        Paint(playBg2Rtf, palette.PlayEdge);
        Paint(playInnerCircleRtf, palette.PlayCircle);
        Paint(studyRtf["CharacterIntermediate"], palette.Character);
    }

    /// <summary>
    /// Start times and durations are both divided by speed, so a higher speed shortens the whole
    /// run without changing its order. The world of study slides in first, then the practice and
    /// play entries, then arrows, words and pin. beforeEndCallback may be null and fires as that
    /// last group starts; endCallback fires when the sequence is complete.
    /// </summary>
    public void StartAnim(float delay, float speed, Action? beforeEndCallback, Action endCallback)
    {
        const float last = 1.6f;

        var sequence = Node.Sequence();
        // Takes times as they would be at speed 1; a step at 0.8 with speed 2.2 starts after about
        // 0.36 seconds.
        void At(float time, Tween tween) => sequence.Insert((delay + time) / speed, tween);

        At(0, studyRtf.TweenAnchored(new Vector2(StudyLeft, StudyY), 0.4f / speed));
        // The learner stands at the right end of the world of study.
        At(0.2f, characterRtf.TweenAnchored(new Vector2(StudyLeft + studyRtf.Width + 85, StudyY), 0.4f / speed));
        At(0.6f, practiceCg.TweenAlpha(1, 1 / speed));
        At(0.6f, playBg1Rtf.TweenSize(new Vector2(594, BarHeight), 0.5f / speed));
        At(0.6f, playBg2Rtf.TweenSize(new Vector2(118, BarHeight), 0.1f / speed));
        At(0.8f, practiceInnerCircleRtf.TweenScale(1, 0.3f / speed));
        At(0.8f, practiceOutCircleRtf.TweenScale(1, 0.4f / speed));
        At(1, playInnerCircleRtf.TweenScale(1, 0.3f / speed));
        At(1, playOutCircleRtf.TweenScale(1, 0.8f / speed));
        At(last, studyArrorRtf.TweenScale(1, 0.3f / speed));
        At(last, practiceArrorRtf.TweenScale(1, 0.2f / speed));
        At(last, playArrorRtf.TweenScale(1, 0.3f / speed));
        foreach (var group in words)
            At(last, group.TweenAlpha(1, 0.3f / speed));
        At(last, pinImage.TweenColor(Color.White, 1 / speed));
        At(last, pinRtf.TweenRotation(0, 1 / speed).Shortest());
        sequence.Insert((delay + last) / speed, () => beforeEndCallback?.Invoke());
        sequence.Delay(delay / speed).OnComplete(endCallback);
    }

    static void Paint(Node node, int? rgb)
    {
        // A null colour leaves the image, its edge and its children untouched.
        if (rgb is not { } value)
            return;
        var image = node.Require<Image>();
        image.Color = Color.Rgb(value);
        // Each colour channel c becomes c * (0.4 + 0.4c), so darker channels lose more: 1 turns
        // into 0.8, and 0.5 into 0.3.
        image.EdgeColor = image.Color * Color.Lerp(EdgeShade, image.Color * EdgeShade, 0.5f);
        // A bar has its edge, and what a wide window shows beyond the canvas, as children.
        node.Find("Edge")?.Require<Image>().Color = image.EdgeColor;
        node.Find("Rest")?.Require<Image>().Color = image.Color;
    }

    sealed record Palette(
        int Study, int PracticeArrow, int? PracticeCircle, int PlayArrow, int PlayBar, int PlayEdge, int? PlayCircle,
        int? Character = null);
}
