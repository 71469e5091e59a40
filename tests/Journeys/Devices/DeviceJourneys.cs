/*
 * Drives the whole app through changes of speaker, headphones and microphone, and through the
 * script interface to sound. Do runs short text commands in order against the shared App, whose
 * Room simulates the audio devices and holds the engine that the assertions inspect. Commands such
 * as wait, see and gone are checks in themselves, so a step depends on the screen that the steps
 * before it have reached. The last two tests instead run Lua chunks through the Lua helper, and
 * these share global variables from one call to the next.
 */
using Vesk.App.Device;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

public sealed class DeviceJourneys : Journey
{
    [Fact]
    public void The_latency_is_measured_adjusted_and_kept()
    {
        App.ReachHome();
        Do("open LatencyMeasurePanel");
        // The first measurement fails because the room does not yet leak the speaker's sound into
        // the microphone, and a failed one must leave the latency still to be measured.
        Do("tap Main", "tap ok", "tap Allow", "wait \"没有听清楚\"");
        Assert.True(AndroidAgent.CheckIfNeedToMeasureLatency());

        App.Room.Leak = 0.3f;
        App.Room.RoundTrip = 0.137;
        Do("tap \"再测一次\"", "wait \"检测完成\"");
        // The panel shows milliseconds while the engine keeps seconds: 0.137 becomes 137.
        Assert.Equal("137", App.TextOf("Milliseconds"));
        Do("tap More", "tap BackButton", "gone LatencyMeasurePanel");
        // Leaving by the back button drops the adjustment made with More and keeps the measured
        // value.
        Assert.Equal(0.137, App.Room.Engine.RoundTrip);

        Do("open LatencyMeasurePanel", "tap Main", "wait \"检测完成\"");
        // Each tap moves the value by 10 ms, so 137 + 10 + 10 - 10 = 147, and this time Main
        // confirms it.
        Do("tap More", "tap More", "tap Less", "tap Main", "gone LatencyMeasurePanel");
        Assert.Equal(PlayState.Stopped, App.Room.Engine.State);

        // The restart proves that the value was stored and not just held by the running engine.
        Do("stop", "start", "signed-in");
        Assert.Equal(0.147, App.Room.Engine.RoundTrip);
        Assert.False(AndroidAgent.CheckIfNeedToMeasureLatency());
    }

    [Fact]
    public void Whoever_skips_the_latency_test_is_not_asked_again()
    {
        App.ReachHome();
        Do("open LatencyMeasurePanel");
        Do("tap Second", "gone LatencyMeasurePanel");
        Assert.False(AndroidAgent.CheckIfNeedToMeasureLatency());
        // Skipping settles the question without inventing a value: no measurement is due any more,
        // yet the round trip stays null.
        Assert.Null(App.Room.Engine.RoundTrip);
    }

    // Wireless ones are tried first: the microphone may hear them.
    [Theory]
    [InlineData("USB Headset", 0, 25, "wait \"看小球\"")]
    [InlineData("bluez_output.x", 200, 5, "tap \"开始检测\"", "wait \"没有听清楚\"")]
    public void Whoever_wears_headphones_sets_the_latency_by_eye_and_ear_and_is_judged_by_it(
        string name, int first, int tapsMore, params string[] steps)
    {
        Do("sign-in", "include learner", "advance 0 3");
        // Both devices are 250 ms late. The wired headset starts at 0 and needs 25 taps of 10 ms;
        // the wireless one starts at 200 after its failed measurement and needs 5.
        Do($"speaker \"{name}\" 250", "run 0.1", "lesson 0 3", "wait LatencyMeasurePanel");
        Do(steps);
        Assert.Equal($"{first}", App.TextOf("Milliseconds"));
        for (var tap = 0; tap < tapsMore; tap++)
            App.Tap("More");

        Do("tap \"完成\"", "play 1", "wait ScorePanel", "run 1");
        // The high score shows that the value set by hand reaches the judging of the song.
        Assert.InRange(PracticeManager.GetInstance()!.practiceState!.score, 0.97, 1);
    }

