/*
 * Counts plays, cells and practice time from the tables runs, practice_starts and practice_time,
 * and ranks songs and learners by them on each request. A song board is a row of Boards that pairs
 * its texts with a counting query; Describe runs that query over the week or over the lifetime,
 * folds the sums of lessons into songs and hands the leaders to a SongShelf. RankSong orders
 * learners by their best score in one song. RankLearners orders them by cells or minutes over
 * three spans of days, and both describe the people they show through Player.
 */
namespace Vesk.Server;

/// <summary>What is played most, who plays a song best, and who practises most.</summary>
static class BoardOperations
{
    const int SongsInSnapshot = 3;
    const int SongsOnBoard = 30;
    const int BestOfSong = 50;
    const int BusiestLearners = 20;

    /// <summary>
    /// Lets the lifetime boards use the same queries as the weekly ones. The first day must leave
    /// room for one before it, because CountPlays subtracts a day: DateOnly.MinValue would throw
    /// there.
    /// </summary>
    static readonly Days Always = new(new(2000, 1, 1), new(3000, 1, 1));

    static readonly Phrase WeeklyRefresh = new("每周一重新开始", "每週一重新開始");
    static readonly Phrase LifetimeRefresh = new("每弹一次都会更新", "每彈一次都會更新");

    /// <summary>
    /// Three measures, each for the week and for the lifetime. The name is what a request for a
    /// single board must send, so it has to be unique: the lookup takes the first match.
    /// </summary>
    static readonly Board[] Boards =
    [
        new("PlayTimesWeekly", new("本周都在练", "本週都在練"), new("这一周大家弹的次数", "這一週大家彈的次數"), CountPlays, true),
        new("MusicCellWeekly", new("本周进步最大", "本週進步最大"), new("这一周得到的音乐细胞", "這一週得到的音樂細胞"), CountCells, true),
        new("ActiveTimeWeekly", new("本周练得最久", "本週練得最久"), new("这一周练习的时间", "這一週練習的時間"), CountSeconds, true),
        new("PlayTimesLifetime", new("大家都在练", "大家都在練"), new("全部同学弹过的次数", "全部同學彈過的次數"), CountPlays, false),
        new("MusicCellLifetime", new("进步最大", "進步最大"), new("全部同学得到的音乐细胞", "全部同學得到的音樂細胞"), CountCells, false),
        new("ActiveTimeLifetime", new("练得最久", "練得最久"), new("全部同学练习的时间", "全部同學練習的時間"), CountSeconds, false),
    ];

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("practice/leaderboardSnapshot", call =>
        {
            var shelf = new SongShelf(call);
            return new { leaderboardSnapshot = Boards.Select(board => Describe(call, shelf, board, SongsInSnapshot)) };
        }),
        Operation.Get("practice/leaderboard", call =>
        {
            var name = call.Request.OneOf("leaderboardName", [.. Boards.Select(board => board.Name)]);
            // First throws if no board has the name, so this relies on OneOf letting through only
            // the names taken from Boards.
            return Describe(call, new SongShelf(call), Boards.First(board => board.Name == name), SongsOnBoard);
        }),
        Operation.Post("practice/leaderboardOfOnePractice", RankSong) with { Writes = false },
        Operation.Get("user/leaderboard", RankLearners),
    ];

    /// <summary>
    /// A song can have several lesson ids, and their sums are added before ranking: ids with 4 and
    /// 3 plays and a third without any give 7. Songs with a sum of 0 are dropped, so a board may
    /// hold fewer than count. Songs with equal sums keep their order in World.Songs, since the sort
    /// is stable.
    /// </summary>
    static object Describe(Call call, SongShelf shelf, Board board, int count)
    {
        // ToDictionary throws on a repeated or null lesson. The grouping in the queries prevents
        // the first.
        var sums = board.Count(call, board.IsWeekly ? ThisWeek(call) : Always).ToDictionary();
        return new
        {
            name = board.Name,
            displayName = call.Say(board.Title),
            desc = call.Say(board.Description),
            refreshDesc = call.Say(board.IsWeekly ? WeeklyRefresh : LifetimeRefresh),
            leaderboard = call.World.Songs
                .Select(song => (Song: song, Sum: call.Worlds.IdsOf(song).Sum(id => sums.GetValueOrDefault(id))))
                .Where(each => each.Sum > 0).OrderByDescending(each => each.Sum).Take(count)
                .Select(each => shelf.Describe(each.Song, each.Sum.Text())),
        };
    }

    /// <summary>
    /// A run counts as one play, while a row of practice_starts brings its own count. Runs carry a
    /// day but starts carry a time, so the days become an interval: for the 6th to the 12th, after
    /// the end of the 5th and up to the end of the 12th. Starts are not filtered by instrument;
    /// Describe looks up only the ids of this world's songs, so other lessons have no effect.
    /// </summary>
    static List<(string Lesson, int Sum)> CountPlays(Call call, Days days) => call.Sql.Rows<(string, int)>(
        $"""
         select lesson, sum(count) from (
             select lesson, 1 as count from runs
             where instrument = {call.World.Instrument} and day between {days.First} and {days.Last}
             union all
             select lesson, count from practice_starts
             where time > {call.Backend.Clock.EndOf(days.First.AddDays(-1))} and time <= {call.Backend.Clock.EndOf(days.Last)})
         group by lesson
         """);

    static List<(string Lesson, int Sum)> CountCells(Call call, Days days) => call.Sql.Rows<(string, int)>(
        $"""
         select lesson, sum(cells) from runs
         where instrument = {call.World.Instrument} and day between {days.First} and {days.Last} group by lesson
         """);

    /// <summary>
    /// Time without a lesson belongs to no song and is left out here, though it still counts
    /// towards a learner's minutes in RankLearners. Leaving it in would also give Describe a null
    /// key.
    /// </summary>
    static List<(string Lesson, int Sum)> CountSeconds(Call call, Days days) => call.Sql.Rows<(string, int)>(
        $"""
         select lesson, cast(sum(seconds) as integer) from practice_time
         where instrument = {call.World.Instrument} and day between {days.First} and {days.Last} and lesson is not null
         group by lesson
         """);

    /// <summary>
    /// Ranks learners by best score; of equal ones the earlier stands higher. Whoever has no points has no place.
    /// </summary>
    static object RankSong(Call call)
    {
        var lesson = call.Lesson("practiceId");
        // The inner query numbers each learner's runs over all ids of the song, best score first
        // and the earlier first among equals, and place 1 keeps one run for each learner. Somebody
        // with 80 on Monday and 95 on both Tuesday and Wednesday stands with Tuesday's 95, above a
        // learner who first reached 95 on Wednesday.
        var best = call.Sql.Rows<(string Learner, float Score)>(
            $"""
             select learner, score from (
                 select learner, score, time, row_number() over (partition by learner order by score desc, time) as place
                 from runs where lesson in (select value from json_each({call.Worlds.IdsOf(lesson)})) and score > 0)
             where place = 1 order by score desc, time
             """);
        // Searches the whole ranking, not only the part shown, so a learner in place 73 reads 73
        // although the list ends at 50. Without a scored run the index is -1 and the rank is sent
        // as -1, unlike the 0 that RankLearners sends.
        var own = best.FindIndex(each => each.Learner == call.Learner.Id);
        var rank = (own < 0 ? -1 : own + 1).Text();
        return new
        {
            playTimes = call.PlayTimes(lesson),
            leaderboard = best.Take(BestOfSong).Select((each, index) =>
            {
                // Take comes before Select, so learners are read only for the rows shown.
                var player = new Player(call, each.Learner);
                return new
                {
                    rank = (index + 1).Text(),
                    nickname = player.Account.Nickname,
                    avatar = player.Avatar,
                    avatarFrame = player.AvatarFrame.Text(),
                    score = each.Score.Text(),
                    level = player.Level,
                    levels = player.Levels,
                };
            }),
            userRanking = new
            {
                rank,
                realRank = rank,
                leadingRatio = LeadingRatio(best.Count, own).Text(),
                highestScore = (own < 0 ? 0 : best[own].Score).Text(),
            },
        };
    }

    static object RankLearners(Call call)
    {
        var byCells = call.Request.OneOf("leaderboardType", "activeTime", "musiccell") == "musiccell";

        // Most learners stand on all three boards.
        var players = new Dictionary<string, Player>();
        // The boards are lazy sequences, so this runs when the answer is enumerated, which is
        // after the method has returned. The closure keeps the dictionary alive until then, and a
        // learner found on a second board is not read again.
        Player PlayerOf(string id) => players.TryGetValue(id, out var known) ? known : players[id] = new Player(call, id);
        return new
        {
            today = RankLearners(call, new(call.Today, call.Today), byCells, PlayerOf),
            thisWeek = RankLearners(call, ThisWeek(call), byCells, PlayerOf),
            lifetime = RankLearners(call, Always, byCells, PlayerOf),
        };
    }

    static object RankLearners(Call call, Days days, bool byCells, Func<string, Player> playerOf)
    {
        // The two tables are stacked with zeros in the columns they lack; a join would multiply
        // runs by time rows. The comparison of kind yields 1 or 0, so cells count from every run
        // but only practice and game count as runs. A practice run with 5 cells, a run of another
        // kind with 3 and 90 seconds give 8 cells, 1 run and 1 minute.
        var totals = call.Sql.Rows<Total>(
            $"""
             select learner, sum(cells), sum(runs), cast(sum(seconds) / 60 as integer) from (
                 select learner, cells, kind in ('practice', 'game') as runs, 0 as seconds from runs
                 where instrument = {call.World.Instrument} and day between {days.First} and {days.Last}
                 union all
                 select learner, 0, 0, seconds from practice_time
                 where instrument = {call.World.Instrument} and day between {days.First} and {days.Last})
             group by learner
             """);
        int Measure(Total total) => byCells ? total.Cells : total.Minutes;
        // Minutes are whole, so 59 seconds make 0 and no place on the time board.
        var ranked = totals.Where(total => Measure(total) > 0).OrderByDescending(Measure).ToList();
        // LeadingRatio takes this index, which starts at 0: the second of 5 has index 1 and leads
        // (5 - 1 - 1) / 4 = 0.75 of the others.
        var own = ranked.FindIndex(total => total.Learner == call.Learner.Id);
        // Taken from totals and not from ranked, so a learner with 12 cells and 40 seconds has
        // rank 0 on the time board but still sees the 12 cells. Somebody with no rows at all gets
        // zeros.
        var mine = totals.Find(total => total.Learner == call.Learner.Id) ?? new Total(call.Learner.Id, 0, 0, 0);
        return new
        {
            leaderboard = ranked.Take(BusiestLearners).Select((total, index) =>
            {
                var player = playerOf(total.Learner);
                return new
                {
                    rank = index + 1,
                    nickname = player.Account.Nickname,
                    avatar = player.Avatar,
                    avatarFrame = player.AvatarFrame,
                    level = player.Level,
                    levels = player.Levels,
                    totalMusicCell = total.Cells,
                    totalActiveTime = total.Minutes,
                    practiceCount = total.Runs,
                    userId = "",
                };
            }),
            userRanking = new
            {
                rank = own + 1,
                realRank = own + 1,
                leadingRatio = LeadingRatio(ranked.Count, own),
                totalMusicCell = mine.Cells,
                totalActiveTime = mine.Minutes,
                practiceCount = mine.Runs,
            },
        };
    }

    /// <summary>
    /// Ends today and not on Sunday; on a Monday it spans a single day.
    /// </summary>
    static Days ThisWeek(Call call) => new(AttendanceOperations.MondayOf(call.Today), call.Today);

    /// <summary>The share of the others on a board who stand lower; 0 for somebody who is not on it, or alone there.</summary>
    static float LeadingRatio(int count, int place) => place < 0 || count == 1 ? 0 : (count - 1f - place) / (count - 1);

    /// <summary>
    /// Count must return each lesson at most once. IsWeekly selects both the days passed to it and
    /// the text about refreshing.
    /// </summary>
    sealed record Board(
        string Name, Phrase Title, Phrase Description, Func<Call, Days, List<(string Lesson, int Sum)>> Count, bool IsWeekly);

    /// <summary>While the clock was ahead, something may have been done after today. It doesn't count yet.</summary>
    readonly record struct Days(DateOnly First, DateOnly Last);

    /// <summary>
    /// The fields stand in the order of the columns that RankLearners selects. Those sums have no
    /// aliases, so change both together.
    /// </summary>
    sealed record Total(string Learner, int Cells, int Runs, int Minutes);

    /// <summary>What others may see of a learner.</summary>
    sealed class Player
    {
        /// <summary>
        /// Reads the learner's progress and account each time one is made, which is why
        /// RankLearners keeps its players. Level is for the grade of this call, while Levels covers
        /// the grades of all worlds.
        /// </summary>
        public Player(Call call, string id)
        {
            var learner = new Learner(call.Sql, id, call.Now);
            var progress = learner.ReadProgress();
            Account = learner.ReadAccount();
            Avatar = call.Link(Account.Avatar);
            AvatarFrame = Order.FrameOf(call, learner, Account.AvatarFrame);
            Level = progress.LevelIn(call.Grade).Weight.Text();
            Levels = [.. call.Worlds.Grades.Select(grade => call.Describe(grade, progress.LevelIn(grade)))];
        }

        public Account Account { get; }

        public string Avatar { get; }

        public int AvatarFrame { get; }

        public string Level { get; }

        public IReadOnlyList<object> Levels { get; }
    }
}
