/*
 * Sings into a simulated room and checks how the exercises judge it, with leaking sound, a silent
 * or missing microphone, a refused permission and a picture that stands still. The inherited
 * constructor signs in, and Score and FailThenPass read the result. A test sets up the room or the
 * device before the steps that depend on it.
 */
using Vesk.App.Device;

namespace Vesk.Journeys;

public sealed class SingingJourneys : MusicalityJourney
{
    [Theory]
    [InlineData(1, 3, "哪条线是它")]
    [InlineData(5, 4, "一起唱丢丢铜")]
    [InlineData(11, 3, "看谱弹一句")]
    public void Echoes_lines_and_the_staff_are_judged_by_ear(int course, int lesson, string next) =>
        FailThenPass(course, lesson, accuracy: 0.5, lowest: 35, highest: 55, next);

    [Fact]
    public void The_guide_melody_from_the_speaker_is_not_taken_for_singing()
    {
        // Set before the exercise and never reset, so the second try has to reach 90 with the same
        // leak.
        App.Room.Leak = 0.25f;
        Do("exercise 1 3", "tap Go", "wait \"看着小球\" 30", "wait Result 60");
        Assert.InRange(Score, 0, 10);
        Do("tap Failed/Again", "wait Go", "solve");
        Assert.InRange(Score, 90, 100);
    }

    [Fact]
    public void A_microphone_that_hears_nothing_is_named_at_the_pause_and_a_missing_one_is_awaited()
    {
        Do("exercise 1 3", "tap Go", "wait Encouragement 60", "tap PauseButton", "see \"麦克风什么也没听到\"", "tap Paused", "gone Count");
        Do("run 2", "microphone off", "wait \"没有找到麦克风\"");
        Assert.False(App.Shows("\"在屏幕上弹\""));
        App.Act(() => MessageBox.Tell("998190"));
        Do("microphone on", "run 5", "see \"点一下继续\"", "tap _Button1", "gone Paused", "gone Count", "solve");
        Assert.InRange(Score, 75, 90); // The first rows passed in silence.
    }

    [Fact]
    public void What_is_sung_while_the_picture_stands_still_counts()
    {
        Do("exercise 3 5", "solve 1 1");
        while (!App.Shows("Result"))
        {
            // Each round runs for one second and then holds the picture for half a second, until
            // the result comes. A phrase lost in a hold would cost more than the two points
            // allowed.
            App.Run(1);
            App.Lag(0.5);
        }
        Assert.InRange(Score, 98, 100);
    }

    /// <summary>
    /// The expected words come first so that params can gather one or more commands behind them. A
    /// detune of 150 either way is named low or high, but -500 counts as another key.
    /// </summary>
    [Theory]
    [InlineData("唱得偏低了，先听准第一个音，再开口", "detune -150", "solve 1")]
    [InlineData("唱得偏高了，先听准第一个音，再开口", "detune 150", "solve 1")]
    [InlineData("换了个调，或者慢了一点：\n先听准第一个音，跟着小球唱", "detune -500", "solve 1")]
    [InlineData("麦克风什么也没听到。请看看它的开关，还有系统里选的输入和音量。", "tap Go", "wait Result 200")]
    public void The_result_says_what_was_wrong_with_the_singing(string reason, params string[] performance)
    {
        Do("exercise 1 5");
        Do(performance);
        Assert.InRange(Score, 0, 20);
        Assert.Equal(reason, App.TextOf("Failed/Words"));
    }

    [Fact]
    public void After_a_pause_the_cut_phrase_is_sung_again()
    {
        Do("exercise 3 5", "solve 1 19", "tap PauseButton");
        Assert.False(App.Shows("HearsNothing"));
        var stoppedAt = App.Room.Engine.Position;
        Do("tap Paused", "gone Count", "run 0.2");
        // A positive difference means the track went back, by at least 1 to repeat the phrase and
        // by no more than 9.
        Assert.InRange(stoppedAt - App.Room.Engine.Position, 1, 9);
        Do("solve");
        Assert.InRange(Score, 95, 100);
    }

    [Fact]
    public void Without_the_microphone_only_the_way_back_is_left()
    {
        App.Act(() => DevicePermissions.Set(PermissionUtils.Microphone, false));
        // Lesson 1 1 opens without the permission; the request comes only at Stop3.
        Do("exercise 1 1", "tap Stage/BackButton", "pass MusicianStudyMap 1 3", "tap Stop0", "tap Stage/BackButton", "run 1",
            "tap Stop3");
        Do("tap ok", "tap Deny", "wait \"请允许使用麦克风\"");
        Assert.False(App.Wait("Go").Require<Button>().Interactable);
        Do("tap Stage/BackButton", "wait LessonManagerPanel");
    }

    [Fact]
    public void A_microphone_that_is_plugged_in_on_the_start_card_is_used()
    {
        Do("microphone off", "exercise 1 3", "tap \"以后再说\"", "run 1", "see \"没有找到麦克风\"");
        // The notice must give way within 1 while the card stays open, without entering the lesson
        // again.
        Do("microphone on", "run 1", "see \"唱两遍\"", "solve");
        Assert.InRange(Score, 90, 100);
    }
}
