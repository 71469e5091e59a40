/*
 * Plays the musicality course as a learner would: scripts of commands handed to Do, one to a line,
 * move the app, and asserts then read the score, the stars and the audio position.
 * MusicalityJourney signs in from its constructor and lends its readers and FailThenPass to the
 * journeys that tap, choose and sing. The map journeys sign in for themselves. Courses, lessons
 * and stops count from 0, twelve courses of six lessons. A script step relies on the screen that
 * the step before it left, so the order within a script matters.
 */
using Vesk.App.Learning;
using Vesk.App.Device;
using Vesk.App.Practice;

namespace Vesk.Journeys;

/// <summary>The musicality course from its map to the score on the server.</summary>
public abstract class MusicalityJourney : Journey
{
    /// <summary>
    /// xUnit builds a new instance for each case, so each test and theory row of the derived
    /// classes starts signed in, before its own first command.
    /// </summary>
    protected MusicalityJourney() => Do("sign-in musicality\nallow");

    /// <summary>
    /// Reading this is not free: each read runs the app for another 1.5 before the text is parsed.
    /// It needs the result card on screen with a whole number in Score, since int.Parse throws on
    /// anything else.
    /// </summary>
    protected int Score
    {
        get
        {
            App.Run(1.5);
            return int.Parse(App.TextOf("Result/Card/Score"));
        }
    }

    protected string OpenLesson => App.WaitForExercise().Node.Require<Text>("Stage/Title").Value;

    /// <summary>
    /// Goes by the sprite's name and not by the number of children, so a star drawn with another
    /// sprite adds nothing.
    /// </summary>
    protected int StarsOnBoard(int lesson) =>
        App.Wait($"Stop{lesson}/Stars").Children.Count(star => star.Require<Image>().Sprite!.Name == "star-on");

    /// <summary>Fails a game, passes it at the second go, and is led on to the next lesson.</summary>
    protected void FailThenPass(int course, int lesson, double accuracy, int lowest, int highest, string next)
    {
        // The band has to end below 60, the pass mark named on the result card; otherwise Passed
        // comes up and there is no Failed/Next to tap.
        Do($"exercise {course} {lesson}\nsolve {accuracy}");
        Assert.InRange(Score, lowest, highest);
        // The second wait, a second later, makes sure that a failed game stays on the board and
        // does not open a lesson after all.
        Do("tap Failed/Next\nwait LessonManagerPanel\nrun 1\nwait LessonManagerPanel");
        Assert.Equal(0, StarsOnBoard(lesson));

        // The lesson number is also the number of its stop. Without an accuracy, solve is expected
        // to reach at least 95.
        Do($"tap Stop{lesson}\nsolve");
        Assert.InRange(Score, 95, 100);
        Do("tap Passed/Next\ngone Result");
        // A pass goes past the board straight into the next lesson, so the stars can only be
        // counted after its back button.
        Assert.Equal(next, OpenLesson);
        Do("tap Stage/BackButton\nwait LessonManagerPanel");
        Assert.Equal(3, StarsOnBoard(lesson));
    }
}

public sealed class TappingJourneys : MusicalityJourney
{
    /// <summary>
    /// Accuracy does not translate into one score: 0.25 gives 35 to 45 in lesson 8 1 but 40 to 52
    /// in 10 4, so a band belongs to its lesson. The last value is the title of the lesson that
    /// follows, not of the one played.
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
    /// Both rows end at the screen that is set by eye: with a microphone the measurement is tried
    /// first and hears nothing clearly, without one the screen comes at once.
    /// </summary>
    [Theory]
    [InlineData("on", "tap \"开始检测\"\nwait \"没有听清楚\"")]
    [InlineData("off", "wait \"看小球\"")]
    public void Before_the_first_tapped_exercise_the_latency_is_measured_or_set_by_eye_and_ear(string microphone, string steps)
    {
        // The lesson is left and opened again because the latency is asked for on the way in,
        // after the speaker has changed.
        Do($"exercise 0 1\ntap Stage/BackButton\nmicrophone {microphone}\nspeaker Television 150\nrun 0.1\ntap Stop1");
        Do($"wait LatencyMeasurePanel\n{steps}");
        // Fifteen taps have to make up for the speaker's 150, which comes to 10 a tap; the two
        // numbers belong together.
        for (var tap = 0; tap < 15; tap++)
            App.Tap("More");
        Do("tap \"完成\"\nsolve");
        Assert.InRange(Score, 95, 100);

        // A change of speaker in the middle of a game must pause it within 0.1, and the latency
        // set for the old one does not carry over.
        Do("tap Passed/Again\nwait Go\nsolve 1 12\nspeaker Another 0\nwait Paused 0.1\ntap Paused\nwait LatencyMeasurePanel");
        Do("tap \"跳过\"\nwait Go\nsolve");
        Assert.InRange(Score, 95, 100);
    }

