/*
 * Plays songs well, badly, late or not at all and checks what the score panel then says, where its
 * buttons lead and what is kept while the server is away. Some tests play a whole lesson through
 * the driver. Others pause a song and push the panel with made-up scores through Show, which lets
 * them try many results quickly. Both ways end in WaitForButtons, because the panel's texts and
 * buttons are read once its share button can be pressed. Figure and TextOf read from whichever
 * panel Result finds at that moment.
 */
using Vesk.App.Learning;
using Vesk.App.Account;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

public sealed class ResultJourneys : SongJourney
{
    /// <summary>
    /// Looked up afresh at each use, since a panel is popped and another pushed within one test. It
    /// is null until a score panel is live, so wait for the panel or push it first.
    /// </summary>
    ScorePanel Result => App.Stage.Live<ScorePanel>()!;

    [Fact]
    public void A_learner_fails_tries_again_passes_and_keeps_the_song()
    {
        LetAnotherPlayFirst();
        SignIn();
        OpenSong();
        // Accuracy 0 leaves the microphone with nothing to hear, and the advice names that rather
        // than wrong notes.
        App.Play(accuracy: 0);
        WaitForButtons();
        Assert.Equal("去练习", TextOf("_RightButtonText"));
        App.See("麦克风什么也没听到");

        App.Tap("_LeftButton");
        WaitForPlay();
        App.Play();
        WaitForButtons();
        LeaveShareCard();
        Assert.Equal(["100", "100", "100", "100"], new[] { "_Score", "_Pitch", "_Rhythm", "_HighestScore" }.Select(Figure));
        Assert.False(App.Shows("Reason"));
        Assert.Contains("超过了 50% 的", TextOf("_FinishText"));

        Do("tap FavoriteToggle", "wait imageTrue");
        Assert.True(Song.practice!.isFavorited);
        App.Tap("_RightButton");
        Assert.Equal(VeskPanel.StudyCoursePanel, CanvasManager.instance.ReturnTopPanel()!.panelTag);
    }

    [Fact]
    public void The_music_cells_of_a_song_are_counted_beside_its_score()
    {
        Do("start", "guides off", "include sign-in-phone", "include learner", "run 2", "lesson 0 1", "play");
        Do("wait \"+ 100\"", "gone MusicCellWidget");
        Assert.Equal(100, UserManager.Instance!.me!.musicCell);
        // The 100 cells are in the balance by now, so the pending change must be back at 0 or they
        // could be counted again.
        Assert.Equal(0, UserManager.Instance.me.musicCellChange);
    }

    [Fact]
    public void The_biscuits_leave_the_result_once_they_are_counted_even_below_the_ranking()
    {
        Do("sign-in", "include learner", "include tour-done", "advance 1 1",
            "lesson 1 1", "play", "wait biscuitsCoinText", "run 0.5");
        // The ranking covers the result for three seconds, and the biscuits have to finish beneath
        // it.
        Do("tap _RankButton", "wait LeaderboardPanel", "run 3", "tap LeaderboardPanel/BackButton", "wait ScorePanel", "run 1");
        Assert.False(App.Shows("biscuitsCoinText"));
    }

    [Fact]
    public void A_learner_whose_strings_are_flat_is_told_so_at_a_pause_and_led_to_the_tuner_when_the_run_breaks_off()
    {
        SignIn();
        OpenSong();
        Do("detune -45", "play-along", "run 12", "tap PlayToggle", "see \"整把琴偏低了\"", "tap PlayToggle");
        App.Play(accuracy: 0);
        WaitForButtons();
        App.See("整把琴偏低了，先调音");
        // GuideHint belongs to the way from the result. When the same tuner is opened by hand with
        // _Tuner, HintRTF appears and GuideHint must be absent at once.
        Do("tap _RightButton", "wait TunerPanel", "wait GuideHint", "tap BackButton", "wait PracticePanel");
        Do("run 3", "tap _Tuner", "wait TunerPanel", "wait HintRTF", "gone GuideHint 0");
    }

