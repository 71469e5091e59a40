/*
 * Plays through the server's rules on lessons, courses, levels, study plans, scores and payments
 * as a client sees them. The tests report scores through App and then read maps, profile and plan
 * again, since what was fetched earlier is a snapshot that later reports don't alter.
 * Server.Backstage takes a learner to a certain lesson without single reports, and
 * Server.AdvanceClock moves the time on which the plan's days depend. Other learners come from
 * Install().SignIn(). Several sequences of reports are lazy, so the place where they are read
 * decides when and how often the reports are sent.
 */
namespace Vesk.Server.Tests;

public class ProgressTests : ServerTest
{
    [Fact]
    public void Lessons_and_courses_open_one_after_another()
    {
        // Fetches the map anew on each call, whereas the list below is fetched once and serves to
        // name the lessons in reports.
        List<string> OpenLessons() => App.Lessons(StudyMap, 0).Texts("isEnabled");
        var lessons = App.Lessons(StudyMap, 0);
        Assert.Equal(["true", "false", "false", "false"], OpenLessons());

        Assert.Equal("0", App.Report(lessons[0], 1).Text("musicCellChange"));
        // Just below the pass mark of 0.6: the second lesson, opened by the report on the first,
        // stays the last open one.
        var failed = App.Report(lessons[1], 0.59f);
        Assert.Equal(["true", "true", "false", "false"], OpenLessons());
        Assert.Equal("false", failed.Text("isFirstTimePassingThisPractice"));
        Assert.Equal("false", failed.Text("isJustPassedOneStudyPlanDay"));
        Assert.Empty(failed.List("biscuitTransactions"));

        // The same lesson passes at exactly 0.6, and this also ends a day of the plan, but the
        // station has more lessons, so no course opens.
        var passed = App.Report(lessons[1], 0.6f);
        Assert.Equal("true", passed.Text("isFirstTimePassingThisPractice"));
        Assert.Equal("true", passed.Text("isJustPassedOneStudyPlanDay"));
        Assert.Empty(passed.List("enabledCourses"));

        App.Report(lessons[2], 1);
        var last = App.Report(lessons[3], 0.8f);
        Assert.Equal(["1"], last.List("enabledCourses").Texts("order"));
        Assert.Equal(["lesson", "newLevel"], last.List("biscuitTransactions").Texts("memo"));
        Assert.Equal("false", last.Text("isReachedNewLevel"));
        // A better score on a lesson that was passed already opens the next course no second time.
        Assert.Empty(App.Report(lessons[3], 0.9f).List("enabledCourses"));

        Restart();
        Assert.Equal(["true", "true", "false"], App.Map(StudyMap).List("courses").Take(3).Texts("isEnabled"));
        Assert.Equal(["1", "0.6", "1", "0.9"], App.Lessons(StudyMap, 0).Texts("highestScore"));
        // The second lesson gave 60 cells (59, then 1 more) and the fourth 90 (80, then 10 more).
        // The first and third add nothing in spite of their full score.
        Assert.Equal("150", App.Profile().Text("userAssetsInfo.musicCell"));
        Assert.Equal(18, App.Profile().Int("userAssetsInfo.biscuit"));
        // Cells are kept for each instrument, biscuits for the learner as a whole: after the
        // change the former are 0 and the latter still 18.
        App.Instrument = "Ukulele";
        Assert.Equal("0", App.Profile().Text("userAssetsInfo.musicCell"));
        Assert.Equal(18, App.Profile().Int("userAssetsInfo.biscuit"));
    }

    [Fact]
    public void Cells_are_the_rise_of_the_best_score_in_single_precision()
    {
        var song = App.Lessons(StudyMap, 0)[1];

        // Lazy: the reports go out one after another while the assertion reads the gains, and each
        // gain depends on the scores before it.
        var gains = new[] { 0.29f, 0.2f, 0.7f, 0.7f, 7.7f }.Select(score => App.Report(song, score).Text("musicCellChange"));

        // 0.29 gives 29, where a product in double precision would fall just short of 29 and be
        // cut to 28. 0.2 is below the best and gives 0, 0.7 gives 70 - 29 = 41, its repetition 0,
        // and 7.7 counts as 1, so 100 - 70 = 30.
        Assert.Equal(["29", "0", "41", "0", "30"], gains);
    }

