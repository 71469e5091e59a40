namespace Vesk.Journeys;

public sealed class ChoosingJourneys : MusicalityJourney
{
    [Theory]
    [InlineData(5, 1, 0.7, 55, "火车穿过山洞")]
    [InlineData(2, 3, 0.5, 50, "看着方块拍")]
    [InlineData(5, 3, 0.5, 50, "接一句")]
    [InlineData(9, 3, 0.5, 41, "醉水手换和弦")]
    [InlineData(9, 4, 0.5, 50, "给红河谷配和弦")]
    public void Sides_pictures_orders_and_chords_are_scored(int course, int lesson, double accuracy, int score, string next) =>
        FailThenPass(course, lesson, accuracy, score, score, next);

    [Fact]
    public void Following_chords_pauses_for_silence_gives_no_change_away_and_leaves_out_the_first_two_that_were_cut()
    {
        Do("exercise 9 4", "tap Go", "wait Paused 40", "tap Stage/BackButton", "tap Stop4", "solve 1 23");
        foreach (var bar in new[] { 9, 11, 14 })
        {
            App.WaitUntil(() => App.Room.Engine.Position > bar * 4 * 60 / 92.0 + 0.2, "the next change");
            Assert.Equal(bar == 9, App.TextOf("Current/Chord") == "Em");
            Do("tap PauseButton", "run 5", "tap Paused", "gone Count");
        }
        Do("run 1", "solve");
        Assert.Equal(83, Score); // 5 / 6
    }

    [Fact]
    public void Whoever_presses_the_other_chord_every_two_bars_without_listening_does_not_pass()
    {
        const double TwoBars = 8 * 60 / 92.0;
        Do("exercise 9 4", "tap Go", "wait Row");
        var next = TwoBars / 2;
        for (var press = 0; !App.Shows("Result"); press++)
        {
            App.WaitUntil(() => App.Shows("Result") || App.Room.HeardPosition >= next, "the next bar line");
            if (!App.Shows("Result"))
                App.Tap(press % 2 == 0 ? "KeyEm" : "KeyD");
            next += TwoBars;
        }
        Assert.InRange(Score, 0, 59);
    }

    [Fact]
    public void A_tap_ends_what_explains_a_mistake_and_neither_click_of_a_double_one_answers_the_next_question()
    {
        const string Prompt = "听一听，拖到", Wrong = "差一点";
        Do("exercise 7 1", "tap Go");
        var question = 0;
        while (!App.Shows(Driver.Quoted(Wrong)))
            Do($"wait \"{++question}/10\"", "run 1", "tap Sides/Left", "run 0.1");
        Do("tap Sides/Left", "run 2", $"see \"{question}/10\"", $"see \"{Wrong}\"");

        Do("tap Sides/Right", "run 0.1", $"see \"{question + 1}/10\"", "tap Sides/Right", "run 0.5", $"see \"{Prompt}\"");
        Do("tap Sides/Right", $"gone \"{Prompt}\" 0.1");
    }

    [Fact]
    public void Without_a_speaker_an_exercise_by_ear_pauses_and_says_why() => Do("""
        exercise 0 3
        speaker off
        tap Go
        see "没有找到扬声器"
        speaker on
        tap Paused
        gone Count
        run 2
        speaker off
        wait Paused 0.1
        """);

    [Fact]
    public void A_slide_leads_on_once_its_second_page_was_heard() => Do("exercise 4 0", "run 1",
        "key Right", "wait Onward 15", "tap Onward");

    [Fact]
    public void A_slide_keeps_its_page_when_the_window_changes_its_shape()
    {
        Do("exercise 0 2", "tap Following", "run 1", "window 2520 1080", "run 1");
        Assert.Equal(0, App.Wait("Page2").WorldRect.Center.X, 0.5);
    }

    [Fact]
    public void Notes_lie_on_the_lanes_of_their_syllables_over_the_beats_that_are_counted()
    {
        Do("exercise 4 2", "wait BeatCopy");
        Assert.Equal(["3", "1", "2", "3"], Copies("Beat").Take(4).Select(beat => beat.Require<Text>().Value));

        Do("exercise 8 2", "wait BeatCopy");
        Assert.Equal(["1", "2", "3", "4", "5", "6"],
            App.Wait("Page1").GetAllBelow<Text>().Select(text => text.Value).Where(text => int.TryParse(text, out _)));

        Do("exercise 0 2", "wait SyllableCopy");
        Assert.Equal(Copies("Syllable").Where((_, step) => step % 2 == 0).Select(HeightOf), Copies("Lane").Select(HeightOf));

        IEnumerable<Node> Copies(string name) =>
            App.Wait("Page1").GetAllBelow<Graphic>().Select(graphic => graphic.Node).Where(node => node.Name == name + "Copy");
        double HeightOf(Node node) => Math.Round(node.WorldRect.Center.Y);
    }

    [Fact]
    public void After_a_long_silence_the_answer_is_shown_and_worth_half()
    {
        Do("exercise 1 4", "tap Go", "wait \"答案亮起来了\" 30", "solve");
        Assert.Equal(93, Score);
    }

    [Fact]
    public void An_order_that_is_laid_out_after_a_long_silence_stays_when_it_is_tapped() => Do("""
        exercise 5 3
        tap Go
        run 30
        tap Tray/Piece1
        wait "答案排好了，点“提交”" 60
        tap Slots/Slot3
        tap Slots/Slot4
        tap Submit
        wait "答对啦"
        """);

    [Fact]
    public void Questions_come_in_an_order_of_chance_from_easy_to_hard_and_shown_answers_do_not_count_as_known()
    {
        List<string> asked = [];
        Do("exercise 1 1", "tap Go");
        for (var question = 1; question <= 10; question++)
        {
            Do($"wait \"{question}/10\"", "run 0.5");
            asked.Add(Driver.HeardIn(App.WaitForExercise())!);
            Do("wait \"答案亮起来了\" 60");
            Do(App.Shows("Left/Disc/Tick") ? "tap Sides/Left" : "tap Sides/Right");
        }
        Do("wait Result", "wait \"60 分过关\"");
        Assert.Equal(50, Score);
        Assert.NotEqual(asked.Order(), asked);
        Assert.Equal(asked.Order().Take(5), asked.Take(5).Order());
    }

    [Fact]
    public void Chords_are_first_named_out_of_two_then_of_three_and_then_of_four()
    {
        List<int> choices = [];
        Do("exercise 9 3", "tap Go");
        for (var question = 1; question <= 12; question++)
        {
            Do($"wait \"{question}/12\" 40", "run 0.5");
            choices.Add(App.WaitForExercise().Node["Keys"].Children.Count(button => button.Active));
            Do("tap KeyC");
        }
        Assert.Equal([2, 2, 2, 2, 3, 3, 3, 3, 4, 4, 4, 4], choices);
    }

    [Fact]
    public void A_result_opens_the_next_lesson_also_while_the_server_is_away()
    {
        Do("exercise 1 1", "server stop", "solve", "tap Passed/Next", "tap \"好的\" 60", "server start", "tap Stop2");
        App.WaitForExercise();
        Assert.Equal("三级台阶", OpenLesson);
    }
}