    [Theory]
    [InlineData(Instrument.Guitar, 250, "音基本没弹错，只是都慢了一点，所以扣了分")]
    [InlineData(Instrument.Ukulele, -250, "音基本没弹错，只是都快了一点，所以扣了分")]
    [InlineData(Instrument.Keyboard, 250, "音基本没弹错，只是都慢了一点，所以扣了分")]
    public void Whoever_plays_the_right_notes_at_the_wrong_time_is_told_so_and_led_to_the_delay_check(
        Instrument instrument, int late, string reason)
    {
        Do($"sign-in {instrument}", "include learner", "include tour-done", "advance 0 3", "lesson 0 3");
        // The keyboard lesson stops at a choice of modes first, and this test needs the
        // performance.
        if (instrument == Instrument.Keyboard)
            Do("wait Count", "tap Modes/Performance");
        App.Play(1, late);
        WaitForButtons();
        Assert.Equal(reason, TextOf("Reason"));
        Assert.Equal("0", Figure("_Score"));
        // Second leaves the delay check without measuring. The song must then be loaded again,
        // which the engine's duration shows.
        Do("tap _RightButton", "wait LatencyMeasurePanel", "tap Second", "gone LatencyMeasurePanel", "run 5");
        Assert.True(App.Room.Engine.Duration > 0);
        Assert.Equal(0, App.Room.Engine.RoundTrip); // Not measured anew, it stays what it was.
    }

    /// <summary>
    /// At 170 ms late the learner still passes, but with one star, and reads the reason beside the
    /// button for going on. At 120 ms early the three stars stand and there is nothing to explain.
    /// </summary>
    [Theory]
    [InlineData(170, 1, "音基本没弹错，只是都慢了一点，所以扣了分")]
    [InlineData(-120, 3, "")]
    public void Whoever_passes_with_the_right_notes_at_the_wrong_time_reads_what_has_cost_a_star(
        int late, int stars, string reason)
    {
        Do("sign-in", "include learner", "include tour-done", "advance 0 1", "lesson 0 1");
        App.Play(1, late);
        WaitForButtons();
        LeaveShareCard();
        Assert.Equal(stars, ScoreRules.ScoreToStarLevel(LessonState.score));
        Assert.Equal(reason, TextOf("Reason"));
        Assert.Equal("继续", TextOf("_RightButtonText"));
    }

    [Fact]
    public void Whoever_still_plays_late_after_a_measurement_is_led_to_practising()
    {
        SignIn();
        // The first late run offers the delay check, and the learner goes through it and turns the
        // value up by hand.
        Do("leak 0.3", "lesson 0 3", "play 1 250", "wait ScorePanel", "run 5",
            "tap \"延迟检测\"", "tap \"开始检测\"", "wait \"检测完成\"", "tap \"调大\"", "tap \"完成\"");
        // Same lateness as before, but with a measurement made the button now offers practice
        // instead of another check.
        Do("play 1 250", "wait ScorePanel", "run 5", "see \"只是都慢了一点\"", "tap \"去练习\"", "gone ScorePanel");
    }

    [Theory]
    [InlineData(Instrument.Guitar)]
    [InlineData(Instrument.Ukulele)]
    [InlineData(Instrument.Keyboard)]
    public void Late_and_uneven_playing_wins_much_the_same_on_every_instrument(Instrument instrument)
    {
        Do($"sign-in {instrument}", "include learner", "include tour-done", "advance 0 3", "lesson 0 3");
        if (instrument == Instrument.Keyboard)
            Do("wait Count", "tap Modes/Performance");
        App.Play(accuracy: 1, lateMs: 80, spreadMs: 35);
        WaitForButtons();
        // The upper bound matters too: 80 ms of lateness with a spread of 35 must cost something,
        // though little, whatever the instrument.
        Assert.InRange(int.Parse(Figure("_Score")), 85, 98);
    }

    [Fact]
    public void Wrong_notes_are_called_so_and_a_silent_microphone_is_named_at_the_pause()
    {
        SignIn();
        OpenSong();
        App.WaitUntil(() => Engine.HearsNothing, "the engine to miss the learner");
        Do("tap PlayToggle", "see \"麦克风什么也没听到\"", "tap _Again");
        // A null Midi fails this comparison as well as 0 does, so Value below has a number to
        // give.
        var notes = Song.Score!.notes.Where(note => note.Midi > 0);
        // The notes come on time but at the wrong pitch: 60 is played as 62 at an even index and
        // as 57 at an odd one. Timing therefore cannot be the reason shown.
        App.Room.PlayAlong(Timbre.Guitar, notes.Select((note, index) =>
            new ScoreNote(Song.Score.OnsetSeconds(note), [note.Midi!.Value + (index % 2 == 0 ? 2 : -3)], 0.4)));
        WaitForButtons();
        App.See("没弹对或没跟上拍子的音太多");
    }

