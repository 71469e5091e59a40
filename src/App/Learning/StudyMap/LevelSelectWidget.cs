/*
 * Lets the learner switch between two course grades with a pair of buttons, of which at most one,
 * the grade not chosen, can be pressed. Init must run first, since it finds the buttons; Show then
 * places them through RightMove. A press goes through Choose and SlideOut, and only when their
 * tweens are over does SelectCourse store the grade and create the ChangeCourseMessage.
 * ImmediatelyHide blanks both buttons, brings them back a frame later and can have a callback
 * follow.
 */
using System.Collections;

namespace Vesk.App.Learning;

/// <summary>The switch between the primary and the intermediate grade on the study map and the practice map.</summary>
public sealed class LevelSelectWidget : WidgetViewBase
{
    const float changeTime = 0.15f;
    const float delayTime = 0.5f;
    /// <summary>
    /// Shorter than changeTime, so the looks that fade out are gone before the completion of the
    /// chosen look starts SlideOut.
    /// </summary>
    const float FadeOutTime = 0.1f;
    const float SlideTime = 0.2f;
    public const string MoveLeftKey = "MoveLeft";

    /// <summary>The first sounds at each placement, the third when a grade is chosen.</summary>
    public AudioClip?[] courseBgClip = new AudioClip?[3];

    /// <summary>Set by the practice map while its list scrolls.</summary>
    public bool isChangeValue;

    GradeButton primary = null!;
    GradeButton intermediate = null!;
    Button rightBtn = null!;
    Button leftBtn = null!;
    /// <summary>
    /// Held from ImmediatelyHide until RightMoveCallback has invoked it, half a second after a
    /// placement; then it is cleared, so later placements are silent.
    /// </summary>
    Action? rightMoveCallback;

    /// <summary>
    /// Only a flag: Hide moves or deactivates nothing, and Show clears it again.
    /// </summary>
    public bool isHide { get; private set; }

    /// <summary>
    /// Read afresh from GlobalData, so it changes as soon as SelectCourse stores a grade.
    /// </summary>
    GradeButton Current => GlobalData.IsIntermediate ? intermediate : primary;

    public override void Init()
    {
        // The ukulele has nodes of its own with a name suffix. With it, PrimaryCourseBtnUkulele is
        // used and PrimaryCourseBtn is switched off; otherwise the other way round.
        var (own, other) = GlobalData.IsUkulele ? ("Ukulele", "") : ("", "Ukulele");
        var (primaryRightX, intermediateRightX) = GlobalData.IsUkulele ? (151, 369.1f) : (124.3f, 342.4f);
        Node[$"PrimaryCourseBtn{other}"].Active = Node[$"IntermediateCourseBtn{other}"].Active = false;
        primary = new GradeButton(Node[$"PrimaryCourseBtn{own}"], CourseGrade.Primary, "初级", primaryRightX);
        intermediate = new GradeButton(Node[$"IntermediateCourseBtn{own}"], CourseGrade.Intermediate, "中级", intermediateRightX);
        primary.Button.OnClick.Add(OnPrimaryBtnClick);
        intermediate.Button.OnClick.Add(OnIntermediateBtnClick);
        // Neither button can be pressed until RightMove has placed them.
        Offer(null);

        rightBtn = Node.Require<Button>("ChangeBtn/rightBtn");
        leftBtn = Node.Require<Button>("ChangeBtn/leftBtn");
        rightBtn.OnClick.Add(OnClickRightBtn);
        leftBtn.OnClick.Add(OnClickLeftBtn);
        leftBtn.Node.Active = false;
    }

    public override void Show()
    {
        isHide = false;
        Logger.Log("向右移动");
        RightMove();
    }

    public override void Hide() => isHide = true;

    public override void UpdateView()
    {
    }

    /// <summary>Places the two buttons for the current grade.</summary>
    public void RightMove()
    {
        Logger.Log("RightMove");
        rightBtn.Node.Active = false;
        rightBtn.Interactable = false;
        leftBtn.Node.Active = true;
        leftBtn.Interactable = true;
        app.audioManager.PlaySFX(courseBgClip[0]);
        Logger.Log($"{Current.Word}右移");
        Current.Node.MoveToFront();
        Current.Place(Current.RestingX, selected: 1, unselected: 0);
        var other = Opposite(Current);
        other.Place(other.RestingX, selected: 0, unselected: 1);
        // The current grade's button stays inert, so a press always means a change of grade.
        Offer(other);
        AnnounceMoves(true);
        if (rightMoveCallback is not null)
            StartRoutine(RightMoveCallback());
    }

    public void ResetBtnPos() => After(delayTime, () => AnnounceMoves(true));

    /// <summary>Takes the buttons away and brings them back a frame later; the callback follows that placement.</summary>
    public void ImmediatelyHide(Action? callback)
    {
        // Stored before GuideShow starts, because the RightMove that it reaches a frame later
        // looks here to decide whether to start the callback's timer.
        rightMoveCallback = callback;
        leftBtn.Node.Active = false;
        leftBtn.Interactable = false;
        rightBtn.Node.Active = true;
        rightBtn.Interactable = !isChangeValue;
        // Both looks get alpha 0, so the buttons are invisible as well as moved aside.
        primary.Place(-400, selected: 0, unselected: 0);
        intermediate.Place(-200, selected: 0, unselected: 0);
        Offer(null);
        AnnounceMoves(false);
        Node.Active = true;
        StartRoutine(GuideShow());
    }

