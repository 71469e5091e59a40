/*
 * Plays keyboard songs in practice and in performance, with sounds in the room or clicks on the
 * screen, and checks where the engine stands, which marks the staff bears and what advice is
 * shown. In practice the engine is Held at a note until its key comes, so tests use WaitForEngine
 * before they strike; in performance it runs on, and they follow Engine.Position or let the script
 * play. Ticks count the notes that were got right. The other tests disturb a song by losing a
 * microphone or speaker, leaving it or damaging its files, and check how it goes on.
 */
using Vesk.App.Account;
using Vesk.App.Learning;
using Vesk.App.Device;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

/// <summary>The screen of a keyboard song, on the first of them: C, D, E and again.</summary>
public sealed class KeyboardSongJourneys : KeyboardJourney
{
    const string FirstSong = "keyboard_keys-morning_notes";

    /// <summary>
    /// Times are in seconds of the engine's position. The first bar holds three notes, so Notes[3]
    /// begins the second.
    /// </summary>
    List<ScoreNote> Notes => App.KeyboardNotes(FirstSong);

    [Fact]
    public void Practice_waits_for_each_key_and_helps_after_wrong_keys_or_silence()
    {
        OpenLesson(0, 1);
        WaitForEngine(PlayState.Held);
        // Two wrong keys bring no help yet; the third, 59, lights up the right one while the song
        // stays at its first note.
        Do("strike 62", "strike 65");
        Assert.False(App.Shows("Glow"));
        Do("strike 59", "wait KeyC4/Glow 0.7");
        Assert.Equal(Notes[0].Time, Math.Round(Engine.Position, 3));
        Assert.Equal(0, Marks("Tick"));

        Do("strike 60", "gone Glow 0");
        WaitForEngine(PlayState.Held);
        // Silence helps too, but later: nothing glows after 7 seconds, and the key does within the
        // 2 that follow.
        Do("run 7", "gone Glow 0", "wait KeyD4/Glow 2", "tap KeyD4");
        Assert.Equal(PlayState.Playing, Engine.State);
        Assert.Equal(2, Marks("Tick"));

        Do("tap Speed", "drag 1710,544 1300,544 0.3", "see \"50%\"", "tap Metronome");
        Assert.Equal(0.5, Engine.Speed);
        Assert.True(Engine.MetronomeOn);
        // A performance goes at full speed whatever practice was set to, but keeps the metronome.
        Do("tap Modes/Performance");
        Assert.Equal(1, Engine.Speed);
        Assert.True(Engine.MetronomeOn);
    }

    [Fact]
    public void The_count_in_is_gone_once_the_song_waits()
    {
        OpenLesson(1, 3);
        WaitForEngine(PlayState.Held);
        Do("run 0.1", "gone Count 0");
    }

    /// <summary>
    /// Every tone is shifted by the same amount, 100 cents being one semitone and 1200 an octave.
    /// No note counts either way, but a whole octave gets the advice that names it and the side to
    /// look on.
    /// </summary>
    [Theory]
    [InlineData(100, "音都偏了：先看看手有没有放对琴键")]
    [InlineData(1200, "高了一个八度，往左找同名的琴键")]
    [InlineData(-1200, "低了一个八度，往右找同名的琴键")]
    public void The_result_says_when_all_was_played_on_keys_further_on(int cents, string reason)
    {
        OpenLesson(0, 1);
        Do("wait Count", "tap Modes/Performance", $"detune {cents}", "play", "wait ScorePanel", "run 1", $"see \"{reason}\"");
        Assert.Equal(0, LessonState.score);
    }

    /// <summary>
    /// One miss may be a slip, so the advice comes only with the second and goes as soon as the
    /// right key is heard.
    /// </summary>
    [Fact]
    public void Practice_says_in_which_octave_the_key_lies_once_it_was_missed_twice()
    {
        OpenLesson(0, 1);
        WaitForEngine(PlayState.Held);
        Do("strike 72", "run 0.5");
        Assert.False(App.Shows("KeyAdvice"));
        Do("strike 72", "run 0.5", "see \"高了一个八度\"", "strike 60", "gone KeyAdvice 1");
    }

