/*
 * Checks what the song book offers a learner: search, the daily playlist, tag menus, albums,
 * leaderboards and favourites. Most tests first put the learner into a state, by App's instrument
 * or region, by reported scores or by Server.Backstage, then read a reply and compare it. As the
 * clock stands still, a new day, week or release period comes from Server.AdvanceClock, which can
 * also go backwards. Search, SongsOf and FirstSongsOfTheDay fetch the lists that many of the tests
 * share.
 */
using System.Text.Json.Nodes;

namespace Vesk.Server.Tests;

public class SongBookTests : ServerTest
{
    /// <summary>
    /// The rows differ from the stored titles in one way or another: traditional characters, a
    /// full-width space or letter, a half-width comma and brackets, or the artist beside the title.
    /// Each word must match, so adding "弹唱" narrows two versions to one, and an unknown title gives
    /// an empty list rather than an error.
    /// </summary>
    [Theory]
    [InlineData("茉莉", "茉莉花; 茉莉花（指弹）")]
    [InlineData("綠袖子", "绿袖子; 绿袖子（分解和弦）")]
    [InlineData("帕赫贝尔", "卡农")]
    [InlineData("江蘇　茉莉花", "茉莉花; 茉莉花（指弹）")]
    [InlineData("茉莉花 - 江苏民歌", "茉莉花; 茉莉花（指弹）")]
    [InlineData("哦，苏珊娜", "哦，苏珊娜; 哦，苏珊娜（弹唱）")]
    [InlineData("哦, 苏珊娜(弹唱)", "哦，苏珊娜（弹唱）")]
    [InlineData("Ｇ大调", "G大调小步舞曲")]
    [InlineData("没有这首歌", "")]
    public void A_song_is_found_by_title_or_artist_in_either_script_and_width(string keyword, string found) =>
        Assert.Equal(found, string.Join("; ", Search(keyword).Texts("chineseName")));

    [Fact]
    public void Without_a_keyword_all_songs_come_by_initial()
    {
        var initials = Search(" ").Texts("initial");

        // Guards the two checks below, which an empty list would pass as well.
        Assert.True(initials.Count > 90);
        Assert.Equal(initials.Order(StringComparer.Ordinal), initials);
        Assert.All(initials, initial => Assert.Matches("^[A-Z]$", initial));
    }

    /// <summary>
    /// The expected text lists the remarks in brackets, in the order found. The second tune's first
    /// version has no brackets, hence the empty part before its semicolon.
    /// </summary>
    [Theory]
    [InlineData("十七岁", "八分扫弦; 民谣扫弦; 大横按")]
    [InlineData("伦敦德里小调", "; 高把位")]
    public void Versions_of_a_tune_are_found_from_easy_to_hard(string keyword, string remarks)
    {
        var found = Search(keyword).Texts("chineseName");
        var listed = Search(" ").Texts("chineseName").Where(name => name.StartsWith(keyword));

        // Splitting at the full-width brackets puts the remark at index 1; a title without them
        // has no such element, and the null joins as an empty string.
        Assert.Equal(remarks, string.Join("; ", found.Select(name => name.Split('（', '）').ElementAtOrDefault(1))));
        // The whole list must show the versions in the same order as the search does.
        Assert.Equal(found, listed);
    }

    [Theory]
    [InlineData("TW")]
    [InlineData("HK")]
    public void In_traditional_characters_the_songs_come_by_strokes(string region)
    {
        App.Region = region;
        var songs = Search(" ");

        // In these regions an initial is a number of strokes, except for a title that starts with
        // a Latin letter. That one comes last and is left out below, as int.Parse would throw on
        // it.
        Assert.Equal("G", songs[^1].Text("initial"));
        // Parsed before comparing, because as text "11" would sort before "2".
        var strokes = songs.SkipLast(1).Texts("initial").ConvertAll(int.Parse);
        Assert.Equal(strokes.Order(), strokes);
        // The first character, 採, has 11 strokes in its traditional form.
        Assert.Equal("11", songs.First(song => song.Text("chineseName").StartsWith("採茶燈")).Text("initial"));
    }

