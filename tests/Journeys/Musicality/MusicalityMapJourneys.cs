using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.Journeys;

public sealed class MusicalityMapJourneys : Journey
{
    const string BuyCourse = "include buy-course\ntap Stop2\nsolve";

    [Fact]
    public void A_newcomer_rides_to_the_first_stop_unlocks_the_course_and_reaches_the_wharf()
    {
        Do("newcomer musicality\nwait \"先坐一站\"\ntap Station1/Stop/Label\nwait \"买乐感课程就能打开\"");
        Do("tap Station0/Stop\nwait LessonManagerPanel\nrun 1\ntap Stop5\nwait \"先学完前一课\"");
        Do("tap Stop1\nrun 1\nwait LessonManagerPanel\ntap Stop0\nsolve\nwait LatencyMeasurePanel\ntap \"跳过\"\nsolve\ntap Passed/Next\nwait GiftBagPanel");
        Do("run 1\ntap _CloseButton\nrun 1\nwait Stop2/Disc/Lock\ntap Stop2\nwait GiftBagPanel\nrun 1");
        Do("tap _BeforePurchase/buyButton");
        Do("run 0.5\nserver stop\ntap TestTill/Till/Pay\nwait MessageBox 120\ntap _Button1\nserver start\ngone TestTill");

        // The payment is completed by itself.
        Do("wait \"你现在是游客\"\ntap VisitorModePointOutPanel/close\nwait NewPurchaseAfterPanel\nrun 1\ntap _CloseButton");
        Do("wait AddTeacherQRPanel\nrun 1\ntap CloseButton\nrun 1\ntap Stop2\nsolve");
        Do("solve\ntap Passed/Next\ngone Result\ntap Stage/BackButton");
        Do("tap LessonManagerPanel/BackButton\nwait \"民歌一号码头\"\nrun 2\ngone \"听歌水手\" 0\ngone \"先坐一站\" 0");

        Do("tap Station0/Stop\ntap Stop4\nsolve\ntap Passed/Next\ngone Result\nsolve\ntap Passed/Next\nwait Finished\nrun 1");
        Assert.True(AudioManager.Instance.musicSource.IsPlaying);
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
    public void A_notification_is_followed_from_the_map_unless_it_leads_to_another_instruments_world()
    {
        Do("sign-in musicality\nallow\nstop\nstart --push \"giftBag;\"\nwait GiftBagPanel");
        Do("stop\nstart --push \"type;playCourse;order;3;\"\nwait MusicalityMapPanel\nrun 25\nwait MusicalityMapPanel 0");
    }

    [Fact]
    public void Who_taps_twice_on_the_way_to_the_map_while_the_server_is_away_enters_once() => Do("""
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
        tap 70,85          # the same key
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
        Do("sign-in musicality\nallow\nwait MusicalityMapPanel\nstart --region TW\nexercise 11 5\ntap Go\nwait \"長亭外\"");
        Assert.DoesNotContain(App.Wait("Lanes").GetAllBelow<Text>(), word => word.Value == "长");
    }

    [Fact]
    public void One_lesson_leads_to_the_next_through_all_twelve_stations()
    {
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
        Assert.Equal(72, names.Count);
    }

    [Fact]
    public void Exercises_that_are_opened_by_hand_fetch_a_lesson_themselves()
    {
        Do("sign-in musicality\nallow\nlatency 0\nwait MusicalityMapPanel");
        foreach (var panel in new[] { "RhythmPanel", "ChordPanel", "SingPanel", "ListenChoosePanel" })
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
        Assert.Null(TestRhythm.lessonId);
        typed.Changed(reader.lessons[5].Id);
        Do("open SingPanel\nwait \"码头音乐会\"");
    }
}
