/*
 * Lets the learner change the course grade and shows which one is chosen. Init has to run first,
 * since it finds the buttons and graphics that the other methods use. A tap goes to SwitchTo,
 * which blocks further taps, fades in the new look and passes the grade on as the user's level.
 * Once moveTime is over, it stores the grade in GlobalData and lifts the click mask.
 */
namespace Vesk.App.Learning;

/// <summary>The home screen's switch between the primary and the intermediate grade.</summary>
public sealed class CourseWidgetView_Top : Component
{
    const float moveTime = 0.5f;

    Button primaryBtn = null!;
    Button intermediateBtn = null!;
    Graphic[] primaryLook = [];
    Graphic[] intermediateLook = [];

    public void Init()
    {
        primaryBtn = Node.Require<Button>("PrimaryBtn");
        intermediateBtn = Node.Require<Button>("InterMediateBtn");
        // Each look holds its own grade's picture and selected label plus the other grade's
        // default label, so fading in one look draws both halves.
        primaryLook = Graphics("PrimaryImage", "PrimarySelectText", "IntermediateDefaultText");
        intermediateLook = Graphics("IntermediateImage", "IntermediateSelectText", "PrimaryDefaultText");
        OfferOtherGrade();
        SetButtonClickArea();
        Show(GlobalData.CurrentCourseGrade, 0);
    }

    /// <summary>Enables the half of the grade that isn't the current one.</summary>
    public void OfferOtherGrade()
    {
        primaryBtn.Interactable = !GlobalData.IsPrimary;
        intermediateBtn.Interactable = !GlobalData.IsIntermediate;
    }

    void OnPrimaryBtnClick() => SwitchTo(CourseGrade.Primary, "初级");

    void OnInterMediateBtnClick() => SwitchTo(CourseGrade.Intermediate, "中级");

    Graphic[] Graphics(params string[] names) => [.. names.Select(name => Node.Require<Graphic>(name))];

    void SetButtonClickArea()
    {
        if (GlobalData.IsPrimary || GlobalData.IsIntermediate)
        {
            primaryBtn.Node.Size = new Vector2(144.3f, 137);
            intermediateBtn.Node.Size = new Vector2(253.5f, 137);
        }
    }

    void Show(CourseGrade grade, float seconds)
    {
        // All six graphics vanish at once and only the chosen three fade in. A grade that is
        // neither of the two leaves all of them invisible.
        foreach (var graphic in primaryLook.Concat(intermediateLook))
            graphic.Color = graphic.Color.WithAlpha(0);
        var look = grade switch { CourseGrade.Primary => primaryLook, CourseGrade.Intermediate => intermediateLook, _ => [] };
        foreach (var graphic in look)
            graphic.TweenAlpha(1, seconds);
    }

    void SwitchTo(CourseGrade grade, string gradeName)
    {
        Funnels.GradeSwitched("首页", gradeName);
        TopPanel.GetInstance()?.SetClickMaskActive(true);
        primaryBtn.Interactable = intermediateBtn.Interactable = false;
        Show(grade, moveTime);
        CourseGradeUtility.SetUserLevel(grade);
        After(moveTime, () =>
        {
            GlobalData.CurrentCourseGrade = grade;
            // This call is given no grade, so CurrentCourseGrade has to be set before it.
            GlobalData.WriteCourseGradePrefs();
            _ = new ChangeCourseMessage(grade);
            SetButtonClickArea();
            TopPanel.GetInstance()?.SetClickMaskActive(false);
        });
    }
}