    [Fact]
    public void A_notification_is_followed_from_the_map_unless_it_leads_to_another_instruments_world()
    {
        Do("stop\nstart --push \"giftBag;\"\nwait GiftBagPanel");
        // The closing 0 allows no waiting: the map must still be there after the 25, so a late
        // jump to the course fails here.
        Do("stop\nstart --push \"type;playCourse;order;3;\"\nwait MusicalityMapPanel\nrun 25\nwait MusicalityMapPanel 0");
    }

    [Fact]
    public void A_song_with_a_pickup_ends_its_station_which_is_shared_and_brings_a_level()
    {
        // Lesson 5 is the last of its station, so a pass leads to Finished and not to another
        // title, which FailThenPass would expect.
        Do("exercise 4 5\nsolve 0.2");
        Assert.InRange(Score, 20, 59);
        Do("tap Failed/Again\nwait Go\nsolve");
        Assert.InRange(Score, 95, 100);
        Do("tap Passed/Next\nwait Finished\nsee \"这一站学完啦\"");
        Do("tap Share\ntap Platforms/Mainland/WeChat\ntap ShareWindow/Letterbox/Post\nwait \"分享好啦\"\ngone Chooser");
        Assert.True(new FileInfo(Path.Combine(UConfig.DataFolder, "ScreenShot.JPG")).Length > 10_000);
        Do("tap LessonManagerPanel/BackButton\nwait \"Lv.5\"");
    }

    [Fact]
    public void The_last_station_brings_its_biscuits_and_the_way_to_an_instrument()
    {
        Do("exercise 11 5\nsolve\nrun 3\ntap Passed/Next\nwait \"这一站学完啦！\"\nrun 1\ntap LessonManagerPanel/BackButton");
        Do("wait \"+10\"\nwait \"全部都学完啦！挑一件乐器，弹给大家听吧。\"");
    }

    [Fact]
    public void Silence_and_the_quit_box_pause_the_track_and_the_cut_try_costs_nothing()
    {
        Do("exercise 0 4\ntap Go\nwait Paused 25");
        // Three seconds pass in the pause and one more after the tap that ends it, yet the
        // position may differ by 0.1 at most: the track has to wait for the count.
        var stoppedAt = App.Room.Engine.Position;
        Do("run 3\ntap Paused\nrun 1");
        Assert.Equal(stoppedAt, App.Room.Engine.Position, 0.1);

        // One try is abandoned and the next is cut by the quit box, then continued. A loss from
        // either would take the score below 95.
        Do("tap Stage/BackButton\ntap Stop4\nsolve 1 7\nkey Escape\ntap \"取消\"\ntap Paused\ngone Count\nsolve");
        Assert.InRange(Score, 95, 100);
    }
}

