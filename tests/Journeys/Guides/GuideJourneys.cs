/*
 * Checks the guides that lead a learner through the map, the tuner and the first songs: when each
 * appears, what it holds up, and whether it is remembered as done. Newcomer creates a learner
 * whose tour keys are already marked, so that a test can start at the guide it is about.
 * WaitAtFirstNote goes on to the point where the band waits for the first note, and
 * PlayWaitingNote releases it. A guide's memory is read through GuideManager, where pending means
 * not yet done.
 */
using System.Numerics;
using Vesk.App.Api;
using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

public sealed class GuideJourneys : Journey
{
    PracticeManager Song => App.Song;

    /// <summary>
    /// The number on the tip is the name of its one active child; Single throws if none or several
    /// are active.
    /// </summary>
    string Badge => App.Wait("GuidanceTip")["Number"].Find("Num")!.Children.Single(number => number.Active).Name;

    [Theory]
    [InlineData(Instrument.Guitar, "tunerGuideUkulele", true, "tunerGuideGuitar")]
    [InlineData(Instrument.Ukulele, "tuner1", false, "tunerGuideUkulele")]
    [InlineData(Instrument.Keyboard, "flow1", false, null)]
    public void A_step_is_done_for_one_instrument_or_by_its_old_key(
        Instrument instrument, string done, bool isPending, string? written)
    {
        App.SignIn(instrument, withGuides: true);
        App.WaitSignedIn().AddNavigationProgressToList(done);
        // The other instrument's key leaves the guitar's guide pending, while the old key tuner1
        // settles it for the ukulele.
        Assert.Equal(isPending, GuideManager.GetTuner());

        App.Act(GuideManager.SetTuner);
        // After a restart the keys checked below come from what was stored, not from the memory of
        // the first run.
        Do("run 1", "start", "signed-in");
        // Gives null if neither key was written, as for the keyboard, and throws if both were.
        Assert.Equal(
            written, new[] { "tunerGuideGuitar", "tunerGuideUkulele" }.SingleOrDefault(key => !GuideManager.IsPending(key)));
    }

    [Theory]
    [InlineData("guitar")]
    [InlineData("keyboard")]
    public void A_restart_repeats_only_the_part_of_the_tour_that_was_not_finished(string instrument)
    {
        Do($"newcomer {instrument}", "wait StudyMapPanel", "run 2", "start", "wait StudyMapPanel", "run 1");
        Assert.True(CanvasManager.instance.HasMask());
        // The first restart came back to the map because nothing was finished. Now the button has
        // been reached, so the restart leads to the top panel and the map shows the part that is
        // left.
        Do("wait GuideClickButton", "run 1", "start", "wait TopPanel", "run 2", "map", "wait GuideClickButton 3", "run 0.9");

        // A point 150 above the station's pivot, turned from centred coordinates with y upwards
        // into window coordinates with y downwards.
        var pick = App.Wait("_Pivots/0").ToWorld(new Vector2(0, 150));
        var point = new Vector2(960 + pick.X, 540 - pick.Y);
        // A drag that ends where it began is a press of 0.8 s and must still count as a tap.
        App.Drag(point, point, 0.8);
        App.Wait("StudyCoursePanel");
        Assert.False(GuideManager.IsPending("studymap1"));
    }

    /// <summary>
    /// The drag begins on the station and moves it 260 to the right. It must not open the course,
    /// and the tap at the end point does, which shows that the map went along.
    /// </summary>
    [Fact]
    public void The_map_can_be_dragged_by_the_station_that_the_tour_points_to() => Do(
        "newcomer", "wait StudyMapPanel", "wait GuideClickButton 30", "run 2",
        "drag 790,445 1050,430 0.5", "run 1", "wait StudyMapPanel 0",
        "tap 1050,430", "wait StudyCoursePanel");

    [Theory]
    [InlineData("guitar")]
    [InlineData("ukulele")]
    public void The_intermediate_course_has_its_own_first_song_and_hints(string instrument)
    {
        Newcomer(instrument, "tuner1 studyMapTeaching");
        Do("start", "wait TopPanel", "run 1");
        App.Act(() => GlobalData.CurrentCourseGrade = CourseGrade.Intermediate);
        // The server is told that the learner owns the map, so that the intermediate lesson can be
        // opened.
        App.Server.Backstage.Own(App.WaitSignedIn().id, MapName.StudyMap);
        Do("advance 0 1", "lesson 0 1", "tap ReadyButton", "wait \"先按好左手\"", "play 1", "wait ScorePanel", "gone GuideItem");
        Assert.False(GuideManager.GetPractice());
    }

