/*
 * Checks the study map: how it opens, glides to the learner, is panned and zoomed, and how it
 * celebrates stations and levels that were reached. Reach sets the progress and restarts the app,
 * Enter also opens the map, and ReportLastLesson and FinishCourse make a course end as if it had
 * been played. The scenarios then use Do, App or Input, and read the panel's state, the open
 * stations and the map's position. Order matters: a celebration is earned before the map is
 * opened, and many scenarios put a restart, a grade switch or a stopped server in between. Station
 * indices start at zero, so a learner at station n normally has n + 1 open.
 */
using System.Numerics;
using Vesk.App.Learning;
using Vesk.App.Device;
using Vesk.App.Account;
using State = Vesk.App.Learning.StudyMapPanel.StudyMapPanelState;

namespace Vesk.Journeys;

public sealed class StudyMapJourneys : Journey
{
    /// <summary>
    /// Marked as done so that no guide lies over the map. Pushes are kept apart because the
    /// scenarios about the study plan need some of them still due.
    /// </summary>
    const string Guides = "flow1 studymap1 firstchangeintermediate";
    const string Pushes = "studyMapTeaching studyMapGift";

    StudyMapPanel Panel => App.Stage.Live<StudyMapPanel>()!;

    /// <summary>
    /// The first child of the panel is the current map. A grade switch puts another one there, so
    /// it is looked up at each use and must not be kept across a switch.
    /// </summary>
    Node Map => Panel.Node[0];

    int OpenStations => Map.GetAllBelow<StationView>().Count(station => station.IsOpen);

    [Fact]
    public void Whoever_has_bought_all_stations_still_begins_at_the_next_lesson()
    {
        Do("sign-in", "include learner", "done studyMapTeaching flow1", "advance 1", "run 1",
            "tap PickCoinWidget", "run 2", "tap GiftAndRecharge/Gift");
        Do("run 1", "include buy-course", "tap Study", "wait StudyMapPanel", "run 3");
        // Index 16 is the last of 17 stations. It is open by purchase, yet the learner's own place
        // stays at 1.
        Assert.True(App.Playground.GetCourseState(MapName.StudyMap, 16)!.isEnabled);
        Assert.Equal(1, App.Playground.CourseIndex);
        Assert.Equal("1", Map.GetAllBelow<StationView>().Single(station => station.here.Active).Node.Name);
    }

    [Fact]
    public void All_stations_are_open_to_who_comes_back_from_the_store_by_way_of_the_profile()
    {
        // The map is opened before the purchase, so its stations have been drawn closed; coming
        // back has to refresh them.
        Enter(Instrument.Guitar, course: 0);
        Do("tap AvatarWidget", "wait ProfilePanel", "run 3", "tap \"拨片币商店\"", "run 3",
            "tap GiftAndRecharge/Gift", "run 1", "include buy-course");
        Do("tap ProfilePanel/_BackButton", "wait StudyMapPanel", "run 2");
        Assert.Equal(17, OpenStations);
    }

