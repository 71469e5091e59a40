/*
 * Walks through the tuner screen as a player would, plucking simulated strings and reading what
 * the screen shows. Most tests start with OpenTuner, then use Do commands or App calls that
 * advance the app's clock, and check the pegs, hints and pointer. The screen works in automatic
 * mode, in manual mode after Switch, and as a guided walk after ShowNavigation, which takes the
 * strings in a fixed order. A pluck is given as a MIDI note, then optionally cents and seconds.
 * Tuned, Lit and Cents are read from the live screen at each use.
 */
using System.Globalization;
using Vesk.App.Tuner;
using Vesk.Hearing;
using Vesk.Server;

namespace Vesk.Journeys;

public sealed class TunerJourneys : Journey
{
    /// <summary>
    /// This is null while the tuner screen is closed, which the microphone test relies on; the
    /// other members need the screen to be open.
    /// </summary>
    TunerManager Tuner => App.Stage.Live<TunerManager>()!;

    int[] Tuned => [.. Tuner.guitarHead.notes.Where(note => note.isMatched).Select(note => note._string_Num)];

    int[] Lit => [.. Tuner.guitarHead.notes.Where(note => note.IsLit).Select(note => note._string_Num)];

    /// <summary>
    /// The invariant culture keeps the reading independent of the machine's decimal separator.
    /// </summary>
    float Cents => float.Parse(App.TextOf("MidiDifferenceText"), CultureInfo.InvariantCulture);

    [Theory]
    [InlineData("guitar", new[] { 64, 59, 55, 50, 45, 40 }, true)]
    [InlineData("guitar", new[] { 64, 59, 55, 50, 45, 40 }, false)]
    [InlineData("ukulele", new[] { 69, 64, 60, 67 }, true)]
    [InlineData("ukulele", new[] { 69, 64, 60, 67 }, false)]
    public void Every_string_is_found_out_of_tune_and_then_tuned(string instrument, int[] strings, bool automatic)
    {
        OpenTuner(instrument);
        if (!automatic)
            Do("tap Switch", "run 1.5");

        // The arrays list string 1 first, so the loop starts at their end. Even strings are
        // plucked 40 cents flat and odd ones 30 cents sharp, which tries both directions.
        for (var number = strings.Length; number >= 1; number--)
        {
            var midi = strings[number - 1];
            var cents = number % 2 == 0 ? -40 : 30;
            if (!automatic)
                App.Tap($"Peg{number}");
            App.Pluck(midi, cents, 1.2);
            Assert.Equal([number], Lit);
            Assert.InRange(Cents, cents - 5, cents + 5);
            App.See(cents > 0 ? "松一点" : "紧一点");
            Assert.DoesNotContain(number, Tuned);

            App.Pluck(midi, 4, 2.5);
            // Ticks add up and earlier strings keep theirs: on a guitar, after string 4, the
            // result is 4, 5 and 6. Being 4 cents off still counts as tuned.
            Assert.Equal(Enumerable.Range(number, strings.Length - number + 1), Tuned);
        }
    }

    [Fact]
    public void In_manual_mode_only_the_chosen_string_counts()
    {
        OpenTuner("guitar");
        // No peg has been chosen yet, so even a perfectly tuned string 4 lights nothing.
        Do("tap Switch", "run 1.5", "pluck 50");
        Assert.Empty(Lit);

        Do("tap Peg5", "pluck 50", "see \"像 4 弦 D\"");
        Assert.Equal([5], Lit);
        Assert.Empty(Tuned);
        Assert.False(App.Shows("TooHigh"));
        // Note 50 is five semitones above string 5. The screen names the string it resembles
        // instead of calling it too high, while the pointer still leans to that side.
        Assert.True(App.Wait("MatchPointer").Rotation < -15);

        Do("tap Peg6", "run 1");
        Assert.False(App.Shows("OtherString"));
        Do("pluck 42");
        // Note 42 lies two semitones, or 200 cents, above string 6 at 40.
        Assert.InRange(Cents, 195, 205);

        Do("tap Switch", "run 0.1", "see \"认错了，就换成手动\"");
    }

    [Fact]
    public void Far_from_a_strings_pitch_the_automatic_mode_asks_whether_that_string_was_plucked()
    {
        const string hint = "HintRTF/Background/Text";
        OpenTuner("guitar");
        Do("pluck 42");
        // The automatic mode can only suppose that note 42 belongs to string 6, its nearest, so it
        // asks and offers the manual mode. Below, where the peg was chosen by hand, the same pluck
        // gets the plain advice.
        Assert.Equal("拨的是 6 弦？音高了，松一点\n不是的话，换成手动", App.TextOf(hint));

        Do("tap Switch", "run 1.5", "tap Peg6", "pluck 42");
        Assert.Equal("音高了，松一点", App.TextOf(hint));
    }

