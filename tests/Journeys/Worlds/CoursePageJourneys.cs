/*
 * Plays a learner's way through the course pages of the worlds and checks where the lists come to
 * rest. The scripts passed to Do drive the app one step at a time, and a journey depends on the
 * page and scroll position its earlier steps left behind. Counters such as "2/4" or "3/8" are the
 * main evidence of which row is current. The journey about albums also reads the rows straight
 * from the live PlayCoursePanel, because a counter cannot show their order.
 */
using Vesk.App.Worlds;

namespace Vesk.Journeys;

public sealed class CoursePageJourneys : Journey
{
    /// <summary>
    /// The query is lazy and fetches the panel anew at each use, so it shows the order of that
    /// moment. It needs a live PlayCoursePanel; without one the null-forgiving access throws.
    /// </summary>
    static IEnumerable<string> Songs => PlayCoursePanel.GetInstance()!.itemList.Select(row => row.lesson.chineseName);

    [Fact]
    public void From_a_study_course_to_its_practice_and_back_to_the_same_lesson()
    {
        Do("""
            sign-in
            include learner
            advance 0 1
            course 0
            wait "2/4"
            tap MatchPracticeBtn
            wait PracticeCoursePanel
            wait "播放 0 次"
            tap toggle
            wait _like
            tap 1400,230        # the film's picture, beside its button
            wait FullScreenVideo
            run 2
            key Escape
            wait "播放 1 次"
            drag 600,700 600,590 0.3
            wait "2/3"
            wait "未上榜"
            """);

        // Too far down, and still it comes to rest on a lesson.
        Do("drag 600,900 600,200 0.3", "wait \"3/3\"", "wheel 600,600 5", "wait \"2/3\"");

        // On a touchpad, a touch moves nothing and a swipe one lesson.
        Do("wheel 600,600 0.6 0.3", "run 2", "see \"2/3\"",
            "wheel 600,600 5 0.4", "run 1", "see \"1/3\"", "wheel 600,600 -1.2 0.3", "wait \"2/3\"");

        // The practice page must still stand at 2/3 after the lesson closes, and the study page
        // behind it at 2/4, so both pages keep their place while covered.
        Do("""
            tap "三根弦的早晨"
            wait PracticePanel
            run 2
            tap _BackBtn
            wait PracticeCoursePanel
            wait "2/3"
            tap BackButton
            wait StudyCoursePanel
            wait "2/4"
            """);

        // The way back is that by which one came last.
        Do("""
            tap MatchPracticeBtn
            wait PracticeCoursePanel
            map GuitarPracticeMap
            wait PracticeMapPanel
            run 1
            tap "空弦小屋"
            wait PracticeCoursePanel
            run 1
            tap BackButton
            wait PracticeMapPanel
            """);
    }

    [Fact]
    public void A_song_of_an_album_is_played_and_its_board_shows_the_run()
    {
        Do("""
            sign-in
            include learner
            course 2 GuitarPlayMap
            wait "1/8"
            drag 700,800 700,700 0.3
            wait "2/8"
            tap "小白菜"
            play 1
            wait ScorePanel
            run 6
            tap "再来一次"
            play 1
            wait ScorePanel
            run 6
            tap _RankButton
            wait "《小白菜》排行榜"
            wait "100.00"
            tap BackButton
            tap _RightButton
            wait PlayCoursePanel
            wait "2/8"
            wait "大家弹了 5 次"
            """);

        // The first press repeats the order in force, the second turns it round; the video keeps its place.
        var easiestFirst = Songs.ToList();
        // The list had been left at "2/8", so waiting for "1/8" shows that sorting goes back to
        // the top, even when the order stays the same.
        Do("tap \"按难度\"", "wait \"1/8\"");
        Assert.Equal(easiestFirst, Songs);
        Do("tap \"按难度\"", "run 1");
        // The first row is the video and stays put while the rest is turned round: v, a, b, c
        // becomes v, c, b, a. The copy made by ToList is needed here, since Songs itself would
        // already give the new order.
        Assert.Equal([easiestFirst[0], .. easiestFirst.Skip(1).Reverse()], Songs);

        Do("tap \"按日期\"", "run 1", "tap \"按日期\"", "run 1");
        // Index 1 is the first song, as index 0 belongs to the video.
        Assert.Equal("采茶灯", Songs.ElementAt(1));

        // Another album keeps the order.
        Do("course 3 GuitarPlayMap", "wait PlayCoursePanel", "run 1");
        Assert.True(PlayCoursePanel.GetInstance()!.Node["_sortBtn2/Desc"].Active);
    }

    /// <summary>
    /// Refusing the microphone must still lead somewhere: the song opens as a tablature, and going
    /// back finds the album at the same song, 3/8.
    /// </summary>
    [Fact]
    public void Without_a_microphone_a_song_of_an_album_is_read() => Do("""
        sign-in
        course 2 GuitarPlayMap
        wait "1/8"
        tap "茉莉花"
        wait OpenPermissionPushPanel
        tap ok
        tap "不允许"
        tap _Button1
        wait TablaturePanel
        run 1
        tap _BackBtn
        wait PlayCoursePanel
        wait "3/8"
        """);
}
