using Vesk.App.Learning;

namespace Vesk.App.Guidance;

/// <summary>The cartoon before the first song. It ends with a button to begin, or with an invitation to tune.</summary>
public sealed partial class NewMoviePanel : Component
{
    const double frame = 1 / 60.0;
    const double doubleFrame = 1 / 30.0;

    static readonly Color colorYellow = Color.Rgb(0xF3C641);
    static readonly Color colorGray = Color.Rgb(0xD9D9D9);
    static readonly Color colorUkuleleGreen = Color.Rgb(0x62B753);
    static readonly Color noteColor = Color.Rgb(0xEFD3AB);

    static readonly Slide LogoSlide = new("Logo", new(403, 506), new(403, -116));
    static readonly Slide PeopleSlide = new("People", new(-1200, -801), new(-524, -122));
    static readonly Slide PhoneSlide = new("Phone", new(860, 950), new(391, 108));
    static readonly Slide ReadySlide = new("Ready", new(1420, -700), new(775, -345));
    static readonly Slide BoardSlide = new("Board", new(1420, -700), new(-309, -243));

    bool needTunerGuide;

    static string instrument => $"{GlobalData.CurrentInstrument}";

    static Color themeColor => Color.Rgb(GlobalData.IsUkulele ? 0xF06F1B : 0xE05550);

    /// <summary>Whether the current lesson is the first song of a guitar's or ukulele's study map.</summary>
    public static bool IsDue =>
        (GlobalData.IsGuitar || GlobalData.IsUkulele) && PlaygroundManager.Instance?.IsMatch(MapName.StudyMap, 0, 1) == true;

    public static Node getClone()
    {
        var popUp = VeskResLoader.LoadAndInstantiate_Base("Prefabs/UI/PopUpPanels/NewMoviePanel", null);
        popUp.Add<NewMoviePanel>();
        return popUp;
    }

    /// <summary>Its tweens end with it.</summary>
    public void Destroy() => Node.Destroy();

    public void OnReadyButtonClick()
    {
        GuideItem.SendGuideLog("PracticeReady");
        Destroy();
    }

    protected override void OnStart()
    {
        InitAnim();
        ScreenAdaptation();
        StartAnim();
    }

    void InitAnim()
    {
        Node["Logo"].ActiveOnly(AppConst.IsRegion_CN ? "CN" : "TW");
        Node[$"People/{instrument}"].Active = Node[$"Phone/{instrument}"].Active = true;
        foreach (var slide in new[] { LogoSlide, PeopleSlide, PhoneSlide, ReadySlide, BoardSlide })
            Node[slide.Name].AnchoredPosition = slide.Start;
        phoneLine.Color = colorGray.WithAlpha(0);

        // Whoever begins the second grade has mostly played many songs by then.
        var invitationId = GlobalData.IsIntermediate ? "302302" : "302301";
        var invitation = Node.Require<Text>("Board/Text");
        invitation.Value = Sentences.BreakOnce(StrRes.Format(invitationId, GlobalData.CurrentInstrumentName));
        invitation.FontSize = GlobalData.IsUkulele ? 54 : 58;
        invitation.Color = Node.Require<Image>("Board/ColorImage").Color = themeColor;
        if (GlobalData.IsUkulele)
            Node.Require<Image>("cyan").Color = Node.Require<Image>("Guide/cyan").Color = colorUkuleleGreen;
    }

    void ScreenAdaptation()
    {
        if (ScreenUtils.GetScreenType() != ScreenUtils.Tablet)
            return;
        Node["Polyline"].Active = true;
        Node["Guide/cyan"].AnchoredPosition = new(-1159, -2003);
        Node["blue"].AnchoredPosition = new(119, 712);
    }

    void StartAnim()
    {
        needTunerGuide = GuideManager.GetTunerNewMovie() && GuideManager.GetTuner();
        Node["Phone"].Active = Node["Board"].Active = Node["Ready"].Active = !needTunerGuide;
        if (needTunerGuide)
            InitGuide();

        foreach (var slide in new[] { LogoSlide, PeopleSlide, PhoneSlide })
            SlideIn(slide, 10).Ease(Ease.InOutSine);
        SlideIn(BoardSlide, 18);
        ArmShow(4);
        After(10 * frame, RestartPeopleAnim);
        After(144 * frame, ShowButton);
    }

    ValueTween SlideIn(Slide slide, int frames) => Node[slide.Name].TweenAnchored(slide.End, frames * frame);

    void ShowButton()
    {
        Node["Halo"].TweenSize(new Vector2(375), 36 * frame).Loop(yoyo: true);
        SlideIn(ReadySlide, 18);
        Node["Board"].TweenScale(0.88f, 18 * frame);
        Node.Require<Button>("ReadyButton").OnClick.Add(OnReadyButtonClick);
    }

    sealed record Slide(string Name, Vector2 Start, Vector2 End);
}