    [Fact]
    public void The_scenery_of_the_intermediate_guitar_map_starts_from_its_last_layer()
    {
        Newcomer("guitar", "studyMapTeaching");
        Do("start", "wait TopPanel", "run 1");
        App.Act(() => GlobalData.CurrentCourseGrade = CourseGrade.Intermediate);
        App.OpenMap();
        var layers = App.Wait("StudyMapPanel")["moveBg"].GetAllBelow<BgImageMove>();
        // ConvertAll reads the positions at once, before the layers start to move, which gives
        // HasMoved something to compare with.
        var home = layers.ConvertAll(layer => layer.Node.AnchoredPosition);
        bool HasMoved(int index) => layers[index].Node.AnchoredPosition != home[index];

        // After 3 s the layer at index 7 has moved and the one at index 0 has not; that one
        // follows within 6 s more.
        App.Run(3);
        Assert.True(HasMoved(7));
        Assert.False(HasMoved(0));
        App.WaitUntil(() => HasMoved(0), "the first layer to move", 6);
    }

    [Fact]
    public void A_map_that_slides_in_takes_no_taps_until_it_stands()
    {
        Newcomer("guitar");
        Do("start", "wait TopPanel", "run 2");
        (float Y, float Seconds) slide = default;
        var guides = VeskApplication.instance.guideManager;
        // The guide is called with a callback in place of the map's slide, which records the
        // height and the duration it asks for.
        App.Act(() => guides.GuideItem.Maps.PracticeMapPanelGuide1((y, seconds) => slide = (y, seconds)));
        // The slide lasts 2.8 s: at 2.5 s the mask must still be up, and by 3 s the guide must be
        // gone.
        Do("run 2.5", "wait RaycastMask 0", "gone GuideItem 0.5");
        Assert.Equal((0, 2.8f), slide);
        Assert.False(GuideManager.IsPending("practicemap1"));
    }

    [Fact]
    public void A_note_that_takes_long_brings_hints_and_no_mask_outlasts_them()
    {
        WaitAtFirstNote();
        // The wrong string is heard, so the first hint asks about the string, not about the
        // microphone.
        Do("run 5", "pluck 59", "run 9", "see \"拨对弦了吗\"");
        Assert.True(CanvasManager.instance.HasMask());
        Do("run 15", "see \"遇到困难\"");
        // The right note has to clear the mask even though a hint is showing.
        PlayWaitingNote();
        Assert.False(CanvasManager.instance.HasMask());

        // The first hint came about 14 s into the wait. The second note waits 17 s and must bring
        // neither a hint's mask nor a wrong number.
        Do("wait GuidanceTip", "run 17");
        Assert.False(CanvasManager.instance.HasMask());
        Assert.Equal("2", Badge);
    }

    [Fact]
    public void Whoever_is_not_heard_is_told_only_that_and_not_led_to_the_tuner()
    {
        WaitAtFirstNote();
        // With nothing played the microphone is named, and 9 s later no further hint has covered
        // the screen.
        Do("run 15", "see \"麦克风什么也没听到\"", "run 2");
        Assert.False(App.Shows("_Tuner"));
        Do("run 7");
        Assert.False(CanvasManager.instance.HasMask());
        Assert.Equal("1", Badge);
    }