    [Fact]
    public void A_result_outlives_a_server_that_is_away_and_the_app_itself()
    {
        Do("sign-in", "include learner", "include tour-done", "advance 0 1", "lesson 0 1", "play-along", "run 8");
        Do("server stop", "wait ScorePanel 200");
        WaitForButtons();
        Assert.False(MessageBox.Instance.IsShow);
        Do("tap _RightButton", "wait StudyCoursePanel", "wait \"右手怎么拨\"");
        Assert.Equal(1, LessonState.highestScore);
        // The next lesson opens from the result held on the device, as the server has been away
        // since before the song ended.
        Assert.True(App.Playground.GetCourseState()!.GetLessonState(2)!.isEnabled);

        // The app is closed before the server returns, so the score of 100 has to come from what
        // the device kept across the restart.
        Do("stop", "server start", "start", "run 10", "course 0", "wait \"3/4\"", "wheel 960,500 1", "wait \"100\"");
    }

    [Fact]
    public void Whoever_goes_on_while_the_server_is_away_is_let_into_the_next_station_once_it_is_back()
    {
        Do("sign-in", "include learner", "include tour-done", "advance 0 3", "lesson 0 3", "play-along", "run 8",
            "server stop", "wait ScorePanel 200");
        WaitForButtons();
        // Going back without the server ends in a message box, which must close by itself within
        // 10 seconds of the server's return. The next station can then be entered.
        Do("tap _RightButton", "wait StudyCoursePanel", "wait \"100\" 5", "run 25", "tap BackButton", "wait MessageBox 60");
        Do("server start", "gone MessageBox 10", "run 12", "tap \"低音的脚步\"", "wait StudyCoursePanel");
    }

    /// <summary>
    /// In the first row the server goes away during the failed run. In the second it is gone from
    /// the first run on and returns once the failure is on show, so news of the earlier pass
    /// arrives late and must not bring up the card.
    /// </summary>
    [Theory]
    [InlineData("", "server stop", "")]
    [InlineData("server stop", "", "server start")]
    public void A_failure_after_the_song_that_has_finished_a_day_is_no_card_for_friends(string first, string then, string last)
    {
        Do("sign-in", "include learner", "include tour-done", "advance 4 1", "lesson 4 1", "play-along 0.95", "run 5",
            first, "wait ScorePanel 100");
        Do("run 14");
        // The pass earns its card here, and it has to be closed before the song can be tried
        // again.
        LeaveShareCard();
        Do("tap \"再来一次\"", "run 1", "play-along 0.3", "run 4", then, "wait ScorePanel 200", "run 1", last, "run 14");
        Assert.False(App.Shows("SharePanel"));
    }

    [Fact]
    public void Figures_and_buttons_follow_the_score_and_the_kind_of_lesson()
    {
        (float Score, CourseType Course, LessonType Lesson, string Shown)[] cases =
        [
            (0.6f, CourseType.Performance, LessonType.Practice, "60 #FF5552FF 61 62 63 再来一次 继续 back"),
            (0.595f, CourseType.Performance, LessonType.Practice, "59 #1D2452FF 60 61 62 再来一次 去练习 back"),
            (0.855f, CourseType.PlayIsland, LessonType.Practice, "85 #FF5552FF 86 87 88 再来一次 完成 back"),
            (0.7f, CourseType.Theory, LessonType.Game, "70 #FF5552FF 再来一次 继续"),
            (0.2f, CourseType.Theory, LessonType.Game, "20 #1D2452FF 先离开 再来一次"),
        ];
        OpenPausedSong();
        // Figures are cut and not rounded: 0.595 shows 59 and counts as failed, with the other
        // colour and the button for practice, while 0.6 passes. In a theory game the other rings
        // and the back button are gone, and a failure puts the retry on the right.
        foreach (var (score, course, lesson, shown) in cases)
        {
            Show(score, course, lesson);
            var color = Result.Node["_Score"].Require<Text>("Value").Color;
            var back = Result.Node.Require<Button>("_BackButton").Interactable ? " back" : "";
            // Rings that a kind of lesson hides are left out, which is why the theory rows hold a
            // single figure.
            var others = new[] { "_Pitch", "_Rhythm", "_HighestScore" }.Where(ring => Result.Node[ring].Active).Select(Figure);
            string[] words = [Figure("_Score"), $"{color}", .. others, TextOf("_LeftButtonText"), TextOf("_RightButtonText")];
            Assert.Equal(shown, string.Join(' ', words) + back);

            // No report was sent, so the panel has had to find its own words.
            Assert.NotEmpty(TextOf("_FinishText"));
            Result.PopMe();
        }
    }

