/*
 * Colours the room for the current instrument and guides a learner who was sent here to choose
 * one. RefreshTheme is called whenever an instrument button changes its state, and repaints
 * backgrounds, buttons and grooves from GlobalData. The hint has two stages that share isGuided:
 * circles over the instruments from the first moment, and after a switch to Musicality a click
 * hint on the back button, which ShowWayOn creates and DisposeEffict removes.
 */
using System.Collections;
using Vesk.App.Guidance;

namespace Vesk.App.Social;

// The room takes the colours of the instrument.
public sealed partial class ProfilePanel
{
    const float CircleSeconds = 5;
    const float CircleScale = 0.5f;

    static readonly Color selectColor = Color.Rgb(0xF9EB21);

    public Color[] themeBtnColors = [];
    public Color[] main_TotalBgColor = [];
    public Color[] main_ContentBgColor = [];
    public ThemeObj[] themeObjs = [];

    /// <summary>The circles of the hint over the instruments.</summary>
    Node guideRect = null!;

    /// <summary>Whoever was sent here to go on without an instrument is shown the way, once they have chosen.</summary>
    bool isGuided;

    /// <summary>
    /// Null while no hint lies on the back button.
    /// </summary>
    GuideClickButton? cloneObj;

    public void RefreshTheme()
    {
        CallHook("InitTheme");
        SelectBtnTheme();
        Node["CollectionBtn"].Active = !GlobalData.IsMusicality;
        SetLineShowOrHide();
    }

    public void StopGuideEffect()
    {
        StopRoutine(nameof(PlayGuideEffect));
        guideRect.Active = false;
    }

    void SelectBtnTheme()
    {
        var theme = getInstrumentIdx;
        // This list has just two colours, 1 for Musicality and 0 for the rest, while the other
        // lists have one per instrument.
        Node.Require<Image>("TotalBG").Color = Node.Require<Image>("AvatarBg").Color =
            main_TotalBgColor[GlobalData.IsMusicality ? 1 : 0];
        Node.Require<Image>("statistics/Bg").Color = main_ContentBgColor[theme];
        rankTitleLabel.Color = rank_TitleLabelColor[theme];
        foreach (var entry in themeObjs)
            entry.RefreshObjState(themeBtnColors[theme], selectColor);
    }

    /// <summary>Between two things on the shelf there is a groove.</summary>
    void SetLineShowOrHide()
    {
        // Counts the visible children with a button. Three things show grooves 1 and 2 and hide
        // groove 3.
        var things = Node["statistics/Content"].Children.Count(child => child.Active && child.Get<Button>() != null);
        foreach (var groove in new[] { 1, 2, 3 })
            Node[$"statistics/{groove}"].Active = things > groove;
    }

    void InitAwake_Guide()
    {
        guideRect = Node["_instruments/guideRect"];
        // The request is copied into the page and cleared below, so the next visit begins without
        // the hint while this one still remembers it.
        guideRect.Active = isGuided = hasGuide;
        if (isGuided)
            StartRoutine(PlayGuideEffect());
        hasGuide = false;
    }

    void ShowWayOn()
    {
        // Another instrument leaves isGuided set, so the way is still shown if Musicality is
        // chosen later in this visit.
        if (!isGuided || !GlobalData.IsMusicality)
            return;
        isGuided = false;
        cloneObj = ResLoader.LoadAndInstantiate_NoSetSizeDelta("base/prefabs/ui/guide/guideclickbutton", Node)
            .Require<GuideClickButton>();
        cloneObj.NewShow(Node["_BackButton"], OnBackClick, null);
        cloneObj.Node.SetScale(CircleScale);
        StartRoutine(DelayDestory());
    }

    IEnumerator DelayDestory()
    {
        yield return Wait.Seconds(CircleSeconds);
        DisposeEffict();
    }

    void DisposeEffict()
    {
        // Stops the timer of the old hint, which could otherwise remove a newer one. When the
        // timer itself calls this, it has no steps left to lose.
        StopRoutine(nameof(DelayDestory));
        cloneObj?.ReleaseObj();
        cloneObj = null;
    }

    // Three circles grow and fade, one after another.
    IEnumerator PlayGuideEffect()
    {
        guideRect.Active = false;
        yield return Wait.Seconds(1);
        while (true)
        {
            guideRect.Active = true;
            var circles = guideRect.Children;
            foreach (var circle in circles)
            {
                circle.SetScale(0.6f);
                circle.Require<CanvasGroup>().Alpha = 1;
            }
            // Growth starts at 0, 0.4 and 0.8 seconds and lasts 1.7. The fades below start at 1.1,
            // 1.5 and 1.9 and last 0.6, so each circle vanishes just as it reaches full size, the
            // last at 2.5.
            foreach (var (circle, pause) in circles.Zip([0.4, 0.4, 0.3]))
            {
                circle.TweenScale(1.5f, 1.7);
                yield return Wait.Seconds(pause);
            }
            foreach (var (circle, pause) in circles.Zip([0.4, 0.4, 0.6]))
            {
                circle.Require<CanvasGroup>().TweenAlpha(0, 0.6);
                yield return Wait.Seconds(pause);
            }
            // No tween may reach into the next round, which sets scale and alpha back to their
            // start.
            guideRect.KillTweens(deep: true);
            guideRect.Active = false;
            yield return Wait.Seconds(0.25);
        }
    }

    /// <summary>An instrument on the wall, and what the room shows while it is the current one.</summary>
    public sealed class ThemeObj
    {
        public Instrument instrument;
        public Node[] themeObjArr = [];
        public Image instrumentBg = null!;

        public void RefreshObjState(Color themeColor, Color selectColor)
        {
            var isCurrent = instrument == GlobalData.CurrentInstrument;
            instrumentBg.Color = isCurrent ? selectColor : themeColor;
            foreach (var thing in themeObjArr)
                thing.Active = isCurrent;
        }
    }
}