    [Fact]
    public void The_map_is_panned_zoomed_and_switched_and_a_station_opens_its_course()
    {
        Enter(Instrument.Guitar, course: 1);
        Assert.Equal("GuitarStudyMap", Map.Name);
        Assert.Equal(2, OpenStations);

        // The station stays under the pointer all the way, and still the release is no tap.
        var start = Map.AnchoredPosition;
        App.Drag(PointOf("_Pivots/0"), PointOf("_Pivots/0") + new Vector2(-300, 100), 0.3);
        App.Run(1);
        // Pointer positions count downwards and map positions upwards, so +100 for the pointer is
        // -100 for the map.
        AssertNear(start + new Vector2(-300, -100), Map.AnchoredPosition);
        Assert.True(CanvasManager.instance.CheckTopPanel(VeskPanel.StudyMapPanel));

        // The spot of the map that lies at the stage's zero point. It must stay there during the
        // zoom, although the wheel turns at another place.
        var middle = Map.ToLocal(Vector2.Zero);
        Do("wheel 900,500 2");
        // Two notches of 1.1 each give 1.21, so the scale goes from 0.56 to about 0.678.
        Assert.Equal(0.56f * 1.21f, Map.Scale.X, 0.001f);
        AssertNear(middle, Map.ToLocal(Vector2.Zero));
        // Zoomed out as far as it will go and then pulled hard, the map is at its likeliest to
        // show an edge; a very wide window tries the same again.
        Do("wheel 900,500 -30", "drag 100,300 1800,900 0.3");
        AssertCoversScreen();
        Do("window 2560 400", "run 0.1");
        AssertCoversScreen();
        Do("window 1920 1080", "run 0.5", "wheel 900,500 30", "drag 1800,300 100,300 0.3", "run 0.5");

        var away = Map.AnchoredPosition;
        // The slow pair comes first, while the map is still away from the learner: it must change
        // nothing. The quick pair then brings station 1 to the middle.
        TapTwice(pause: 0.25);
        AssertNear(away, Map.AnchoredPosition);
        TapTwice(pause: 0.05);
        AssertNear(Vector2.Zero, Map["_Pivots/1"].Position);

        Do("tap IntermediateCourseBtn", "wait InterMediateGuitarStudyMap", "gone excessiveImageBg");
        Assert.Equal(MapName.GuitarIntermediateStudyMap, App.Playground.MapName);
        Assert.Equal(1, OpenStations);
        Do("tap PrimaryCourseBtn", "wait GuitarStudyMap", "gone excessiveImageBg",
            "wheel 900,500 -30", "drag 900,800 900,500 0.3");

        // With stations 0 and 1 open, the level button and station 2 show a preview, which a tap
        // beside it closes. Only then is the open station tried.
        Do("tap _LevelBtns/0", "wait LevelSpoilerPanel", "run 2", "tap 60,540", "wait StudyMapPanel");
        Do("tap _Pivots/2", "wait SpoilerPanel", "run 2", "tap 60,540", "wait StudyMapPanel");
        Do("tap _Pivots/1", "wait StudyCoursePanel");
        Assert.Equal(1, App.Playground.CourseIndex);
    }

    [Theory]
    [InlineData(Instrument.Guitar, 9)]
    [InlineData(Instrument.Ukulele, 5)]
    [InlineData(Instrument.Keyboard, 5)]
    public void The_map_opens_at_its_beginning_and_glides_to_the_learner_unless_it_is_touched(Instrument instrument, int course)
    {
        Reach(instrument, course);
        Do("map", "wait StudyMapPanel", "run 0.1");
        // After 0.1 seconds the first station is still in view; 1.5 seconds later the learner's
        // own has to be within 5 units of the middle.
        Assert.True(App.Stage.Root.Rect.Contains(Map["_Pivots/0"].Position));
        App.Run(1.5);
        Assert.InRange(Map[$"_Pivots/{course}"].Position.X, -5, 5);

        // The short drag falls into the glide. The map must then stay where the finger left it,
        // not travel on to the learner.
        Do("tap \"首页\"", "wait TopPanel", "run 2", "map", "wait StudyMapPanel", "run 0.2", "drag 900,500 880,500 0.1");
        var touched = Map.AnchoredPosition;
        App.Run(1);
        AssertNear(touched, Map.AnchoredPosition);
    }

    /// <summary>
    /// The second click comes 0.2 seconds after the first and lands on the map that has just
    /// opened. It moves by 4 and 3 pixels, which must not count as a pull; at the end of the glide
    /// the first station is out of sight.
    /// </summary>
    [Fact]
    public void A_double_click_that_opens_the_map_does_not_stop_its_glide()
    {
        Reach(Instrument.Guitar, course: 6);
        Do("drag 370,530 370,530 0.08", "run 0.2", "drag 370,530 374,533 0.08", "wait StudyMapPanel", "run 4", "gone \"初次见面\" 0");
    }

    /// <summary>
    /// The mouse waits 0.35 seconds, longer than the gap of the double click above, while the
    /// finger pulls without a pause. A pull of 1028 pixels to the right has to bring the first
    /// station back into view.
    /// </summary>
    [Theory]
    [InlineData("hand mouse", 0.35)]
    [InlineData("hand finger", 0)]
    public void Whoever_opens_the_map_and_at_once_pulls_it_moves_it(string hand, double pause)
    {
        Reach(Instrument.Guitar, course: 6);
        Do(hand, "drag 370,530 370,530 0.08", $"run {pause}", "drag 372,532 1400,540 0.4", "run 2", "see \"初次见面\"");
    }