    [Fact]
    public void The_fifth_failure_in_a_row_starts_the_count_again_and_so_does_a_pass()
    {
        OpenPausedSong();
        var counts = new List<(int, bool)>();
        // Two failures are broken by a pass at 0.7, then six follow: the fifth of them gives (0,
        // true) and the sixth starts again at 1.
        foreach (var score in new[] { 0, 0, 0.7f, 0, 0, 0, 0, 0, 0 })
        {
            Show(score);
            // The check comes before the count is read, so the tuple holds the count as the check
            // leaves it, 0 and not 5.
            var isMax = Result.CheckIsMaxContinuousFailed();
            counts.Add((Result.continuousFailedNum, isMax));
            Result.PopMe();
        }
        Assert.Equal(
            [(1, false), (2, false), (0, false), (1, false), (2, false), (3, false), (4, false), (0, true), (1, false)], counts);
    }

    [Fact]
    public void A_message_is_cut_to_length_and_can_be_sent_again_after_a_failure_or_a_refusal()
    {
        OpenPausedSong();
        Show(0.9f);
        var board = Result.messageBoard;
        (string Typed, string Kept)[] cases =
        [
            (new('琴', 25), new('琴', 10)), (new('a', 21), new('a', 20)), (new string('琴', 9) + "🎸", new('琴', 9)),
        ];
        // Room is for 20 narrow or 10 wide characters. The guitar sign is a surrogate pair and
        // must go whole, with no half of it left behind.
        foreach (var (typed, kept) in cases)
        {
            board.inputField.Text = typed;
            Assert.Equal(kept, board.inputField.Text);
        }
        // The field still holds nine characters from the last case, so one more makes 10/10. With
        // the server away the sending fails and the text must stay for another try.
        Do("tap Words", "key End", "type \"好\"", "see \"10/10\"", "server stop", "tap Send", "wait Toast", "wait Send");
        Assert.Equal(new string('琴', 9) + "好", board.inputField.Text);

        board.inputField.Text = "笨蛋";
        // A refused message makes Send wait through a countdown, and it can be used again after
        // that.
        Do("server start", "tap Send", "wait \"（3）\"", "wait \"（1）\"", "wait Send");
        board.inputField.Text = "";
        Do("tap Words", "type \"好听\"", "key Enter", "wait \"已经记下啦\"");
    }

    void OpenPausedSong()
    {
        SignIn();
        OpenSong();
        // A paused song cannot reach its own end and bring a real result between the made-up ones.
        App.Tap("PlayToggle");
    }

    void Show(float score, CourseType course = CourseType.Performance, LessonType lesson = LessonType.Practice)
    {
        CanvasManager.instance.PushPanel(VeskPanel.ScorePanel);
        // The four figures differ by 0.01, so 0.6 reads 60, 61, 62, 63 and two rings mixed up
        // would be noticed. Pop the panel before calling this again.
        Result.Show(score, score + 0.01f, score + 0.02f, score + 0.03f, MapName.StudyMap, course, lesson);
        WaitForButtons();
    }

    /// <summary>
    /// The comparison with true also covers the time before the panel exists, when the left side is
    /// null.
    /// </summary>
    void WaitForButtons() =>
        App.WaitUntil(() => App.Stage.Live<ScorePanel>()?.Node.Require<Button>("_ShareButton").Interactable == true,
            "the buttons");

    string Figure(string ring) => TextOf($"{ring}/Value");

    string TextOf(string name) => Result.Node.Require<Text>(name).Value;
}
