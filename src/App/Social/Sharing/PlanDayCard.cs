using System.Text.RegularExpressions;

namespace Vesk.App.Social;

/// <summary>The leaf of a calendar: which day of the plan it is, and what was learnt.</summary>
public sealed partial class PlanDayCard : VeskElement
{
    const int LongSentence = 9;
    const float SmallPrompt = 46;

    protected override void OnStart()
    {
        var (dayIndex, count) = (0, 0);
        var lesson = app.playgroundManager.GetLessonData();
        app.userManager.plan.GetPlanDay(lesson?.id ?? "", ref dayIndex, ref count);
        var course = app.playgroundManager.GetCourseData()?.chineseName ?? "";
        Set("NameText", app.userManager.me?.EncodeNickName ?? "");
        Set("DecadeText", $"{(dayIndex + 1) / 10}");
        Set("UnitText", $"{(dayIndex + 1) % 10}");
        Set("FinishedCourseName", $"【{course}】");
        Set("FinishedLessonCount", $"{count}");
        Set("CourseName", course);
        Set("Slogan", StrRes.GetText(GlobalData.IsKeyboard ? "991112" : "991111"));

        // The sentence has a gap for the digits.
        var prompt = GlobalData.IsKeyboard ? "301351" : GlobalData.IsUkulele ? "301308" : "301307";
        var parts = Gap().Split(StrRes.GetText(prompt));
        Set("PromptStart", parts[0]);
        Set("PromptEnd", parts[^1]);
        if (parts[0].Length >= LongSentence)
            Node.Require<Text>("PromptStart").FontSize = Node.Require<Text>("PromptEnd").FontSize = SmallPrompt;
    }

    [GeneratedRegex(@"\s{2,}")]
    private static partial Regex Gap();

    void Set(string name, string value) => Node.Require<Text>(name).Value = value;
}
