using Vesk.App.Practice;

namespace Vesk.App.Notation;

/// <summary>The karaoke line of the practice screen, driven by the song's time.</summary>
public sealed class LyricManager : Component
{
    /// <summary>The strip runs ahead of the song, so that a word lights up before it is sung.</summary>
    const float delayTime = 0.05f;

    const float CountDownLead = 3.1f;

    /// <summary>The dots stand before the first line.</summary>
    const float DotRoom = 96;

    const float WideScreenRatio = 1.7f;

    PracticeManager practiceManager = null!;
    Image lyricBg = null!;
    Node showLyricMask = null!, lyricMask = null!, lyricProgress = null!;
    CachedText lyricTextDown = null!, lyricTextUp = null!;
    LyricTimeline? timeline;
    bool isPractice;

    public bool hasLyric => timeline != null;

    /// <exception cref="FormatException">The script is malformed or has no lines.</exception>
    public void Init(bool hasLyric, string lyricContent)
    {
        if (!hasLyric)
            return;
        timeline = new LyricTimeline([.. KSC.InitKsc(lyricContent).Add.Values], WidthOf);
        foreach (var line in timeline.Texts)
            CachedText.Prepare(line, lyricTextDown.FontSize);
        lyricBg.Node.Active = true;
        ResetLyric();
    }

    public void ResetLyric() => SeekLyricEnd(0);

    /// <summary>Shows the line of a song time at once.</summary>
    public void SeekLyricEnd(float seekTime) => UpdateLyricShow(seekTime);

    public void SetLyricModel(ModelType modelType)
    {
        isPractice = modelType == ModelType.Practice;
        var ground = isPractice ? Color.White.WithAlpha(89 / 255f) : Color.Rgb(GlobalData.IsGuitar ? 0x263674 : 0x0F8444);
        lyricBg.Color = ground;
        lyricTextDown.Color = isPractice ? Color.Rgb(0x1E2452) : Color.White;
        lyricTextUp.Color = Color.Rgb(!isPractice ? 0xF3C641 : GlobalData.IsGuitar ? 0x1874FF : 0x0F8444);
        foreach (var dot in lyricProgress.GetAllBelow<Image>())
            dot.Color = lyricTextUp.Color;
        PlaceStrip();
        ResetLyric();
    }

    protected override void OnCreate()
    {
        practiceManager = Node.Require<PracticeManager>();
        lyricBg = Node.Require<Image>("lyricBg");
        (showLyricMask, lyricMask, lyricProgress) = (Node["showLyricMask"], Node["lyricMask"], Node["lyricProgress"]);
        lyricTextDown = Node.Require<CachedText>("lyricTextDown");
        lyricTextUp = Node.Require<CachedText>("lyricTextUp");
        Stage.Screen.Resized += PlaceStrip;
    }

    protected override void OnDestroy() => Stage.Screen.Resized -= PlaceStrip;

    protected override void LateUpdate()
    {
        if (practiceManager.state == E_States.Playing)
            UpdateLyricShow(practiceManager.GetReferenceTime());
    }

    void UpdateLyricShow(float time)
    {
        if (timeline == null)
            return;
        var (line, swept, isFirst) = timeline.At(time + delayTime);
        lyricTextDown.Value = lyricTextUp.Value = line;
        lyricTextDown.Node.X = lyricMask.X = PlaceOf(lyricTextDown.PreferredWidth, swept, isFirst ? DotRoom : 0);
        lyricMask.Width = swept;
        for (var dot = 0; dot < lyricProgress.ChildCount; dot++)
            lyricProgress[dot].Active = time < timeline.Start - CountDownLead + dot;
    }

    /// <summary>
    /// The middle, or right of the dots. A line that is too wide slides left, so that the sweep stays in the middle until the
    /// line's end is in view.
    /// </summary>
    float PlaceOf(float width, float swept, float dotRoom)
    {
        var window = showLyricMask.Width;
        var overflow = dotRoom + width - window;
        return overflow <= 0
            ? Math.Max((window - width) / 2, dotRoom)
            : dotRoom - Math.Clamp(dotRoom + swept - window / 2, 0, overflow);
    }

    void PlaceStrip() => lyricBg.Node.AnchoredPosition =
        isPractice ? new(86.7f, Stage.Screen.Ratio > WideScreenRatio ? 204 : 284.3f) : new(0, 359.39f);

    float WidthOf(string words)
    {
        var testText = Node.Require<Text>("testText");
        testText.Value = words;
        return testText.PreferredWidth;
    }
}