    /// <summary>
    /// The last two columns are the number of courses passed and the level expected of the first
    /// songs. On the guitar map 13 courses lead to level 2 and 15 to level 3, while the ukulele
    /// starts at level 1 with none passed.
    /// </summary>
    [Theory]
    [InlineData("Guitar", StudyMap, 0, 0)]
    [InlineData("Guitar", StudyMap, 13, 2)]
    [InlineData("Guitar", StudyMap, 15, 3)]
    [InlineData("Ukulele", "UkuleleStudyMap", 0, 1)]
    [InlineData("Keyboard", "KeyboardStudyMapPrimaryDegree", 7, 3)]
    public void The_playlist_begins_with_songs_of_the_last_level_of_which_a_station_is_finished(
        string instrument, string map, int course, int level)
    {
        App.Instrument = instrument;
        Server.Backstage.PassLessons(App.UserId, map, course);
        // The weight that the profile shows can be above the expected level, so the whole playlist
        // is measured against the larger of the two.
        var reached = App.Profile().List("levels").First(each => each.Text("instrumentName") == instrument).Int("weight");
        var before = new List<string>();
        for (var day = 0; day < 7; day++)
        {
            // The last item is left out, and the other six must be different songs.
            var songs = App.Get("tag/getTodaysPlaylist").List("todaysPlaylist").SkipLast(1).Select(item => item.At("practice")).ToList();

            Assert.Equal(6, songs.Texts("_id").Distinct().Count());
            Assert.All(songs.Texts("degree"), degree => Assert.Equal("Primary", degree));
            Assert.All(songs.Texts("level"), each => Assert.InRange(int.Parse(each), 0, Math.Max(level, reached)));
            // The first three follow the learner's progress closely, at most one level below the
            // expected one. For level 3 this allows 2 and 3, but not 1.
            Assert.All(songs.Take(3).Texts("level"), each => Assert.InRange(int.Parse(each), level - 1, level));
            // The first three songs may not repeat those of the day before; on the first day there
            // is nothing to compare with.
            Assert.Empty(songs.Take(3).Texts("_id").Intersect(before));
            before = songs.Take(3).Texts("_id");
            Server.AdvanceClock(Day);
        }
    }

    [Theory]
    [InlineData("Guitar")]
    [InlineData("Ukulele")]
    [InlineData("Keyboard")]
    public void The_first_tag_stands_for_the_first_song_of_the_playlist(string instrument)
    {
        App.Instrument = instrument;
        var page = App.Get("tag/getFirstThreeColumns");

        Assert.Equal(page.List("todaysPlaylist")[0].Text("practice._id"), page.List("hotTags")[0].Text("practice._id"));
    }

    [Theory]
    [InlineData("Guitar", "Intermediate", 20)]
    [InlineData("Ukulele", "Intermediate", 15)]
    [InlineData("Keyboard", "Primary", 20)]
    public void Whoever_has_learnt_everything_is_given_many_songs_of_the_last_grade(string instrument, string degree, int least)
    {
        App.Instrument = instrument;
        // Passes the full number of courses in each grade's map, so that no station is left to
        // lead the choice.
        foreach (var grade in Worlds.Load(Options.WorldsFolder).Find(instrument)!.Grades)
            Server.Backstage.PassLessons(App.UserId, grade.StudyMap.Name, grade.StudyMap.Courses.Count);
        App.Degree = degree;
        var songs = new List<JsonNode>();
        // Eight days with three songs each give 24, the upper bound below. The lower bound sets
        // how much repetition is allowed: 15 for the ukulele means at most nine repeats.
        for (var day = 0; day < 8; day++, Server.AdvanceClock(Day))
            songs.AddRange(App.Get("tag/getTodaysPlaylist").List("todaysPlaylist").Take(3).Select(item => item.At("practice")));

        Assert.All(songs.Texts("degree"), each => Assert.Equal(degree, each));
        Assert.InRange(songs.Texts("_id").Distinct().Count(), least, 24);
    }