    [Fact]
    public void A_pull_that_begins_and_ends_during_one_late_frame_moves_the_map()
    {
        Reach(Instrument.Guitar, course: 6);
        Do("drag 370,530 370,530 0.08", "run 0.2");
        // Press and release share one action, so no frame and no move lies between them. The map
        // has to take the 1028 pixels from the release itself.
        App.Act(() =>
        {
            Input.Current.Press(Input.Mouse, new Vector2(372, 548));
            Input.Current.Release(Input.Mouse, new Vector2(1400, 540));
        });
        Do("run 2", "see \"初次见面\"");
    }

    [Fact]
    public void A_finger_stops_the_glide_pans_and_leads_back_to_the_learner_by_two_taps()
    {
        Reach(Instrument.Guitar, course: 9);
        // From here on a finger acts in place of the mouse.
        App.Hand = 1;
        Do("map", "wait StudyMapPanel", "run 0.2", "tap 900,250");
        var touched = Map.AnchoredPosition;
        App.Run(1);
        // A tap without any movement is enough to end the glide.
        AssertNear(touched, Map.AnchoredPosition);

        Do("drag 1200,250 900,250 0.3", "run 0.5");
        AssertNear(touched - new Vector2(300, 0), Map.AnchoredPosition);
        TapTwice(pause: 0.05);
        AssertNear(Vector2.Zero, Map["_Pivots/9"].Position);
    }

    [Fact]
    public void A_pinch_zooms_and_opens_no_station_on_which_a_finger_lies()
    {
        Enter(Instrument.Keyboard, course: 0);
        var input = Input.Current;
        var place = App.Stage.Screen.ToPixels(Map["_Pivots/0"].Position);
        // Both fingers begin on one spot, where their distance is zero and gives no ratio. The
        // move to 200 pixels makes the first usable distance, and 300 is 1.5 times that.
        App.Act(() => input.Press(1, place));
        App.Act(() => input.Press(2, place));
        App.Act(() => input.Move(2, place + new Vector2(200, 0)));
        App.Act(() => input.Move(2, place + new Vector2(300, 0)));
        Assert.Equal(0.75f, Map.Scale.X, 0.001f);

        App.Act(() => input.Release(1, place));
        var rest = Map.AnchoredPosition;
        // The finger that is left travels 300 pixels back, and the map must not follow it: the
        // rest of a pinch is no pan.
        App.Act(() => input.Move(2, place));
        Assert.Equal(rest, Map.AnchoredPosition);
        // Released right over the station, where a plain tap would open the course. The tap at the
        // end shows that the pinch leaves no lasting block.
        App.Act(() => input.Release(2, App.Stage.Screen.ToPixels(Map["_Pivots/0"].Position)));
        App.Run(1);
        Assert.True(CanvasManager.instance.CheckTopPanel(VeskPanel.StudyMapPanel));
        Do("tap _Pivots/0", "wait StudyCoursePanel");
    }

    [Fact]
    public void The_map_stands_still_behind_a_question()
    {
        Enter(Instrument.Guitar, course: 1);
        var before = Map.AnchoredPosition;
        Do("key Escape", "drag 300,200 900,250 0.4", "tap \"取消\"", "run 1");
        // Compared exactly, without tolerance: a drag of 600 pixels over the question must not
        // reach the map at all.
        Assert.Equal(before, Map.AnchoredPosition);
    }