    [Fact]
    public void A_station_pays_and_opens_the_next_one_also_to_whoever_has_looked_into_that_before()
    {
        // The second station is still closed here, yet the report on its first lesson is taken.
        // That trace must not make the server think that the station was opened and paid for
        // already.
        App.Report(App.Lessons(StudyMap, 1)[0], 1);

        // ConvertAll sends the reports at once and in order, so the last reply is that of the
        // station's last lesson.
        var last = App.Lessons(StudyMap, 0).ConvertAll(lesson => App.Report(lesson, 1))[^1];

        Assert.Equal(["1"], last.List("enabledCourses").Texts("order"));
        Assert.Equal(["lesson", "newLevel"], last.List("biscuitTransactions").Texts("memo"));
    }

    [Fact]
    public void The_course_that_begins_a_level_reaches_it()
    {
        var lessons = App.Lessons(StudyMap, 3);
        // Leaves just the last lesson of the fourth station open, so that the report below is the
        // one that ends it.
        Server.Backstage.PassLessons(Server.Backstage.LatestLearnerId, StudyMap, course: 3, lesson: lessons.Count - 1);

        var reply = App.Report(lessons[^1], 0.7f);

        Assert.Equal("true", reply.Text("isReachedNewLevel"));
        Assert.Equal(1, reply.Int("newLevelInfo.weight"));
        Assert.Equal(["4"], reply.List("enabledCourses").Texts("order"));
        // The first weight rises to 1 and the other five stay 0, so the profile lists one entry
        // for each of several paths, and only the learner's own moves.
        Assert.Equal([1, 0, 0, 0, 0, 0], App.Profile().List("levels").Select(level => level.Int("weight")));
        // The level now reached begins with the very course that the report opened.
        Assert.Equal(["4", "5", "6", "7"], App.Get("level/list").List("levels")[1].List("courses").Texts("order"));
    }

    [Theory]
    [InlineData("Guitar", "Primary", "GuitarStudyMap", "TestStudyPlan01", 43)]
    [InlineData("Guitar", "Intermediate", "GuitarStudyMapIntermediateDegree", "TestStudyPlan01", 24)]
    [InlineData("Ukulele", "Primary", "UkuleleStudyMap", "UkuleleStudyPlan01", 18)]
    [InlineData("Ukulele", "Intermediate", "UkuleleStudyMapIntermediateDegree", "UkuleleStudyPlan01", 17)]
    [InlineData("Keyboard", "Primary", "KeyboardStudyMapPrimaryDegree", "KeyboardStudyMapPrimaryDegree", 22)]
    [InlineData("Musicality", "Primary", "MusicianStudyMap", "", 0)]
    public void Every_study_map_can_be_walked_to_its_end(string instrument, string degree, string map, string plan, int days)
    {
        App.Instrument = instrument;
        App.Degree = degree;
        var courses = App.Map(map).List("courses").Count;

        // Walks the stations in order with full scores. ToList is needed, because each assertion
        // below reads the replies and would otherwise send all the reports again.
        var replies = Enumerable.Range(0, courses)
            .SelectMany(course => App.Lessons(map, course)).Select(lesson => App.Report(lesson, 1)).ToList();

        // The first course is open from the start, so one fewer is opened than there are. The
        // payment for a station, in contrast, comes once for each of them, the last included.
        Assert.Equal(courses - 1, replies.Sum(reply => reply.List("enabledCourses").Count));
        Assert.Equal(courses, replies.SelectMany(reply => reply.List("biscuitTransactions")).Texts("memo").Count(memo => memo == "newLevel"));
        // The balance in the last reply has to agree with the profile, so a reply already contains
        // what its own report has paid.
        Assert.Equal(App.Profile().Int("userAssetsInfo.biscuit"), replies[^1].Int("userAssetsInfo.biscuit"));
        Assert.Equal([replies[^1]], replies.Where(reply => reply.Text("isJustLearntAll") == "true"));
        // One reply fewer than there are levels, as the first needs no reaching.
        Assert.Equal(
            App.Get("level/list").List("levels").Count - 1, replies.Count(reply => reply.Text("isReachedNewLevel") == "true"));
        Assert.Equal(days, replies.Count(reply => reply.Text("isJustPassedOneStudyPlanDay") == "true"));
        // The map without a plan is asked for with an empty name and has to answer with an empty
        // list, which fits its 0 days.
        var finished = App.Get("studyPlan/listOneByNameAndUserId", new { name = plan }).List("lessons");
        Assert.Equal(Enumerable.Repeat("true", days), finished.Texts("isFinished"));
        // When all days are finished, the last one stays current instead of none.
        Assert.Equal(finished.TakeLast(1), finished.Where(day => day.Text("isCurrent") == "true"));
    }

