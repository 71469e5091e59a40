/*
 * Plays through the board of a course: turning its cards, passing lessons, watching films, and
 * moving between board, practice world and study plan. The step advance sets how far the learner
 * has come and course opens a board, so advance has to run first. Texts such as "2/3" tell which
 * card is in view, and they are the main evidence of where the board stands. Where the screen is
 * not enough, the journeys read the live panels or the server's database.
 */
using Microsoft.Data.Sqlite;
using Vesk.App.Api;
using Vesk.App.Learning;

namespace Vesk.Journeys;

public sealed class CourseBoardJourneys : Journey
{
    /// <summary>
    /// A drag of 150 is too short and falls back to "2/3", while one of 1600 still turns only a
    /// single page, from "1/3" to "2/3".
    /// </summary>
    [Fact]
    public void Swipes_turn_one_page_and_a_locked_lesson_says_why() => Do("""
        sign-in
        advance 1 1
        course 1
        wait "2/3"
        drag 1200,500 1050,500 0.3
        run 1
        see "2/3"
        wheel 960,500 1
        wait "1/3"
        drag 1700,500 100,500 0.2
        run 1
        see "2/3"
        tap 1750,400
        run 1
        see "3/3"
        tap 960,300
        wait "先学完前一课"
        gone "先学完前一课"
        wheel 960,500 1
        wait "2/3"
        """);

    [Fact]
    public void The_gears_turn_until_the_swiped_cards_have_come_to_rest()
    {
        Do("sign-in", "course 0", "wait \"1/4\"", "drag 1200,500 700,500 0.3");
        var gear = App.Wait("Gears/Gear0");
        // Read straight after the swipe, while the cards are still moving; any run before this
        // line could let them come to rest.
        Assert.True(gear.Require<VeskRotate>().isRotate);
        Do("run 3", "see \"2/4\"");
        Assert.False(gear.Require<VeskRotate>().isRotate);
    }