    /// <summary>
    /// The number is the first station of the second level: 4 for guitar, 2 for the others.
    /// Finishing the station before it earns both the level and the next station.
    /// </summary>
    [Theory]
    [InlineData(Instrument.Guitar, 4)]
    [InlineData(Instrument.Ukulele, 2)]
    [InlineData(Instrument.Keyboard, 2)]
    public void A_new_level_is_celebrated_and_then_its_station_opens(Instrument instrument, int course)
    {
        FinishCourse(instrument, course - 1);
        Do("map", "wait StudyMapPanel", "run 0.5");
        Assert.Equal(State.UnlockingLevel, Panel.state);
        // The level comes first and the station later. For guitar, stations 0 to 3 are open here,
        // which makes 4, and the fifth opens after the splash is closed.
        Assert.Equal(course, OpenStations);
        Assert.True(CanvasManager.instance.HasMask());

        Do("wait LevelSplash", "run 6");
        // The line to the new station is fully drawn by now, though the station itself is still
        // closed.
        Assert.Equal(1, Map.Require<Image>($"_Lines/{course}").Color.A);
        Assert.Equal(course, OpenStations);
        Assert.StartsWith(
            App.Playground.GetCourseData(MapName.StudyMap, course - 1)!.GetLessonData(0)!.chineseName,
            App.TextOf("StationNameText"));
        Do("tap 960,1000", "wait StudyMapPanel");
        // Waited for in this order, because a wait for Normal alone could be met before the unlock
        // has begun.
        App.WaitUntil(() => Panel.state == State.UnlockingCourse, "the station's unlock");
        App.WaitUntil(() => Panel.state == State.Normal, "the end of the unlock");

        Assert.Equal(course + 1, OpenStations);
        Assert.InRange(Map[$"_Pivots/{course}"].Position.Length(), 0, 5);
        Assert.True(App.Playground.GetCourseState(MapName.StudyMap, course)!.isEnabled);
        // What was celebrated has to be used up, both the list of new courses and the mark for the
        // level, or the next visit would celebrate it again.
        Assert.Empty(App.Playground.newEnabledCourses);
        Assert.False(UserManager.Instance!.me!.isReachedNewLevel);
        Assert.False(CanvasManager.instance.HasMask());
    }

    /// <summary>
    /// Ukulele stations run from 0 to 8 in this grade, so 7 is the last but one and must not bring
    /// the closing words.
    /// </summary>
    [Theory]
    [InlineData(7, false)]
    [InlineData(8, true)]
    public void A_finished_station_brings_biscuits_before_the_eyes_and_the_last_one_says_so(int course, bool isLast)
    {
        ReportLastLesson(Instrument.Ukulele, course);
        Do("run 1", "map", "wait StudyMapPanel", "wait \"+10\"");
        Assert.False(App.Shows("MessageBox"));

        Do("run 4");
        // The text is asked for only when the box is shown, since the case without a box has none
        // to read.
        Assert.Equal(isLast, App.Shows("MessageBox") && App.TextOf("MessageBox").StartsWith("初级都学完啦！"));
        // The number left by the animation is compared with the one after a restart, so what was
        // counted up on the screen must agree with what the account holds.
        var shown = App.TextOf("biscuitsCoinText");
        Do("start", "wait TopPanel", "run 3");
        Assert.Equal(shown, App.TextOf("biscuitsCoinText"));
    }

    [Fact]
    public void What_was_reached_before_the_app_was_closed_is_celebrated_once_at_the_next_visit_of_its_map()
    {
        FinishCourse(Instrument.Guitar, 3);
        Do("start", "wait TopPanel", "run 3");
        Switch("尤克里里");
        Do("map", "wait StudyMapPanel", "run 2");
        // The guitar's level is still due, but it must not be celebrated on the ukulele's map.
        Assert.Equal(State.Normal, Panel.state);
        Assert.Equal(1, OpenStations);

        Switch("吉他");
        Do("map", "wait LevelSplash", "wait \"+10\"", "see \"左手的四个颜色,热面包,小羊羔...\"", "run 3",
            "tap 960,1000", "wait StudyMapPanel", "run 5");
        Assert.Equal(State.Normal, Panel.state);
        Assert.Equal(5, OpenStations);

        // A further restart shows that the celebration was ticked off for good and not just for
        // the running app.
        Do("start", "wait TopPanel", "run 3", "map", "wait StudyMapPanel", "run 2");
        Assert.Equal(State.Normal, Panel.state);

        // Begins and ends on TopPanel, so that "map" can follow at once.
        void Switch(string instrument) => Do("tap AvatarWidget", "wait ProfilePanel", "run 3",
            $"tap \"{instrument}\"", "run 3", "tap ProfilePanel/_BackButton", "wait TopPanel", "run 2");
    }

    [Fact]
    public void A_level_is_still_celebrated_and_the_map_opened_when_the_next_visit_comes_one_station_later()
    {
        FinishCourse(Instrument.Guitar, 3);
        Do("start", "wait TopPanel", "run 3");
        // The short form reports on the running app without setting the progress anew, so the
        // level earned by course 3 is still waiting when course 4 ends.
        ReportLastLesson(4);
        Do("run 1", "map", "wait LevelSplash", "run 6", "tap 960,1000", "wait StudyMapPanel", "run 5");
        Assert.Equal(State.Normal, Panel.state);
        Assert.Equal(6, OpenStations);
    }

