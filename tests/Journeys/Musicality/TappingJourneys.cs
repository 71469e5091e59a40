/*
 * Plays tapped rhythm exercises in the running app and checks the score and the words that follow.
 * Steps are mostly command strings given to Do; App is used directly where a tap has to meet a
 * moment of the track. There are two ways to tap: solve plays the exercise with a chosen
 * precision, while the loops here wait on App.Room.HeardPosition and press a key themselves. Those
 * loops run until Result shows, so the length of the exercise decides how many taps there are.
 */
using Microsoft.Data.Sqlite;

namespace Vesk.Journeys;

public sealed class TappingJourneys : MusicalityJourney
{
    /// <summary>
    /// The columns are course, lesson, the accuracy of the failing try, the range its score must
    /// fall in and the heading that follows the passed try. The upper bounds, 45 to 59, stay below
    /// the 60 points needed to pass.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0.5, 45, 59, "长音和短音")]
    [InlineData(8, 1, 0.25, 35, 45, "六个小拍，两个大拍")]
    [InlineData(8, 4, 0.25, 40, 50, "划小船")]
    [InlineData(10, 4, 0.25, 40, 52, "十七岁的扫弦")]
    public void Beats_echoes_read_rows_and_two_hands_are_scored(
        int course, int lesson, double accuracy, int lowest, int highest, string next) =>
        FailThenPass(course, lesson, accuracy, lowest, highest, next);

    /// <summary>
    /// Being 80 ms late with a spread of 35 ms must cost at least 2 points and at most 15, so the
    /// tolerance can become neither absolute nor too strict unnoticed.
    /// </summary>
    [Fact]
    public void Late_and_uneven_tapping_wins_much_the_same_as_such_playing()
    {
        App.OpenExercise(0, 5);
        App.Solve(lateMs: 80, spreadMs: 35);
        Assert.InRange(Score, 85, 98);
    }

    [Fact]
    public void Taps_that_arrive_with_a_late_frame_count_as_in_time()
    {
        // In seconds, so 100 beats a minute. The waits below end at 0.58, 1.18, 1.78 and so on,
        // just ahead of the beat.
        const double Beat = 0.6;
        Do("exercise 0 1", "tap Go");
        for (var beat = 1; !App.Shows("Result"); beat++)
        {
            // Result is asked for inside the wait too, because the exercise can end while the loop
            // is waiting for a beat that no longer comes.
            App.WaitUntil(() => App.Shows("Result") || App.Room.HeardPosition >= Beat * beat - 0.02, "the next beat");
            App.Stage.Shared<Input>().PressKey(Key.Space);
            // The delay sits between press and release: 0.25 on even beats, a good third of a
            // beat, and 0.01 on odd ones. A full score therefore needs the press to count at its
            // own moment, whatever the frame after it does.
            App.Lag(beat % 2 == 0 ? 0.25 : 0.01);
            App.Stage.Shared<Input>().ReleaseKey(Key.Space);
        }
        Assert.Equal(100, Score);
    }

    /// <summary>
    /// With the microphone on, the measurement has to fail to hear anything before the setting by
    /// hand appears; with it off, the ball is there at once. From then on both cases take the same
    /// path.
    /// </summary>
    [Theory]
    [InlineData("on", "tap \"开始检测\"", "wait \"没有听清楚\"")]
    [InlineData("off", "wait \"看小球\"")]
    public void Before_the_first_tapped_exercise_the_latency_is_measured_or_set_by_eye_and_ear(
        string microphone, params string[] steps)
    {
        // The speaker changes after the exercise has been left and before Stop1 is tapped, so that
        // this tap leads to the latency panel instead of the exercise.
        Do("exercise 0 1", "tap Stage/BackButton", $"microphone {microphone}", "speaker Television 150", "run 0.1", "tap Stop1");
        Do("wait LatencyMeasurePanel");
        Do(steps);
        // These taps have to make up for the 150 of the speaker. The score after solve is the
        // proof, since no displayed delay is read.
        for (var tap = 0; tap < 15; tap++)
            App.Tap("More");
        Do("tap \"完成\"", "solve");
        Assert.InRange(Score, 95, 100);

        // A change of speaker in the middle of a try pauses it, and going on leads through the
        // latency panel again. The new speaker has no delay, so skipping the check still allows a
        // high score.
        Do("tap Passed/Again", "wait Go", "solve 1 12", "speaker Another 0", "wait Paused 0.1",
            "tap Paused", "wait LatencyMeasurePanel");
        Do("tap \"跳过\"", "wait Go", "solve");
        Assert.InRange(Score, 95, 100);
    }

    [Fact]
    public void Whoever_taps_to_a_speaker_that_is_later_than_the_app_believes_is_told_so_and_led_to_the_delay_check()
    {
        // Skipping the check leaves the 250 of the speaker unaccounted for. Even exact tapping
        // then scores 20 at most, but the words blame lateness and not the rhythm.
        Do("exercise 0 1", "tap Stage/BackButton", "speaker Television 250", "run 0.1",
            "tap Stop1", "wait LatencyMeasurePanel", "tap \"跳过\"", "solve");
        Assert.InRange(Score, 0, 20);
        Assert.Equal("节奏没错，慢了一点才扣了分", App.TextOf("Failed/Words"));
        Do("tap \"延迟检测\"", "wait LatencyMeasurePanel", "latency 250", "tap Second", "wait Go", "solve");
        Assert.InRange(Score, 95, 100);
    }

