/*
 * Follows the home screen and the progress of lessons, partly through taps and partly by calling
 * PlaygroundManager directly. Several journeys check twice: at once, for what the app decides by
 * itself, and again after App.Run, when the server's reply has come in. Finish ends the current
 * lesson with a chosen score, so a lesson must have been selected before it is called. Other
 * journeys cover failed loading, a change of instrument, previews, level celebrations and
 * campaigns.
 */
using Vesk.App.Learning;
using Vesk.App.Account;

namespace Vesk.Journeys;

/// <summary>The home screen, and what a finished lesson changes in the worlds behind it.</summary>
public sealed class HomeJourneys : Journey
{
    PlaygroundManager Playground => App.Playground;

    VeskUser Me => App.WaitSignedIn();

    [Fact]
    public void The_grade_chosen_at_home_leads_to_its_map_and_outlasts_a_restart()
    {
        Do("include home", "tap InterMediateBtn", "run 2",
            "stop", "start", "wait TopPanel", "run 2", "tap Study", "wait StudyMapPanel");

        // The choice is made before the restart and the map opened after it, so the grade must
        // have been stored.
        Assert.Equal(MapName.GuitarIntermediateStudyMap, Playground.MapName);
    }

    [Fact]
    public void An_entry_can_be_tapped_as_it_comes_in_and_the_mail_waits_for_the_next_visit()
    {
        Do("board", "tap visitor", "signed-in", "include tour-done", "stop", "start", "wait TopPanel");
        // After 0.4 the entries are still moving in, so the tap goes to a point on the screen.
        // Opening the map this early must also keep the mail from coming up over it.
        Do("run 0.4", "tap 370,540", "wait StudyMapPanel 1", "run 2");
        Assert.False(App.Shows("AnnouncementPanel"));

        Do("tap CD", "wait AnnouncementPanel");
    }

    [Fact]
    public void Home_can_be_used_again_after_a_map_failed_to_load()
    {
        // The server is stopped before the map is asked for. The message box has to be dismissed
        // and the server running again before the second try can succeed.
        Do("include home", "server stop", "tap Study", "wait MessageBox 120", "server start");
        Do("tap \"好的\"", "run 1", "tap Study", "wait StudyMapPanel", "run 2", "tap CD", "wait TopPanel");
    }

    [Fact]
    public void Another_instrument_brings_its_own_maps_and_menu()
    {
        Do("include home", "map", "wait StudyMapPanel");
        App.Act(() =>
        {
            // The selection only names the instrument; the switch that follows brings up its home
            // screen.
            InstrumentSwitcher.SelectInstrumentForLua("Keyboard", "");
            InstrumentSwitcher.SwitchInstrument(false);
        });
        Do("wait TopPanel", "run 2", "see \"Piano\"");

        Assert.False(App.Shows("TunerButton"));
        Do("tap Study", "wait StudyMapPanel");
        Assert.Equal(MapName.KeyboardStudyMap, Playground.GetMapData()!.mapName);
    }

    /// <summary>
    /// The two scores stand on either side of the pass mark: 0.599 leaves the next lesson closed
    /// and 0.6, the mark itself, opens it.
    /// </summary>
    [Theory]
    [InlineData(0.599f, false)]
    [InlineData(0.6f, true)]
    public void A_song_opens_the_next_lesson_from_the_pass_mark_on_here_and_on_the_server(float score, bool opens)
    {
        Do("include home", "advance 0 1");
        App.SelectLesson(0, 1);
        var state = Finish(score);

        // No time has passed since the lesson ended, so this is the app's own decision and not yet
        // the server's.
        Assert.Equal(opens, Playground.GetLessonState(MapName.StudyMap, 0, 2)!.isEnabled);
        Assert.Equal(opens, state.isGoToNextLesson);
        // The reply finds its lesson although the learner has moved on.
        Playground.SetCurrentLesson(MapName.StudyMap, 0, 3);
        App.Run(0.5);
        Assert.Equal(score, state.highestScore);
        Assert.Equal(1, state.practiceTimes);
        Assert.True(state.isUpdateHighestScore);
        Assert.Equal(0, ((PracticeState)Playground.GetLessonState()!).practiceTimes);

        // Selecting the lesson afterwards shows whether the opening holds there too, and for 0.599
        // whether it stays closed.
        App.SelectLesson(0, 2);
        Assert.Equal(opens, Playground.GetLessonState()!.isEnabled);
    }

    [Fact]
    public void The_search_lists_every_lesson_of_the_courses_it_is_given()
    {
        Do("include home", "map", "wait StudyMapPanel");
        var found = new List<MusicInfo>();
        // The courses are given as 1, 0 and the results are sorted before comparing, so no order
        // is promised. The list is filled later, hence the run before it is read.
        App.Act(() => Playground.SearchMusic([1, 0], found));
        App.Run(0.5);

        App.SelectLesson(0, 0);
        Assert.Equal([0, 1], found.Select(song => song.musicCourseOrder).Distinct().Order());
        // Course 0 was selected just above so that its own lesson count can be compared with the
        // number of hits: none missing, none twice.
        Assert.Equal(Playground.GetCourseData()!.GetLessonCount(), found.Count(song => song.musicCourseOrder == 0));
    }

    [Fact]
    public void A_video_counts_as_watched_once_the_player_has_it()
    {
        // The clip need not have been rendered: it is the hand-over that counts.
        Do("include home", "expect \"/video/\"", "lesson 0 0", "run 0.3");
        // At 0.3 the player does not have the clip yet, so opening the lesson alone must not count
        // as watching.
        Assert.False(Playground.GetLessonState(MapName.StudyMap, 0, 1)!.isEnabled);

        App.Run(1);
        App.SelectLesson(0, 1);

        Assert.True(Playground.GetLessonState()!.isEnabled);
    }

