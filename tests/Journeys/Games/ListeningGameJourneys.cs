/*
 * Plays the four listening games by dragging chord tiles and checks their sounds, scores and
 * repeats. The first game is answered with Answer, which reads the clip being asked and drags it
 * to the sun or the moon. The row games are played with Move and Submit, where Right and Wrong
 * name the choice tiles from the running game's own solution. Sounding and Overhear tell which
 * clips play, so the order of a row is checked by ear. A question is worth 25 points, and
 * GameJourney checks the result and the stored best.
 */
using System.Numerics;
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.Journeys;

public sealed class ListeningGameJourneys : GameJourney
{
    /// <summary>
    /// Window points on a 1920 by 1080 screen with y growing downwards.
    /// </summary>
    static readonly Vector2 Middle = new(960, 540);
    static readonly Vector2 Sun = new(400, 500);
    static readonly Vector2 Moon = new(1520, 500);
    static readonly Vector2 BelowTheRow = new(400, 800);

    RowGamePanel Game => App.Stage.Live<RowGamePanel>()!;

    /// <summary>
    /// Worked out at each use from the current question, so the same word names another tile after
    /// a Submit.
    /// </summary>
    string Right => $"ChoiceAudioImage_{Game.resultNums[Game.Question]}";

    /// <summary>
    /// The choices are numbered 1 and 2, so 3 minus the right one is the other: 3 - 2 = 1.
    /// </summary>
    string Wrong => $"ChoiceAudioImage_{3 - Game.resultNums[Game.Question]}";

    [Fact]
    public void Chords_are_dragged_to_sun_or_moon_and_a_failed_run_is_repeated()
    {
        Launch(Instrument.Ukulele, 5, 1, "FirstMiniGamePanel");
        var chord = App.Wait("AudioImage").Require<AudioSource>().Clip;
        Assert.DoesNotContain(chord, App.Stage.Live<FirstMiniGamePanel>()!.askAudio);
        // A drag of 280 is too short to count as an answer; the sun lies 560 to the left of the
        // middle.
        App.Drag(Middle, Middle - new Vector2(280, 0), 0.3);
        App.Run(2);
        App.See("1/4");

        // Two of four right give 50, which neither opens the next lesson nor earns a praise on the
        // card; three right give 75 and do both.
        var asked = Answer(false, true, true, false);
        SeeResult(50);
        Assert.False(NextLessonIsOpen);
        SeePraise("");
        App.Tap("_RightButton");
        App.Wait(Driver.Quoted("得分：0"));
        // Compares the chord names in their order, so the repeat must ask something different or
        // in a different sequence.
        Assert.NotEqual(asked, Answer(true, true, false, true));
        SeeResult(75);
        SeePraise("大三和弦明亮，小三和弦温柔，我一听就懂！");
        Do("tap _RankButton", "wait \"排行榜\"", "wait \"75.00\"", "tap LeaderboardPanel/BackButton", "run 1");
        LeaveWithBest(75);
    }

    [Theory]
    [InlineData(Instrument.Guitar, 13, 3)]
    [InlineData(Instrument.Ukulele, 5, 1)]
    public void Whoever_drags_all_chords_to_one_side_does_not_pass(Instrument instrument, int course, int lesson)
    {
        Launch(instrument, course, lesson, "FirstMiniGamePanel");
        // Odd runs go to the moon and even ones to the sun. A score of 50 each time means that
        // every run holds as many major as minor chords.
        for (var run = 1; run <= 4; run++)
        {
            foreach (var question in Enumerable.Range(1, 4))
            {
                App.Wait(Driver.Quoted($"{question}/4"));
                App.Wait("AudioImage");
                App.Drag(Middle, run % 2 == 0 ? Sun : Moon, 0.3);
            }
            SeeResult(50);
            App.Tap("_RightButton");
        }
    }

    [Fact]
    public void A_game_without_a_speaker_pauses_and_then_asks_again()
    {
        Launch(Instrument.Ukulele, 5, 1, "FirstMiniGamePanel");
        Do("run 4", "speaker off", "wait \"没有找到扬声器\" 0.5", "speaker on", "run 1");
        // The speaker's return alone must not resume the game; it takes a tap on Paused, after
        // which one clip sounds.
        Assert.Empty(Sounding());
        Do("tap Paused", "gone Paused 0");
        Assert.Single(Sounding());
    }

