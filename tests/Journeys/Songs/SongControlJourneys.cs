/*
 * Checks what pausing, mode changes, detours to other panels and message boxes do to a song that
 * is already playing. The test framework builds a new object for each case, so the constructor has
 * a signed-in learner and a running song ready before a test body begins. The tests steer the app
 * with short scripts handed to Do, then compare Song, which holds the state of the panel, with
 * Engine, which holds the sounding position. ComeBack carries the checks for leaving a paused song
 * and returning to it.
 */
using Vesk.App.Learning;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

/// <summary>Pausing a song, and the buttons around the roll.</summary>
public sealed class SongControlJourneys : SongJourney
{
    /// <summary>
    /// SignIn has to come first because it also advances the learner to the second song. OpenSong
    /// returns once that song is in the Playing state, so the first tap on PlayToggle in a test
    /// pauses it.
    /// </summary>
    public SongControlJourneys()
    {
        SignIn();
        OpenSong();
        App.PlayAlong();
    }

    /// <summary>
    /// The rows show that the stored setting decides in practice mode alone. In performance mode a
    /// count down is due after 3 s even with the setting off, and is not due after 0.3 s even with
    /// it on.
    /// </summary>
    [Theory]
    [InlineData(ModelType.Performance, true, 0.3, false)]
    [InlineData(ModelType.Performance, true, 3, true)]
    [InlineData(ModelType.Performance, false, 3, true)]
    [InlineData(ModelType.Practice, true, 3, true)]
    [InlineData(ModelType.Practice, false, 3, false)]
    public void Play_goes_on_where_it_stopped_after_a_count_down_if_one_is_due(
        ModelType mode, bool isOn, double after, bool isDue)
    {
        StoredSettings.SetString("CountDown", $"{isOn}");
        // Switching the mode sets a paused song going again. One round of pause and switch
        // therefore leaves practice running, and a second round brings performance back, so that
        // the next tap on PlayToggle pauses in both cases.
        Do("tap PlayToggle", "tap _Model");
        if (mode == ModelType.Performance)
            Do("tap PlayToggle", "tap _Model");
        Do($"run {after}", "tap PlayToggle");
        var pausedAt = Engine.Position;
        // The position was read before this second of standing still, so the last assertion also
        // fails if the song creeps on while paused.
        Do("run 1", "tap PlayToggle");

        var digits = "";
        var start = App.Stage.Clock.Time;
        // The condition doubles as a sampler: it notes the digit on view at each check until the
        // engine plays.
        App.WaitUntil(() =>
        {
            var digit = Song.CountDown.IsShown ? Song.Node.Require<Text>("countDownText").Value : "";
            // A digit that stays on view is added once. With no count down on view the digit is
            // empty, and since any string ends with an empty one, nothing is added. A full count
            // thus gives "321".
            if (!digits.EndsWith(digit))
                digits += digit;
            return Engine.State == PlayState.Playing;
        }, "the song to go on");

        Assert.Equal(isDue ? "321" : "", digits);
        Assert.Equal(isDue ? 3 : 0, App.Stage.Clock.Time - start, 0.05);
        Assert.Equal(pausedAt, Engine.Position, 0.05);
    }

    [Fact]
    public void A_pause_abandons_the_count_down_and_a_minimised_window_only_interrupts_the_song()
    {
        // The second tap begins a count of 3 s and the third stops it after 2 s. The last 3 s
        // outlast the remaining second, so a count that was still alive would have started the
        // song by then.
        Do("run 2", "tap PlayToggle", "tap PlayToggle", "run 2", "tap PlayToggle", "run 3");
        Assert.Equal(E_States.Pause, Song.state);
        Assert.Equal(PlayState.Stopped, Engine.State);
        Assert.False(Song.CountDown.IsShown);

        Do("tap PlayToggle", "run 4");
        // Asking a playing song to play must change nothing, and pauseCount has to stay at 0.
        App.Act(Song.PlayAudio);
        Assert.Equal(E_States.Playing, Song.state);
        Assert.Equal(0, Song.pauseCount);

        // The stage is marked as paused around PauseAudio, which makes this an interruption by the
        // window. PlayAudio then has the engine playing at once, with no time given for a count
        // down.
        App.Stage.IsPaused = true;
        App.Act(Song.PauseAudio);
        App.Stage.IsPaused = false;
        Assert.Equal(PlayState.Stopped, Engine.State);
        App.Act(Song.PlayAudio);
        Assert.Equal(E_States.Playing, Song.state);
        Assert.Equal(PlayState.Playing, Engine.State);
    }