    [Fact]
    public void All_is_learnt_with_the_last_station_that_is_finished_wherever_it_stands()
    {
        App.Instrument = "Ukulele";
        var stations = App.Map("UkuleleStudyMap").List("courses").Count;
        // Takes the stations from last to first but leaves the lessons within each in their order,
        // so that each station still ends with its own last lesson.
        var lessons = Enumerable.Range(0, stations).Reverse().SelectMany(course => App.Lessons("UkuleleStudyMap", course)).ToList();

        // As if it had been added to a station that was finished before.
        var added = lessons[1];
        var replies = lessons.Where(lesson => lesson != added).Append(added).Select(lesson => App.Report(lesson, 1)).ToList();

        // A station counts as finished by its last lesson, even with a gap before it. So the
        // report before the last one already completes the map, and the lesson that fills the gap
        // completes it once more. Repeating that lesson, below, does not.
        Assert.Equal(replies.TakeLast(2), replies.Where(reply => reply.Text("isJustLearntAll") == "true"));
        Assert.Equal("false", App.Report(added, 1).Text("isJustLearntAll"));
    }

    /// <summary>The fourth station gets a lesson at that place, in addition or in exchange for the one that stood there.</summary>
    [Theory]
    [InlineData(10, 2, 5, false)]
    [InlineData(4, 0, 5, false)]
    [InlineData(4, 0, 4, true)]
    [InlineData(3, 2, 2, false)]
    public void An_update_that_adds_or_replaces_lessons_takes_nothing_back(int course, int lesson, int place, bool replaces)
    {
        // In the first three cases the learner is past the fourth station, in the last one within
        // it, with the new lesson at an index that lies at the learner's own position.
        Server.Backstage.PassLessons(App.UserId, StudyMap, course, lesson);
        var before = Standing(App);
        // The data folder admits one server at a time, so this one has to end before the updated
        // one starts on it.
        Server.Stop();

        // All the files are read, not only the one to be changed, because the option below
        // replaces the folder as a whole.
        var shipped = Directory.GetFiles(Options.WorldsFolder).ToDictionary(file => Path.GetFileName(file), File.ReadAllText);
        var guitar = JsonNode.Parse(shipped["guitar.json"])!;
        var lessons = guitar["grades"]![0]!["courses"]![3]!["lessons"]!.AsArray();
        // The new lesson joins the plan's day of the lesson before it, so place must be at least
        // 1.
        var added = new { day = (int)lessons[place - 1]!["day"]!, song = "guitar_hot-buns_notes_speed115", description = "" };
        if (replaces)
            lessons.RemoveAt(place);
        lessons.Insert(place, System.Text.Json.JsonSerializer.SerializeToNode(added));
        // The order fields have to match the positions again after the insertion. For place 5, the
        // lesson that had order 5 gets 6.
        foreach (var (order, each) in lessons.Index())
            each!["order"] = order;
        shipped["guitar.json"] = guitar.ToJsonString();
        foreach (var (name, text) in shipped)
            Write($"content/worlds/{name}", text);
        using var updated = LocalServer.Start(
            Options with { WorldsFolder = Path.Combine(Options.ContentFolder, "worlds") });
        // The same visitor ID signs in to the same account, whose progress the updated server now
        // reads against other content.
        using var app = new TestClient(updated.DataFolder) { VisitorId = App.VisitorId }.SignIn();

        Assert.Equal("热面包（快一点）", app.Lessons(StudyMap, 3)[place].Text("chineseName"));
        Assert.Equal(before, Standing(app));

        // Puts level, reached stations and the finished and current days of the plan into one
        // string, so that a single comparison shows whether the update has moved any of them.
        static string Standing(TestClient app)
        {
            var plan = app.Get("studyPlan/listOneByNameAndUserId", new { name = "TestStudyPlan01" }).List("lessons");
            var level = app.Profile().List("levels")[0].Int("weight").ToString();
            var reached = app.Map(StudyMap).List("courses").Texts("isReached");
            return string.Join(' ', [level, .. reached, .. plan.Texts("isFinished"), .. plan.Texts("isCurrent")]);
        }
    }

