namespace Vesk.Server;

/// <summary>What a learner's runs add up to: best scores, open courses and lessons, levels and the day of the plan.</summary>
internal sealed class Progress(Learner learner)
{
    private readonly Dictionary<string, (float Best, int Runs)> lessons = learner.Sql
        .Rows<(string Lesson, float Best, int Runs)>(
            $"select lesson, max(score), count(*) from runs where learner = {learner.Id} group by lesson")
        .ToDictionary(row => row.Lesson, row => (row.Best, row.Runs));

    private readonly List<string> ownedMaps = learner.Marks.All(Mark.OwnedMap);

    public float Best(Lesson lesson) => lessons.GetValueOrDefault(lesson.Id).Best;

    public int Runs(Lesson lesson) => lessons.GetValueOrDefault(lesson.Id).Runs;

    public bool HasPassed(Lesson lesson) => Best(lesson) >= Lesson.PassMark;

    public bool Owns(Map studyMap) => ownedMaps.Contains(studyMap.Name);

    public bool IsOpen(Map map, Course course) => !map.IsStudyMap || Owns(map) || HasReached(map, course.Order);

    public bool IsOpen(Map map, Course course, int lessonOrder) =>
        !map.IsStudyMap || lessonOrder == 0 || HasPassed(course.Lessons[lessonOrder - 1]);

    /// <summary>Levels follow progress alone: buying a course opens it, but reaches nothing.</summary>
    public Level LevelIn(Grade grade) =>
        grade.LevelOf(grade.StudyMap.Courses.LastOrDefault(course => HasReached(grade.StudyMap, course.Order))?.Order ?? 0);

    public bool HasFinished(PlanDay day) => day.Lessons.All(HasPassed);

    /// <summary>The first day that is not finished; the last one when all are.</summary>
    public PlanDay? CurrentDay(Grade grade) =>
        grade.PlanDays.FirstOrDefault(day => !HasFinished(day)) ?? grade.PlanDays.LastOrDefault();

    /// <summary>Counts in a run that has just been stored.</summary>
    public void Add(Lesson lesson, float score) => lessons[lesson.Id] = (Math.Max(Best(lesson), score), Runs(lesson) + 1);

    private bool HasReached(Map map, int courseOrder) =>
        courseOrder == 0 || (map.Courses[courseOrder - 1].Lessons is [.., var last] && HasPassed(last));
}
