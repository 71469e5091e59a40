/*
 * Rides the musicality map from a newcomer's first stop to the twelfth station, with the purchase,
 * notifications, a server that goes away and panels opened by hand on the way. The tests share no
 * signed-in start, so each begins with its own sign-in or newcomer command. Do takes the commands
 * as separate arguments or as one text of several lines, and they run in the order given. Asserts
 * then compare what the screen shows with what the journey should have earned.
 */
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.Journeys;

public sealed class MusicalityMapJourneys : Journey
{
    /// <summary>
    /// Takes the place of a plain solve where the purchase is asked for: the stop has to be tapped
    /// again after buying, and the lesson solved.
    /// </summary>
    const string BuyCourse = """
        include buy-course
        tap Stop2
        solve
        """;

    [Fact]
    public void A_newcomer_rides_to_the_first_stop_unlocks_the_course_and_reaches_the_wharf()
    {
        Do("newcomer musicality", "wait \"先坐一站\"", "tap Station1/Stop/Label", "wait \"买乐感课程就能打开\"");
        Do("tap Station0/Stop", "wait LessonManagerPanel", "run 1", "tap Stop5", "wait \"先学完前一课\"");
        Do("tap Stop1", "run 1", "wait LessonManagerPanel", "tap Stop0", "solve", "wait LatencyMeasurePanel",
            "tap \"跳过\"", "solve", "tap Passed/Next", "wait GiftBagPanel");
        // Closing the offer must not open the lesson: the lock is still on Stop2, and a tap brings
        // the offer back.
        Do("run 1", "tap _CloseButton", "run 1", "wait Stop2/Disc/Lock", "tap Stop2", "wait GiftBagPanel", "run 1");
        Do("tap _BeforePurchase/buyButton");
        // The server is gone exactly while the payment is made, and nothing after its return pays
        // a second time.
        Do("run 0.5", "server stop", "tap TestTill/Till/Pay", "wait MessageBox 120",
            "tap _Button1", "server start", "gone TestTill");

        // The payment is completed by itself.
        Do("wait \"你现在是游客\"", "tap VisitorModePointOutPanel/close", "wait NewPurchaseAfterPanel", "run 1", "tap _CloseButton");
        Do("wait AddTeacherQRPanel", "run 1", "tap CloseButton", "run 1", "tap Stop2", "solve");
        Do("solve", "tap Passed/Next", "gone Result", "tap Stage/BackButton");
        Do("tap LessonManagerPanel/BackButton", "wait \"民歌一号码头\"", "run 2", "gone \"听歌水手\" 0", "gone \"先坐一站\" 0");

        Do("tap Station0/Stop", "tap Stop4", "solve", "tap Passed/Next", "gone Result",
            "solve", "tap Passed/Next", "wait Finished", "run 1");
        // Checked before the board is left, while the finished station is still on screen.
        Assert.True(AudioManager.Instance.musicSource.IsPlaying);
        Do("tap LessonManagerPanel/BackButton", "wait \"听歌水手\"");
        // Kept in a variable because Balances reads the screen anew at each use; the same texts
        // after the restart show that both amounts were stored.
        var balances = Balances;
        Assert.DoesNotContain("0", balances);
        Do("stop", "start", "wait \"听歌水手\"", "run 1");
        Assert.Equal(balances, Balances);
        Assert.False(App.Shows("Guide"));
        // Station1, which asked for the purchase at the beginning, now opens.
        Do("tap Station1/Stop", "tap Stop0", "solve", "wait ListenChoosePanel");
    }

    string[] Balances => [App.Stage.Live<PickCoinWidgetView>()!.Node.GetBelow<Text>()!.Value, App.TextOf("biscuitsCoinText")];

    [Fact]
    public void A_notification_is_followed_from_the_map_unless_it_leads_to_another_instruments_world()
    {
        Do("sign-in musicality", "allow", "stop", "start --push \"giftBag;\"", "wait GiftBagPanel");
        Do("stop", "start --push \"type;playCourse;order;3;\"", "wait MusicalityMapPanel", "run 25", "wait MusicalityMapPanel 0");
    }

    /// <summary>
    /// The second tap comes 2.2 after the first, with the server still away, so the first is not
    /// yet answered. If both led to the map, the later arrival would take away the SettingPanel
    /// opened in between; it must still be there after 10, with no waiting allowed.
    /// </summary>
    [Fact]
    public void Whoever_taps_twice_on_the_way_to_the_map_while_the_server_is_away_enters_once() => Do("""
        sign-in musicality
        allow
        wait MusicalityMapPanel
        run 3
        tap AvatarWidget
        wait ProfilePanel
        run 3
        server stop
        tap ProfilePanel/_BackButton
        run 2.2
        tap 70,85          # the same button
        run 0.2
        server start
        wait MusicalityMapPanel 40
        tap SettingButton
        wait SettingPanel
        run 10
        wait SettingPanel 0
        """);

