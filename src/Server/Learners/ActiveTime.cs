namespace Vesk.Server;

/// <summary>The time that a learner spends with a song.</summary>
static class ActiveTime
{
    public static void Add(Learner learner, string instrument, string? lesson, string mode, string? started, float seconds) =>
        learner.Sql.Run(
            $"""
             insert into active_time
             values ({learner.Id}, {instrument}, {lesson}, {mode}, {started}, {seconds}, {learner.DayDone}, {learner.Done})
             """);

    public static int SecondsToday(Learner learner) => learner.Sql.First<int>(
        $"select cast(sum(seconds) as integer) from practice_time where learner = {learner.Id} and day = {learner.Today}");
}
