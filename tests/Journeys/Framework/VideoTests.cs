/*
 * Tests video in the app: the full-screen player, the films inside lessons, captions and the
 * player that scripts use. The constructor starts the app and has ffmpeg make a short clip in the
 * data folder, which the tests without a lesson play. Most checks let the app run for a set time
 * and then compare the player's own time with it.
 */
using System.Diagnostics;

namespace Vesk.Journeys;

public sealed class VideoTests : Journey
{
    readonly string video;

    public VideoTests()
    {
        Do("start", "wait _guitar");
        video = Path.Combine(UConfig.DataFolder, "clip.mp4");
        // The clip lasts 4 seconds, and the times in the tests below rest on that. ffmpeg has to
        // be installed, and waiting for its exit makes sure the file is complete.
        using var ffmpeg = Process.Start("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", "testsrc=d=4:s=160x90:r=10", video]);
        ffmpeg.WaitForExit();
    }

    [Fact]
    public void A_double_tap_starts_one_video_which_silences_the_app_and_ends_by_itself_or_by_escape()
    {
        var called = "";
        App.Act(() => VeskApplication.instance.PlayVideo(video, () => called += "first"));
        var playing = FullScreenVideo.Current;
        App.Act(() => VeskApplication.instance.PlayVideo(video, () => called += "second"));
        App.Run(1.1);
        // The callbacks append, so this also shows that the first was not called and the second
        // ran once.
        Assert.Equal("second", called);
        Assert.Equal(playing, FullScreenVideo.Current);
        Assert.True(AudioManager.Instance.MusicMute);
        App.Gone("FullScreenVideo", 4);
        Assert.False(AudioManager.Instance.MusicMute);

        // Escape may come before the video does.
        Do("run 1", "key Escape", "run 1");
        App.Act(() => VeskApplication.instance.PlayVideo(video));
        // The earlier Escape has brought up the question about quitting, which now stands over the
        // film. The next Escape closes the question, and it takes another to close the film.
        Do("run 0.5", "see \"要退出 Tavo 吗\"", "key Escape", "gone MessageBox", "run 0.5", "key Escape", "gone FullScreenVideo 0.1");
        Assert.False(MessageBox.Instance.IsShow);
    }

    [Fact]
    public void A_lesson_s_video_can_be_enlarged_and_moved_after_half_an_hour_s_pause()
    {
        Do("sign-in", "window 1280 720", "include learner", "include tour-done", "lesson 0 0", "wait FullScreenVideo", "run 2");
        // The date moves by 0.03 days, about 43 minutes, while the film is paused.
        Do("key Space", "date 0.03", "window 1920 1080", "run 1", "key Right", "run 1");

        var player = FullScreenVideo.Current!.player;
        Assert.True(player.IsPrepared);
        Assert.False(player.IsPlaying);
        // The film had played for about two seconds before the pause, so a time of 5 to 8 comes
        // from the Right key.
        Assert.InRange(player.Time, 5, 8);
    }

    [Fact]
    public void The_picture_of_a_lesson_s_video_waits_for_wireless_headphones()
    {
        Do("sign-in", "include learner", "include tour-done", "speaker headphones 250", "run 0.2", "latency 250");
        App.Stage.Shared<AudioMixer>().HasOutput = true;
        Do("lesson 0 0", "wait FullScreenVideo", "run 3");

        var player = FullScreenVideo.Current!.player;
        // The picture runs behind the sound's clock by the 250 milliseconds of the headphones.
        Assert.Equal(0.25, player.Time - player.ShownTime, 0.01);
    }

    [Fact]
    public void Controls_that_a_finger_cannot_see_take_no_taps_and_a_box_holds_the_film()
    {
        Do("sign-in", "include learner", "include tour-done", "hand finger", "lesson 0 0", "wait FullScreenVideo", "run 5",
            "tap 1400,990");
        var player = FullScreenVideo.Current!.player;
        // About five seconds have passed, so the tap on the hidden bar has not moved the film.
        Assert.InRange(player.Time, 4, 6);
        Do("run 5", "tap 96,88", "run 5", "tap 960,400");
        Assert.True(player.IsPlaying);

        App.Act(() => MessageBox.Tell("998190"));
        var heldAt = player.Time;
        Do("run 5", "key Space", "tap _Button1", "run 5");
        // Space is ignored under the box, and closing the box does not start the film again. That
        // takes the toggle.
        Assert.Equal(heldAt, player.Time);
        Do("tap Bar/Toggle", "run 1");
        Assert.True(player.Time > heldAt);
    }

    [Theory]
    [InlineData("CN", "轮到你了 琴颈")]
    [InlineData("TW", "換你了 琴頸")]
    public void Captions_beside_a_video_are_drawn_in_the_learners_script_while_they_last(string region, string expected)
    {
        // The captions are found by the video's own name with the ending json, and must be there
        // before it opens.
        File.WriteAllText(Path.ChangeExtension(video, "json"), """
            {"captions": [{"from": 1, "to": 2, "simplified": "轮到你了", "traditional": "換你了"},
                          {"from": 1, "to": 2, "simplified": "琴颈", "traditional": "琴頸", "x": 0.3, "y": 0.7, "size": 0.1}]}
            """);
        App.Act(() => AppConst.Region = region);
        App.Act(() => FullScreenVideo.Open(new Uri(video).AbsoluteUri));
        var frame = FullScreenVideo.Current!.Node["Frame"];

        // The samples fall at about 0.6, 1.6 and 2.6 seconds, and the captions last from 1 to 2,
        // so they show in the middle one.
        Assert.Equal(["", expected, ""], new[] { 0.6, 1, 1 }.Select(WordsAfter));

        // A caption's text sits either on the view itself or on a child named "Text".
        string WordsAfter(double seconds)
        {
            App.Run(seconds);
            return string.Join(' ', frame.Children.Where(view => view.Active)
                .Select(view => (view.Get<Text>() ?? view.Require<Text>("Text")).Value));
        }
    }

    [Fact]
    public void A_scripts_player_opens_without_playing_seeks_by_share_and_reports_each_event_once()
    {
        var view = App.Stage.Root.AddChild("View");
        var player = view.Add<LuaMediaPlayer>(added => added.mediaPlayer = view.Add<VideoPlayer>());
        var events = new List<MediaPlayerEvent>();
        // Set up twice with the same listener on purpose: the list at the end must still hold each
        // event once.
        player.InitMediaPlayer(video, events.Add);
        player.InitMediaPlayer(video, events.Add);
        App.Run(1);
        Assert.Equal(4000, player.GetDurationMs());
        Assert.Equal(0, player.GetCurrentTimeMs());

        // Half of 4000 milliseconds is 2000. The 2.5 seconds of play that follow outlast the rest,
        // so the film finishes before it is closed.
        player.Seek(0.5f);
        Assert.Equal(2000, player.GetCurrentTimeMs());
        player.Play();
        App.Run(2.5);
        player.CloseVideo();
        App.Run(0.1);
        Assert.Equal("ReadyToPlay FirstFrameReady Started FinishedPlaying Closing", string.Join(' ', events));
    }
}