    [Fact]
    public void Taiwan_sings_from_traditional_characters()
    {
        Do("sign-in musicality", "allow", "wait MusicalityMapPanel",
            "start --region TW", "exercise 11 5", "tap Go", "wait \"長亭外\"");
        // Compares whole labels, so a lane word that is just the simplified character fails, even
        // though the traditional line has already appeared.
        Assert.DoesNotContain(App.Wait("Lanes").GetAllBelow<Text>(), word => word.Value == "长");
    }

    [Fact]
    public void One_lesson_leads_to_the_next_through_all_twelve_stations()
    {
        Do("newcomer musicality", "allow", "latency 0");
        for (var station = 0; station < 12; station++)
        {
            Do($"tap Station{station}/Stop", "tap Stop0");
            for (var lesson = 0; lesson < 6; lesson++)
            {
                // Only the third lesson of the first station meets the offer; once bought, the
                // course stays open for the other stations.
                if (station == 0 && lesson == 2)
                    Do("wait GiftBagPanel", "run 1", BuyCourse);
                else
                    Do("solve");
                // Some lessons lead on without a result card, so the tap is made only where one is
                // shown.
                if (App.Shows("Result"))
                    Do("tap Passed/Next", "gone Result");
            }
            Do("wait Finished", "tap LessonManagerPanel/BackButton", "run 2");
        }
        Do("see \"民歌船长\"", "see \"Lv.11\"");
    }

    [Fact]
    public void All_72_lessons_open_and_run()
    {
        Do("sign-in musicality", "allow");
        var names = new HashSet<string>();
        for (var course = 0; course < 12; course++)
        {
            App.OpenExercise(course, 5);
            for (var lesson = 0; lesson < 6; lesson++)
            {
                // Expects an open exercise: OpenExercise provides it for the first round, the
                // lesson of the round before for the others.
                Do("tap Stage/BackButton", $"tap Stop{lesson}");
                var stage = App.WaitForExercise().Node["Stage"];
                App.WaitUntil(() => stage.Require<Button>("Go").Interactable, $"lesson {course}.{lesson} to be ready");
                // A lesson without a start card runs by itself and has no Go to tap.
                if (stage["Start"].Active)
                    Do("tap Go", "run 1");
                Do("wait PauseButton");
                names.Add(stage.Require<Text>("Title").Value);
            }
        }
        Assert.Equal(72, names.Count);
    }

    [Fact]
    public void Exercises_that_are_opened_by_hand_fetch_a_lesson_themselves()
    {
        Do("sign-in musicality", "allow", "latency 0", "wait MusicalityMapPanel");
        foreach (var panel in new[] { "RhythmPanel", "ChordPanel", "SingPanel", "ListenChoosePanel" })
            Do($"open {panel}", "run 2", "tap Go", "wait PauseButton", "tap Stage/BackButton");
        Do("open SpecialPanel", "wait Heart", "tap Stage/BackButton", "open LessonManagerPanel", "wait \"跟着走\"");
        Do("open ReadPanel", "wait \"台阶变成五条线\"", "tap SoundTile", "wait \"左右滑动\"",
            "drag 1200,600 700,600 0.2", "tap Onward", "wait \"长亭外\"");

        var reader = App.Stage.Live<ReadPanel>()!;
        App.Act(reader.GetMaps);
        // The lists are filled some time after GetMaps is called, so they may be read only when
        // isLoaded is true.
        App.WaitUntil(() => reader.isLoaded, "the walk through the map");
        Assert.Equal("民歌六号码头", reader.courses["Folk_Musicianship"].ChineseName);
        Assert.Equal(ReadPanel.BalladLessonType.Game, reader.lessons[5].LessonType);
        Assert.Equal("码头音乐会", reader.lessons[5].Name);

        var field = reader.Node.AddChild("LessonId");
        var typed = field.Add(new TestRhythm { inputField = field.Add<InputField>() });
        App.Run(0.1);
        Assert.Null(TestRhythm.lessonId);
        typed.Changed(reader.lessons[5].Id);
        Do("open SingPanel", "wait \"码头音乐会\"");
    }
}