    [Fact]
    public void The_question_does_not_come_and_go_with_a_pitch_that_wavers_about_half_a_semitone()
    {
        OpenTuner("guitar");
        // The same 45 cents give two answers, depending on what came before: no question on the
        // way up, but the question stays once 55 has raised it. It goes away only at 35, so a
        // wavering pitch cannot make it flicker.
        Do("pluck 40 45 1", "gone \"拨的是 6 弦？\" 0");
        Do("pluck 40 55 1", "see \"拨的是 6 弦？\"");
        Do("pluck 40 45 1", "see \"拨的是 6 弦？\"");
        Do("pluck 40 35 1", "gone \"拨的是 6 弦？\" 0");
    }

    [Fact]
    public void The_question_is_asked_of_the_next_ukulele_too_when_all_pegs_have_their_ticks()
    {
        OpenTuner("ukulele");
        Do("pluck 67 0 2", "pluck 60 0 2", "pluck 64 0 2", "pluck 69 0 2", "run 1");
        // Note 69 lowered by 140 cents is 67.6, nearer to string 4 at 67 than to string 1. That
        // string already has its tick, and the question must come all the same.
        Do("pluck 69 -140 2", "see \"拨的是 4 弦？\"");
        Do("pluck 69 -30 2", "gone \"紧一点\" 0", "see \"拨一根弦试试\"");
    }

    [Fact]
    public void The_guide_is_silent_about_a_string_that_rings_on_and_names_one_that_is_not_meant()
    {
        OpenTuner("guitar");
        // The note rings for four seconds, well past the moment string 6 is tuned, so the guide is
        // already waiting for string 5 while it hears string 6.
        Do("tap ShowNavigation", "run 3", "pluck 40 0 4");
        Assert.Equal([6], Tuned);
        Assert.False(App.Shows("TooLow"));
        Assert.False(App.Shows("OtherString"));
        Assert.False(App.Shows("Cents"));

        // A fresh pluck of the tuned string, unlike its ringing on, is answered by naming it, but
        // not as a fault of the string now wanted.
        Do("pluck 40 0 1", "see \"像 6 弦 E\"");
        Assert.False(App.Shows("TooLow"));
        Do("pluck 45 -40 1");
        Assert.InRange(Cents, -45, -35);
        Assert.True(App.Shows("TooLow"));
    }

    [Theory]
    [InlineData("guitar", 5, 56, -10, "像 3 弦 G。", "拨的是 2 弦？那就拧紧一点。")]
    [InlineData("ukulele", 4, 67, 40, "像 4 弦 G。", "拨的是 1 弦？那就拧紧一点。")]
    [InlineData("ukulele", 4, 66, 30, "像 4 弦 G。", "拨的是 1 弦？那就拧紧一点。")]
    [InlineData("ukulele", 1, 64, 0, "像 2 弦 E。", "拨的是 4 弦？那就拧紧一点。")]
    [InlineData("ukulele", 1, 67, 130, "像 1 弦 A。", "拨的是 4 弦？那就拧松一点。")]
    public void A_string_out_of_tune_that_sounds_like_another_is_named_with_it(
        string instrument, int step, int midi, int cents, string like, string meant)
    {
        OpenTuner(instrument);
        Do("tap ShowNavigation", "run 3");
        // The strings before the given step are tuned first. Step 5 on the guitar plucks 40, 45,
        // 50 and 55, after which the guide wants string 2, while step 1 plucks nothing.
        foreach (var tuned in (instrument == "guitar" ? new[] { 40, 45, 50, 55 } : [67, 60, 64])[..(step - 1)])
            Do($"pluck {tuned} 0 3", "run 1");
        // In the first row the pitch is 55.9, close to string 3 at 55 but about three semitones
        // below string 2 at 59. In the last it is 68.3, nearer to string 1 at 69 although string 4
        // at 67 is wanted, so the advice is to loosen.
        Do($"pluck {midi} {cents} 2");
        Assert.Equal($"{like}\n{meant}", App.TextOf("Slack/Text"));
        Assert.False(App.Shows("OtherString"));
        Assert.False(App.Shows("TooLow"));
        Assert.False(App.Shows("TooHigh"));
        Assert.False(App.Shows("MatchPass"));
        // The pointer turns positive for a string to be tightened and negative for one to be
        // loosened; the sign folds both into one range.
        Assert.InRange(App.Wait("MatchPointer").Rotation * (meant.Contains('紧') ? 1 : -1), 15, 55);
    }