    [Theory]
    [InlineData(-1, "2027-03-05")]
    [InlineData(+1, "2027-03-06")]
    [InlineData(-9, "2027-03-06")]
    public void A_report_belongs_to_the_day_on_which_it_was_made_unless_that_cannot_be(int daysAway, string day)
    {
        // The server's day is now 2027-03-06. One day back lies after the start of its clock,
        // three days ago, while nine days back lies before it.
        Server.AdvanceClock(3 * Day);
        // Only the client's clock differs. One day behind is believed, but one day ahead or nine
        // behind gives way to the server's own day.
        App.Time = Server.Now.AddDays(daysAway);

        App.Report(App.Lessons(StudyMap, 0)[1], 1);
        App.Post("activeTime/createOneActiveTime", new { duration = 60, mode = "Practice" });
        App.Post("shareActivity/createOneShareActivity", new { targetDestination = "qq" });

        string[] tables = ["runs", "active_time", "shares"];
        // Comparing with a single row also shows that each call was recorded just once.
        Assert.All(tables, table => Assert.Equal(
            [[day]], Query("vesk.db", $"select day from {table} where learner = '{App.UserId}'")));
    }

    [Fact]
    public void The_target_day_comes_after_those_that_were_finished_before_today()
    {
        // Lists the numbers of the days that carry a flag, from a plan fetched anew on each call.
        string DaysThat(string flag) =>
            string.Join(',', App.Get("studyPlan/listOneByNameAndUserId", new { name = "TestStudyPlan01" })
            .List("lessons").Where(day => day.Text(flag) == "true").Texts("day"));
        Server.AdvanceClock(3 * Day);
        Assert.Equal("1", DaysThat("isTarget"));

        var checkIn = new { studyPlanName = "TestStudyPlan01", day = 1 };
        // A day can't be checked in before it is finished. The refused attempt must leave no row
        // either, which the count of one below shows.
        Assert.Equal(ErrorCodes.BadRequest, App.TryPost("studyPlan/createOneShareActivity", checkIn).Code);
        Server.Backstage.PassLessons(App.UserId, StudyMap, course: 0, lesson: 2);
        App.Post("studyPlan/createOneShareActivity", checkIn);
        Assert.Single(Query("vesk.db", $"select * from shares where learner = '{App.UserId}'"));
        Server.AdvanceClock(4 * Day);
        // With day 1 finished on an earlier date, both the current and the target day move on to
        // 2, and four idle days move them no further.
        Assert.Equal(["1", "1", "2", "2"], new[] { "isFinished", "isCheckIn", "isCurrent", "isTarget" }.Select(DaysThat));

        Server.AdvanceClock(100 * Day);
        var lessons = App.Lessons(StudyMap, 0);
        // The lessons come on three different dates, the last below the pass mark, so day 2 of the
        // plan stays unfinished and remains the target.
        foreach (var (lesson, score) in new[] { (1, 1f), (2, 1), (3, 0.5f) })
        {
            App.Report(lessons[lesson], score);
            Server.AdvanceClock(Day);
            Assert.Equal("2", DaysThat("isTarget"));
        }

        // Two days of the plan in one.
        App.Report(lessons[3], 1);
        // Days 2 and 3 are both finished now, but the target stays at 2 until the date changes,
        // since only days finished before today move it. Tomorrow it goes straight to 4.
        App.Report(App.Lessons(StudyMap, 1)[^1], 1);
        Assert.Equal("2", DaysThat("isTarget"));
        Server.AdvanceClock(Day);
        Assert.Equal("4", DaysThat("isTarget"));
        Assert.Equal("4", DaysThat("isCurrent"));

        // As if the first of its two days had been added to a finished station.
        App.Report(App.Lessons(StudyMap, 2)[^1], 1);
        Server.AdvanceClock(Day);
        Assert.Equal("6", DaysThat("isTarget"));
        Assert.Equal("6", DaysThat("isCurrent"));

        // Whoever owns the course may leave stations out.
        App.Report(App.Lessons(StudyMap, 4)[^1], 1);
        Server.AdvanceClock(Day);
        Assert.Equal("10", DaysThat("isTarget"));
        Assert.Equal("6", DaysThat("isCurrent"));
        Assert.Equal("1,2,3,4,5,8,9", DaysThat("isFinished"));

        // While the clock was ahead.
        Server.AdvanceClock(30 * Day);
        App.Report(App.Lessons(StudyMap, 5)[^1], 1);
        // The last report now bears a date 29 days in the future, and its days still count as
        // finished, so that the target is 12.
        Server.AdvanceClock(-29 * Day);
        Assert.Equal("12", DaysThat("isTarget"));
        App.Report(App.Lessons(StudyMap, 6)[0], 1);
        // Today is again the date of that earlier report. Its days were finished "today" in a
        // sense, yet the target must not fall back.
        Server.AdvanceClock(29 * Day);
        Assert.Equal("12", DaysThat("isTarget"));
    }

