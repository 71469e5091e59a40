namespace Vesk.Server;

/// <summary>One go at a lesson, as the app reports it.</summary>
sealed record Run(float Score, float Pitch, float Rhythm, float Progress, float Duration);

/// <summary>What a run brought the learner.</summary>
sealed record LessonReport(Progress Progress, int Cells, bool IsFirstPass)
{
    const string LessonCause = "lesson";
    const string CourseCause = "newLevel";

    public Course? OpenedCourse { get; private set; }

    public bool ReachedNewLevel { get; private set; }

    public bool FinishedPlanDay { get; private set; }

    /// <summary>Nothing is left to learn in this grade.</summary>
    public bool FinishedGrade { get; private set; }

    public List<(string Cause, int Amount)> Biscuits { get; } = [];

    /// <summary>Stores the run and pays for it. A lesson that is not open yet counts too: the device may be ahead.</summary>
    /// <param name="progress">The learner's, if the caller has read it.</param>
    public static LessonReport Record(Learner learner, Worlds worlds, Lesson lesson, Run run, Progress? progress = null)
    {
        progress ??= learner.ReadProgress();
        var station = worlds.HomeOf(lesson) is { Map.IsStudyMap: true } home ? home : null;
        var levelBefore = station is null ? null : progress.LevelIn(station.Grade);
        var openDay = station?.Grade.PlanDays.ElementAtOrDefault(lesson.Day - 1) is { } day && !progress.HasFinished(station.Grade, day)
            ? day
            : null;

        var score = lesson.IsScored ? Math.Min(run.Score, 1) : 1;
        var cells = lesson.IsScored ? Math.Max(0, Hundredths(score) - Hundredths(progress.ShownBest(worlds, lesson))) : 0;
        var report = new LessonReport(progress, cells, IsFirstPass: score >= Lesson.PassMark && !progress.HasPassed(lesson));
        learner.Sql.Run(
            $"""
             insert into runs values ({learner.Id}, {lesson.Id}, {lesson.Instrument}, {station?.Map.Name}, {lesson.Type},
                 {score}, {run.Pitch}, {run.Rhythm}, {run.Progress}, {run.Duration}, {cells}, {learner.DayDone}, {learner.Done})
             """);
        progress.Add(lesson, score);
        if (!report.IsFirstPass)
            return report;

        report.Pay(learner, worlds.Rewards.LessonBiscuits, LessonCause, lesson.Id);
        if (station is not null)
        {
            report.FinishedPlanDay = openDay is not null && progress.HasFinished(station.Grade, openDay);
            report.ReachedNewLevel = progress.LevelIn(station.Grade) != levelBefore;
            report.FinishedGrade = progress.HasFinished(station.Map);
            var next = station.Map.LessonAfter(lesson);
            if (next is null)
            {
                report.Pay(learner, worlds.Rewards.CourseBiscuits, CourseCause, lesson.Id);
            }
            else if (progress.Reach(next) && station.Course.Lessons[^1] == lesson)
            {
                report.OpenedCourse = station.Map.Courses[station.Course.Order + 1];
                report.Pay(learner, worlds.Rewards.CourseBiscuits, CourseCause, report.OpenedCourse.Id);
            }
        }

        return report;
    }

    /// <summary>Counts as the app does, or they would differ by one: in single precision 0.53 lies just below itself.</summary>
    static int Hundredths(float score) => (int)MathF.Floor(score * 100 + 0.0001f);

    void Pay(Learner learner, int biscuits, string cause, string causeId)
    {
        if (learner.Wallet.Pay(new Reward(biscuits, Reward.Biscuit), cause, causeId))
            Biscuits.Add((cause, biscuits));
    }
}
