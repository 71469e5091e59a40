namespace Vesk.Server;

/// <summary>
/// Ten invented learners who practise every day, so that a learner alone on this machine has others to compare with.
/// </summary>
static class Rivals
{
    /// <summary>How far back days are made up for, at the first start or after a long pause.</summary>
    const int DaysMadeUp = 7;

    const int SongsPerDay = 2;
    const int FirstNumber = 10_000_001;

    /// <summary>What all their names end in, so that nobody takes them for people.</summary>
    const string NameEnd = " 🤖";

    static readonly string[] Names = ["小雨", "阿木", "橙子", "安安", "大白", "Momo", "木吉他", "海豚", "七七", "Leo"];

    public static void Practise(Sql sql, Worlds worlds, DateTimeOffset now)
    {
        foreach (var (index, name) in Names.Index())
        {
            var id = Ids.Of($"rival/{index}");
            var nickname = name + NameEnd;
            var avatar = ServedPictures.Pick(ServedPictures.Avatars, id);
            sql.Run(
                $"""
                 insert or ignore into learners (id, vesk_id, nickname, avatar, region, created)
                 values ({id}, {(FirstNumber + index).Text()}, {nickname}, {avatar}, 'CN', {now})
                 """);

            // Older data have them under the bare name.
            sql.Run($"update learners set nickname = {nickname} where id = {id}");
            var practised = sql.Rows<DateOnly>($"select distinct day from runs where learner = {id}");
            var days = Enumerable.Range(1 - DaysMadeUp, DaysMadeUp).Select(offset => new Learner(sql, id, now.AddDays(offset)));
            foreach (var rival in days.Where(day => !practised.Contains(day.Today)))
            {
                var chance = new Random(rival.Today.DayNumber * Names.Length + index);
                PractiseOneDay(rival, worlds, talent: index / (float)Names.Length, chance);
            }
        }
    }

    static void PractiseOneDay(Learner rival, Worlds worlds, float talent, Random chance)
    {
        var progress = rival.ReadProgress();
        foreach (var world in worlds.All)
        {
            var lessons = world.Grades.SelectMany(grade => grade.StudyMap.Lessons);
            var next = lessons.Where(lesson => lesson.IsScored)
                .MinBy(lesson => progress.HasPassed(lesson) ? progress.Runs(lesson) : 0);

            // A song that the song book has in many places is played more often.
            Lesson[] songs = [.. world.SongBook.Songs];
            var chosen = songs.Length > 0 ? chance.GetItems(songs, SongsPerDay) : [];
            foreach (var lesson in chosen.Append(next).OfType<Lesson>())
            {
                var score = Math.Min(0.5f + 0.3f * talent + 0.25f * chance.NextSingle(), 0.99f);
                LessonReport.Record(rival, worlds, lesson, new Run(score, score, score, 1, 0), progress);
                ActiveTime.Add(rival, lesson.Instrument, lesson.Id, "Performance", started: null, seconds: chance.Next(60, 300));
            }
        }
    }
}