    [Fact]
    public void A_window_made_wider_is_filled_with_notes_though_the_song_stands_still()
    {
        // The song is paused before the window grows, so additional notes in the roll can't come
        // from its progress. The upper bound of 100 catches a roll that fills without end.
        Do("run 4", "tap PlayToggle");
        var shown = Song.tablatureVC.rollList.Count;
        Do("window 2520 1080", "run 0.1");
        Assert.InRange(Song.tablatureVC.rollList.Count, shown + 1, 100);
    }

    [Theory]
    [InlineData("tap _Tuner", "wait TunerPanel", "run 1", "tap BackButton")]
    [InlineData("tap _ReadTab", "wait TablaturePanel", "run 1", "tap Menu/Perform")]
    public void A_song_that_was_left_for_a_moment_is_found_as_it_was(params string[] detour)
    {
        // Half of the accuracy makes a miss certain to come, so that Loss is above 0 before the
        // detour. Afterwards the number of judged notes is unchanged while Loss is 0 again.
        App.PlayAlong(accuracy: 0.5);
        App.WaitUntil(() => Song.tablatureVC.Scores.Loss > 0, "a missed note");
        Do("tap PlayToggle");
        var judged = Song.tablatureVC.Scores.Count;
        var (stillJudged, mode) = ComeBack(detour, pass => (pass.tablatureVC.Scores.Count, pass.ModelType));
        Assert.Equal(judged, stillJudged);
        Assert.Equal(ModelType.Performance, mode);
        Assert.Equal(0, Song.tablatureVC.Scores.Loss);

        Assert.True(Engine.IsRecording);
        Assert.True(File.Exists(Song.recordPath));

        // In practice mode the drags move both ends of the loop and then the speed, so the values
        // compared below differ from those a freshly opened song would have.
        Do("tap _Model", "tap PlayToggle", "run 0.5", "drag 23,1040 500,1040 0.3", "drag 1897,1040 1200,1040 0.3");
        Do("drag 1750,205 1500,205 0.3", "tap PlayToggle", "run 3", "tap PlayToggle");
        // Tuples compare by value, so a single assertion covers mode, loop, speed and start time.
        var left = (Song.ModelType, Song.practiceProccessSliderC.Loop, Song.vriableSpeed, Song.startTimeForPracticeModel);
        Assert.Equal(left, ComeBack(detour, pass =>
            (pass.ModelType, pass.practiceProccessSliderC.Loop, pass.vriableSpeed, pass.startTimeForPracticeModel)));

        // Leaving through the back button is no detour: the song opens in performance mode again,
        // although it was left in practice mode.
        Do("tap _BackBtn", "wait StudyCoursePanel");
        OpenSong();
        Assert.Equal(ModelType.Performance, Song.ModelType);
    }

    /// <summary>
    /// The first row moves the start of the loop while paused, the second plays a pass to its end.
    /// Either way the old position no longer counts, and play must begin at
    /// startTimeForPracticeModel with no note judged.
    /// </summary>
    [Theory]
    [InlineData("tap PlayToggle", "run 0.5", "drag 24,1040 900,1040 0.5")]
    [InlineData("play 0.5", "run 0.3", "tap PlayToggle")]
    public void A_new_loop_and_a_pass_that_is_over_begin_at_their_start_after_a_detour(params string[] before)
    {
        Do("tap PlayToggle", "tap _Model", "run 1");
        Do(before);
        Do("run 0.6", "tap _ReadTab", "wait TablaturePanel", "run 1", "tap \"去练习\"");
        Do("wait PracticePanel", "wait _MenuBg", "tap PlayToggle");
        WaitForPlay();
        Assert.Equal(Song.startTimeForPracticeModel, Engine.Position, 0.1);
        Assert.Equal(0, Song.tablatureVC.Scores.Count);
    }