    [Fact]
    public void The_guide_answers_neither_its_own_sounds_nor_a_tuned_string_while_the_next_is_plucked()
    {
        OpenTuner("guitar");
        Do("tap ShowNavigation", "run 0.25");
        // The guide's own sounds reach the microphone here, and no deviation in cents may appear
        // for them.
        App.Hear(Path.Combine(Checkout.Media, "sounds", "bubble.wav"));
        App.Hear(Path.Combine(Checkout.Media, "sounds", "sparkle.wav"));
        Assert.False(App.Shows("Cents"));

        App.Run(2);
        foreach (var midi in new[] { 40, 45, 50, 55, 59 })
        {
            App.Act(() => App.Room.Player.Play(Timbre.Guitar, [midi], 5));
            // Fifty steps of 0.05 s make 2.5 s, whereas each note rings for 5, so the string just
            // tuned still sounds when the next is plucked. Looking after every step catches a hint
            // that only flashes up.
            for (var step = 0; step < 50; step++)
            {
                App.Run(0.05);
                Assert.False(App.Shows("OtherString"));
                Assert.False(App.Shows("Slack"));
            }
        }
        Assert.Equal([2, 3, 4, 5, 6], Tuned);
    }

    [Fact]
    public void A_string_that_rings_on_behind_the_chime_is_not_taken_for_a_new_one()
    {
        OpenTuner("ukulele");
        Do("tap ShowNavigation", "run 3");
        foreach (var midi in new[] { 67, 60, 64 })
        {
            // The count is taken before the pluck, so the wait below ends with this string's tick
            // and not with an earlier one.
            var tuned = Tuned.Length;
            App.Act(() => App.Room.Player.Play(Timbre.Ukulele, [midi], 8));
            App.WaitUntil(() => Tuned.Length > tuned, "the string to be tuned");
            // The chime covers the string, which rings for eight seconds. When the string emerges
            // again it must not pass for a new pluck aimed at the next step.
            App.Hear(Path.Combine(Checkout.Media, "sounds", "tuned.wav"));
            App.Run(0.7);
            Assert.False(App.Shows("OtherString"));
            Assert.False(App.Shows("TooHigh"));
        }
    }

    [Theory]
    [InlineData("tap ShowNavigation", "run 3")]
    [InlineData("run 1")]
    public void Nobody_is_told_to_wind_a_low_G_string_up_by_an_octave(params string[] mode)
    {
        OpenTuner("ukulele");
        Do(mode);
        // Note 55 is an octave below the G string's 67. It may be a slack string or a low G string
        // at its proper pitch, so the text covers both and gives no cents.
        Do("pluck 55 -30 2");
        Assert.Equal("弦还松就接着拧。\n已经绷紧的是低音 G 弦，别再拧。", App.TextOf("Slack/Text"));
        Assert.False(App.Shows("TooLow"));
        Assert.False(App.Shows("MatchPass"));
        Assert.False(App.Shows("Cents"));
        Assert.Equal([4], Lit);

        // At 56, eleven semitones below, the string is no longer taken for a low G, and the usual
        // advice returns.
        Do("run 2", "pluck 56 0 2");
        Assert.True(App.Shows("TooLow"));
    }

    [Fact]
    public void Only_the_fourth_string_is_taken_for_a_low_G_and_its_owner_can_leave_the_walk_to_tune_the_others()
    {
        OpenTuner("ukulele");
        // Lowering 60 by 500 cents gives 55, the pitch of a low G. Since the guide now waits for
        // string 3, it is simply reported as 500 cents too low.
        Do("tap ShowNavigation", "run 3", "pluck 67 0 3", "pluck 60 -500 2", "wait TooLow");
        Assert.InRange(Cents, -505, -495);

        Do("tap ShowNavigation", "run 3", "pluck 55 0 2", "wait \"低音 G 弦\"", "tap Switch", "run 2", "pluck 60");
        Assert.Contains(3, Tuned);
        Assert.False(App.Shows("GuideHint"));
    }

    [Fact]
    public void A_string_that_is_an_overtone_of_the_one_before_is_not_taken_for_it()
    {
        OpenTuner("guitar");
        // Note 59 is 19 semitones above 40, practically its third partial. Both are 25 cents flat,
        // so the relation holds and the second pluck could be mistaken for the first string.
        Do("pluck 40 -25 1", "pluck 59 -25 1.5");
        Assert.Equal([2], Lit);
    }

    [Fact]
    public void The_microphone_is_asked_for_until_it_is_there_and_allowed()
    {
        App.ReachHome();
        Do("""
            tap TunerButton
            wait OpenPermissionPushPanel
            see "请允许使用麦克风"
            tap ok
            tap Deny
            wait TopPanel
            run 2
            """);
        Assert.False(App.Room.Engine.TunerOn);
        // Denying the microphone leads back to the top panel, with no tuner left running behind
        // it.
        Assert.Null(Tuner);

        Do("""
            microphone off
            tap TunerButton
            tap ok
            wait "USB"
            microphone on
            tap Allow
            run 1
            pluck 45
            """);
        Assert.Equal([5], Tuned);
        Assert.True(App.Devices.KeepAwake);

        // The screen is kept awake only while the tuner is open, and leaving because of a lost
        // microphone has to release it as well.
        Do("microphone off", "tap Later", "wait TopPanel");
        Assert.False(App.Room.Engine.TunerOn);
        Assert.False(App.Devices.KeepAwake);
    }