    [Theory]
    [InlineData("Guitar", StudyMap, "TestStudyPlan01")]
    [InlineData("Keyboard", "KeyboardStudyMapPrimaryDegree", "KeyboardStudyMapPrimaryDegree")]
    public void Each_day_of_the_plan_ends_once_also_for_whoever_begins_at_the_last_station(string instrument, string map, string name)
    {
        App.Instrument = instrument;
        var plan = App.Get("studyPlan/listOneByNameAndUserId", new { name }).List("lessons");
        var lessons = Enumerable.Range(0, App.Map(map).List("courses").Count).Reverse()
            .SelectMany(station => App.Lessons(map, station)).ToList();

        // Each lesson is reported twice, so a day that ended a second time would show up as a
        // repeated ID below. The reports are sent only as the assertion reads the sequence.
        var ends = lessons.Concat(lessons).Where(lesson => App.Report(lesson, 1).Text("isJustPassedOneStudyPlanDay") == "true");

        // Each day ends with its own last lesson, even when stations are taken backwards. Both
        // sides are sorted, as only the set of endings matters here and not their sequence.
        Assert.Equal(plan.Select(day => day.List("lessons")[^1].Text("lessonId")).Order(), ends.Texts("_id").Order());
    }

    [Fact]
    public void A_songs_best_score_and_runs_are_the_same_at_every_door_but_pass_no_study_lesson()
    {
        var practice = App.Course("GuitarPracticeMap", 3);
        var song = practice.List("lessons").Single(lesson => lesson.Text("chineseName") == "伦敦桥");
        // The practice course is the accessory of the study station that has the same song, so the
        // two doors below belong together.
        Assert.Equal(practice.Text("_id"), App.Course(StudyMap, 3).Text("accessory"));

        Assert.Empty(App.Report(song, 0.75f).List("enabledCourses"));

        // Looks the song up by name in a freshly fetched course, as it has a lesson of its own on
        // each map.
        JsonNode In(string map, int course) => App.Lessons(map, course).Single(lesson => lesson.Text("chineseName") == "伦敦桥");
        string BestIn(string map, int course) => In(map, course).Text("highestScore");
        Assert.Equal("0.75", BestIn("GuitarPlayMap", 5));
        // The study lesson shows no score until it is passed itself, though the song was played
        // better elsewhere.
        Assert.Equal("0", BestIn(StudyMap, 3));

        // Here the lesson's cells are counted from 0, not from the 0.75 of the other door. Once it
        // is passed it shows the song's best, and from then on the rise counts from there: 90 - 75
        // = 15.
        Assert.Equal("65", App.Report(In(StudyMap, 3), 0.65f).Text("musicCellChange"));
        Assert.Equal("0.75", BestIn(StudyMap, 3));
        Assert.Equal("15", App.Report(In(StudyMap, 3), 0.9f).Text("musicCellChange"));
        Assert.Equal("0.9", BestIn("GuitarPlayMap", 5));
        // One run from the practice map and two from the study map add up at this third door.
        Assert.Equal(3, In("GuitarPlayMap", 5).Int("playTimes"));
    }

    [Fact]
    public void A_slower_version_that_says_so_has_a_score_of_its_own()
    {
        var lessons = App.Lessons(StudyMap, 2);
        Assert.Equal(["雨点（慢速）", "雨点", "拇指走路（快一点）"], lessons.Skip(1).Texts("chineseName"));

        App.Report(lessons[1], 0.9f);
        App.Report(lessons[2], 0.7f);

        Assert.Equal(["0.9", "0.7"], App.Lessons(StudyMap, 2).Skip(1).Take(2).Texts("highestScore"));
        // The practice map's song follows the version without the remark in its name, so it shows
        // 0.7 and not the better 0.9 of the slow one.
        Assert.Equal("0.7", App.Lessons("GuitarPracticeMap", 2).Single(song => song.Text("chineseName") == "雨点").Text("highestScore"));
    }