    [Theory]
    [InlineData("tap PlayToggle", "tap _Model", "run 1", "play 0.5", "run 0.5", "key Escape")]
    [InlineData("run 2", "microphone off", "run 2", "key Escape", "key Escape", "run 1", "microphone on")]
    public void Nothing_plays_behind_the_question_whether_to_quit(params string[] before)
    {
        Do(before);
        // Nine seconds outlast both a count down of 3 s and the pause before a practice pass
        // begins again, so a start that was still pending would show here.
        Do("run 9", "see \"要退出\"");
        Assert.Equal(PlayState.Stopped, Engine.State);
        Do("tap _Button0", "run 5");
        Assert.Equal(PlayState.Stopped, Engine.State);
    }

    [Theory]
    [InlineData("run 2")]
    [InlineData("run 2", "microphone off", "run 2")]
    [InlineData("tap PlayToggle", "tap _ReadTab", "wait TablaturePanel", "run 1", "tap PlayMenu/Play", "run 2")]
    public void Any_box_that_opens_over_a_song_or_its_sheet_pauses_it(params string[] before)
    {
        Do(before);
        App.Act(() => MessageBox.Tell("998190"));
        // The engine serves the song and its sheet alike, so one position covers all rows. It is
        // read once the box is open and may drift by 0.1 s at most.
        var place = Engine.Position;
        Do("microphone on", "run 5", "tap _Button1", "run 3");
        Assert.Equal(place, Engine.Position, 0.1);
    }

    [Fact]
    public void Without_a_speaker_the_learner_is_told_so_and_not_that_it_is_too_loud()
    {
        // The speaker is taken away before the song is opened anew, because the constructor has
        // already opened it with the room as it was.
        App.Room.SpeakerConnected = false;
        Do("tap _BackBtn", "run 1");
        OpenSong();
        Do("run 1", "see \"没有找到扬声器\"");
        Assert.False(App.Shows("MessageBox"));
    }

    [Fact]
    public void A_song_waits_until_the_learner_has_read_that_the_speaker_is_too_loud()
    {
        App.Room.SpeakerTooLoud = true;
        Do("tap _BackBtn", "run 1");
        // OpenSong would wait for the song to play, which the box prevents, so the lesson is
        // launched without waiting.
        App.LaunchLesson(0, SecondSong);
        Do("wait MessageBox", "run 3", "see \"声音有点大\"");
        Assert.InRange(Engine.Position, 0, 0.1);
        Do("tap \"知道了\"", "run 3");
        // Three seconds after the box is closed the position is near 3. A count down of 3 s would
        // have left it near 0.
        Assert.InRange(Engine.Position, 2, 4);
    }

    [Fact]
    public void The_switches_hold_only_while_practising_and_are_remembered()
    {
        Do("tap PlayToggle", "tap _Model", "tap PlayToggle");
        Assert.True(Engine.AccompanimentOn);
        Assert.False(Engine.MetronomeOn);
        Assert.False(Engine.IsRecording);

        // The switches are turned in practice mode, then performance mode is entered. There the
        // accompaniment sounds, the metronome is silent and the speed is 1, whatever was chosen
        // for practice.
        Do("tap _accompanyToggle", "tap _metronomeToggle", "see \"音名：关\"", "tap bg/_noteNameToggle", "tap _Model");
        Assert.True(Engine.AccompanimentOn);
        Assert.False(Engine.MetronomeOn);
        Assert.True(Engine.IsRecording);
        Assert.Equal(1, Engine.Speed);

        // A new start of the app shows that the choices were stored and not merely kept in memory.
        Do("start");
        OpenSong();
        Do("tap PlayToggle", "tap _Model");
        Assert.False(Engine.AccompanimentOn);
        Assert.True(Engine.MetronomeOn);
        Do("tap PlayToggle", "run 0.5", "see \"音名：开\"");
    }