public sealed class ChoosingJourneys : MusicalityJourney
{
    /// <summary>
    /// These lessons give one exact score, used as both ends of the band. It need not match the
    /// accuracy: 0.7 gives 55 in lesson 5 1, and 0.5 gives 41 in 9 3.
    /// </summary>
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
        Do("exercise 9 4\ntap Go\nwait Paused 40\ntap Stage/BackButton\ntap Stop4\nsolve 1 23");
        foreach (var bar in (int[])[9, 11, 14])
        {
            // Four beats a bar at 92 a minute: bar 9 begins at 9 * 4 * 60 / 92 = 23.48, just after
            // the solving stops at 23, and is looked at 0.2 later. Bars 11 and 14 follow at 28.90
            // and 36.72.
            App.WaitUntil(() => App.Room.Engine.Position > bar * 4 * 60 / 92.0 + 0.2, "the next change");
            // One comparison holds both cases: at bar 9 the text must be Em, at bars 11 and 14
            // anything but Em.
            Assert.Equal(bar == 9, App.TextOf("Current/Chord") == "Em");
            Do("tap PauseButton\nrun 5\ntap Paused\ngone Count");
        }
        Do("run 1\nsolve");
        Assert.Equal(83, Score); // 5 / 6
    }

    [Fact]
    public void Who_presses_the_other_chord_every_two_bars_without_listening_does_not_pass()
    {
        // Eight beats at 92 a minute last 5.22 seconds. The first press comes after half of that,
        // at 2.61, the next ones at 7.83 and 13.04.
        const double TwoBars = 8 * 60 / 92.0;
        Do("exercise 9 4\ntap Go\nwait Row");
        for (var (next, press) = (TwoBars / 2, 0); !App.Shows("Result"); (next, press) = (next + TwoBars, press + 1))
        {
            // The game can end between two presses, so the wait also gives way to the result, and
            // the keys are then left alone.
            App.WaitUntil(() => App.Shows("Result") || App.Room.HeardPosition >= next, "the next bar line");
            if (!App.Shows("Result"))
                App.Tap(press % 2 == 0 ? "KeyEm" : "KeyD");
        }
        Assert.InRange(Score, 0, 59);
    }

    [Fact]
    public void A_slide_keeps_its_page_when_the_window_changes_its_shape()
    {
        Do("exercise 0 2\ntap Following\nrun 1\nwindow 2520 1080\nrun 1");
        Assert.Equal(0, App.Wait("Page2").WorldRect.Center.X, 0.5);
    }

    [Fact]
    public void Notes_lie_on_the_lanes_of_their_syllables_over_the_beats_that_are_counted()
    {
        Do("exercise 4 2\nwait BeatCopy");
        // The song has a pickup: the first beat shown is a 3, and a whole bar of three follows.
        Assert.Equal(["3", "1", "2", "3"], Copies("Beat").Take(4).Select(beat => beat.Require<Text>().Value));

        Do("exercise 8 2\nwait BeatCopy");
        Assert.Equal(["1", "2", "3", "4", "5", "6"],
            App.Wait("Page1").GetAllBelow<Text>().Select(text => text.Value).Where(text => int.TryParse(text, out _)));

        Do("exercise 0 2\nwait SyllableCopy");
        // Syllables 0, 2, 4 and so on are set against the lanes in order, so both rows must agree
        // in number as well as in height.
        Assert.Equal(Copies("Syllable").Where((_, step) => step % 2 == 0).Select(HeightOf), Copies("Lane").Select(HeightOf));

        // Looks up Page1 anew at each call and so reads the exercise opened last. Only names that
        // end in Copy match.
        IEnumerable<Node> Copies(string name) =>
            App.Wait("Page1").GetAllBelow<Graphic>().Select(graphic => graphic.Node).Where(node => node.Name == name + "Copy");
        double HeightOf(Node node) => Math.Round(node.WorldRect.Center.Y);
    }

    [Fact]
    public void After_a_long_silence_the_answer_is_shown_and_worth_half()
    {
        Do("exercise 1 4\ntap Go\nwait \"答案亮起来了\" 30\nsolve");
        Assert.Equal(93, Score);
    }

    [Fact]
    public void Questions_come_in_an_order_of_chance_from_easy_to_hard_and_shown_answers_do_not_count_as_known()
    {
        List<string> asked = [];
        Do("exercise 1 1\ntap Go");
        for (var question = 1; question <= 10; question++)
        {
            Do($"wait \"{question}/10\"\nrun 0.5");
            asked.Add(Driver.HeardIn(App.WaitForExercise())!);
            Do("wait \"答案亮起来了\" 60");
            // The tick marks the answer that has lit up, so each question is answered rightly, but
            // only after it was shown.
            Do(App.Shows("Left/Disc/Tick") ? "tap Sides/Left" : "tap Sides/Right");
        }
        Do("wait Result\nwait \"60 分过关\"");
        // Ten right answers at half their worth make 10 * 0.5 = 5 of 10, which is 50 and does not
        // pass.
        Assert.Equal(50, Score);
        // Sorted names stand for easy to hard. The whole order must differ from the sorted one,
        // yet the first five asked must be the five that sort first, in any order among
        // themselves.
        Assert.NotEqual(asked.Order(), asked);
        Assert.Equal(asked.Order().Take(5), asked.Take(5).Order());
    }

    [Fact]
    public void A_result_opens_the_next_lesson_also_while_the_server_is_away()
    {
        // The server leaves before there is a result and returns only after the message is closed,
        // so Stop2 has to open on a pass earned without it.
        Do("exercise 1 1\nserver stop\nsolve\ntap Passed/Next\ntap \"好的\" 60\nserver start\ntap Stop2");
        App.WaitForExercise();
        Assert.Equal("三级台阶", OpenLesson);
    }
}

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
        // The microphone now hears the speaker while nobody sings, so more than 10 points could
        // only come from the melody. The leak stays on for the second try, where singing must
        // still reach 90.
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
        // The box lies over the pause while the microphone returns. The game must still wait 5
        // later, and goes on once the box is closed, without a tap on Paused.
        App.Act(() => MessageBox.Tell("998190"));
        Do("microphone on\nrun 5\nsee \"点一下继续\"\ntap _Button1\ngone Paused\ngone Count\nsolve");
        Assert.InRange(Score, 75, 90); // The first rows passed in silence.
    }

    [Theory]
    [InlineData("detune -150\nsolve 1", "唱得偏低了，先听准第一个音，再开口")]
    [InlineData("detune 150\nsolve 1", "唱得偏高了，先听准第一个音，再开口")]
    [InlineData("tap Go\nwait Result 200", "麦克风什么也没听到。请看看它的开关，还有系统里的输入音量。")]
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
        // The position moves back over the pause: stopped at 19, it may now stand between 10 and
        // 18.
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
}