    [Fact]
    public void Practice_points_to_the_transpose_key_once_four_strokes_in_a_row_were_as_far_off()
    {
        OpenLesson(0, 1);
        WaitForEngine(PlayState.Held);
        // None of these may bring the advice: three strokes a semitone too high are one too few,
        // 62 is off by another distance and breaks the row, and clicks on the screen tell nothing
        // about how the piano is tuned.
        foreach (var wrong in (string[])["strike 61", "strike 61", "strike 61", "strike 62", .. Enumerable.Repeat("tap 'KeyC#4'", 5)])
        {
            Do(wrong, "run 0.8");
            Assert.False(App.Shows("KeyAdvice"));
        }
        for (var time = 1; time <= 4; time++)
            Do("strike 61", "run 0.8");
        Do("see \"移调键\"", "strike 60", "gone KeyAdvice 1");

        WaitForEngine(PlayState.Held);
        // The song now waits for D, and 60 is two semitones too low each time. It was the right
        // key a moment ago, though, so it counts as struck again and not as a transposed piano.
        for (var time = 1; time <= 5; time++)
            Do("strike 60", "run 0.8");
        Assert.False(App.Shows("KeyAdvice"), "the key was right before");
    }

    /// <summary>
    /// The first chord is G3 and E4, one key for each hand. After it, E4 five times is equally far
    /// off each time, but it repeats the right hand's last key, which must not look like a
    /// transposed piano.
    /// </summary>
    [Fact]
    public void Either_hand_s_last_key_struck_again_never_points_to_the_transpose_key()
    {
        OpenLesson(4, 4);
        WaitForEngine(PlayState.Held);
        Do("tap KeyG3");
        Do("tap KeyE4");
        WaitForEngine(PlayState.Held);
        for (var time = 1; time <= 5; time++)
        {
            Do("strike 64");
            Do("run 0.8");
        }
        Assert.False(App.Shows("KeyAdvice"));
    }

    [Fact]
    public void Whoever_is_not_heard_is_told_so_until_a_key_is_clicked_or_heard()
    {
        const string Silence = "麦克风什么也没听到";
        OpenLesson(0, 1);
        App.Room.Player.Play(Timbre.Piano, [72], 0.1); // So sounds the click that opens a lesson.
        WaitForEngine(PlayState.Held);
        App.Room.Player.Play(Timbre.Piano, [60], 0.8, delay: 8.1); // With this tone the song helps; it is nobody's playing.
        // Neither E4 nor 62 is the awaited C, so being noticed is what counts, not being right. A
        // click only puts the message off, and it returns within 16 seconds; a key that was heard
        // keeps it away for the next 20.
        Do($"wait \"{Silence}\" 16", "tap KeyE4", "gone Silence 0.1", $"wait \"{Silence}\" 16",
            "strike 62", "gone Silence 0.1", "run 20");
        Assert.False(App.Shows("Silence"));
    }

    [Fact]
    public void Whoever_strikes_a_key_while_the_song_still_sounds_it_for_help_is_heard()
    {
        OpenLesson(0, 1);
        WaitForEngine(PlayState.Held);
        App.Room.Player.Play(Timbre.Piano, [60], 0.95, delay: 8.1);
        // The helping tone lasts from 8.1 to 9.05 seconds, so the stroke at 8.8 falls into it and
        // has to be told from it.
        Do("run 8.8", "strike 60", "run 10");
        Assert.Equal(1, Marks("Tick"));
        Assert.False(App.Shows("Silence"));
    }