    [Fact]
    public void A_song_stops_for_an_unknown_speaker_and_opens_anew_with_the_latency_test()
    {
        Do("sign-in", "include learner", "advance 0 3", "lesson 0 3", "play-along", "run 5");
        // Two unknown speakers in turn cover both ways on from the message: the play button and
        // starting again. Either one leads to the latency test, which is skipped here, before the
        // song plays.
        foreach (var (speaker, button) in new[] { ("Television", "PlayToggle"), ("Radio", "\"再来一次\"") })
        {
            Do($"speaker {speaker} 250", "run 0.2", "see \"换了新的扬声器\"");
            Assert.Equal(PlayState.Stopped, App.Room.Engine.State);
            Do($"tap {button}", "run 0.5", "see \"延迟检测\"", "tap \"跳过\"", "wait PracticePanel", "run 6");
            Assert.Equal(PlayState.Playing, App.Room.Engine.State);
        }

        // The first one is known, and without any the song goes on if the learner wants it to.
        Do("speaker Stepped 0", "run 1");
        Assert.Equal(PlayState.Playing, App.Room.Engine.State);
        Do("speaker off", "run 0.2", "see \"没有找到扬声器\"");
        Assert.Equal(PlayState.Stopped, App.Room.Engine.State);
        Do("tap PlayToggle", "run 5");
        Assert.Equal(PlayState.Playing, App.Room.Engine.State);
    }

    [Fact]
    public void Whoever_practises_with_an_unknown_speaker_comes_back_to_practising()
    {
        // Tapping _Model after stopping the song switches to practising. The detour through the
        // latency test must bring the learner back to that mode, not to the plain song.
        Do("sign-in", "include learner", "advance 0 3", "lesson 0 3", "run 2", "tap PlayToggle", "tap _Model", "run 2");
        Do("speaker Television 250", "run 1",
            "key Space", "wait LatencyMeasurePanel", "tap \"跳过\"", "run 4", "key Space", "run 5");
        Assert.Equal(ModelType.Practice, App.Song.ModelType);
        Assert.True(App.Song.IsPlaying());
    }

    [Theory]
    [InlineData("StudyCoursePanel", "sign-in", "include learner", "advance 0 3", "speaker Television 250", "lesson 0 3")]
    [InlineData("StudyCoursePanel", "sign-in keyboard", "include learner", "advance 0 1", "speaker Television 250", "lesson 0 1")]
    [InlineData("LessonManagerPanel",
        "sign-in musicality", "allow", "exercise 0 1", "tap BackButton", "speaker Television 250", "run 1", "tap Stop1")]
    public void Whoever_turns_back_from_the_latency_test_leaves_the_lesson(string board, params string[] steps)
    {
        Do(steps);
        Do("wait LatencyMeasurePanel", "run 1", "tap LatencyMeasurePanel/BackButton", $"wait {board}");
        // A limit of 0 leaves no time for waiting, so the board must still be there after three
        // seconds, with no lesson opening late on top of it.
        Do("run 3", $"wait {board} 0");
    }

    /// <summary>
    /// Three devices pass through one open panel: losing the first shows the message, its return
    /// offers the start button again, and the headset switches to setting by eye. The see and wait
    /// steps carry the whole check.
    /// </summary>
    [Fact]
    public void The_latency_test_waits_for_a_speaker_and_begins_anew_with_another() => Do("""
        sign-in
        include learner
        advance 0 3
        speaker Television 250
        lesson 0 3
        wait LatencyMeasurePanel
        run 1
        tap "开始检测"
        run 1
        speaker off
        run 1
        see "没有找到扬声器或耳机"
        speaker Television 250
        run 0.5
        tap "开始检测"
        run 1
        speaker "USB Headset" 30
        run 1
        see "看小球"
        """);

    [Fact]
    public void A_song_waits_for_an_unplugged_microphone()
    {
        Do("sign-in", "include learner", "advance 0 3", "lesson 0 3", "play-along", "run 5");
        // Twenty seconds without a microphone must not let the song slip on. Once it is back, the
        // song resumes without a tap.
        Do("microphone off", "wait \"没有找到麦克风\"", "run 20");
        Assert.Equal(PlayState.Stopped, App.Room.Engine.State);

        Do("microphone on", "gone \"没有找到麦克风\"", "run 5");
        Assert.Equal(PlayState.Playing, App.Room.Engine.State);
    }