    [Fact]
    public void The_waiting_note_survives_a_pause_the_video_the_tuner_and_a_restart()
    {
        WaitAtFirstNote();
        var time = App.Room.Engine.Position;
        // Paused for 20 s, longer than a hint takes to come, and the state must still be Pause.
        Do("tap PlayToggle", "run 20");
        Assert.Equal(E_States.Pause, Song.state);
        // Each detour starts from the waiting note and must lead back to it. They run one after
        // another, so a state left behind by one would disturb the next.
        string[][] detours =
        [
            ["tap PlayToggle"],
            ["tap GuidanceTip/Video", "wait FullScreenVideo", "run 1", "key Escape"],
            // After an hour away.
            ["date +0.04", "tap GuidanceTip/Video", "wait FullScreenVideo", "run 1", "wait FullScreenVideo", "key Escape"],
            ["tap PlayToggle", "tap _Again"],
            ["tap PlayToggle", "tap _Tuner", "wait TunerPanel", "run 1", "tap BackButton", "wait _MenuBg", "tap PlayToggle"],
            ["start", "lesson 0 1", "tap ReadyButton"],
        ];
        foreach (var detour in detours)
        {
            Do(detour);
            App.Run(0.5);
            // Looked up anew and allowed to be null, since a restart takes the panel away for a
            // while.
            App.WaitUntil(() => App.Stage.Live<PracticeManager>()?.state == E_States.Empty, $"the wait after {detour[^1]}");
            // Two more seconds would carry the music away from the remembered position if the band
            // were not really waiting.
            App.Run(2);
            Assert.Equal(time, App.Room.Engine.Position, 0.05);
            Assert.Equal("1", Badge);
        }
        PlayWaitingNote();
    }

    [Theory]
    [InlineData(1)]
    [InlineData(0.5f)]
    public void The_band_waits_where_a_note_can_be_played_though_a_late_frame_has_passed_it(float speed)
    {
        WaitAtFirstNote();
        Song.AdjustSpeed(speed);
        PlayWaitingNote();
        var second = Song.Score!.notes.Where(note => !note.isResets).ElementAt(1);
        // The reference time runs at the song's speed, so 0.09 s of real time is 0.045 s of music
        // at half speed.
        App.WaitUntil(() => Song.GetReferenceTime() >= Song.Score.OnsetSeconds(second) - 0.09 * speed, "the second note");
        // A single frame of 0.25 s begins 0.09 s before the note and ends about 0.16 s after it.
        // The band must still stop where the note is accepted.
        App.Lag(0.25);
        Do("wait GuidanceTip", "run 1");
        App.Room.Player.Play(Timbre.Guitar, [second.Midi!.Value], 0.4);
        App.WaitUntil(() => Song.state == E_States.Playing, "the band to go on", 1);
    }

    [Fact]
    public void Leaving_ends_the_note_guide_and_its_button_brings_it_back()
    {
        WaitAtFirstNote();
        // On the second visit the guide is no longer pending; the _Guide button starts it all the
        // same.
        Do("tap _BackBtn", "wait StudyCoursePanel", "lesson 0 1", "tap ReadyButton", "run 1");
        Assert.False(GuideManager.GetPractice());
        Do("run 6", "tap _Guide", "wait GuidanceTip", "run 2");
        PlayWaitingNote();
    }

    [Theory]
    [InlineData("CN")]
    [InlineData("TW")]
    public void Without_an_instrument_the_first_song_is_heard_to_its_end_and_never_judged(string region)
    {
        Do($"start --region {region}");
        Newcomer("ukulele");
        Do("advance 0 1", "lesson 0 1", "tap NoGuitarButton/Face", "run 8");
        // In this region a panel comes first, and the song stays in Initializing until it is
        // closed.
        if (region == "CN")
        {
            Assert.Equal(E_States.Initializing, Song.state);
            App.Tap("_CloseButton");
        }
        App.Wait("NoInstrumentMapPanel", 140);
        Assert.Equal(region == "CN", App.Shows("TrainEar"));
        Do("tap BackButton", "wait StudyCoursePanel");
        // Listening to the end settles the guides of the tuner and the first song, but adds no
        // practice to the lesson.
        Assert.False(GuideManager.GetPractice());
        Assert.False(GuideManager.GetTunerNewMovie());
        Assert.Equal(0, ((PracticeState)App.Playground.GetLessonState()!).practiceTimes);
    }

    [Fact]
    public void A_learner_who_plays_nothing_is_asked_about_the_instrument()
    {
        WaitAtFirstNote("TW");
        // The app's own sounds reach the microphone here, and neither they nor the two plucks of
        // 0.1 s may pass for a learner who plays.
        App.Room.Leak = 0.3f;
        // The bird's bubble sounds much like that, and so does the reminder of its video button.
        Do("pluck 72 0 0.1", "run 29.6", "pluck 72 0 0.1", "wait _GiftMessage 35", "tap _ButtonRight");
        App.WaitUntil(() => Song.state == E_States.Playing, "the band to go on", 1);
        Do("wait NoInstrumentMapPanel 140");
    }