    /// <summary>
    /// Either hand may come first. Single strokes in turn don't make the chord, so no tick appears;
    /// then the first key is held for 2 seconds and the second joins at 0.6, and both sound
    /// together for 1.4.
    /// </summary>
    [Theory]
    [InlineData(55, 64)]
    [InlineData(64, 55)]
    public void Hands_that_are_set_down_one_after_the_other_count_once_both_keys_sound(int first, int second)
    {
        OpenLesson(4, 4);
        WaitForEngine(PlayState.Held);
        Do($"strike {first}", "run 0.3", $"strike {second}", "run 0.3", $"strike {first}", "run 0.5");
        Assert.Equal(0, Marks("Tick"));

        App.Room.Player.Play(Timbre.Piano, [first], 2);
        App.Room.Player.Play(Timbre.Piano, [second], 1.4, delay: 0.6);
        App.Run(3);
        Assert.Equal(1, Marks("Tick"));
    }

    [Fact]
    public void One_hand_may_come_right_after_the_count_in_and_the_other_later()
    {
        OpenLesson(4, 4);
        var start = App.KeyboardNotes("keyboard_two-hands_notes")[0].Time;
        // The engine isn't held yet. The first key sounds 0.1 seconds before the beat and the
        // other 0.5 after it, so the early one must still count when the song has begun to wait.
        App.WaitUntil(() => Engine.Position >= start - 0.1, "the first beat");
        App.Room.Player.Play(Timbre.Piano, [55], 2);
        App.Room.Player.Play(Timbre.Piano, [64], 1.4, delay: 0.6);
        App.Run(3);
        Assert.Equal(1, Marks("Tick"));
    }

    [Fact]
    public void Whoever_plays_ahead_in_practice_takes_the_music_along()
    {
        OpenLesson(0, 3);
        WaitForEngine(PlayState.Held);
        // This lesson has another song than FirstSong, so its notes are looked up by the name of
        // the open one.
        var notes = App.KeyboardNotes(((VeskSong)App.Playground.GetLessonData()!).name).Take(8).ToList();
        // Nothing waits for the engine between the strokes. If the music didn't jump along, it
        // would lie far behind the eighth note at the end.
        foreach (var note in notes)
            Do($"strike {note.Pitches[0]} 0.4");
        Assert.InRange(Engine.Position, notes[^1].Time, notes[^1].Time + 0.5);
    }

    [Fact]
    public void Practice_goes_on_at_its_bar_when_a_hand_is_turned_off_and_on()
    {
        OpenLesson(0, 1);
        WaitForEngine(PlayState.Held);
        foreach (var note in Notes.Take(4))
            Do($"strike {note.Pitches[0]}");
        // Four notes were played, so the song waits at the fifth; turning the hand off and on
        // takes it back to the start of that bar.
        Do("tap HandR", "tap HandR");
        WaitForEngine(PlayState.Held);
        Assert.Equal(Notes[3].Time, Math.Round(Engine.Position, 3)); // There the second bar begins.
    }

    [Fact]
    public void A_song_without_its_microphone_waits_for_one_or_goes_on_by_clicks()
    {
        OpenLesson(0, 1);
        WaitForEngine(PlayState.Held);
        Do("microphone off", "wait \"没有找到麦克风\"", "microphone on", "gone SystemQuestion");
        // The song counts in afresh from 3 once the microphone is back, and doesn't just run on.
        Assert.Equal("3", App.TextOf("Count/Number"));
        Do("gone Count");
        WaitForEngine(PlayState.Held);
        Do("microphone off", "tap \"在屏幕上弹\"", "wait NoMicrophone", "gone Count");
        WaitForEngine(PlayState.Held);
        Do("tap KeyC4", "tap KeyD4");
        Assert.Equal(2, Marks("Tick"));
        Assert.False(Engine.Listening);

        Do("microphone on", "wait Count", "gone Count");
        WaitForEngine(PlayState.Held);
        // The same two notes were clicked before. Two ticks and not four show that the bar began
        // anew with the microphone and its old marks went.
        Do("strike 60", "strike 62");
        Assert.Equal(2, Marks("Tick"));
        Assert.False(App.Shows("NoMicrophone"));
    }

