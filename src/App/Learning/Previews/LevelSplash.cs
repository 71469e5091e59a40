/*
 * Shows a newly reached level as a chain of fades, each started when the one before completes.
 * Opening adds the coin widget and the waiting picture, plays a sound and fills the texts, then
 * starts the chain: the OpenLevel group fades out, the texts fade in, and the coin effect plays as
 * the click prompt appears. Only the end of the last fade sets enableExit, so earlier clicks do
 * nothing.
 */
namespace Vesk.App.Learning;

/// <summary>Celebrates a level that the learner has just reached.</summary>
public sealed class LevelSplash : Panel
{
    const int NamedLessons = 3;
    const float NamesPadding = 20;

    public float openLevelImageShowDelay = 1;
    public float openLevelImageShowDuration = 1;
    public float descriptionShowDelay;
    public float descriptionShowDuration = 1;
    public float clickTextShowDelay = 1;
    public float clickTextShowDuration = 1;

    BiscuitsCoinWidgetView biscuitsCoinWidget = null!;
    bool enableExit;

    Node InfoBkRt => Node["InfoBk(ukulele)"];

    public override void OnOpen()
    {
        biscuitsCoinWidget = LoadHelper.LoadGameObjectAndGetScript<BiscuitsCoinWidgetView>("Widget/BiscuitsCoinWidget", Node);
        // Biscuits are a currency of the mainland only; elsewhere they are counted unseen.
        biscuitsCoinWidget.Node.GetOrAdd<CanvasGroup>().Alpha = AppConst.IsRegion_CN ? 1 : 0;
        ShowPicture();
        app.audioManager.PlaySFX(Node.Get<ObjectLoader>()?.GetObject("UnlockLevel") as AudioClip);
        FillTexts();
        StartOpenImageAnim();
    }

    public override void OnClose()
    {
    }

    public void OnClick()
    {
        if (enableExit)
            PopMe();
    }

    void ShowPicture()
    {
        var resources = app.resourceManager;
        resources.levelSplashGO?.Instantiate(Node["levelRect"]);
        // The picture serves one opening: with the reference and the flag cleared, a later splash
        // can't show it again.
        resources.levelSplashGO = null;
        resources.isLevelImageLoaded = false;
    }

    void FillTexts()
    {
        // The course that the new level opens with is the current one by now.
        var lessons = app.playgroundManager.GetLastCourseData()?.Lessons.Values.OrderBy(lesson => lesson.order).ToList() ?? [];
        var stationNames = Node.Require<Text>("StationNameText");
        // Five lessons give the first three names and then the dots; three or fewer give no dots.
        stationNames.Value = string.Join(',', lessons.Take(NamedLessons).Select(lesson => lesson.chineseName))
            + (lessons.Count > NamedLessons ? TextCutter.Dots : "");
        // Measured after the names are set, since the preferred size follows from the text; the
        // box becomes 80 wider and 20 taller than that.
        InfoBkRt.Size = new Vector2(stationNames.PreferredWidth + 4 * NamesPadding, stationNames.PreferredHeight + NamesPadding);
        InfoBkRt.Active = lessons.Count > 0;
        // Without a level the two texts below keep what they held, and the animation still runs.
        if (app.userManager.me?.MyLevel is not { } level)
            return;
        Node.Require<Text>("LevelName").Value = StrRes.Format("998801", level.levelNum, level.chineseName);
        // Non-breaking spaces keep lines from wrapping at a space; '^' marks a wanted line break.
        Node.Require<Text>("ContentBoard/Description").Value = level.description.Replace(' ', '\u00A0').Replace('^', '\n');
    }

    void StartOpenImageAnim()
    {
        var openLevelCg = Node.Require<CanvasGroup>("ContentBoard/OpenLevel");
        openLevelCg.TweenAlpha(0, openLevelImageShowDuration).Delay(openLevelImageShowDelay).OnComplete(() =>
        {
            openLevelCg.Node.Active = false;
            StartShowDescriptionAnim();
        });
    }

    void StartShowDescriptionAnim()
    {
        FadeIn(Node["StationNameText"], descriptionShowDuration);
        FadeIn(Node["LevelName"], descriptionShowDuration);
        InfoBkRt.Require<Image>().TweenAlpha(1, descriptionShowDuration);
        // Of these fades this one alone is delayed, and its end starts the next stage; the text is
        // already transparent while it waits.
        FadeIn(Node["ContentBoard/Description"], descriptionShowDuration)
            .Delay(descriptionShowDelay).OnComplete(StartClickTextAnim);
    }

    void StartClickTextAnim()
    {
        biscuitsCoinWidget.PlayAddBiscuitEffect(app.playgroundManager.GetMapData()?.coursePassAddBiscuit ?? 0, true);
        FadeIn(Node["ClickText"], clickTextShowDuration).Delay(clickTextShowDelay).OnComplete(() => enableExit = true);
    }

    static Tween FadeIn(Node label, float seconds)
    {
        var text = label.Require<Text>();
        label.Active = true;
        text.Color = text.Color.WithAlpha(0);
        return text.TweenAlpha(1, seconds);
    }
}