    [Fact]
    public void A_passed_song_shows_its_rise_and_rolls_on_to_the_next_lesson_once()
    {
        Do("""
            sign-in
            advance 1 1
            course 1
            wait "2/3"
            """);
        // The cast throws unless the current lesson is a song, which the second lesson of this
        // course is.
        var state = (PracticeState)App.Playground.GetLessonState()!;
        // As in a real run, the board is closed while the song is reported.
        App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.TopPanel));
        // All values are set within the same Act as the report, so the lesson is finished with
        // them in place. The score of 0.856 later appears as "+85", cut off and not rounded to 86.
        App.Act(() =>
        {
            state.score = 0.856f;
            state.progress = 1;
            state.pitchScore = 0.9f;
            state.rhythmScore = 0.8f;
            App.Playground.FinishCurrentLesson();
        });
        App.Run(1);
        App.Act(() => CanvasManager.instance.SwitchToCoursePanel());
        // Index 1 is the lesson shown as "2/3". Its stars must not be yellow yet, because they are
        // to turn so before the learner's eyes.
        var stars = StudyCourseManager.GetInstance()!.itemList[1].starController.Node.GetAllBelow<StarItem>();
        Assert.DoesNotContain(stars, star => star.image.Sprite == star.yellowStar);

        // The board rolls on to "3/3" by itself. After the swipe back it has 3 seconds in which it
        // must not roll on again.
        Do("""
            wait "2/3"
            wait "+85"
            see "2/3"
            wait "3/3"
            drag 800,500 1200,500 0.3
            run 3
            see "2/3"
            """);
        Assert.All(stars, star => Assert.Equal(star.yellowStar, star.image.Sprite));
        Assert.False(state.isGoToNextLesson);
    }

    /// <summary>
    /// After the failed attempt lesson0 still opens its film and BackButton still leads to the
    /// plan, so neither the lessons nor the map were exchanged before the new ones had arrived.
    /// </summary>
    [Fact]
    public void A_board_whose_way_to_the_practice_world_failed_keeps_its_own_lessons_and_map() => Do("""
        sign-in
        course 0
        wait "1/4"
        expect [NET]Error
        server stop
        tap MatchPracticeBtn
        wait MessageBox 60
        server start
        tap _Button1
        tap lesson0/EntryItem
        wait FullScreenVideo
        key Escape
        tap BackButton
        wait StudyPlanPanel
        """);

    [Fact]
    public void A_picture_that_is_asked_for_while_the_server_is_away_follows_once_it_is_back()
    {
        Do("sign-in", "course 0", "wait \"1/4\"", "server stop");
        List<Texture?> answers = [];
        // The suffix makes the address differ from the one the card uses. The callback runs twice:
        // with null while the server is away, and with the texture once it is back.
        WebPictures.Load(App.Playground.GetCourseData()!.GetLessonData(3)!.image + "?new", answers.Add);
        Do("run 5", "server start");
        App.WaitUntil(() => answers.Count == 2, "the picture");
        Assert.True(answers is [null, not null]);
    }

    /// <summary>
    /// The app is ended inside the practice course, so the way back from there stays open. Course 2
    /// must nevertheless begin at its own first card, "1/4".
    /// </summary>
    [Fact]
    public void A_way_back_that_was_never_taken_leads_no_other_course_astray() => Do("""
        sign-in
        include tour-done
        advance 2
        course 1
        wait "1/3"
        tap NextKey
        wait "2/3"
        tap MatchPracticeBtn
        wait PracticeCoursePanel
        stop
        start
        wait TopPanel
        run 2
        course 2
        wait StudyCoursePanel
        run 1
        see "1/4"
        """);

    [Fact]
    public void A_watched_video_looks_watched_and_leads_to_the_next_card()
    {
        Do("sign-in", "course 0", "wait \"1/4\"");
        // This is the padlock of the second lesson, which opens only when the first has been
        // watched.
        var padlock = StudyCourseManager.GetInstance()!.itemList[1].entryItem.@lock.Node;
        Do("tap lesson0/EntryItem", "wait FullScreenVideo", "key Escape", "run 2");
        Assert.True(padlock.Active); // It was left before its first picture.
        // Here the film runs to its end, for which up to 120 seconds are allowed.
        Do("tap lesson0/EntryItem", "wait FullScreenVideo", "gone FullScreenVideo 120", "run 1",
            "see \"1/4\"", "wait lesson0/Watched");
        Assert.False(padlock.Active);
        Do("tap NextKey", "wait \"2/4\"", "gone NextKey");
        // The plan leads back to the second card, as the first lesson is done.
        Do("tap BackButton", "wait StudyPlanPanel", "run 1", "tap \"去上课\"", "wait \"2/4\"");
    }

    [Fact]
    public void A_double_click_on_a_video_counts_once()
    {
        // The second tap is aimed at a point and not at a name, so it lands wherever the first one
        // has led by then.
        Do("sign-in", "course 0", "wait \"1/4\"", "tap lesson0/EntryItem", "run 0.2",
            "tap 1340,707", "wait FullScreenVideo", "run 1");

        // Without pooling the database file is let go as soon as the connection is disposed.
        using var database = new SqliteConnection($"Data Source={Path.Combine(App.Server.DataFolder, "vesk.db")};Pooling=False");
        database.Open();
        using var count = database.CreateCommand();
        count.CommandText = "select count(*) from runs where kind = 'video'";
        // SQLite returns counts as long, so the expected value has to be 1L; an int would not be
        // equal to the boxed result.
        Assert.Equal(1L, count.ExecuteScalar());
    }

    [Fact]
    public void After_the_last_lesson_of_a_course_the_way_back_moves()
    {
        Do("sign-in", "advance 2", "course 1", "wait \"1/3\"", "tap NextKey", "wait \"2/3\"");
        var wayBack = StudyCoursePanel.GetInstance()!.button_back.Node.Require<Idle>();
        // The button stays still on "2/3" and moves only on the last card, where there is no
        // NextKey any more.
        Assert.False(wayBack.Enabled);
        Do("tap NextKey", "wait \"3/3\"", "gone NextKey");
        Assert.True(wayBack.Enabled);
    }

    [Fact]
    public void A_card_shows_how_its_song_begins()
    {
        Do("sign-in", "advance 4 1", "course 4", "wait \"2/4\"");
        var blocks = StudyCourseManager.GetInstance()!.CurrentShowLessonItem!.notes.Node["Blocks"].Children;
        // Only the beginning is compared, but fewer than five blocks would fail as well.
        Assert.Equal(["3", "0", "0", "1", "3"], blocks.Take(5).Select(block => block.Require<Text>("Text").Value));
    }

    [Fact]
    public void The_goal_of_the_plan_waits_for_who_needs_longer_and_moves_on_at_midnight()
    {
        // Only part of the first day's lessons is passed before midnight, so the goal stays at
        // "Lesson 01". Once the rest is passed and another day begins, it moves to "Lesson 02".
        Do("sign-in", "advance 0 1", "date +1", "open StudyPlanPanel", "wait \"去上课\"");
        Assert.Equal("Lesson 01", Goal());
        Do("tap StudyPlanPanel/BackButton", "pass GuitarStudyMap 0 2", "date +1", "open StudyPlanPanel", "wait \"去上课\"");
        Assert.Equal("Lesson 02", Goal());

        // Single makes sure that exactly one day is marked as the goal.
        string Goal() =>
            Assert.Single(App.Stage.Root.GetAllBelow<StudyPlanDayItem>(), day => day.targetGo.Active).dayText.Value;
    }

    [Fact]
    public void The_bird_moves_on_when_a_day_of_the_plan_has_been_finished()
    {
        Do("sign-in", "advance 1", "open StudyPlanPanel", "run 1.5");
        var before = Assert.Single(DaysWithBird());
        Do("tap StudyPlanPanel/BackButton", "run 1", "pass GuitarStudyMap 3", "date +1", "open StudyPlanPanel", "run 0.2");
        // Shortly after opening the bird still sits on the old day, and it moves only during the
        // next 1.5 seconds. A longer run before this line would miss the start.
        Assert.Equal([before], DaysWithBird());
        Do("run 1.5");
        Assert.NotEqual(before, Assert.Single(DaysWithBird()));

        // The query is evaluated anew on each call. A bird counts only if it is visible, active
        // and above its base line, so days that merely hold a hidden one are left out.
        IEnumerable<string> DaysWithBird() => App.Stage.Root.GetAllBelow<StudyPlanDayItem>()
            .Where(day => day.bird is { Opacity: > 0, Node: { ActiveInHierarchy: true, AnchoredPosition.Y: > 0 } })
            .Select(day => day.dayText.Value);
    }

    /// <summary>
    /// The first course and two lessons of the second are passed, so the plan has to open the
    /// second course at its third card.
    /// </summary>
    [Fact]
    public void The_plan_leads_to_the_first_lesson_not_yet_passed() => Do("""
        sign-in
        advance 1 2
        open StudyPlanPanel
        wait "Lesson 01"
        tap Board/Start
        wait StudyCoursePanel
        wait "3/3"
        """);

    /// <summary>
    /// With nothing learnt in the second grade the plan points there. With 9 courses passed in it
    /// as well, only playing songs is left.
    /// </summary>
    [Theory]
    [InlineData(0, "初级都学完啦！接下来去学中级吧。", "去学中级")]
    [InlineData(9, "挑首喜欢的歌，弹给大家听吧。", "去弹歌")]
    public void The_plan_of_a_learnt_grade_leads_on_to_what_is_left(
        int learntInSecondGrade, string praise, string button) => Do($"""
        sign-in ukulele
        pass UkuleleStudyMapIntermediateDegree {learntInSecondGrade}
        advance 9
        open StudyPlanPanel
        wait "{button}"
        see "{praise}"
        """);
}