/// <summary>
/// Derives from Journey directly, since some of these tests begin as a newcomer and must not be
/// signed in beforehand.
/// </summary>
public sealed class MusicalityMapJourneys : Journey
{
    const string BuyCourse = "include buy-course\ntap Stop2\nsolve";

    [Fact]
    public void A_newcomer_rides_to_the_first_stop_unlocks_the_course_and_reaches_the_wharf()
    {
        Do("newcomer musicality\nwait \"先坐一站\"\ntap Station1/Stop/Label\nwait \"买乐感课程就能打开\"");
        Do("tap Station0/Stop\nwait LessonManagerPanel\nrun 1\ntap Stop5\nwait \"先学完前一课\"");
        // Stop1 is closed until Stop0 is done, so the board must outlast the tap. The third lesson
        // is the first that asks for the purchase.
        Do("tap Stop1\nrun 1\nwait LessonManagerPanel\ntap Stop0\nsolve\nwait LatencyMeasurePanel\ntap \"跳过\"\nsolve\ntap Passed/Next\nwait GiftBagPanel");
        Do("run 1\ntap _CloseButton\nrun 1\nwait Stop2/Disc/Lock\ntap Stop2\nwait GiftBagPanel\nrun 1");
        Do("tap _BeforePurchase/buyButton");
        Do("run 0.5\nserver stop\ntap TestTill/Till/Pay\nwait MessageBox 120\ntap _Button1\nserver start\ngone TestTill");

        // The payment is completed by itself.
        Do("wait \"你现在是游客\"\ntap VisitorModePointOutPanel/close\nwait NewPurchaseAfterPanel\nrun 1\ntap _CloseButton");
        Do("wait AddTeacherQRPanel\nrun 1\ntap CloseButton\nrun 1\ntap Stop2\nsolve");
        Do("solve\ntap Passed/Next\ngone Result\ntap Stage/BackButton");
        Do("tap LessonManagerPanel/BackButton\nwait \"民歌一号码头\"\nrun 2\ngone \"听歌水手\" 0\ngone \"先坐一站\" 0");

        Do("tap Station0/Stop\ntap Stop4\nsolve\ntap Passed/Next\ngone Result\nsolve\ntap Passed/Next\nwait Finished");
        Do("tap LessonManagerPanel/BackButton\nwait \"听歌水手\"");
        var balances = Balances;
        Assert.DoesNotContain("0", balances);
        Do("stop\nstart\nwait \"听歌水手\"\nrun 1");
        Assert.Equal(balances, Balances);
        Assert.False(App.Shows("Guide"));
        Do("tap Station1/Stop\ntap Stop0\nsolve\nwait ListenChoosePanel");
    }