    [Fact]
    public void Each_kind_of_game_is_launched_with_its_own_data()
    {
        Do("include home", "allow", "latency 0", "lesson 13 1", "run 0.2");
        // The parameter handed to the game is looked at as text, which is enough to see that the
        // chords came along.
        Assert.Contains("chords", CanvasManager.instance.getParam()!.ToString());

        Do("lesson 13 3", "run 0.2");
        Assert.NotEqual(VeskPanel.NullPanel, Assert.IsType<VeskGame>(Playground.GetLessonData()).panel);
    }

    [Fact]
    public void A_late_course_list_goes_to_its_own_map_and_leads_nowhere()
    {
        Do("include home");
        var arrivals = new List<string>();
        App.Act(() =>
        {
            // The second request overtakes the first before either is answered. Both maps must
            // keep their data, but only the callback of the last one may run, or the learner would
            // be led to a map already left.
            Playground.ChangeCourseLoadMap(MapName.PracticeMap, () => arrivals.Add("practice"));
            Playground.ChangeCourseLoadMap(MapName.StudyMap, () => arrivals.Add("study"));
        });
        App.Run(0.5);

        Assert.Equal(["study"], arrivals);
        Assert.All([MapName.PracticeMap, MapName.StudyMap], name => Assert.Equal(name, Playground.GetMapData(name)!.mapName));
    }

    [Fact]
    public void A_locked_course_and_a_level_ahead_show_their_previews()
    {
        Do("include home", "map", "wait StudyMapPanel", "course 2", "wait SpoilerPanel", "run 3");
        App.See(Playground.GetCourseData()!.chineseName);
        Do("tap CloseButton", "wait StudyMapPanel");

        StoredSettings.SetInt(LevelSpoilerPanel.LevelKey, 2);
        Do("open LevelSpoilerPanel", "wait \"节奏玩家\"", "wait Description", "tap CloseButton");

        // Level 99 has no preview, so a message is shown and the panel goes away by itself.
        StoredSettings.SetInt(LevelSpoilerPanel.LevelKey, 99);
        App.Act(() => CanvasManager.instance.PushPanel(VeskPanel.LevelSpoilerPanel));
        Do("wait \"等级信息\"", "gone LevelSpoilerPanel");
    }

    [Fact]
    public void A_new_level_is_celebrated_and_its_biscuits_are_counted_once()
    {
        Do("include home", "advance 3");
        App.SelectLesson(3, 0);
        var last = Playground.GetCourseData()!.GetLessonCount() - 1;
        // The course is brought to its last lesson, so that finishing this one completes it and
        // raises the level.
        App.Advance(3, last);
        App.SelectLesson(3, last);
        var before = Me.BiscuitsCoin;
        var earned = 0;
        // The handler must be attached before Finish, or the reply could pass unheard. It adds up
        // the biscuits of all transactions in the reply.
        Playground.SendProgressEvent += reply => earned = reply.biscuitTransactions.Sum(transaction => transaction.amount);
        Finish(0.9f);

        Do("run 1", "map", "wait LevelSplash", "run 3.5", "see \"旋律旅人\"", "tap 960,400");
        Assert.True(App.Shows("levelSplash-1"));
        Do("run 2", "tap 960,400", "wait StudyMapPanel");

        // Without this check, a reply that brought no biscuits would let the last comparison
        // succeed emptily.
        Assert.NotEqual(0, earned);
        Assert.Equal(1, Me.MyLevel!.levelNum);
        Assert.Equal(before + earned, Me.BiscuitsCoin);
    }

    [Fact]
    public void Music_cells_count_up_under_a_mask_that_goes_with_the_widget()
    {
        Do("include sign-in-phone", "run 3");
        var canvas = App.Stage.Live<CanvasManager>()!;
        var ended = false;
        // The user's total is already the new one, 40, and the widget is told that 12 were gained.
        // It therefore starts at 40 - 12 = 28 and counts up to 40.
        Me.musicCell = 40;
        App.Act(() => LoadHelper.LoadGameObjectAndGetScript<MusicCellWidgetView>("Widget/MusicCellWidget", canvas.canvasRtf)
            .RefreshMusicCell(12, () => ended = true));

        Do("see \"+ 28\"", "run 2.5", "see \"+ 40\"");
        // Reaching 40 is not yet the end: mask and callback wait until the widget itself has gone.
        Assert.True(canvas.uiMask.IsActive());
        Assert.False(ended);
        Do("gone MusicCellWidget 2");
        Assert.False(canvas.uiMask.IsActive());
        Assert.True(ended);
    }

    [Fact]
    public void The_campaigns_ask_only_at_their_lessons_and_only_once()
    {
        Do("include home", "advance 2");
        var campaigns = App.Stage.Live<VeskApplication>()!.campaignManager;
        // Lesson 1 of the course must not meet the condition, while lesson 2 does. Once answered,
        // the same lesson no longer asks.
        App.SelectLesson(1, 1);
        Assert.False(campaigns.IsMeet_20180501Survey());

        App.SelectLesson(1, 2);
        App.Act(campaigns.Check_20180501Survey);
        Do("run 1", "tap Answer1", "gone Questionnaire");

        Assert.False(campaigns.IsMeet_20180501Survey());
    }

    /// <summary>
    /// Works on the current lesson, which must be one with a PracticeState, or the cast throws. The
    /// score has to be set before finishing. The state is returned so that the caller can follow it
    /// even after another lesson has become current.
    /// </summary>
    PracticeState Finish(float score)
    {
        var state = (PracticeState)Playground.GetLessonState()!;
        state.score = score;
        Playground.FinishCurrentLesson();
        return state;
    }
}
