namespace Vesk.Server;

/// <summary>What a learner's runs add up to: best scores, open courses and lessons, levels and the day of the plan.</summary>
sealed class Progress(Learner learner)
{
    readonly Dictionary<string, (float Best, int Runs)> lessons = learner.Sql
        .Rows<(string Lesson, float Best, int Runs)>(
            $"select lesson, max(score), count(*) from runs where learner = {learner.Id} group by lesson")
        .ToDictionary(row => row.Lesson, row => (row.Best, row.Runs));

    readonly List<string> ownedMaps = learner.Marks.All(Mark.OwnedMap);

    readonly HashSet<string> reached = [.. learner.Marks.All(Mark.ReachedLesson)];

    public float Best(Lesson lesson) => lessons.GetValueOrDefault(lesson.Id).Best;

    /// <summary>The best score of the lesson's song, wherever it was played.</summary>
    public float BestOfSong(Worlds worlds, Lesson lesson) => worlds.IdsOf(lesson).Max(id => lessons.GetValueOrDefault(id).Best);

    /// <summary>
    /// What a map shows as the best score: that of the song. A study lesson shows its own until that is a pass, since the app
    /// takes a lesson for passed by what it shows.
    /// </summary>
    public float ShownBest(Worlds worlds, Lesson lesson) =>
        worlds.HomeOf(lesson) is { Map.IsStudyMap: true } && !HasPassed(lesson) ? Best(lesson) : BestOfSong(worlds, lesson);

    public int Runs(Lesson lesson) => lessons.GetValueOrDefault(lesson.Id).Runs;

    /// <summary>How often the lesson's song was played, wherever it was.</summary>
    public int RunsOfSong(Worlds worlds, Lesson lesson) => worlds.IdsOf(lesson).Sum(id => lessons.GetValueOrDefault(id).Runs);

    public bool HasPassed(Lesson lesson) => Best(lesson) >= Lesson.PassMark;

    /// <summary>
    /// Whether this lesson has been passed, or the one that stood here before it was added: that one opened what comes next.
    /// </summary>
    public bool HasPassedUpTo(Map map, Lesson lesson) =>
        HasPassed(lesson) || (map.LessonAfter(lesson) is { } next && reached.Contains(next.Id));

    public bool Owns(Map studyMap) => ownedMaps.Contains(studyMap.Name);

    public bool IsOpen(Map map, Course course) =>
        !map.IsStudyMap || Owns(map) || HasReached(map, course) || course.Lessons.Any(HasReached);

    /// <summary>No course of it is left to be opened by a purchase.</summary>
    public bool IsOpen(Map map) => map.Courses.All(course => IsOpen(map, course));

    public bool IsOpen(Map map, Course course, int lessonOrder) =>
        !map.IsStudyMap || lessonOrder == 0 || HasPassed(course.Lessons[lessonOrder - 1])
            || HasReached(course.Lessons[lessonOrder]);

    /// <summary>The course before it has been passed.</summary>
    public bool HasReached(Map map, Course course) => course.Order == 0 || HasPassed(map, map.Courses[course.Order - 1]);

    public bool HasFinished(Map studyMap) => studyMap.Courses.All(course => HasPassed(studyMap, course));

    /// <summary>Levels follow progress alone: buying a course opens it, but reaches nothing.</summary>
    public Level LevelIn(Grade grade) =>
        grade.LevelOf(grade.StudyMap.Courses.LastOrDefault(course => HasReached(grade.StudyMap, course))?.Order ?? 0);

    /// <summary>The level of the last course that has been passed.</summary>
    public Level? FinishedLevelIn(Grade grade) =>
        grade.StudyMap.Courses.LastOrDefault(course => HasPassed(grade.StudyMap, course)) is { } last ? grade.LevelOf(last.Order) : null;

    /// <summary>
    /// Lessons that are added behind the learner take no day back. One of which nothing was passed is new or has other lessons.
    /// </summary>
    public bool HasFinished(Grade grade, PlanDay day) => HasPassedUpTo(grade.StudyMap, day.EndOfCourse)
        || (day.Lessons.Any(HasPassed) && HasPassedUpTo(grade.StudyMap, day.Lessons[^1]));

    /// <summary>The first day that is not finished; the last one when all are.</summary>
    public PlanDay? CurrentDay(Grade grade) =>
        grade.PlanDays.FirstOrDefault(day => !HasFinished(grade, day)) ?? grade.PlanDays.LastOrDefault();

    /// <summary>Counts in a run that has just been stored.</summary>
    public void Add(Lesson lesson, float score) => lessons[lesson.Id] = (Math.Max(Best(lesson), score), Runs(lesson) + 1);

    /// <summary>
    /// Opens a lesson for good, whatever later stands before it. False when it had been reached already; whoever owns the course
    /// may have passed it before that.
    /// </summary>
    public bool Reach(Lesson lesson)
    {
        var isNew = reached.Add(lesson.Id);
        if (isNew)
            learner.Marks.Set(Mark.ReachedLesson, lesson.Id);

        return isNew;
    }

    bool HasPassed(Map map, Course course) => course.Lessons is [.., var last] && HasPassedUpTo(map, last);

    bool HasReached(Lesson lesson) => reached.Contains(lesson.Id) || HasPassed(lesson);
}