    [Fact]
    public void With_sound_effects_off_a_game_plays_nothing_but_its_chords()
    {
        Launch(Instrument.Ukulele, 5, 1, "FirstMiniGamePanel");
        App.Act(() => AudioManager.Instance.SFXMute = true);
        App.Run(4);
        App.Drag(Middle, Sun, 0.3);
        App.Run(0.2);
        // Single throws unless exactly one source is playing. That one, just after the drop, must
        // be muted.
        Assert.True(App.Stage.Live<GamePanel>()!.Node.GetAllBelow<AudioSource>().Single(source => source.IsPlaying).Mute);
    }

    [Fact]
    public void Outside_the_study_courses_the_practise_button_of_a_failed_game_starts_it_again()
    {
        Launch(Instrument.Ukulele, 5, 1, "FirstMiniGamePanel");
        // The course is relabelled while its game runs, so the same lesson ends like one from
        // outside the study courses.
        App.Playground.GetCourseData()!.type = CourseType.PracticeIsland;
        Answer(false, true, true, false);
        SeeResult(50);
        App.Tap(Driver.Quoted("去练习"));
        App.Wait(Driver.Quoted("1/4"));
    }

    [Fact]
    public void A_choice_in_the_gap_can_be_replaced_and_a_wrong_one_is_corrected()
    {
        Launch(Instrument.Ukulele, 6, 1, "SecondMiniGamePanel");
        var game = App.Stage.Live<SecondMiniGamePanel>()!;
        App.Drag(PlaceOf("ChoiceAudioImage_1"), BelowTheRow, 0.3);
        App.Run(1);
        Assert.False(App.Shows("SubmitButton"));
        Move(Wrong, "Slot2");
        Assert.Equal([game.errorChordsAudios[game.Question].Name], Sounding());
        // The gap is now filled, so the target is the tile lying in it and no longer the empty
        // slot. The replaced choice returns to its place below.
        Move(Right, "AudioImage_2");
        Assert.Equal([game.rightChordsAudios[game.Question].Name], Sounding());
        Assert.True(App.Shows(Wrong));
        Submit(then: "2/4");
        App.See("得分：25");

        Move(Wrong, "Slot2");
        App.Tap("SubmitButton");
        // Read before the correction, which swaps the label for that of the right chord.
        var wrongChord = App.TextOf("AudioImage_2/Label");
        App.Gone("ResultImage");
        Assert.NotEqual(wrongChord, App.TextOf("AudioImage_2/Label"));
        Do("run 0.5", "tap 960,250", "wait \"3/4\" 1"); // The correction needn't be heard to its end.
        Move(Right, "Slot2");
        Submit(then: "4/4");
        App.See("最后一题");
        Move(Right, "Slot2");
        App.Tap("SubmitButton");
        SeeResult(75);
        LeaveWithBest(75);
    }

    [Fact]
    public void The_row_is_heard_tile_by_tile_and_each_chord_counts_a_quarter()
    {
        Launch(Instrument.Guitar, 16, 2, "ThirdMiniGamePanel");
        // The query is not run until the comparison below, so it must be used before Submit brings
        // the next question's labels.
        var given = Enumerable.Range(1, 3).Select(tile => "chord-" + App.TextOf($"AudioImage_{tile}/Label"));
        Move(Right, "Slot4");
        // The last clip heard is the tile just placed, which is not among the given three.
        Assert.Equal(given, Overhear(6).SkipLast(1));
        Submit(then: "得分：25");
        Move(Right, "Slot4");
        Submit(then: "3/4");
        Move(Right, "Slot4");
        Submit(then: "4/4");
        Move(Right, "Slot4");
        App.Tap("SubmitButton");
        SeeResult(100);
        LeaveWithBest(100);
    }