    [Fact]
    public void Nothing_is_celebrated_that_another_device_has_led_beyond()
    {
        FinishCourse(Instrument.Guitar, 3);
        // Progress jumps to station 9 after course 3 was finished here. The level of station 4 is
        // then long past, and stations 0 to 9 must be open with no celebration.
        Do("pass GuitarStudyMap 9", "start", "wait TopPanel", "run 3", "map", "wait StudyMapPanel", "run 1");
        Assert.Equal(State.Normal, Panel.state);
        Assert.Equal(10, OpenStations);
    }

    [Fact]
    public void A_new_level_names_the_last_lessons_also_to_who_has_bought_the_course_before_coming_to_the_map()
    {
        FinishCourse(Instrument.Guitar, 3);
        // The purchase opens the stations before the map has been seen, yet the splash must still
        // list the lessons that were just finished.
        Do("wait TopPanel", "run 1", "tap PickCoinWidget", "run 2", "tap GiftAndRecharge/Gift", "run 1", "include buy-course");
        Do("tap Study", "wait LevelSplash", "run 3", "see \"左手的四个颜色,热面包,小羊羔...\"");
    }

    [Fact]
    public void The_end_of_a_grade_is_told_after_the_app_was_closed_on_the_result()
    {
        ReportLastLesson(Instrument.Ukulele, 8);
        // The restart comes before the map is visited, so both the coins and the closing words
        // have to outlast it.
        Do("run 1", "start", "wait TopPanel", "run 3", "map", "wait \"+10\"", "wait \"初级都学完啦！\"");
    }

    [Fact]
    public void An_opened_course_is_celebrated_on_the_map_of_its_own_grade()
    {
        FinishCourse(Instrument.Ukulele, 0);
        // The grade is switched before the map opens. The other grade must keep its single open
        // station, and the new one appears once the learner returns to the primary map.
        Do("wait TopPanel", "run 1", "tap InterMediateBtn", "run 2", "map", "wait StudyMapPanel", "run 6");
        Assert.Equal(1, OpenStations);

        Do("tap PrimaryCourseBtnUkulele", "run 8");
        Assert.Equal(2, OpenStations);
    }

    [Fact]
    public void The_second_level_invites_a_learner_who_has_refused_notifications()
    {
        FinishCourse(Instrument.Guitar, 7);
        // The refusal has to come before the map is visited, as the invitation is meant for those
        // who have said no.
        App.Act(AndroidAgent.OpenMessagePush);
        App.Tap(Driver.Quoted("不允许"));
        Do("map", "wait LevelSplash", "run 6",
            "tap 960,1000", "wait OpenMessagePushPanel", "key Escape", "gone OpenMessagePushPanel");
        // The time is stored even though the invitation was closed by Escape; the song book reads
        // the same key.
        Assert.True(StoredSettings.HasKey("OpenMessagePushPanel_OpenTime"));
    }