    /// <summary>
    /// With consent given beforehand the extra steps are empty texts, which the script has to pass
    /// over. Without it the app explains itself when the lesson opens, but the system's question
    /// comes only once there is a microphone.
    /// </summary>
    [Theory]
    [InlineData("allow", "", "", "")]
    [InlineData("", "wait OpenPermissionPushPanel", "tap ok", "tap Allow")]
    public void A_microphone_that_is_plugged_in_once_the_song_is_open_is_used(
        string before, string reason, string answer, string consent)
    {
        Do("sign-in keyboard", "latency 0", before, "microphone off", "lesson 0 1", reason, answer);
        Do("wait \"没有找到麦克风\"", "tap \"以后再说\"", "wait NoMicrophone", "run 5", "microphone on", "run 0.5", consent);
        Do("wait Count", "gone Count");
        WaitForEngine(PlayState.Held);
        Do("strike 60", "strike 62");
        Assert.Equal(2, Marks("Tick"));
        Assert.False(App.Shows("NoMicrophone"));
    }

    [Fact]
    public void A_microphone_that_is_plugged_in_for_the_latency_test_is_used_in_the_song()
    {
        // No latency is set here, so the test for it opens before the song, and the microphone
        // arrives while that panel is up.
        Do("sign-in keyboard", "allow", "microphone off", "lesson 0 1", "tap \"以后再说\"");
        Do("wait LatencyMeasurePanel", "microphone on", "tap \"跳过\"", "wait Count");
        WaitForEngine(PlayState.Held);
        Do("strike 60");
        Assert.Equal(1, Marks("Tick"));
        Assert.False(App.Shows("NoMicrophone"));
    }

    [Fact]
    public void Speed_and_metronome_stay_as_they_were_set_and_are_neither_the_guitars_nor_the_next_learners()
    {
        OpenLesson(0, 1);
        Do("wait Count", "tap Speed", "drag 1710,544 1300,544 0.3", "tap Metronome", "tap BackButton", "wait StudyCoursePanel");
        Do("lesson 0 1", "wait Count", "tap Speed", "see \"50%\"");
        Assert.Equal(0.5, Engine.Speed);
        Assert.True(Engine.MetronomeOn);
        // The keyboard keeps its settings apart: SongSettings must still have its defaults after
        // the changes above.
        Assert.Equal(SongSettings.DefaultSpeedShare, SongSettings.SpeedShare);
        Assert.False(SongSettings.Metronome.IsOn);

        // Somebody else begins with the usual ones, even if nobody has signed out.
        UserManager.StoredToken = "";
        Do("stop", "start", "guides off", "wait LoginBoard", "run 1");
        App.AcceptTerms();
        Do("tap qq", "tap Accept", "signed-in", "wait TopPanel", "run 2",
            "lesson 0 1", "wait Count", "tap Speed", "see \"100%\"");
        Assert.Equal(1, Engine.Speed);
        Assert.False(Engine.MetronomeOn);
    }

    [Fact]
    public void Another_speaker_pauses_the_song_which_goes_on_as_it_was_after_the_latency_test()
    {
        OpenLesson(0, 1);
        Do("wait Count", "tap Speed", "drag 1710,544 1300,544 0.3");
        WaitForEngine(PlayState.Held);
        foreach (var note in Notes.Take(4))
            Do($"strike {note.Pitches[0]}");
        // The first tap on the pause leads to the latency test, since the new speaker has not been
        // measured; the second goes on with the song, at its old speed and at the start of the
        // bar.
        Do("speaker Television 0", "wait Paused 0.1", "tap Paused", "wait LatencyMeasurePanel", "tap \"跳过\"", "run 1",
            "tap Paused", "gone Count");
        WaitForEngine(PlayState.Held);
        Assert.Equal(0.5, Engine.Speed);
        Assert.Equal(Notes[3].Time, Math.Round(Engine.Position, 3)); // There the second bar begins.
        Do("speaker off", "strike 60", "wait Paused 1", "see \"没有找到扬声器\"", "tap Paused", "gone Count");
        WaitForEngine(PlayState.Held);
    }

