/*
 * Stops the server, opens screens that depend on its replies, and then checks that they recover
 * once it is back. The first test does this for a whole table of panels, the others for a station,
 * an exercise, the profile and a song's board. Nearly all the work is done by driver steps, so a
 * step that times out is what fails a test.
 */
namespace Vesk.Journeys;

/// <summary>Screens that are of no use without what the server tells them.</summary>
public sealed class NeededReplyJourneys : Journey
{
    // Each with something that only the reply brings.
    static readonly (string Panel, string Content)[] Screens =
    [
        ("GiftBagPanel", "GiftAndRecharge/Gift"), ("ZevorirGoldPanel", "\"+300\""), ("ExchangePanel", "\"小鸟马克杯\""),
        ("NewPurchaseAfterPanel", "\"还没有买过吉他课程\""), ("OldGiftBagPanel", "_CourseToggleBP"),
        ("DailyAttendancePanel", "Day0/AttendanceButton"), ("DailyQuestPanel", "QuestList/DailyQuest"),
        ("StudyPlanPanel", "\"Lesson 43\""), ("CollectionPanel", "\"还没有收藏歌曲\""),
        ("SongBookIndexPanel", "\"阿里郎\""), ("SongBookMapPanel", "\"生日快乐\""), ("RankListViewPanel", "\"雨点\""),
        ("PracticeMapPanel", "\"空弦小屋\""), ("PlayMapPanel", "\"校园弹唱\""),
    ];

    [Fact]
    public void Without_its_reply_a_screen_closes_with_a_word_and_the_next_time_it_opens_whole()
    {
        // The song map is visited while the server still answers, and the courses are forgotten
        // afterwards, so what this visit fetched of them cannot stand in for a reply.
        Do("include home", "tap Play", "wait SongBookMapPanel", "run 2", "server stop");
        // As a purchase does.
        App.Act(App.Playground.ForgetCourses);
        // All screens fail in one outage before any is tried again. The second loop runs in the
        // same app, so a screen that held on to its failed attempt would be missing its content
        // there.
        foreach (var (panel, _) in Screens)
            Do($"open {panel}", "wait MessageBox 120", "tap \"好的\"", $"gone {panel} 60");
        Do("server start");
        foreach (var (panel, content) in Screens)
            Do($"open {panel}", $"wait {content}");
    }

    [Fact]
    public void So_does_a_station_of_musicality() => Do("""
        sign-in musicality
        include learner
        run 3
        server stop
        tap "节奏巴士一号线"
        wait MessageBox 120
        server start
        tap "好的"
        gone LessonManagerPanel
        tap "节奏巴士一号线"
        wait "长音和短音"
        """);

    /// <summary>
    /// Unlike the screens above, the box is not tapped away here: it has to go by itself within 10
    /// once the server is back.
    /// </summary>
    [Fact]
    public void So_does_an_exercise_without_its_track() => Do("""
        sign-in musicality
        include learner
        exercise 1 5
        server stop
        wait MessageBox 60
        gone SingPanel
        server start
        gone MessageBox 10
        tap Stop5
        solve
        wait Passed
        """);

    [Fact]
    public void The_profile_is_filled_once_the_server_is_back()
    {
        // Nothing is tapped after the server starts, so the profile has to ask again by itself
        // during the 10 seconds.
        Do("include home", "server stop", "tap \"Guitar\"", "wait MessageBox 60", "tap \"好的\"", "server start", "run 10");
        Assert.Equal("0", App.TextOf("hour_value"));
    }

    /// <summary>
    /// The wheel moves to another song while the server is down. The first song's play count must
    /// then vanish, since left standing it would pass for the other's.
    /// </summary>
    [Fact]
    public void A_songs_board_is_asked_for_again_in_place_of_showing_that_of_another() => Do("""
        sign-in
        course 0 GuitarPracticeMap
        wait "食指和中指轮流拨"
        run 1
        see "播放 0 次"
        server stop
        wheel 300,600 -1
        wait MessageBox 60
        tap "好的"
        gone "播放 0 次"
        server start
        wheel 300,600 1
        wait "播放 0 次"
        wheel 300,600 -1
        wait "排行榜"
        """);
}