    [Fact]
    public void Time_counts_while_somebody_plays_and_under_the_mode_in_which_it_was_spent()
    {
        // The 60 s of pause belong to no mode, which leaves 10 s of performance and 15 s of
        // practice.
        Do("run 10", "tap PlayToggle", "run 60", "tap _Model", "run 15", "tap _BackBtn", "run 1");
        // A trainer that is left open, until the window is closed.
        Do("lesson 13 1", "run 400", "start", "run 3");

        var times = App.Server.Backstage.ActiveTimes(App.WaitSignedIn().id);
        Assert.Equal(["Performance", "Practice", "Practice"], times.Select(time => time.Mode));
        // Of the 400 s in the idle trainer about 300 are counted. Zip stops at the shorter list,
        // so the comparison of modes above is what guarantees three entries.
        Assert.All(times.Zip([10, 15, 300]), each => Assert.Equal(each.Second, each.First.Seconds, 3.0));
        var practice = Logs("onePracticePracticeModeDuration", logs => logs.Exists(log => log.Has("repeat")));
        Assert.Equal("1", Assert.Single(practice)["repeat"].Text);
    }

    [Fact]
    public void The_heart_follows_the_server_and_help_offers_the_assistant()
    {
        Do("tap favoritePerformToggle", "wait favoritePerformTrueImg", "tap __helpBtn", "tap _cpwxIDBtn");
        Assert.True(((VeskPractice)App.Playground.GetLessonData()!).isFavorited);
        Assert.Equal(App.WaitSignedIn().wechat, IClipboard.Current.Text);
        Assert.Equal(E_States.Pause, Song.state);

        // The mark set in performance mode is expected in practice mode too, where it is removed
        // again.
        Do("tap closeBtn", "tap _Model", "wait favoritePracticeTrueImg",
            "tap favoritePracticeToggle", "gone favoritePracticeTrueImg");
        Assert.False(App.Shows("__helpBtn"));
    }

    [Fact]
    public void The_teaching_video_leaves_the_song_paused_and_the_panel_usable_even_if_it_cannot_be_fetched()
    {
        Do("run 3", "tap teach_video_perform", "wait FullScreenVideo", "run 1", "key Escape", "gone raycastMask");
        Assert.Equal(E_States.Pause, Song.state);
        Assert.Equal(0, Song.pauseCount);

        // The song must be paused 0.1 s after the tap, well before the failed fetch is reported.
        // After the box is closed, a restart has to work.
        Do("tap _Again", "run 3", "server stop", "tap teach_video_perform", "run 0.1");
        Assert.Equal(E_States.Pause, Song.state);
        Do("wait MessageBox 60", "tap _Button1", "server start", "tap _Again");
        Assert.Equal(E_States.Playing, Song.state);
    }

    /// <summary>
    /// Expects a song that the caller has paused, since the position may differ by only 0.02 s
    /// afterwards. Song is looked up again after the detour, so read gets the manager that is then
    /// on view and not one held from before.
    /// </summary>
    T ComeBack<T>(string[] detour, Func<PracticeManager, T> read)
    {
        var place = Engine.Position;
        Do(detour);
        Do("wait PracticePanel");
        App.WaitUntil(() =>
        {
            // Checked on every poll, so a description that flashes up for a moment while the song
            // returns also fails the test.
            Assert.False(App.Shows("_DescribeBG"));
            return App.Shows("_MenuBg");
        }, "the song");
        Assert.Equal(E_States.Pause, Song.state);
        Assert.Equal(PlayState.Stopped, Engine.State);
        Assert.Equal(place, Engine.Position, 0.02);
        return read(Song);
    }

    [Fact]
    public void The_hint_at_the_tuner_opens_the_menu_for_a_while_and_can_be_cut_short()
    {
        var calls = 0;
        App.Act(() => Song.playToggle.FailAnim(() => calls++));
        Do("run 1", "wait _Tuner/AnimMask 0", "run 5.5");
        Assert.Equal(1, calls);
        Assert.False(App.Shows("_MenuBg"));

        var hint = Song.playToggle.FailAnim(() => calls++);
        Do("run 3");
        // The hint is cut short after 3 s. The 4 s that follow take it past the time in which the
        // first one had finished, so an unchanged count proves that its callback was dropped.
        hint.Kill();
        App.Act(Song.playToggle.InterruptFailAnim);
        Do("run 4", "tap PlayToggle", "tap _Again");
        Assert.Equal(1, calls);
        Assert.Equal(E_States.Playing, Song.state);
    }
}
