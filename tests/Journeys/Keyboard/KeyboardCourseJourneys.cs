/*
 * Drives the keyboard's opening lessons, the pitch drill and the rhythm drill in the real app and
 * compares scores and advice with what was played. Most tests begin with OpenLesson, which also
 * lets the microphone hear the speaker. Pitch questions are answered through the callback of
 * DrillPitches. For the rhythm, a test waits for the listening prompt of a row, has the room play
 * the result of Strokes, and waits for the row's later prompts before it turns to the next.
 * LessonState is read once ScorePanel has come up.
 */
using Vesk.App.Learning;
using Vesk.Hearing;

namespace Vesk.Journeys;

/// <summary>The keyboard's first courses, and its two drills.</summary>
public sealed class KeyboardCourseJourneys : KeyboardJourney
{
    const int MiddleC = 60;

    [Fact]
    public void A_new_learner_gets_through_the_first_course_to_the_second()
    {
        Do("newcomer keyboard", "tap GuideClickButton", "wait StudyCoursePanel", "run 1");
        // This journey doesn't go through OpenLesson, so it has to turn on the leak from speaker
        // to microphone itself.
        UseSpeaker();
        Do("tap lesson0/EntryItem", "wait FullScreenVideo", "run 2", "key Escape", "gone FullScreenVideo", "run 1");
        Do("tap StudyCoursePanel/BackButton", "wait QuestionnaireSurveyPanel", "tap Answer2", "see \"谢谢\"");

        Do("wait StudyPlanPanel", "tap Board/Start", "wait \"2/4\"", "run 1");
        Do("tap lesson1/EntryItem", "tap ok", "tap Allow");
        Do("wait LatencyMeasurePanel", "tap Card/Main", "wait \"检测完成\"", "tap Card/Main");
        // Practice is played in full but the performance only by half, so the score is about 0.5
        // and lesson 2 stays locked until the second try.
        Do("play 1", "see \"练完啦\"", "tap Main", "play 0.5", "wait ScorePanel", "run 5");
        LeaveShareCard();
        Assert.Equal(0.5, LessonState.score, 0.02);
        Assert.False(App.Playground.GetLessonState(MapName.StudyMap, 0, 2)!.isEnabled);

        Do("tap \"再来一次\"", "play 1", "wait ScorePanel", "run 5");
        LeaveShareCard();
        Assert.InRange(LessonState.highestScore, 0.98, 1);

        Do("tap \"继续\"", "wait \"3/4\"", "run 1", "tap lesson2/EntryItem", "wait \"中央C\"", "tap Main");
        DrillPitches(12, (_, key) => App.Strike(key));
        Assert.Equal(1, LessonState.highestScore);

        Do("tap \"继续\"", "wait \"4/4\"", "run 1", "tap lesson3/EntryItem", "wait Count", "tap Modes/Performance");
        // With 130 the right keys come late: pitch keeps its full score while rhythm falls to
        // about 0.95.
        Do("play 1 130", "wait ScorePanel", "run 5");
        LeaveShareCard();
        var late = (PracticeState)LessonState;
        Assert.Equal(1, late.pitchScore, 0.03);
        Assert.Equal(0.95, late.rhythmScore, 0.03);

        Do("tap \"继续\"", "wait StudyCoursePanel", "run 4", "tap StudyCoursePanel/BackButton", "wait GiftBagPanel 30", "run 1");
        Do("tap _CloseButton", "run 2");
        // After another start the answer from the questionnaire must still be there.
        Do("tap _Pivots/1", "wait StudyCoursePanel", "wait \"数拍子\"", "start", "signed-in");
        Assert.True(GlobalData.questionnaire!.isSubmitted);
    }

    [Fact]
    public void The_pitch_drill_counts_its_last_two_rounds_by_keys_tried_and_time_taken()
    {
        OpenLesson(0, 2);
        Do("tap Main");
        DrillPitches(12, (question, key) =>
        {
            // Questions 4 to 11 count. One wrong key at 4 leaves 0.5, two at 5 leave 0, 4 seconds
            // at 8 leave 0.7 and 21 seconds at 9 leave 0.5. The two wrong keys at 0 cost nothing.
            var (wrongKeys, seconds) = question switch { 0 or 5 => (2, 0), 4 => (1, 0), 8 => (0, 4), 9 => (0, 21), _ => (0, 0) };
            for (var wrong = 1; wrong <= wrongKeys; wrong++)
                App.Strike(key + 2 * wrong, 0.7);
            App.Run(seconds);
            // The key lights up by itself in the first four questions, later only after two wrong
            // keys or a long wait.
            Assert.Equal(question is < 4 or 5 or 9, App.Shows("Glow"));
            App.Strike(key);
        });

        // The sum of 5.7 gives 0.7125, of which two decimals are kept.
        Assert.Equal(0.71f, LessonState.highestScore); // (0.5 + 0 + 0.7 + 0.5 + 4) / 8
        Do("tap \"再来一次\"", "wait \"按亮起来的琴键\"", "tap BackButton", "wait StudyCoursePanel");
        Assert.False(Engine.KeysOn);
    }

    /// <summary>
    /// DrillPitches lets the tone of the question fade before it answers; here the stroke comes at
    /// once, and the next question has to follow within 2 seconds.
    /// </summary>
    [Fact]
    public void Whoever_strikes_a_key_as_soon_as_it_lights_up_is_heard()
    {
        OpenLesson(0, 2);
        Do("tap Main", "wait KeyC4/Glow", "strike 60", "wait \"2/12\" 2");
    }