    string[] Balances => [App.Stage.Live<PickCoinWidgetView>()!.Node.GetBelow<Text>()!.Value, App.TextOf("biscuitsCoinText")];

    [Fact]
    public void Taiwan_sings_from_traditional_characters()
    {
        Do("sign-in musicality\nallow\nwait MusicalityMapPanel\nstart --region TW\nexercise 11 5\ntap Go\nwait \"長亭外\"");
        Assert.DoesNotContain(App.Wait("Lanes").GetAllBelow<Text>(), word => word.Value == "长");
    }

    [Fact]
    public void One_lesson_leads_to_the_next_through_all_twelve_stations()
    {
        // The latency is set beforehand, as the loop has no step for the measuring panel that a
        // newcomer otherwise meets.
        Do("newcomer musicality\nallow\nlatency 0");
        for (var station = 0; station < 12; station++)
        {
            Do($"tap Station{station}/Stop\ntap Stop0");
            for (var lesson = 0; lesson < 6; lesson++)
            {
                Do((station, lesson) == (0, 2) ? $"wait GiftBagPanel\nrun 1\n{BuyCourse}" : "solve");
                if (App.Shows("Result"))
                    Do("tap Passed/Next\ngone Result");
            }
            Do("wait Finished\ntap LessonManagerPanel/BackButton\nrun 2");
        }
        Do("see \"民歌船长\"\nsee \"Lv.11\"");
    }

    [Fact]
    public void All_72_lessons_open_and_run()
    {
        Do("sign-in musicality\nallow");
        var names = new HashSet<string>();
        for (var course = 0; course < 12; course++)
        {
            // Opens the last lesson so that the first back button of the inner loop lands on this
            // course's board.
            App.OpenExercise(course, 5);
            for (var lesson = 0; lesson < 6; lesson++)
            {
                Do($"tap Stage/BackButton\ntap Stop{lesson}");
                var stage = App.WaitForExercise().Node["Stage"];
                App.WaitUntil(() => stage.Require<Button>("Go").Interactable, $"lesson {course}.{lesson} to be ready");
                Do(stage["Start"].Active ? "tap Go\nrun 1\nwait PauseButton" : "wait PauseButton");
                names.Add(stage.Require<Text>("Title").Value);
            }
        }
        // The set drops repeated titles, so a stop that opens another stop's lesson makes the
        // count fall short of 12 * 6 = 72.
        Assert.Equal(72, names.Count);
    }

    [Fact]
    public void Exercises_that_are_opened_by_hand_fetch_a_lesson_themselves()
    {
        Do("sign-in musicality\nallow\nlatency 0\nwait MusicalityMapPanel");
        foreach (var panel in (string[])["RhythmPanel", "ChordPanel", "SingPanel", "ListenChoosePanel"])
            Do($"open {panel}\nrun 2\ntap Go\nwait PauseButton\ntap Stage/BackButton");
        Do("open SpecialPanel\nwait Heart\ntap Stage/BackButton\nopen LessonManagerPanel\nwait \"跟着走\"");
        Do("open ReadPanel\nwait \"台阶变成五条线\"\ntap SoundTile\nwait \"左右滑动\"\ndrag 1200,600 700,600 0.2\ntap Onward\nwait \"长亭外\"");

        var reader = App.Stage.Live<ReadPanel>()!;
        App.Act(reader.GetMaps);
        App.WaitUntil(() => reader.isLoaded, "the walk through the map");
        Assert.Equal("民歌六号码头", reader.courses["Folk_Musicianship"].ChineseName);
        Assert.Equal((ReadPanel.BalladLessonType.Game, "码头音乐会"), (reader.lessons[5].LessonType, reader.lessons[5].Name));

        var field = reader.Node.AddChild("LessonId");
        var typed = field.Add(new TestRhythm { inputField = field.Add<InputField>() });
        App.Run(0.1);
        // lessonId is static and stays null until something is typed; the SingPanel opened
        // afterwards must take the lesson it names.
        Assert.Null(TestRhythm.lessonId);
        typed.Changed(reader.lessons[5].Id);
        Do("open SingPanel\nwait \"码头音乐会\"");
    }
}