    [Fact]
    public void Whoever_taps_plain_beats_through_another_rhythm_is_not_told_to_have_come_early()
    {
        // Steady taps every 0.75 seconds do not fit this rhythm. The expected words are the
        // general ones, without a hint about timing.
        Do("exercise 2 4");
        TapBeats(0.75, Key.Space);
        Assert.Equal("60 分过关，再来一次吧", App.TextOf("Failed/Words"));
    }

    [Fact]
    public void Whoever_taps_all_beats_through_long_notes_sees_and_reads_that_it_was_too_often()
    {
        Do("exercise 0 5");
        TapBeats(0.6, Key.Space);
        Assert.Equal("拍多了：打叉的地方不用拍", App.TextOf("Failed/Words"));
        Assert.NotEmpty(Shown("ExtraCopy"));
    }

    [Fact]
    public void Nothing_is_marked_right_while_the_left_hand_rests()
    {
        Do("exercise 10 4");
        // 76 beats a minute, about 0.79 seconds apart, with the J key alone.
        TapBeats(60 / 76.0, Key.J);
        // Some tiles must be on show first; without them the empty list of Perfect marks would
        // prove nothing.
        Assert.NotEmpty(Shown("TileCopy"));
        Assert.Empty(Shown("Perfect"));
    }

    [Fact]
    public void A_song_with_a_pickup_ends_its_station_which_is_shared_and_brings_a_level()
    {
        Do("exercise 4 5", "solve 0.2");
        Assert.InRange(Score, 20, 59);
        Do("tap Failed/Again", "wait Go", "solve");
        Assert.InRange(Score, 95, 100);
        Do("tap Passed/Next", "wait Finished", "see \"这一站学完啦\"");
        Do("tap Share", "wait \"WeChat Moments\"");
        Do("tap Platforms/Mainland/WeChat", "tap ShareWindow/Letterbox/Post", "wait \"已放进\"", "gone Chooser");
        // The size shows that a real picture was written and not just an empty file.
        Assert.True(new FileInfo(Path.Combine(UConfig.DataFolder, "ScreenShot.JPG")).Length > 10_000);
        Do("tap LessonManagerPanel/BackButton", "wait \"Lv.5\"");
        // The count is polled because the server records the share independently of what the
        // screen shows.
        App.WaitUntil(() => CountShares() == 1, "the share to be counted");
    }

    [Fact]
    public void The_last_station_brings_its_biscuits_and_the_way_to_an_instrument()
    {
        Do("exercise 11 5", "solve", "run 3", "tap Passed/Next", "wait \"这一站学完啦！\"", "run 1",
            "tap LessonManagerPanel/BackButton");
        Do("wait \"+10\"", "wait \"挑一件乐器，弹给大家听吧。\"");
    }

    [Fact]
    public void Silence_and_the_quit_box_pause_the_track_and_the_cut_try_costs_nothing()
    {
        Do("exercise 0 4", "tap Go", "wait Paused 25", "see \"点一下鼓，或按空格键\"");
        // The position is kept to show that three seconds of pause and the first second after the
        // tap on Paused do not move the track by more than 0.1.
        var stoppedAt = App.Room.Engine.Position;
        Do("run 3", "tap Paused", "run 1");
        Assert.Equal(stoppedAt, App.Room.Engine.Position, 0.1);

        // A try is broken off by the quit box, cancelled, and then played again from Paused.
        // Scoring 95 or more shows that the broken part left no misses behind.
        Do("tap Stage/BackButton", "tap Stop4", "solve 1 7", "key Escape", "tap \"取消\"", "tap Paused", "gone Count", "solve");
        Assert.InRange(Score, 95, 100);
    }

    /// <summary>
    /// Marks of that name in the row, as far as they are active in the hierarchy; hidden ones do
    /// not count as shown.
    /// </summary>
    IEnumerable<Node> Shown(string name) => App.Stage.Root["Row"].GetAllBelow<Image>()
        .Select(image => image.Node).Where(node => node.Name == name && node.ActiveInHierarchy);

    /// <summary>
    /// Starts the exercise and presses the key on a steady beat until the result shows. Beat 0 is
    /// due at once; with 0.6 seconds the next waits end at 0.57 and 1.17, because each aims 0.03
    /// early.
    /// </summary>
    void TapBeats(double seconds, Key key)
    {
        App.Tap("Go");
        for (var beat = 0; !App.Shows("Result"); beat++)
        {
            App.WaitUntil(() => App.Shows("Result") || App.Room.HeardPosition >= seconds * beat - 0.03, "the next beat");
            App.Press(key);
        }
    }

    long CountShares()
    {
        // Reads the server's own database file. Without pooling the connection really closes on
        // disposal, so the file is not kept open between the polls.
        using var database = new SqliteConnection($"Data Source={Path.Combine(App.Server.DataFolder, "vesk.db")};Pooling=False");
        database.Open();
        using var shares = database.CreateCommand();
        shares.CommandText = "select count(*) from shares where target <> ''";
        // SQLite returns a count as a 64-bit integer, and unboxing it as int would throw.
        return (long)shares.ExecuteScalar()!;
    }
}