    [Fact]
    public void Whoever_is_heard_in_the_first_song_has_an_instrument_though_no_note_is_right()
    {
        WaitAtFirstNote("TW");
        // 25 strokes of 3 s make 75 s, longer than the roughly 65 s within which the silent
        // learner is asked. The strokes miss the awaited note, but they are heard.
        for (var stroke = 0; stroke < 25; stroke++)
            Do("pluck 40", "run 3");
        Assert.False(App.Shows("_GiftMessage"));
        PlayWaitingNote();
    }

    [Fact]
    public void Five_failures_lead_to_the_practice_mode_which_is_explained_once()
    {
        Newcomer("guitar", "practice1");
        Do("advance 0 3", "lesson 0 3");
        // Four failures are each followed by a repeat through _LeftButton, and none may bring the
        // guide. The fifth, below, does.
        for (var failures = 1; failures < 5; failures++)
        {
            Do("wait ScorePanel 120", "run 8");
            Assert.False(App.Shows("GuideClickButton"));
            App.Tap("_LeftButton");
            App.Gone("ScorePanel");
        }
        Do("wait ScorePanel 120", "wait GuideClickButton", "tap GuideClickButton", "wait \"觉得太快\"", "run 1");
        // The switch has been made and the song is held while the practice mode is explained.
        Assert.Equal(ModelType.Practice, Song.ModelType);
        Assert.False(Song.playToggle.IsOn);

        // Dragging the slider 70 to the left brings the next hint and also lowers the speed below
        // 0.8. The song starts again once the guide is gone.
        Do("drag 1760,204 1690,204 0.3", "wait \"两个标记\"", "tap 900,600", "gone GuideItem");
        Assert.True(Song.playToggle.IsOn);
        Assert.False(GuideManager.IsPending("practicemode1"));
        Assert.True(Song.vriableSpeed < 0.8f);
    }

    [Fact]
    public void Where_the_result_offers_a_remedy_nothing_points_to_the_practice_mode()
    {
        Newcomer("guitar", "practice1");
        Do("advance 0 3", "lesson 0 3", "wait PracticePanel");
        // Sets the stored count of this learner and song to four, so that the next failure is the
        // fifth without playing the others.
        App.Act(() => StoredSettings.SetInt($"{ServerInterface.getUserId()}{Song.practice!.chineseName}FailedNum", 4));
        Do("play 1 250", "wait ScorePanel 60", "run 8", "see \"延迟检测\"");
        Assert.False(App.Shows("GuideClickButton"));
    }

    [Fact]
    public void A_technique_s_picture_holds_the_song_and_only_a_guide_s_lets_it_go_on()
    {
        Newcomer("guitar");
        Do("advance 3 1", "lesson 3 1", "tap _startBtn", "wait HandColor", "run 3");
        // The picture came up as part of a guide, which pauses the song, is noted as done and
        // starts the song again when closed.
        Assert.Equal(E_States.Pause, Song.state);
        Assert.False(GuideManager.IsPending("practice2"));
        Do("tap 200,900", "gone HandHintPanel");
        Assert.True(Song.playToggle.IsOn);
        // The same picture opened by its button leaves the song paused after closing.
        Do("tap _Perfrom_hand", "wait HandColor", "tap 200,900", "gone HandHintPanel");
        Assert.False(Song.playToggle.IsOn);
    }

    [Fact]
    public void The_video_button_comes_and_goes_with_its_stretch_and_a_failed_request_frees_the_screen()
    {
        Do("sign-in ukulele", "include learner", "advance 1 1", "lesson 1 1", "play-along", "tap PlayToggle", "tap _Model");
        Do("wait _videoInstructionButton 60", "run 1",
            "tap _videoInstructionButton", "wait FullScreenVideo", "run 1", "key Escape", "run 1");
        // Coming back from the video leaves the song paused, and the first viewing completes the
        // button's guide.
        Assert.False(Song.playToggle.IsOn);
        Assert.False(GuideManager.IsPending("lessonVideoUkulele"));

        // With the server stopped the request for the video fails. The controls are blocked during
        // the request and must answer again after the message.
        Do("expect [NET]Error", "server stop", "tap _videoInstructionButton", "wait MessageBox");
        Assert.True(Song.playToggle.canvasGroup.Interactable);
    }

