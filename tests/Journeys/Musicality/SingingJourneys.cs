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
        App.Room.Leak = 0.25f;
        Do("exercise 1 3\ntap Go\nwait \"看着小球\" 30\nwait Result 60");
        Assert.InRange(Score, 0, 10);
        Do("tap Failed/Again\nwait Go\nsolve");
        Assert.InRange(Score, 90, 100);
    }

    [Fact]
    public void A_microphone_that_hears_nothing_is_named_at_the_pause_and_a_missing_one_is_awaited()
    {
        Do("exercise 1 3\ntap Go\nwait Encouragement 60\ntap PauseButton\nsee \"麦克风什么也没听到\"\ntap Paused\ngone Count");
        Do("run 2\nmicrophone off\nwait \"没有找到麦克风\"");
        Assert.False(App.Shows("\"在屏幕上弹\""));
        App.Act(() => MessageBox.Tell("998190"));
        Do("microphone on\nrun 5\nsee \"点一下继续\"\ntap _Button1\ngone Paused\ngone Count\nsolve");
        Assert.InRange(Score, 75, 90); // The first rows passed in silence.
    }

    [Fact]
    public void What_is_sung_while_the_picture_stands_still_counts()
    {
        Do("exercise 3 5\nsolve 1 1");
        while (!App.Shows("Result"))
        {
            App.Run(1);
            App.Lag(0.5);
        }
        Assert.InRange(Score, 98, 100);
    }

    [Theory]
    [InlineData("detune -150\nsolve 1", "唱得偏低了，先听准第一个音，再开口")]
    [InlineData("detune 150\nsolve 1", "唱得偏高了，先听准第一个音，再开口")]
    [InlineData("detune -500\nsolve 1", "换了个调，或者慢了一点：\n先听准第一个音，跟着小球唱")]
    [InlineData("tap Go\nwait Result 200", "麦克风什么也没听到。请看看它的开关，还有系统里选的输入和音量。")]
    public void The_result_says_what_was_wrong_with_the_singing(string performance, string reason)
    {
        Do($"exercise 1 5\n{performance}");
        Assert.InRange(Score, 0, 20);
        Assert.Equal(reason, App.TextOf("Failed/Words"));
    }

    [Fact]
    public void After_a_pause_the_cut_phrase_is_sung_again()
    {
        Do("exercise 3 5\nsolve 1 19\ntap PauseButton");
        Assert.False(App.Shows("HearsNothing"));
        var stoppedAt = App.Room.Engine.Position;
        Do("tap Paused\ngone Count\nrun 0.2");
        Assert.InRange(stoppedAt - App.Room.Engine.Position, 1, 9);
        Do("solve");
        Assert.InRange(Score, 95, 100);
    }

    [Fact]
    public void Without_the_microphone_only_the_way_back_is_left()
    {
        App.Act(() => DevicePermissions.Set(PermissionUtils.Microphone, false));
        Do("exercise 1 1\ntap Stage/BackButton\npass MusicianStudyMap 1 3\ntap Stop0\ntap Stage/BackButton\nrun 1\ntap Stop3");
        Do("tap ok\ntap Deny\nwait \"请允许使用麦克风\"");
        Assert.False(App.Wait("Go").Require<Button>().Interactable);
        Do("tap Stage/BackButton\nwait LessonManagerPanel");
    }

    [Fact]
    public void A_microphone_that_is_plugged_in_on_the_start_card_is_used()
    {
        Do("microphone off\nexercise 1 3\ntap \"以后再说\"\nrun 1\nsee \"没有找到麦克风\"");
        Do("microphone on\nrun 1\nsee \"唱两遍\"\nsolve");
        Assert.InRange(Score, 90, 100);
    }
}