    [Fact]
    public void A_script_session_hears_keys_records_and_ends()
    {
        App.ReachHome();
        // The callbacks store what they receive in Lua globals, to be read by the later chunks.
        // The expression with lowest keeps the first key reported and ignores later ones.
        Lua("""
            StaffPracticePanel = { OnGetRecordingFilePath = function(path) recording = path end }
            bridge = PlatformCommunication.GetInstance()
            bridge:Engo_InitAIPractice(3, "", 40, 1,
              function(diffs, matches, position) result = position .. ":" .. table.concat(matches, ",") end,
              function() stopped = true end,
              function(time) now = time end,
              function(keys) lowest = lowest or keys[1] end)
            bridge:Engo_PerformanceModeStart({ 60 }, { 1 }, 1)
            bridge:Engo_AIPracticePlay()
            """);
        App.Run(1);
        // The chord is announced for 0.2 s ahead, and the player strikes it with the same delay.
        // The 7 comes back as the position in the result.
        Lua("bridge:Native_AIPracticeSniffChord({ 60, 64 }, 7, 0.2)");
        App.Room.Player.Play(Timbre.Piano, [60, 64], 1, delay: 0.2);
        App.Run(2.5);
        // Stopping the performance comes first, as it hands over the path of the recording that is
        // read below; ending the session then turns listening and keys off.
        Lua("bridge:Engo_PerformanceModeStop(0) bridge:Engo_EndAIPractice()");

        // Both notes of the chord match, hence 1,1 after position 7. Rounding up accepts any last
        // reported time above 2 and up to 3.
        Assert.Equal(
            "7:1,1 true 60 3", Lua("return result .. ' ' .. tostring(stopped) .. ' ' .. lowest .. ' ' .. math.ceil(now)"));
        Assert.NotEmpty(SoundFile.Read(Lua("return recording")).Samples);
        Assert.False(App.Room.Engine.Listening);
        Assert.False(App.Room.Engine.KeysOn);
    }

    [Fact]
    public void The_scripts_player_resumes_restarts_and_pools_its_sounds()
    {
        App.ReachHome();
        App.Stage.Root.AddChild("Player").Add<BestLatencyAudioManager>();
        SoundFile.Write(Path.Combine(UConfig.DataFolder, "song.wav"), new Sound(new float[2 * 48000], 1, 48000));
        Lua("""
            player, ends, loaded = BestLatencyAudioManager.GetInstance(), 0, {}
            player:LoadMusic("song.wav", function() player:PlayMusic(0) end)
            player:SetPlayBackLuaFunction("ends = ends + 1")
            player:InitFsxPool()
            player:SetOnLoadSFX(function(id) loaded[#loaded + 1] = id end)
            player:LoadSFX("song.wav,none.wav,")
            """);
        // Pausing after 0.5 s and playing another 0.5 s must reach 1.0, so the music resumes.
        // After a stop it starts over and reaches 0.5, which is also expected after the seek.
        foreach (var (order, position) in new[] { ("PauseMusic(0)", 1.0), ("StopMusic(0)", 0.5), ("MusicSeekTo(0, 1.5)", 0.5) })
        {
            App.Run(position - 0.5);
            Lua($"player:{order} player:PlayMusic(0)");
            App.Run(0.5);
            Assert.InRange(App.Room.Engine.Position, position - 0.2, position);
        }

        App.Run(3);
        // The song lasts two seconds, so three more see it end, and the callback must have run
        // just once. The missing sound reports -1 instead of an id; sorting makes the order of
        // loading irrelevant.
        Assert.Equal("1 -1,1", Lua("table.sort(loaded) return ends .. ' ' .. table.concat(loaded, ',')"));

        // Ten sounds can play together. The eleventh start takes the place of the oldest, which
        // leaves ids 2 to 11 playing.
        Lua("for _ = 1, 11 do player:PlayFSX(1) end");
        Assert.Equal(Enumerable.Range(2, 10), Enumerable.Range(1, 11).Where(SoundPoolBridge.GetInstance().IsPlaying));
    }

    string Lua(string source)
    {
        // The app's stage has to be current before a chunk runs, because scripts reach the app
        // through static instances. Only the chunk's first result is returned, as text; chunks run
        // for their effect ignore it.
        App.Stage.MakeCurrent();
        return LuaUtils.GetLuaEnv().DoString(source).FirstOrDefault().ToString();
    }
}