    [Fact]
    public void The_walk_through_the_strings_can_be_repeated_and_manual_tuning_is_shown_once()
    {
        Newcomer("ukulele", "tuner1");
        Do("start", "wait AnnouncementPanel", "run 1", "tap Close", "run 1", "tap TunerButton", "wait TunerPanel", "run 1");
        Do("tap Switch", "wait Uhand", "tap Peg1", "gone GuideItem");
        Assert.False(GuideManager.IsPending("manuaTuning"));

        // Two strings are tuned before the walk is started again. It has to begin from the first,
        // so those two are plucked once more along with the others.
        Do("tap ShowNavigation", "run 2", "pluck 67 0 3", "pluck 60 0 3", "tap ShowNavigation", "run 2", "see \"先弹亮起的\"");
        Do("pluck 67 0 3", "pluck 60 0 3", "pluck 64 0 3", "pluck 69 0 3", "see \"调音完成\"", "tap BackButton", "wait TopPanel");
    }

    [Fact]
    public void Whoever_leaves_the_first_tuning_for_the_automatic_mode_and_repeats_it_still_gets_to_the_first_song()
    {
        Newcomer("ukulele");
        // The tuner was opened from the lesson. Neither the pluck that fits no string nor the
        // change of mode may lose the way back to it.
        Do("advance 0 1", "lesson 0 1", "tap TunerButton/Face", "wait TunerPanel", "run 3",
            "pluck 55 0 2", "tap Switch", "run 2");
        Do("tap ShowNavigation", "run 2",
            "pluck 67 0 3", "pluck 60 0 3", "pluck 64 0 3", "pluck 69 0 3", "tap TunerFinish/Button", "wait PracticePanel");
    }

    [Fact]
    public void The_dialog_box_slides_in_and_prompts_later()
    {
        // The prefab is shown alone, so no guide or user takes part in its timing.
        Do("start --bare", "show base/prefabs/ui/guide/dialogbox");
        var box = App.Stage.Live<DialogBox>()!;
        App.Act(() => box.ShowGuideMapBox("line", "prompt"));
        App.Run(1);
        Assert.Equal(0, box.halfDarkRect.Y);
        // After 1 s the box stands and shows its line; the prompt follows within another 0.3 s.
        Assert.True(App.Shows("\"line\""));
        Assert.False(App.Shows("\"prompt\""));
        Do("run 0.3", "see \"prompt\"");
        App.Act(box.Hide);
        App.Run(1);
        // Hidden means moved down by exactly its own height.
        Assert.Equal(-box.halfDarkRect.Height, box.halfDarkRect.Y);
    }

    /// <summary>
    /// Marks the tour as done, plus the keys in done, which are separated by spaces. A guide that a
    /// test wants to see must not be among them.
    /// </summary>
    void Newcomer(string instrument, string done = "") =>
        Do($"newcomer {instrument}", "include learner", $"done flow1 studymap1 {done}");

    /// <summary>
    /// Skips the tuner, then waits until the tip for the first note is there. The half second lets
    /// the band settle before a test reads its position.
    /// </summary>
    void WaitAtFirstNote(string region = "CN")
    {
        Do($"start --region {region}");
        Newcomer("guitar");
        Do("advance 0 1", "lesson 0 1");
        Do("tap TunerButton/Face", "wait TunerPanel", "run 1", "tap SkipTuner", "wait GuidanceTip", "run 0.5");
    }

    void PlayWaitingNote()
    {
        // Plays whichever note the guide is waiting for, so it serves later notes too. The timbre
        // is the guitar's, which suits the learner of WaitAtFirstNote.
        App.Room.Player.Play(Timbre.Guitar, [Song.Guides.FirstNote!.Midi!.Value], 0.4);
        App.WaitUntil(() => Song.state == E_States.Playing, "the band to go on", 1);
    }
}
