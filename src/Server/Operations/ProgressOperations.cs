/*
 * Stores what a learner's app sends about a lesson and answers with what came of it. A finished
 * run goes through LessonReport.Record, and the reply is then put together from its report, the
 * wallet and a query over other learners' runs. Practice starts and active time are only written
 * down and give no reply body. A remark is judged on arrival, and the verdict is stored with it
 * and sent back.
 */
using System.Globalization;

namespace Vesk.Server;

/// <summary>What the app reports from a lesson: its result, the time spent, and the learner's remark.</summary>
static class ProgressOperations
{
    /// <summary>
    /// Counted in code points. A longer remark is still stored, but as not approved.
    /// </summary>
    const int MaxRemarkLength = 20;
    const int MaxPracticeStarts = 10_000;
    const int SecondsPerDay = 24 * 60 * 60;

    public static IEnumerable<Operation> All =>
    [
        Operation.Post("progress/createOne", ReportLesson),
        Operation.Command("practiceTimesLog/createOne", CountPracticeStarts),
        Operation.Command("activeTime/createOneActiveTime", AddActiveTime),
        Operation.Post("lastWord/createOne", KeepRemark),
    ];

    /// <summary>
    /// Records the run first and describes level and wallet afterwards. The leading ratio leaves
    /// out this learner's own runs, so the row just written doesn't shift it. With other learners'
    /// bests of 50, 70 and 90, a run of 80 gives 2 / (3 + 1), sent as "0.5"; with no other learners
    /// the sum is null and the ratio 0.
    /// </summary>
    static object ReportLesson(Call call)
    {
        var request = call.Request;
        var lesson = call.Lesson("lessonId");
        var run = new Run(
            request.Number("score"),
            request.Number("pitch", fallback: -1),
            request.Number("rhythm", fallback: -1),
            request.Number("progress", fallback: 1),
            request.Number("duration", fallback: 0));
        // Refused before Record, so that a negative score leaves no run behind.
        if (run.Score < 0)
            throw Refusal.BadRequest("A score is at least 0.");

        var report = LessonReport.Record(call.Learner, call.Worlds, lesson, run);
        // None or one course, as an array, so that enabledCourses is a list in either case.
        Course[] opened = report.OpenedCourse is { } course ? [course] : [];
        return new
        {
            lessonType = lesson.Type,
            lessonId = lesson.Id,
            mapName = call.Worlds.HomeOf(lesson)?.Map.Name ?? "",
            isFirstTimePassingThisPractice = report.IsFirstPass.Text(),
            leadingRatio = LeadingRatio(call, lesson, run.Score).ToString("0.##", CultureInfo.InvariantCulture),
            musicCellChange = report.Cells.Text(),
            newLevelInfo = call.Describe(call.Grade, report.Progress.LevelIn(call.Grade)),
            isReachedNewLevel = report.ReachedNewLevel.Text(),
            enabledCourses = opened.Select(each =>
                new { type = each.Type, order = each.Order.Text(), description = call.Say(each.Description) }),
            isJustPassedOneStudyPlanDay = report.FinishedPlanDay.Text(),
            isJustLearntAll = report.FinishedGrade.Text(),
            biscuitTransactions = report.Biscuits.Select(paid => new { amount = paid.Amount, memo = paid.Cause }),
            userAssetsInfo = call.Learner.Wallet.Describe(call.World),
        };
    }

    /// <summary>
    /// The share of all learners with this song, this one included, whose best is lower than this run. Invented learners, who have no
    /// way to sign in, don't count.
    /// </summary>
    static float LeadingRatio(Call call, Lesson lesson, float score) => call.Sql.First<float?>(
        $"""
         select sum(best < {score}) / (count(*) + 1.0)
         from (select max(score) as best from runs
             where lesson in (select value from json_each({call.Worlds.IdsOf(lesson)})) and learner <> {call.Learner.Id} and score > 0
                 and learner in (select learner from identities)
             group by learner)
         """) ?? 0;

    /// <summary>
    /// Stores one row per request with the number of starts in it; Records.PlayTimes adds these
    /// counts to the number of runs.
    /// </summary>
    static void CountPracticeStarts(Call call)
    {
        var learner = call.Learner;
        var count = call.Request.Integer("count", 0, MaxPracticeStarts);
        call.Sql.Run($"insert into practice_starts values ({learner.Id}, {call.Lesson("lessonId").Id}, {count}, {learner.Done})");
    }

    static void AddActiveTime(Call call)
    {
        var request = call.Request;
        var seconds = request.Number("duration");
        // Both ends are allowed: 0 and 86,400 seconds pass.
        if (seconds is < 0 or > SecondsPerDay)
            throw Refusal.BadRequest("'duration' is out of range.");

        ActiveTime.Add(
            call.Learner, call.World.Instrument, request["lessonId"], request["mode"] ?? "None", request["started"], seconds);
    }

    /// <summary>
    /// Keeps the remark whether or not it is approved; a missing payload counts as an empty text.
    /// </summary>
    static object KeepRemark(Call call)
    {
        var lesson = call.Lesson("practiceId");
        var text = call.Request["payload"] ?? "";
        var progress = call.Request["practiceProgress"] ?? "0";
        var kind = call.Request.OneOf("lastWordType", "success", "fail");
        // Looks for the word anywhere and in any case, so a longer word that contains a blocked
        // one is caught as well.
        var isRude = call.Backend.Settings.BlockedWords.Any(word => text.Contains(word, StringComparison.OrdinalIgnoreCase));
        // Runes count a character outside the basic plane, such as many emoji, once, where Length
        // would say 2. Exactly 20 still pass.
        var isApproved = !isRude && text.EnumerateRunes().Count() <= MaxRemarkLength;
        call.Sql.Run(
            $"""
             insert into last_words
             values ({call.Learner.Id}, {lesson.Id}, {progress}, {kind}, {text}, {isApproved}, {call.Now})
             """);
        // Only a blocked word sets sentimentNegative. A remark that is merely too long has
        // approved and sentimentNegative both false.
        return new
        {
            userId = call.Learner.Id,
            practiceId = lesson.Id,
            practiceProgress = progress,
            lastWordType = kind,
            payload = text,
            approved = isApproved.Text(),
            deleted = "false",
            sentimentNegative = isRude.Text(),
            sensitivePolitics = "false",
            sensitivePornography = "false",
        };
    }
}