    [Fact]
    public void Whoever_refuses_the_microphone_is_asked_once_and_clicks_the_keys()
    {
        Do("sign-in keyboard", "latency 0", "lesson 0 1", "wait OpenPermissionPushPanel",
            "tap ok", "tap \"不允许\"", "wait NoMicrophone", "gone Count");
        WaitForEngine(PlayState.Held);
        // Plugging the microphone in again must not reopen the matter. The two ticks would be gone
        // if the song had counted in and begun its bar again.
        Do("tap KeyC4", "tap KeyD4", "microphone off", "run 1", "microphone on", "run 1");
        Assert.Equal(2, Marks("Tick"));
        Assert.False(Engine.Listening);
    }

    [Fact]
    public void A_song_shows_its_words_and_its_clip_and_is_played_again_at_another_speed()
    {
        OpenLesson(0, 1);
        Assert.StartsWith("一二三", App.Wait("lyricTextDown").Require<CachedText>().Value);
        Do("wait Count", "tap Clip", "run 3");
        Assert.NotNull(FullScreenVideo.Current);
        // Speed, tapped on the closing prompt, starts another practice run, which waits at its
        // first note again.
        Do("key Escape", "wait Paused", "tap Paused", "play", "wait \"练完啦\"", "tap Speed", "gone Prompt", "wait SpeedCard");
        WaitForEngine(PlayState.Held);
    }

    [Fact]
    public void A_performance_pauses_for_silence_and_for_the_sheet_and_goes_on_at_its_bar()
    {
        OpenLesson(0, 1);
        Do("wait Count", "tap Modes/Performance", "wait Paused", "see \"麦克风什么也没听到\"");
        var start = Notes[0].Time;
        var bar = Notes[3].Time - Notes[0].Time;
        // Four bars of silence bring the pause; half a bar is allowed for noticing it.
        Assert.InRange(Engine.Position, start + 4 * bar, start + 4.5 * bar);

        Do("tap Sheet", "tap Bar3", "run 0.5");
        // The sheet's bars are counted from position 0, so the third begins after two of them.
        Assert.InRange(Engine.Position, 2 * bar, 2.5 * bar);
        Do("tap PianoTablaturePanel/BackButton", "tap Paused", "play-along", "run 3", "key Escape", "wait Paused");
        Do("tap \"取消\"", "gone MessageBox", "tap Paused", "play", "wait ScorePanel");

        // The bars that passed in silence stay missed, even though the song went on after the
        // pause. The 0.01 keeps the first note of the fifth bar out of the count if its time is
        // rounded a little low.
        var unplayed = Notes.Count(note => note.Time < start + 4 * bar - 0.01);
        Assert.Equal(1 - (double)unplayed / Notes.Count, LessonState.score, 0.02);
    }

    /// <summary>
    /// Each second of play is followed by half a second of lag. Strokes from that time must be
    /// judged by when they sounded, or the score would fall below 1.
    /// </summary>
    [Fact]
    public void What_is_played_while_the_picture_stands_still_counts()
    {
        OpenLesson(0, 1);
        Do("wait Count", "tap Modes/Performance", "play-along");
        while (!App.Shows("ScorePanel"))
        {
            App.Run(1);
            App.Lag(0.5);
        }
        Assert.Equal(1, LessonState.score);
    }