    [Fact]
    public void Whoever_stays_in_the_wrong_octave_of_the_pitch_drill_is_told_so_at_each_key()
    {
        OpenLesson(0, 2);
        Do("tap Main", "wait KeyC4/Glow", "run 1", "strike 72", "run 1");
        // The first stroke an octave too high was made above; from the second on, each must bring
        // the advice.
        for (var time = 2; time <= 3; time++)
            Do("strike 72", "run 1", "see \"高了一个八度\"");
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0.16)] // The four rows are then worth 1/2, 0, 0 and 1/6.
    public void The_rhythm_drill_hears_the_key_and_strokes_too_many(bool drumsPlainBeats, double score)
    {
        OpenLesson(1, 1);
        Do("tap Second", "wait FullScreenVideo", "key Escape", "gone FullScreenVideo", "tap Main");
        foreach (var row in new[] { "qqh", "hh-w", "qrqr", "qqh-qrqr-w" })
        {
            App.Wait("\"先听一遍\"");
            // Each bar becomes four quarters, so "qqh" gets four strokes instead of three, and
            // "qrqr" gets strokes in its rests.
            var played = drumsPlainBeats ? string.Join('-', row.Split('-').Select(_ => "qqqq")) : row;
            App.Room.PlayAlong(Timbre.Piano, Strokes(played));
            // Without these waits the next pass could take this row's listening prompt for its
            // own.
            Do("wait \"轮到你了\"", "wait \"看着方块\"");
        }
        Do("wait ScorePanel", "run 1");

        // The rows average 0.1667, yet 0.16 is expected, so the score comes cut to hundredths;
        // rounding here only removes noise from the conversion to double.
        Assert.Equal(score, Math.Round(LessonState.score, 3));
        Assert.Equal(drumsPlainBeats, App.Shows("Reason"));
    }

    [Theory]
    [InlineData(72, "高了一个八度")]
    [InlineData(62, "音都偏了")]
    public void Whoever_beats_the_rhythm_on_another_key_is_told_so_at_the_pause_and_by_the_result(int key, string reason)
    {
        OpenLesson(1, 1);
        Do("tap Main");
        foreach (var row in new[] { "qqh", "hh-w", "qrqr", "qqh-qrqr-w" })
        {
            App.Wait("\"先听一遍\"");
            App.Room.PlayAlong(Timbre.Piano, Strokes(row, key));
            Do("wait \"轮到你了\"", "wait \"看着方块\"");
            // The drill stops after the second row to give its advice, and the third row doesn't
            // come until the pause is tapped away.
            if (row == "hh-w")
                Do("wait Paused", $"see \"{reason}\"", "tap Paused");
        }
        Do("wait ScorePanel", "run 1", $"see \"{reason}\"");
        Assert.Equal(0, LessonState.score);
    }

    [Theory]
    [InlineData(0.25, "慢")]
    [InlineData(-0.25, "快")]
    public void Whoever_is_always_late_or_early_in_the_rhythm_drill_is_told_so_and_led_to_the_delay_check(double late, string how)
    {
        OpenLesson(1, 1);
        Do("tap Main");
        foreach (var row in new[] { "qqh", "hh-w", "qrqr", "qqh-qrqr-w" })
        {
            App.Wait("\"先听一遍\"");
            // A shift by 0.25 seconds is a third of a beat: the first stroke falls at 3.25 or 2.75
            // instead of 3.
            App.Room.PlayAlong(Timbre.Piano, Strokes(row).Select(stroke => stroke with { Time = stroke.Time + late }));
            Do("wait \"轮到你了\"", "wait \"看着方块\"");
        }
        Do("wait ScorePanel", "run 5", $"see \"节奏没错，{how}了一点才扣了分\"", "see \"先离开\"", "tap \"延迟检测\"", "wait LatencyMeasurePanel");
    }

    [Fact]
    public void The_drill_for_the_left_hand_is_played_on_a_low_key()
    {
        OpenLesson(4, 3);
        Do("tap Main");
        foreach (var row in new[] { "hh", "qqh", "hh-qqh" })
        {
            App.Wait("\"先听一遍\"");
            App.Room.PlayAlong(Timbre.Piano, Strokes(row, MiddleC - 12));
            Do("wait \"轮到你了\"", "wait KeyC3/Glow 1", "wait \"看着方块\"");
        }
        Do("wait ScorePanel", "run 1");

        Assert.Equal(1, LessonState.score, 0.001);
    }

    /// <summary>
    /// Turns w, h, q and r into strokes of four, two and one beats and a rest of one; dashes only
    /// part the bars. "qqh" gives strokes at 3, 3.75 and 4.5 seconds, the last 1.5 long.
    /// </summary>
    static IEnumerable<ScoreNote> Strokes(string rhythm, int key = MiddleC)
    {
        const double Beat = 0.75;
        // Four beats pass before the first stroke.
        var time = 4 * Beat;
        foreach (var sign in rhythm.Replace("-", ""))
        {
            var length = sign switch { 'w' => 4, 'h' => 2, _ => 1 } * Beat;
            if (sign != 'r')
                yield return new ScoreNote(time, [key], length);
            time += length;
        }
    }
}
