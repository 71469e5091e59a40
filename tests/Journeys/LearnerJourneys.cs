using Vesk.App.Learning;
using Vesk.App.Practice;
using Vesk.App.Notation;

namespace Vesk.Journeys;

/// <summary>What happens to a learner between the screens: restarts, another day, another window, the Back key.</summary>
public sealed class LearnerJourneys : Journey
{
    const string SongWithWords = """
        include learner
        advance 15 1
        lesson 15 1
        play-along
        run 6
        """;

    [Fact]
    public void A_newcomer_finishes_the_first_course_with_a_restart_in_the_middle_and_begins_the_second()
    {
        Do("""
            newcomer
            tap GuideClickButton 40
            tap lesson0/EntryItem
            wait FullScreenVideo
            gone FullScreenVideo 60
            tap Layout/lesson1
            wait "2/4"
            tap lesson1/EntryItem
            tap ok
            tap Allow
            wait LatencyMeasurePanel
            tap "跳过"
            tap TunerButton/Face
            tap SkipTuner
            play
            wait SharePanel
            run 1
            tap SharePanel/BackButton
            run 2
            tap _RightButton
            wait "3/4"

            stop
            date +1
            start
            wait AnnouncementPanel
            run 1
            tap Close
            run 1
            tap Study
            wait StudyPlanPanel
            wait "已经学完 1 课"
            tap Board/Start
            wait "3/4"
            tap lesson2/EntryItem
            wait FullScreenVideo
            gone FullScreenVideo 60
            tap Layout/lesson3
            wait "4/4"
            tap lesson3/EntryItem
            play
            wait SharePanel
            run 1
            tap SharePanel/BackButton
            run 2
            tap _RightButton
            wait "4/4"
            tap BackButton
            wait GiftBagPanel 20
            run 1
            tap _CloseButton
            run 2
            tap _Pivots/1
            wait "低音的脚步"
            wait "1/3"
            tap lesson0/EntryItem
            wait FullScreenVideo
            """);
        var firstCourse = App.Playground.GetCourseState(MapName.StudyMap, 0)!;
        Assert.All([1, 3], song => Assert.InRange(((PracticeState)firstCourse.GetLessonState(song)!).highestScore, 0.85f, 1));
    }

    [Fact]
    public void The_question_whether_to_quit_stops_the_song_and_the_sheet()
    {
        Do("sign-in", SongWithWords, "key Escape", "run 2");
        Assert.Equal(E_States.Pause, App.Song.state);

        Do("key Escape", "gone MessageBox", "key Space", "run 1", "key Escape", "run 5");
        Assert.Equal(E_States.Pause, App.Song.state);

        Do("key Escape", "tap _ReadTab", "wait TablaturePanel", "run 1", "key Space", "run 2");
        Assert.True(App.Stage.Live<TablaturePanel>()!.IsPlaying());

        Do("key Escape");
        Assert.False(App.Stage.Live<TablaturePanel>()!.IsPlaying());
    }

    [Fact]
    public void Escape_closes_what_lies_on_top()
    {
        Do("sign-in", "run 3", "tap PickCoinWidget", "wait Jar1", "run 1", "tap Jar1", "wait TestTill", "run 1");
        Do("key Escape", "gone TestTill", "wait GiftBagPanel", "run 1", "key Escape", "gone GiftBagPanel", "wait TopPanel");
    }

    [Fact]
    public void Words_and_sheet_keep_their_places_when_the_window_changes_its_shape()
    {
        Do("sign-in", SongWithWords, "window 1440 1080", "tap PlayToggle", "tap _Model", "run 2", "window 2520 1080", "run 0.1");
        Assert.True(App.Wait("lyricBg").WorldRect.Top < App.Wait("_ChordChart/_chart").WorldRect.Bottom);

        Do("tap PlayToggle", "tap _ReadTab", "wait TablaturePanel", "run 1", "window 1440 1080", "run 0.1");
        Assert.Equal(App.Stage.Root.Rect.Center.X, App.Wait("measure1").WorldRect.Center.X, 1f);
    }

    [Fact]
    public void A_song_with_guide_clips_can_be_left_while_the_server_is_away() => Do($"""
        sign-in
        {SongWithWords}
        expect [NET]Error
        server stop
        tap _BackBtn
        wait MessageBox 60
        tap _Button1
        wait StudyCoursePanel
        """);

    [Fact]
    public void A_learner_of_musicality_is_led_through_all_six_strings_of_the_tuner() => Do("""
        sign-in musicality
        allow
        wait MusicalityMapPanel
        run 2
        tap TunerButton
        wait TunerPanel
        run 1
        tap ShowNavigation
        run 2
        pluck 40 0 3
        pluck 45 0 3
        pluck 50 0 3
        pluck 55 0 3
        pluck 59 0 3
        gone "调音完成" 0
        pluck 64 0 3
        wait "调音完成"
        """);

    [Fact]
    public void Whoever_comes_to_musicality_from_the_ukulele_still_tunes_that() => Do("""
        sign-in ukulele
        include learner
        run 3
        tap AvatarWidget
        wait ProfilePanel
        run 1
        tap musicalityBtn
        run 4
        tap _BackButton
        wait MusicalityMapPanel
        run 2
        tap TunerButton
        wait "尤克里里调音"
        """);

    [Fact]
    public void Whoever_looks_around_finds_the_films_and_hints_beside_the_way()
    {
        Do("""
            sign-in
            include learner
            lesson 9 2
            wait "这首歌用拨片弹"
            map
            run 3
            tap StudyPlanPanel/BackButton
            run 2
            course 3
            wait SpoilerPanel
            tap spoilerVideo
            wait FullScreenVideo
            key Escape

            start
            wait TopPanel
            run 2
            tap Play
            wait SongBookMapPanel
            run 2
            tap 250,420
            wait VeskShowVideoPlayerPanel
            run 4
            """);
        var show = App.Wait("VeskShowVideoPlayerPanel").GetBelow<VideoPlayer>()!;
        Assert.True(show.IsPlaying);
        Do("tap playBtn", "run 0.5");
        Assert.False(show.IsPlaying);

        Do("""
            start
            wait TopPanel
            run 2
            tap AvatarWidget
            wait ProfilePanel
            run 2
            tap NoInstrument
            run 1
            tap Watch
            wait FullScreenVideo

            start
            wait TopPanel
            run 2
            tap BiscuitsCoinWidget
            tap "去换礼物"
            wait ExchangePanel
            run 2
            tap ExchangeInstructionsBtn
            wait "付完运费才会扣饼干"
            """);
    }

    [Theory]
    [InlineData("guitar", "GuitarStudyMap 17", "去学中级", "StudyMapPanel", "热身与律动")]
    [InlineData("keyboard", "KeyboardStudyMapPrimaryDegree 8", "去弹歌", "SongBookMapPanel", "今日推荐")]
    public void A_plan_that_is_done_leads_to_the_next_grade_or_to_the_songs(
        string instrument, string all, string button, string panel, string text) => Do($"""
        sign-in {instrument}
        include tour-done
        pass {all}
        start
        wait TopPanel
        run 3
        tap MyPlanButton
        wait StudyPlanPanel
        run 1
        tap "{button}"
        wait {panel}
        wait "{text}"
        """);

    [Fact]
    public void In_Taiwan_the_words_of_a_song_are_traditional()
    {
        Do("start --region TW", "sign-in", SongWithWords);
        Assert.Contains("鑼", App.Wait("lyricTextDown").Require<CachedText>().Value);
    }
}