    [Theory]
    [InlineData("Guitar", 2, 20)]
    [InlineData("Ukulele", 1, 8)]
    [InlineData("Keyboard", 3, 20)]
    public void Whoever_plays_from_the_song_book_is_given_songs_of_the_level_that_three_passed_ones_reach(
        string instrument, int level, int least)
    {
        App.Instrument = instrument;
        // Taken before any score is reported, so the three songs come from one fixed list of the
        // level.
        var songs = SongsOf(level);
        var before = FirstSongsOfTheDay().Texts("_id");
        App.Report(songs[0], 0.95f);
        App.Report(songs[1], 0.95f);
        // Two passed songs must leave the day's choice as it was; the third one changes it.
        Assert.Equal(before, FirstSongsOfTheDay().Texts("_id"));

        App.Report(songs[2], 0.95f);
        var given = new List<JsonNode>();
        // The loop starts on the day of the third report, so the new level has to show at once and
        // not from the next day on.
        for (var day = 0; day < 8; day++, Server.AdvanceClock(Day))
            given.AddRange(FirstSongsOfTheDay());

        Assert.All(given.Texts("level"), each => Assert.Equal($"{level}", each));
        Assert.InRange(given.Texts("_id").Distinct().Count(), least, 24);
    }

    [Fact]
    public void Whoever_has_passed_all_songs_of_a_level_is_given_those_of_the_next()
    {
        // The list is fetched once, before the loop. Up to the last unplayed song the choice stays
        // at level 0, even when fewer than three are left to pass, and 0.7 is enough for a pass.
        foreach (var song in SongsOf(level: 0))
        {
            Assert.All(FirstSongsOfTheDay().Texts("level"), each => Assert.Equal("0", each));
            App.Report(song, 0.7f);
        }

        Assert.All(FirstSongsOfTheDay().Texts("level"), each => Assert.Equal("1", each));
    }

    [Fact]
    public void A_song_is_new_as_long_as_its_album()
    {
        Assert.DoesNotContain("New", Search(" ").Texts("hint"));
        // Sixty days back is 2 January 2027, when an album of the book still counts as new; on the
        // standing date none does.
        Server.AdvanceClock(-60 * Day);
        Assert.Contains("New", Search(" ").Texts("hint"));
    }

    /// <summary>
    /// The rows follow the order of preference in the test's name: a clip for the pattern, then one
    /// from the lesson, then one for the style.
    /// </summary>
    [Theory]
    [InlineData("guitar_to-the-sea_strum-s8", "down-up")]
    [InlineData("guitar_jasmine_notes", "slide")]
    [InlineData("guitar_row-boat_notes", "left-hand")]
    public void A_song_shows_the_clip_about_its_pattern_or_that_of_its_lesson_or_else_one_about_its_style(string name, string clip)
    {
        // Reads the worlds directly instead of asking the server, since the song is picked by its
        // internal name.
        var book = Worlds.Load(Options.WorldsFolder).Find(World.Guitar)!.SongBook;

        Assert.Equal(clip, book.Songs.First(song => song.Song.Name == name).TeachingVideo?.Clip);
    }

    [Fact]
    public void Versions_of_a_tune_share_the_cover_that_shows_it()
    {
        var images = Search("小羊羔").Texts("image");

        // With a single version there would be no sharing to check.
        Assert.True(images.Count > 1);
        Assert.All(images, image => Assert.EndsWith("/map-sheep-C2E486.png", image));
    }

    [Fact]
    public void Two_shows_beside_each_other_stand_on_stages_of_different_colours()
    {
        for (var day = 0; day < 4; day++)
        {
            var stages = App.Get("tag/getFirstThreeColumns").List("veskShowPractices").Texts("veskShowRectangleImage");

            Assert.Equal(2, stages.Distinct().Count());
            Server.AdvanceClock(Day);
        }
    }