    [Fact]
    public void Whoever_plucks_in_vain_is_sent_to_the_microphone_and_a_film_is_not_disturbed_for_one()
    {
        OpenTuner("guitar");
        // The hint is still absent after 8 s of silence and shows after 10. One pluck, though far
        // from tuned, removes it, and 15 further silent seconds do not bring it back.
        Do("run 8", "gone HearsNothing 0", "run 2", "see \"麦克风什么也没听到\"");
        Do("pluck 38 0 0.5", "gone HearsNothing 0", "run 15", "gone HearsNothing 0");

        // Unplugging the microphone leaves the film on screen; the message waits until the film is
        // closed.
        Do("tap ShowDemonstration", "wait FullScreenVideo", "microphone off", "run 3", "wait FullScreenVideo");
        Do("key Escape", "wait \"没有找到麦克风\"", "microphone on", "run 1", "pluck 45");
        Assert.Equal([5], Tuned);
    }

    [Fact]
    public void The_teacher_offers_help_twice_while_a_step_lasts_and_gives_an_id_to_copy()
    {
        OpenTuner("ukulele");
        App.Act(Tuner.guideHint.Init);
        App.Act(Tuner.guideHint.ShowEffect);
        // Added up, the checks fall at 24, 26, 29, 51 and 54 seconds: the offer shows at the
        // second and the fourth, and has gone again three seconds after each.
        foreach (var (wait, shown) in new[] { (24, false), (2, true), (3, false), (22, true), (3, false) })
        {
            App.Run(wait);
            Assert.Equal(shown, App.Shows("TeacherHint"));
        }

        App.Act(() => Tuner.guideHint.Show(2));
        App.Run(26);
        Assert.False(App.Shows("TeacherHint"));

        Do("tap ShowTeacher", "tap _cpwxIDBtn", "see \"已复制\"");
        Assert.Equal(App.TextOf("content/id"), App.Devices.Text);
        Do("tap closeBtn", "gone closeBtn");
    }

    [Fact]
    public void A_guided_step_that_lasts_reminds_of_the_video_and_the_overlay_leaves_at_the_end()
    {
        OpenTuner("ukulele");
        Do("tap ShowNavigation", "run 3", "pluck 67 0 3");
        var button = Tuner.guideHint.demonstrationRect;
        var began = App.Stage.Clock.Time;

        // The limit of 125 s lies beyond the accepted 115 to 121, so a pulse that comes late is
        // reported with its time.
        App.WaitUntil(() => button.Scale.X < 0.95, "the button to pulse", 125);
        Assert.InRange(App.Stage.Clock.Time - began, 115, 121);

        // Also after an hour away.
        Do("date +0.04", "tap GuideHint/Video", "wait FullScreenVideo", "run 1", "wait FullScreenVideo", "key Escape", "run 1");
        // String 4 was tuned at the start, so these three complete the walk and the tuner closes
        // itself.
        Do("pluck 60 0 3", "pluck 64 0 3", "pluck 69 0 3", "gone GuideHint 3", "wait TunerFinish");
        Assert.False(App.Room.Engine.TunerOn);
    }

    [Fact]
    public void The_first_song_asks_for_microphone_and_latency_and_leads_to_the_tuner_and_back()
    {
        App.ReachHome();
        App.Room.Leak = 0.3f;
        App.Room.RoundTrip = 0.08;
        Do("""
            lesson 0 3
            tap ok
            tap Allow
            wait LatencyMeasurePanel
            tap Main
            wait "检测完成"
            tap Main
            wait PracticePanel
            tap PlayToggle
            tap _Tuner
            wait TunerPanel
            run 1
            pluck 55
            """);
        // The tuner opened from a song must hear at once, without asking for the microphone again.
        Assert.Equal([3], Tuned);

        Do("tap BackButton", "wait PracticePanel", "tap PlayToggle");
        Assert.False(App.Room.Engine.TunerOn);
        // Using the tuner in between must not lose the latency measured before the song.
        Assert.Equal(0.08, App.Room.Engine.RoundTrip);
    }

    void OpenTuner(string instrument)
    {
        App.ReachHome(Enum.Parse<Instrument>(instrument, ignoreCase: true));
        // The microphone is granted beforehand, so that no permission dialog comes between the
        // button and the panel.
        Do("allow", "tap TunerButton", "wait TunerPanel", "run 1");
    }
}