    public void OnPrimaryBtnClick() => Choose(primary);

    public void OnIntermediateBtnClick() => Choose(intermediate);

    public void OnClickRightBtn()
    {
        StoredSettings.SetString(MoveLeftKey, "false");
        RightMove();
    }

    /// <summary>
    /// Notes the choice only; no button moves here.
    /// </summary>
    public void OnClickLeftBtn() => StoredSettings.SetString(MoveLeftKey, "true");

    public void SelectCourse(CourseGrade grade)
    {
        AnnounceMoves(false);
        StoredSettings.SetString(MoveLeftKey, "true");
        // The grade is set and saved before the message is created, so whoever answers it already
        // finds the new grade in GlobalData.
        GlobalData.CurrentCourseGrade = grade;
        GlobalData.WriteCourseGradePrefs();
        ChangeCourse(grade);
    }

    public void ChangeCourse(CourseGrade grade) => _ = new ChangeCourseMessage(grade);

    public string GetParentPanelName() => Node.GetAbove<Panel>()?.Node.Name ?? "";

    GradeButton Opposite(GradeButton button) => button == primary ? intermediate : primary;

    void Offer(GradeButton? button)
    {
        primary.Button.Interactable = button == primary;
        intermediate.Button.Interactable = button == intermediate;
    }

    /// <summary>
    /// Setting isMoveMap arms one LeftMoveMessage: MapMoveController publishes it at the first drag
    /// of more than 5 units along an axis and clears the flag itself.
    /// </summary>
    void AnnounceMoves(bool isOn) => app.isChangeValueToMove = app.isMoveMap = isOn;

    /// <summary>
    /// Does nothing where no GradeMapPanel lies above the widget.
    /// </summary>
    void MaskHost(bool isOn) => Node.GetAbove<GradeMapPanel>()?.SetClickMaskActive(isOn);

    void Choose(GradeButton chosen)
    {
        ReportSwitch(chosen);
        // The mask and the inert buttons keep out a second press during the 0.15 s fade and the
        // 0.2 s slide; SlideOut undoes both at its end.
        MaskHost(true);
        Offer(null);
        var other = Opposite(chosen);
        // In front, the chosen button covers the place from which the other will slide out.
        chosen.Node.MoveToFront();
        chosen.FadeUnselected(0, FadeOutTime);
        other.FadeSelected(0, FadeOutTime);
        app.audioManager.PlaySFX(courseBgClip[2]);
        chosen.FadeSelected(1, changeTime).OnComplete(() => SlideOut(other, chosen));
    }

    void SlideOut(GradeButton other, GradeButton chosen)
    {
        // Both looks of the other button are at alpha 0 by now, so this jump is unseen. If the
        // primary grade is chosen without the ukulele, the other starts at 124.3 and slides to
        // 342.4.
        other.Node.X = chosen.RestingX;
        other.Node.TweenX(other.RestingX, SlideTime);
        other.FadeUnselected(1, SlideTime).OnComplete(() =>
        {
            // Set directly rather than by RightMove, since the tweens have already brought both
            // buttons to their places and looks.
            Offer(other);
            SelectCourse(chosen.Grade);
            MaskHost(false);
        });
    }

    /// <summary>
    /// Any host but the practice map is reported as the study world, even when no panel is found
    /// and the name is empty.
    /// </summary>
    void ReportSwitch(GradeButton chosen) =>
        Funnels.GradeSwitched(GetParentPanelName() == nameof(VeskPanel.PracticeMapPanel) ? "练习世界" : "学习世界", chosen.Word);

    IEnumerator RightMoveCallback()
    {
        yield return Wait.Seconds(delayTime);
        // If two placements fall within the delay, the second routine finds null here and the
        // callback is not repeated.
        rightMoveCallback?.Invoke();
        rightMoveCallback = null;
    }

    IEnumerator GuideShow()
    {
        yield return null;
        Show();
        StoredSettings.SetString(MoveLeftKey, "true");
    }

    /// <summary>One grade's button with its two looks, each a picture and a text.</summary>
    sealed record GradeButton(Node Node, CourseGrade Grade, string Word, float RestingX)
    {
        public Button Button { get; } = Node.GetOrAdd<Button>();

        /// <summary>
        /// Sets place and looks at once, without tweens; alpha 1 shows a look and 0 hides it.
        /// </summary>
        public void Place(float x, float selected, float unselected)
        {
            Node.X = x;
            foreach (var graphic in Look("Select"))
                graphic.Color = graphic.Color.WithAlpha(selected);
            foreach (var graphic in Look("Default"))
                graphic.Color = graphic.Color.WithAlpha(unselected);
        }

        public Tween FadeSelected(float alpha, float seconds) => Fade(Look("Select"), alpha, seconds);

        public Tween FadeUnselected(float alpha, float seconds) => Fade(Look("Default"), alpha, seconds);

        static Tween Fade(Graphic[] look, float alpha, float seconds)
        {
            // Both tweens last equally long, so the one returned for the text also tells when the
            // picture is done.
            look[0].TweenAlpha(alpha, seconds);
            return look[1].TweenAlpha(alpha, seconds);
        }

        /// <summary>
        /// Fade relies on there being exactly these two, picture and text; a missing child fails in
        /// Require.
        /// </summary>
        Graphic[] Look(string state) => [Node.Require<Graphic>($"Image{state}"), Node.Require<Graphic>($"Text{state}")];
    }
}