    [Fact]
    public void A_swapped_menu_stays_for_the_day()
    {
        List<JsonNode> Menus() => App.Get("tag/getTagsForUser", new { level = 3 }).List("tags");
        // Without an appointed tag the server chooses the replacement itself; with one, that tag
        // takes the place of the given menu.
        JsonNode Swap(JsonNode menu, string tagCategory, string? appointedTagId = null) =>
            App.Get("tag/changeTag", new { tagCategory, originalTagId = menu.Text("_id"), appointedTagId });
        var menus = Menus();
        Assert.Equal(["level", "theme", "theme"], menus.Texts("category"));
        Assert.Equal("Primary", menus[0].Text("degree"));
        Assert.Equal(3, menus[0].Int("levelWeight"));
        Assert.All(menus[0].List("practices"), song => Assert.Equal("3", song.Text("level")));

        // The level menu moves from 3 to 4. The theme chosen by the server must be none of the
        // three menus shown before.
        var level = Swap(menus[0], "level");
        var theme = Swap(menus[2], "theme");
        var hot = App.Get("tag/getFirstThreeColumns").List("hotTags")[1].Text("_id");
        Swap(menus[1], "theme", hot);

        Assert.Equal(4, level.Int("levelWeight"));
        Assert.DoesNotContain(theme.Text("_id"), menus.Texts("_id"));
        // Asking again must give the swapped menus, each in the place of the one it replaced.
        Assert.Equal([level.Text("_id"), hot, theme.Text("_id")], Menus().Texts("_id"));
        // The appointed theme already stands in third place, so the two menus change places
        // instead of one theme appearing twice.
        Swap(Menus()[1], "theme", theme.Text("_id"));
        Assert.Equal([level.Text("_id"), theme.Text("_id"), hot], Menus().Texts("_id"));
        // Swaps end with the day, so the hot tag is gone from the menus on the next one.
        Server.AdvanceClock(Day);
        Assert.DoesNotContain(hot, Menus().Texts("_id"));
    }

    [Fact]
    public void Albums_are_new_for_four_weeks()
    {
        bool HasNews() => App.Get("map/list").List("maps").Any(map => (bool)map["hasNewSong"]!);
        // This leads to 31 December 2026, where some album is new. Four weeks later, on 28 January
        // 2027, none may be.
        Server.AdvanceClock(-62 * Day);
        Assert.True(HasNews());
        Server.AdvanceClock(28 * Day);
        Assert.False(HasNews());
    }

    [Fact]
    public void Boards_count_songs_of_the_week_and_of_all_time()
    {
        var song = Search("卡鲁利圆舞曲").Single().Text("_id");
        // The numbers are large enough to put the song first on the boards for plays and time.
        App.Post("practiceTimesLog/createOne", new { lessonId = song, count = 500 });
        App.Post("activeTime/createOneActiveTime", new { lessonId = song, duration = 9000.5, mode = "Practice" });
        string First(string leaderboardName)
        {
            // Gives the sum where the song leads and "another" where it doesn't, so one comparison
            // covers place and amount.
            var first = App.Get("practice/leaderboard", new { leaderboardName }).List("leaderboard")[0];
            return first.Text("_id") == song ? first.Text("sum") : "another";
        }

        string[] boards = ["PlayTimesWeekly", "PlayTimesLifetime", "ActiveTimeWeekly", "ActiveTimeLifetime", "MusicCellWeekly"];
        // The 9000.5 seconds show as 9000. No score was reported, so the board of cells is led by
        // another song.
        Assert.Equal(["500", "500", "9000", "9000", "another"], boards.Select(First));
        Assert.All(
            App.Get("practice/leaderboardSnapshot").List("leaderboardSnapshot"),
            board => Assert.Equal(3, board.List("leaderboard").Count));

        // A week later the weekly boards have dropped these numbers, while the lifetime ones keep
        // them.
        Server.AdvanceClock(7 * Day);
        Assert.Equal(["another", "500", "another", "9000", "another"], boards.Select(First));
    }

