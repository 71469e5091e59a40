namespace Vesk.Server;

/// <summary>
/// The study plan: which days are done, which is current, and which is today's goal. That is the next one after those that were
/// finished before today, so that neither a pause nor a lesson that takes longer costs anything.
/// </summary>
static class PlanOperations
{
    public static IEnumerable<Operation> All =>
    [
        Operation.Get("studyPlan/listOneByNameAndUserId", DescribePlan),
        Operation.Command("studyPlan/createOneShareActivity", CheckIn),
    ];

    /// <summary>An instrument without a plan sends no name, and gets a plan without days.</summary>
    static Grade? GradeOf(Call call, string nameField) => call.Request[nameField] is { } name
        ? call.Worlds.All.FirstOrDefault(world => world.Plan == name)?.GradeOrPrimary(call.Request["degree"])
            ?? throw Refusal.NotFound("plan")
        : null;

    static object DescribePlan(Call call)
    {
        if (GradeOf(call, "name") is not { } grade)
            return new { degree = Grade.Primary, lessons = Array.Empty<object>() };

        var progress = call.Learner.ReadProgress();
        var current = progress.CurrentDay(grade);
        var target = FindTarget(call, grade, progress);
        var checkIns = call.Learner.Marks.All(Mark.PlanCheckIn);
        return new
        {
            degree = grade.Degree,
            isOwned = progress.IsOpen(grade.StudyMap),
            isAllLearnt = call.World.Grades.All(each => progress.HasFinished(each.StudyMap)),
            lessons = grade.PlanDays.Select(day => new
            {
                day = day.Number.Text(),
                isFinished = progress.HasFinished(grade, day).Text(),
                isCurrent = (day == current).Text(),
                isPending = (day != current && !progress.HasFinished(grade, day)).Text(),
                isTarget = (day == target).Text(),
                isCheckIn = checkIns.Contains(CheckInKey(grade, day.Number)).Text(),
                lessons = day.Lessons.Select(lesson => DescribeLesson(call, progress, lesson)),
            }),
        };
    }

    /// <summary>
    /// The day that lies as far on as days were finished before today, in whatever order, but none of those. What lies before a
    /// run of an earlier day was learnt while the clock was ahead.
    /// </summary>
    static PlanDay? FindTarget(Call call, Grade grade, Progress progress)
    {
        var ends = grade.PlanDays.Select(day => day.Lessons[^1].Id).ToList();
        var today = call.Sql.Rows<string>(
            $"""
             select lesson from runs
             where learner = {call.Learner.Id} and lesson in (select value from json_each({ends})) and score >= {Lesson.PassMark}
             group by lesson
             having min(day) = {call.Today}
                 and min(rowid) > ifnull((select max(rowid) from runs where learner = {call.Learner.Id} and day < {call.Today}), 0)
             """);
        var open = grade.PlanDays.Where(day => !progress.HasFinished(grade, day) || today.Contains(day.Lessons[^1].Id)).ToList();
        var finished = grade.PlanDays.Count - open.Count;
        return open.Find(day => day.Number > finished) ?? open.LastOrDefault() ?? grade.PlanDays.LastOrDefault();
    }

    static object DescribeLesson(Call call, Progress progress, Lesson lesson)
    {
        var course = call.Worlds.HomeOf(lesson)!.Course;
        return new
        {
            lessonId = lesson.Id,
            chineseName = call.Say(lesson.Name),
            status = progress.HasPassed(lesson) ? "finished" : "pending",
            lessonType = lesson.Type,
            lessonOrderInCourse = course.Lessons.TakeWhile(each => each.Id != lesson.Id).Count().Text(),
            courseOrderInMap = course.Order.Text(),
            isPassed = progress.HasPassed(lesson).Text(),
        };
    }

    static void CheckIn(Call call)
    {
        var grade = GradeOf(call, "studyPlanName") ?? throw Refusal.NotFound("plan");
        var day = grade.PlanDays[call.Request.Integer("day", 1, grade.PlanDays.Count) - 1];
        if (!call.Learner.ReadProgress().HasFinished(grade, day))
            throw Refusal.BadRequest("A day is checked in once it is finished.");
        call.Learner.Marks.Set(Mark.PlanCheckIn, CheckInKey(grade, day.Number));
        SharingOperations.CountShare(call);
    }

    static string CheckInKey(Grade grade, int day) => $"{grade.StudyMap.Name}/{day}";
}