    [Fact]
    public void Two_choices_are_ordered_swapped_and_taken_back_and_each_run_has_an_order_of_its_own()
    {
        Launch(Instrument.Guitar, 15, 4, "FourthMiniGamePanel");
        List<int> asked = [Game.Question];
        Move(Right, "Slot2");
        // Dropping onto the placed tile replaces it, so one slot is still empty and there is
        // nothing to submit.
        Move(Wrong, "AudioImage_2");
        Assert.False(App.Shows("SubmitButton"));
        Move(Right, "Slot3");
        var heard = Overhear(6);
        Assert.Equal(4, heard.Count);
        // The row was given, Wrong, Right, given. Dragging one choice onto the other swaps them,
        // so the two middle clips change places.
        Move("AudioImage_2", "AudioImage_3");
        Assert.Equal([heard[0], heard[2], heard[1], heard[3]], Overhear(6));
        App.Drag(PlaceOf("AudioImage_3"), BelowTheRow, 0.3);
        App.Run(1);
        Assert.False(App.Shows("SubmitButton"));
        Move(Wrong, "Slot3");
        Submit(then: "得分：25");

        // The one wrong order of the four: 25 + 0 + 25 + 25 = 75.
        Order(Wrong, Right, then: "3/4");
        Order(Right, Wrong, then: "4/4");
        Order(Right, Wrong, then: "继续");
        // Sorted, the indices show that each question came once; unsorted, they must not follow
        // the plain order.
        Assert.Equal([0, 1, 2, 3], asked.Order());
        Assert.NotEqual([0, 1, 2, 3], asked);
        SeeResult(75);
        LeaveWithBest(75);

        void Order(string first, string second, string then)
        {
            // Noted before Submit, which moves the game on to another question.
            asked.Add(Game.Question);
            Move(first, "Slot2");
            Move(second, "Slot3");
            Submit(then);
        }
    }

    /// <summary>Drags each chord to its side, or to the other, and returns their names.</summary>
    List<string> Answer(params bool[] rightly)
    {
        List<string> asked = [];
        foreach (var (question, isRight) in rightly.Index())
        {
            App.Wait(Driver.Quoted($"{question + 1}/4"));
            asked.Add(App.Wait("AudioImage").Require<AudioSource>().Clip!.Name);
            // A name ending in m is a minor chord and belongs to the moon. A minor one to be
            // answered wrongly gives true == false and goes to the sun; a major one gives false ==
            // false and goes to the moon.
            App.Drag(Middle, asked[^1].EndsWith('m') == isRight ? Moon : Sun, 0.3);
        }
        return asked;
    }

    /// <summary>What the card for friends says of the game.</summary>
    void SeePraise(string expected)
    {
        Do("tap _ShareButton", "wait SharePanel", "run 1");
        Assert.Equal(expected, App.TextOf("GameText"));
        Do("tap SharePanel/BackButton", "run 0.5");
    }

    /// <summary>
    /// Node positions count from the centre with y upwards, so y is turned round: a tile at (0,
    /// -200) lies at (960, 740) in the window.
    /// </summary>
    Vector2 PlaceOf(string target) => Middle + App.Wait(target).Position * new Vector2(1, -1);

    void Move(string piece, string target)
    {
        App.Drag(PlaceOf(piece), PlaceOf(target), 0.3);
        App.Run(1);
    }

    void Submit(string then)
    {
        App.Tap("SubmitButton");
        App.Wait(Driver.Quoted(then));
    }

    List<string> Sounding() =>
    [
        .. App.Stage.Live<GamePanel>()!.Node.GetAllBelow<AudioSource>().Where(source => source.IsPlaying)
            .Select(source => source.Clip!.Name),
    ];

    /// <summary>The clips that sound in the next seconds, in their order.</summary>
    List<string> Overhear(int seconds)
    {
        List<string> heard = [];
        for (var step = 0; step < seconds * 10; step++)
        {
            // A clip is added when it differs from the last one heard, so a long clip counts once
            // over many steps of 0.1 s. The same clip twice in a row would count once too.
            heard.AddRange(Sounding().Where(clip => clip != heard.LastOrDefault()));
            App.Run(0.1);
        }
        return heard;
    }
}