    [Fact]
    public void A_song_is_led_by_the_best_score_and_then_the_earlier_one()
    {
        var song = App.UnplayedSong();
        JsonNode Board() => App.Post("practice/leaderboardOfOnePractice", new { practiceId = song.Text("_id"), latitude = "31" });
        // Before the first play the rank is -1 and the best score 0.
        Assert.Equal("-1", Board().Text("userRanking.rank"));
        Assert.Equal("0", Board().Text("userRanking.highestScore"));

        // The array is built before the loop runs, so all clients are signed in before the first
        // report. App's 0.8 comes two minutes after another learner's 0.8, which decides the tie,
        // and its earlier 0.5 must not count.
        foreach (var (app, score) in new[] { (Install().SignIn(), 0.8f), (App, 0.5f), (App, 0.8f), (Install().SignIn(), 0.9f), (Install().SignIn(), 0) })
        {
            app.Report(song, score);
            // Without the minute between them, the equal scores would carry the same time.
            Server.AdvanceClock(TimeSpan.FromMinutes(1));
        }

        // Four learners reported but three are listed: the score of 0 gets no place. It still
        // counts as a play, so playTimes is 5.
        Assert.Equal(["0.9", "0.8", "0.8"], Board().List("leaderboard").Texts("score"));
        var own = Board().At("userRanking");
        Assert.Equal("3", own.Text("rank"));
        Assert.Equal("0", own.Text("leadingRatio"));
        Assert.Equal(5, Board().Int("playTimes"));
    }

    [Fact]
    public void Favourites_are_those_of_the_instrument_newest_first()
    {
        // Marks the first hit, so the title must be exact enough to put the wanted version first.
        void Mark(string title) => App.Post("practice/toggleFavorite", new { practiceId = Search(title)[0].Text("_id") });
        Mark("爱尔兰洗衣妇");
        Mark("生日歌");
        // The clock isn't moved between the marks, so their order must hold without a difference
        // in time. This song has to appear in both lists below.
        Mark("送别（弹唱）");

        var favourites = App.Get("practice/getFavorites");
        Assert.Equal(["送别（弹唱）", "生日歌", "爱尔兰洗衣妇"], favourites.List("normalPractices").Texts("chineseName"));
        Assert.Equal(["送别（弹唱）"], favourites.List("singleTutorials").Texts("chineseName"));

        App.Instrument = "Ukulele";
        Assert.Empty(App.Get("practice/getFavorites").List("normalPractices"));
    }

    [Fact]
    public void A_heart_belongs_to_the_song_at_whatever_door_it_was_given()
    {
        // The same tune has one id as a lesson of the study map and another in the song book.
        var study = App.Lessons(StudyMap, 3).Single(lesson => lesson.Text("chineseName") == "伦敦桥").Text("_id");
        var song = Search("伦敦桥")[0].Text("_id");
        bool Flip(string practiceId) => App.Post("practice/toggleFavorite", new { practiceId }).Bool("isFavorited");

        Assert.True(Flip(study));
        // Asking for a state already reached must change nothing. If it flipped the heart, the
        // list would be empty here and the next flip would return true.
        App.Post("practice/toggleFavorite", new { practiceId = song, isFavorited = "True" });
        Assert.Single(App.Get("practice/getFavorites").List("normalPractices"));
        Assert.False(Flip(song));
        Assert.Empty(App.Get("practice/getFavorites").List("normalPractices"));
    }