    [Fact]
    public void The_lead_is_over_all_learners_of_that_song_oneself_included()
    {
        var song = App.UnplayedSong();
        Assert.Equal("0", App.Report(song, 0.7f).Text("leadingRatio"));
        // Each score comes from a learner of its own, which makes five with the one who reports
        // below.
        Array.ForEach([0.5f, 0.7f, 0.8f, 0.9f], score => Install().SignIn().Report(song, score));
        // Below 0.8 are 0.5 and 0.7, and the equal 0.8 doesn't count: 2 of 5 is 0.4. The next
        // report, 0.6, is compared by its own score and not by the learner's best, and leads only
        // 0.5: 1 of 5.
        Assert.Equal("0.4", App.Report(song, 0.8f).Text("leadingRatio"));
        Assert.Equal("0.2", App.Report(song, 0.6f).Text("leadingRatio"));

        // On the study map only invented learners have been there before, and they don't count.
        Assert.Equal("0", App.Report(App.Lessons(StudyMap, 0)[1], 1).Text("leadingRatio"));
    }

    [Theory]
    [InlineData("TW", "你好，烏克麗麗", "去海邊（小島刷弦）")]
    [InlineData("HK", "你好，夏威夷小結他", "去海邊（小島掃弦）")]
    public void Taiwan_and_Hong_Kong_get_their_own_wording(string region, string course, string song)
    {
        App.Instrument = "Ukulele";
        App.Region = region;

        Assert.Equal(course, App.Course("UkuleleStudyMap", 0).Text("chineseName"));
        Assert.Contains(song, App.Lessons("UkuleleStudyMap", 5).Texts("chineseName"));
    }

    [Fact]
    public void Plays_and_likes_of_a_video_are_everybodys_but_the_like_is_ones_own()
    {
        var video = App.Lessons(StudyMap, 0)[2];
        var lesson = new { lessonId = video.Text("_id") };
        var other = Install().SignIn();
        other.Report(video, 1);
        App.Report(video, 1);

        // The likes are switched while the assertion reads them, in this order: the other's makes
        // 1, one's own makes 2, and switching one's own off again leaves 1.
        var likes = new[] { other, App, App }.Select(app => app.Post("course/videoLikeSwitch", lesson));

        Assert.Equal([(true, 1), (true, 2), (false, 1)], likes.Select(reply => (reply.Bool("liked"), reply.Int("likes"))));
        // The statistics and the lesson on the practice map must agree: two plays from two
        // learners, and one like that is somebody else's.
        Assert.All([App.Get("course/newestVideoStats", lesson), App.Lessons("GuitarPracticeMap", 0)[0]], stats =>
        {
            Assert.Equal(2, stats.Int("playTimes"));
            Assert.False(stats.Bool("liked"));
            Assert.Equal(1, stats.Int("likes"));
        });
    }

    [Fact]
    public void A_songs_plays_count_reports_and_practice_starts()
    {
        JsonNode Song() => App.Get("tag/getTodaysPlaylist").List("todaysPlaylist")[0].At("practice");

        var before = Song().Int("playTimes");
        Install().SignIn().Post("practiceTimesLog/createOne", new { lessonId = Song().Text("_id"), count = 3 });
        App.Report(Song(), 0.5f);

        // The 3 starts logged by another learner and the one report add up to 4.
        Assert.Equal(before + 4, Song().Int("playTimes"));
    }

    [Fact]
    public void A_guide_is_read_only_for_the_learner_who_watched_it()
    {
        // Fetches the guide anew for the given client, so that the same video can be asked about
        // from two accounts.
        static JsonNode Guide(TestClient app) => app.Lessons(StudyMap, 1)[1].List("guides")[0];

        App.Post("course/readGuide", new { staticFileId = Guide(App).Text("video") });

        Assert.True(Guide(App).Bool("isRead"));
        Assert.False(Guide(Install().SignIn()).Bool("isRead"));
    }

    [Theory]
    [InlineData("弹完啦", "true")]
    [InlineData("你这个笨蛋", "false")]
    [InlineData("123456789012345678901", "false")]
    public void Remarks_are_approved_if_short_and_kind(string payload, string approved)
    {
        var practiceId = App.Lessons(StudyMap, 0)[1].Text("_id");

        // The last remark is harmless but has 21 characters, so it fails by its length alone.
        Assert.Equal(
            approved, App.Post("lastWord/createOne", new { practiceId, lastWordType = "success", payload }).Text("approved"));
    }
}
