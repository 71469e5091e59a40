using System.Text.RegularExpressions;
using Vesk.App.Learning;

namespace Vesk.App.Social;

/// <summary>The leaf of a calendar: which day of the plan it is, and what was learnt.</summary>
public sealed partial class PlanDayCard : VeskElement
{
    const int LongSentence = 9;
    const float SmallPrompt = 46;

    public List<PlanDayLook> looks = [];

    public PlanDayLook Look => field ??= looks.Find(look => IsCurrent(look) && look.grade == GlobalData.CurrentCourseGrade)
        ?? looks.Find(IsCurrent) ?? looks[0];

    /// <summary>Tells the server that the day was shared.</summary>
    public void CheckIn()
    {
        if (FindLesson() is not { planDay: var day })
            return;
        new Http_CreateOneShareActivityofStudyPlan
        {
            userId = ServerInterface.getUserId(), day = $"{day.order}", studyPlanName = GlobalData.StudyPlanName,
        }.Send();
    }

    protected override void OnStart()
    {
        ShowLook();
        ShowSentence();
        Set("NameText", app.userManager.me?.EncodeNickName ?? "");
        Set("Slogan", StrRes.GetText(Look.slogan));
        ShowDay();
        if (app.userManager.plan.planDaysList is not null)
            return;
        app.userManager.OnLoadPlan += OnLoadPlan;
        app.userManager.LoadPlan();
    }

    protected override void OnDestroy() => UserManager.Instance?.OnLoadPlan -= OnLoadPlan;

    static bool IsCurrent(PlanDayLook look) => look.instrument == GlobalData.CurrentInstrument;

    // A notification opens the card without a lesson. Then it is about the latest finished day.
    VeskPlanLesson? FindLesson()
    {
        var plan = app.userManager.plan;
        return plan.allPlanLessonDict.GetValueOrDefault(app.playgroundManager.GetLessonData()?.id ?? "")
            is { planDay.IsFinished: true } lesson ? lesson : plan.allPlanLessonDict.GetValueOrDefault(plan.GetCheckInLessonId());
    }

    void OnLoadPlan(Json_ListOneStudyPlanbyNameAndUserId plan)
    {
        app.userManager.plan.SetData(plan);
        ShowDay();
    }

    void ShowDay()
    {
        var dayIndex = 0;
        var count = 0;
        var lesson = FindLesson();
        app.userManager.plan.GetPlanDay(lesson?.contentId ?? "", ref dayIndex, ref count);
        var name = lesson?.chineseName ?? "";
        Node["Finished"].Active = Node["Label"].Active = name != "";
        Set("DecadeText", $"{(dayIndex + 1) / 10}");
        Set("UnitText", $"{(dayIndex + 1) % 10}");
        Set("Caption", StrRes.Format("991106", count));
        Set("FinishedCourseName", $"【{name}】");
        Set("FinishedLessonCount", $"{count}");
        Set("CourseName", name);
    }

    // It has a gap for the digits.
    void ShowSentence()
    {
        var parts = Gap().Split(StrRes.GetText(Look.prompt));
        Set("PromptStart", parts[0]);
        Set("PromptEnd", parts[^1]);
        if (parts[0].Length >= LongSentence)
            Node.Require<Text>("PromptStart").FontSize = Node.Require<Text>("PromptEnd").FontSize = SmallPrompt;
    }

    void ShowLook()
    {
        Node.Require<Image>("Morning").Sprite = Look.scene;
        Node.Require<Image>("Band").Color = Node.Require<Text>("DecadeText").Color =
            Node.Require<Text>("UnitText").Color = Look.band;
        if (Look.neck is { } neck)
            Node.Require<Image>("Neck").Sprite = neck;
    }

    [GeneratedRegex(@"\s{2,}")]
    private static partial Regex Gap();

    void Set(string name, string value) => Node.Require<Text>(name).Value = value;
}