    [Fact]
    public void The_profile_board_counts_cells_or_minutes_of_today_this_week_and_all_time()
    {
        // Picks the learner's own entry for a span; before any practice its rank and cells are 0
        // instead of missing.
        JsonNode Own(string span, string type = "activeTime") =>
            App.Get("user/leaderboard", new { leaderboardType = type }).At($"{span}.userRanking");
        Assert.Equal(0, Own("lifetime").Int("rank"));
        Assert.Equal(0, Own("lifetime", "musiccell").Int("totalMusicCell"));

        // 80,000 seconds are 1333 whole minutes and 20 seconds, and the board shows 1333.
        App.Post("activeTime/createOneActiveTime", new { duration = 80_000, mode = "Performance" });
        App.Report(App.Lessons(StudyMap, 0)[0], 1);
        App.Report(App.Lessons(StudyMap, 0)[1], 0.5f);
        Assert.Equal(1, Own("today").Int("rank"));
        Assert.Equal(1333, Own("today").Int("totalActiveTime"));
        // The scores 1 and 0.5 on two lessons bring 50 cells together.
        Assert.Equal(50, Own("today").Int("totalMusicCell"));
        Assert.Equal(1, Own("today").Int("practiceCount"));

        Server.AdvanceClock(7 * Day);
        string[] spans = ["today", "thisWeek", "lifetime"];
        // After a week the minutes remain in the lifetime span alone. They belong to the guitar,
        // so the ukulele's lifetime starts at 0.
        Assert.Equal([0, 0, 1333], spans.Select(span => Own(span).Int("totalActiveTime")));
        App.Instrument = "Ukulele";
        Assert.Equal(0, Own("lifetime").Int("totalActiveTime"));
    }

    [Fact]
    public void What_happened_while_the_clock_was_ahead_is_not_of_today_and_the_others_go_on_practising()
    {
        // Joins name and cells into one string, so that comparing two lists covers order, names
        // and amounts.
        List<string> Today()
        {
            var board = App.Get("user/leaderboard", new { leaderboardType = "musiccell" }).At("today");
            return [.. board.List("leaderboard").Select(each => $"{each.Text("nickname")} {each.Int("totalMusicCell")}")];
        }
        var first = Today();
        Server.AdvanceClock(30 * Day);
        App.Report(App.Lessons(StudyMap, 0)[1], 1);
        // App wasn't on the board before, so its report adds one entry.
        Assert.Equal(first.Count + 1, Today().Count);

        Server.AdvanceClock(-30 * Day);
        // With the clock back, the report lies in the future and the board must be exactly the
        // first one again.
        Assert.Equal(first, Today());

        Server.AdvanceClock(Day);
        // On the next day the same number of learners is listed, still without App, but with other
        // cells or another order.
        Assert.Equal(first.Count, Today().Count);
        Assert.NotEqual(first, Today());
    }

    [Fact]
    public void Invented_learners_are_marked_also_where_older_data_have_their_bare_names()
    {
        // The file is changed while the server is stopped, so that the server meets the new names
        // when it resumes.
        Server.Stop();
        // Renames every learner, invented or not. App has no active time and so isn't expected
        // among the ten on the board, whose names must all show the mark again.
        Query("vesk.db", "update learners set nickname = 'Leo'");
        Server.Resume();

        var board = App.Get("user/leaderboard", new { leaderboardType = "activeTime" }).List("lifetime.leaderboard");
        Assert.Equal(10, board.Count);
        Assert.All(board.Texts("nickname"), name => Assert.EndsWith(" 🤖", name));
    }

    [Fact]
    public void Owned_songs_are_those_of_the_grades_that_the_learner_bought()
    {
        Server.Backstage.Own(App.UserId, StudyMap);

        // Compares both ways: songs of the first grade must be paid for, and songs of other grades
        // must not be.
        Assert.All(Search(" "), song => Assert.Equal(song.Text("degree") == "Primary", song.Bool("isPaid")));
    }

    /// <summary>
    /// The result depends on App's current instrument and region, so set these first. A keyword of
    /// one space gives the whole book.
    /// </summary>
    List<JsonNode> Search(string keyword) => App.Get("practice/search", new { keyword }).List("practices");

    /// <summary>The first grade's songs of a level.</summary>
    List<JsonNode> SongsOf(int level) =>
        [.. Search(" ").Where(song => song.Text("degree") == "Primary" && song.Text("level") == $"{level}")];

    /// <summary>The songs of the day that are chosen by how far the learner is; the others follow a theme.</summary>
    List<JsonNode> FirstSongsOfTheDay() =>
        [.. App.Get("tag/getTodaysPlaylist").List("todaysPlaylist").Take(3).Select(item => item.At("practice"))];
}