    [Fact]
    public void A_run_with_a_hand_left_to_the_track_has_no_score()
    {
        OpenLesson(0, 1);
        // With its only hand turned off the track plays the notes, and the run ends with a notice
        // instead of a score.
        Do("wait Count", "tap Modes/Performance", "tap HandR", "wait \"不计分\" 120");
        Assert.Equal(0, LessonState.score);

        Do("tap Main", "play", "wait ScorePanel", "run 5");
        LeaveShareCard();
        Do("tap FavoriteToggle", "run 1");
        Assert.True(((VeskSong)App.Playground.GetLessonData()!).isFavorited);
        Assert.False(Engine.Listening);
        var recording = SoundFile.Read(Path.Combine(UConfig.DataFolder, "record.mp3"));
        // The recording has to reach the last note, with at most 9 seconds after it.
        Assert.InRange(recording.Duration, Notes[^1].Time, Notes[^1].Time + 9);
    }

    [Fact]
    public void Quitting_in_a_performance_finishes_its_recording()
    {
        OpenLesson(0, 1);
        var recording = Path.Combine(UConfig.DataFolder, "record.mp3");
        Do("wait Count", "tap Modes/Performance", "play-along", "run 4", "stop");
        // The file must be readable after the app has stopped, and hold about the 4 seconds that
        // were played.
        Assert.InRange(SoundFile.Read(recording).Duration, 3.9, 6);
    }

    [Fact]
    public void Without_the_microphone_only_clicked_keys_count()
    {
        OpenLesson(0, 1);
        Do("wait Count", "tap BackButton", "wait StudyCoursePanel");
        // Permission is withdrawn between two visits, so the song asks again when it is opened.
        DevicePermissions.Set(PermissionUtils.Microphone, false);
        Do("open PianoMusicalNotationPanel", "tap Deny", "wait NoMicrophone", "tap Modes/Performance", "play-along");
        // Zip ends with the three keys, so the fourth note gets no click. C and E are right, while
        // E4 for D is wrong; that gives two ticks, and dots for the second and fourth notes. Each
        // key is clicked twice to show that a repeat adds nothing, and what the room plays
        // meanwhile must not count.
        foreach (var (note, key) in Notes.Zip(["KeyC4", "KeyE4", "KeyE4"]))
        {
            App.WaitUntil(() => Engine.Position >= note.Time - 0.03, "the note");
            Do($"tap {key}", $"tap {key}");
        }
        App.WaitUntil(() => Engine.Position >= Notes[3].Time + 0.3, "the fourth note to pass");

        Assert.Equal(2, Marks("Tick"));
        Assert.Equal(2, Marks("Dot"));
        Assert.False(Engine.Listening);
    }

    [Fact]
    public void Whoever_always_clicks_late_is_told_that_and_not_that_the_microphone_is_silent()
    {
        OpenLesson(0, 1);
        Do("wait Count", "tap Modes/Performance");
        foreach (var note in Notes)
        {
            App.WaitUntil(() => Engine.Position >= note.Time + 0.24, "the note");
            // The pitch within its octave picks the letter: 62 % 12 is 2, which is D. The blanks
            // stand for black keys, so this serves only for songs on the white keys from C4 to B4.
            App.Tap($"Key{"C D EF G A B"[note.Pitches[0] % 12]}4");
        }
        Do("wait ScorePanel 30", "run 1", "see \"音基本没弹错，只是都慢了一点，所以扣了分\"");
    }

    [Fact]
    public void Damaged_files_are_fetched_again()
    {
        OpenLesson(0, 1);
        Do("wait Count", "tap BackButton", "wait StudyCoursePanel");
        var files = Directory.GetFiles(Path.Combine(UConfig.DataFolder, "caches"));
        Assert.All(files, file => Assert.EndsWith(".dat", file));
        // The song has been left by now. Opening it again must notice that the stored files are
        // useless and replace them, or the count-in would not come.
        Array.ForEach(files, file => File.WriteAllText(file, "damaged"));

        Do("lesson 0 1", "wait Count");
        WaitForEngine(PlayState.Held);
    }
}