    [Fact]
    public void A_level_that_cannot_be_shown_waits_for_the_next_visit_and_an_interrupted_one_frees_the_screen()
    {
        FinishCourse(Instrument.Guitar, 3);
        App.Expect("LoadingLevelImageFail");
        // Stands in for a level image that could not be loaded. The map must return to Normal with
        // station 4 still closed, which keeps the celebration for the next visit.
        ResourceManager.Instance.isLevelImageLoaded = false;
        Do("map", "wait StudyMapPanel", "run 4");
        Assert.Equal(State.Normal, Panel.state);
        Assert.Equal(4, OpenStations);

        ResourceManager.Instance.isLevelImageLoaded = true;
        App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.TopPanel));
        Do("run 2", "map", "wait StudyMapPanel", "run 0.5");
        Assert.Equal(State.UnlockingLevel, Panel.state);
        // Leaves in the midst of the celebration. A mask that stayed behind would keep the learner
        // from tapping anything.
        App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.TopPanel));
        App.Run(2);
        Assert.False(CanvasManager.instance.HasMask());
    }

    [Fact]
    public void What_a_late_reply_brings_goes_to_the_grade_that_has_earned_it()
    {
        Reach(Instrument.Guitar, course: 3, lesson: 4);
        App.SelectLesson(3, 4);
        ((ScoredState)App.Playground.GetLessonState()!).score = 0.9f;
        // Stopped before the lesson is finished, so that the report is held up until after the
        // grade has been switched. The reply then arrives while the wrong grade is current.
        Do("server stop");
        App.Act(App.Playground.FinishCurrentLesson);
        Do("run 1", "tap InterMediateBtn", "server start", "run 8", "map", "wait StudyMapPanel", "run 3");
        Assert.Equal(State.Normal, Panel.state);
        // The intermediate grade has earned nothing: one open station and level 0. The level shows
        // up only after the switch back.
        Assert.Equal(1, OpenStations);
        Assert.Equal(0, UserManager.Instance!.me!.MyLevel!.levelNum);

        Do("tap PrimaryCourseBtn", "wait LevelSplash 20", "wait \"旋律旅人\"", "run 5",
            "tap 960,1000", "wait StudyMapPanel", "run 6");
        Assert.Equal(State.Normal, Panel.state);
        Assert.Equal(5, OpenStations);
    }

    [Fact]
    public void A_grade_switch_that_fails_leaves_the_old_map_usable()
    {
        Enter(Instrument.Ukulele, course: 0);
        Do("server stop", "tap IntermediateCourseBtnUkulele", "wait excessiveImageBg", "gone excessiveImageBg 60");

        Assert.Equal(CourseGrade.Primary, GlobalData.CurrentCourseGrade);
        Assert.Equal(MapName.UkuleleStudyMap, App.Playground.MapName);
        // The button has to work again after the failure, or the learner could not try the switch
        // once more.
        Assert.True(Panel.Node.Require<Button>("IntermediateCourseBtnUkulele").Interactable);
    }

    [Fact]
    public void A_station_still_opens_its_course_after_the_way_to_another_world_has_failed()
    {
        Enter(Instrument.Guitar, course: 0);
        Do("server stop");
        // This load fails for want of a server. The study map is still on the screen and must
        // still answer for its own stations.
        App.Act(() => App.Playground.LoadMap(MapName.PlayMap));
        Do("wait MessageBox 60", "server start", "tap _Button1", "run 1",
            "tap _Pivots/0", "wait StudyCoursePanel", "see \"初次见面\"");
    }

    [Theory]
    [InlineData(Instrument.Guitar)]
    [InlineData(Instrument.Ukulele)]
    [InlineData(Instrument.Keyboard)]
    public void The_tour_shows_the_last_station_and_nothing_beyond_the_map(Instrument instrument)
    {
        Enter(instrument, course: 0);
        // A wide window with the map zoomed out leaves the least to spare at the edges.
        Do("window 2400 1000", "wheel 900,500 -30");
        App.Act(Map.Require<MapMoveController>().GuideMoveAni);
        var hasShownLast = false;
        // Eight seconds in steps of 0.1, because a gap or the last station may be in view for a
        // moment only; a single look at the end would miss both.
        for (var step = 0; step < 80; step++)
        {
            App.Run(0.1);
            AssertCoversScreen();
            hasShownLast |= App.Stage.Root.Rect.Contains(Map["_Pivots"].Children[^1].Position);
        }
        Assert.True(hasShownLast);
        // An animator left running could go on placing the map against the learner's hand.
        Assert.False(Map.Require<Animator>().Enabled);
    }

    [Fact]
    public void A_drifting_layer_comes_home_after_eight_seconds()
    {
        Enter(Instrument.Guitar, course: 0);
        Do("tap IntermediateCourseBtn", "wait InterMediateGuitarStudyMap");
        var layer = Map["moveBg/0"];
        var home = layer.AnchoredPosition;
        App.Act(layer.Require<BgImageMove>().StartMove);
        App.Run(4);
        // Halfway through the eight seconds the layer is 660 to the right and 120 up; after the
        // other half it has to be back within 60 units.
        Assert.InRange(Vector2.Distance(home + new Vector2(660, 120), layer.AnchoredPosition), 0, 20);
        App.Run(4);
        Assert.InRange(Vector2.Distance(home, layer.AnchoredPosition), 0, 60);
    }

    [Fact]
    public void The_study_plan_is_offered_once()
    {
        // studyMapTeaching is left out of what is done, so the plan is still due at the first
        // visit. At the second, the plain map has to be there at once, and the plan comes by its
        // button.
        Do("sign-in", $"done {Guides} studyMapGift", "start", "run 5", "map", "wait StudyPlanPanel", "run 1");
        Assert.Equal(State.InStudyPlanPanel, Panel.state);
        Do("start", "run 5", "map", "run 2", "wait StudyMapPanel 0", "tap MyPlanButton", "wait StudyPlanPanel");
    }

    [Fact]
    public void Closing_the_offered_plan_is_not_taken_for_a_wish_to_see_the_store()
    {
        Do("sign-in", $"done {Guides}", "start", "run 5");
        // Taken out by hand so that the gift is still due when the plan is closed; even then no
        // question about the store may follow.
        App.WaitSignedIn().navigationProgressList!.Remove("studyMapGift");
        Do("map", "wait StudyPlanPanel", "run 1", "tap StudyPlanPanel/BackButton", "run 2");
        Assert.False(App.Shows("MessageBox"));
    }

    static void AssertNear(Vector2 expected, Vector2 actual) => Assert.InRange(Vector2.Distance(expected, actual), 0, 1);

    /// <summary>
    /// The part of the map inside the screen must be as large as the screen. A gap of 5 units at
    /// one side makes it 5 narrower and fails, as just 1 is allowed.
    /// </summary>
    void AssertCoversScreen()
    {
        var screen = App.Stage.Root.Rect;
        AssertNear(screen.Size, Map.WorldRect.Intersect(screen).Size);
    }

    /// <summary>
    /// Turns a map position into a pointer position by flipping the vertical axis: (100, 50)
    /// becomes (1060, 450).
    /// </summary>
    Vector2 PointOf(string path) => new Vector2(960, 500) + Map[path].Position * new Vector2(1, -1);

    /// <summary>
    /// Taps a place away from the stations twice. For a quick pair the second tap slips by 2
    /// pixels, since a double tap need not hit the same pixel; the three seconds afterwards let a
    /// glide end.
    /// </summary>
    void TapTwice(double pause)
    {
        var meadow = new Vector2(1500, 250);
        App.Drag(meadow, meadow, 0);
        App.Run(pause);
        App.Drag(meadow, meadow + Vector2.UnitX * (pause < 0.2 ? 2 : 0), 0);
        App.Run(3);
    }

    /// <summary>
    /// Sets the progress first and restarts afterwards, so that the app comes up with it. Ends on
    /// TopPanel with the map unopened, which leaves the first opening to the scenario.
    /// </summary>
    void Reach(Instrument instrument, int course, int lesson = 0)
    {
        App.SignIn(instrument);
        Do($"done {Guides} {Pushes}", $"pass {MapName.StudyMap} {course} {lesson}", "start", "wait TopPanel", "run 3");
    }

    void Enter(Instrument instrument, int course)
    {
        Reach(instrument, course);
        Do("map", "wait StudyMapPanel", "run 1");
    }

    /// <summary>
    /// Returns once the next course has been noted as new. Opening the map before that could find
    /// nothing to celebrate.
    /// </summary>
    void FinishCourse(Instrument instrument, int course)
    {
        ReportLastLesson(instrument, course);
        App.WaitUntil(() => App.Playground.newEnabledCourses.Count > 0, "the next course");
    }

    void ReportLastLesson(Instrument instrument, int course)
    {
        Reach(instrument, course);
        ReportLastLesson(course);
    }

    /// <summary>Reports the last song of a course as passed, as the practice screen would.</summary>
    void ReportLastLesson(int course)
    {
        // The first lesson is selected just to make this the current course, whose lesson count is
        // read next: five lessons give 4 as the last index.
        App.SelectLesson(course, 0);
        var last = App.Playground.GetCourseData()!.GetLessonCount() - 1;
        Do($"pass {MapName.StudyMap} {course} {last}");
        // Selected again, now at the last lesson, because the score below is written to whichever
        // lesson is current. It has to be set before the lesson is finished.
        App.SelectLesson(course, last);
        ((ScoredState)App.Playground.GetLessonState()!).score = 0.9f;
        App.Act(App.Playground.FinishCurrentLesson);
    }
}
