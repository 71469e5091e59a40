/*
 * Follows a learner through the song book: by shelves, tags, search, the index and notification
 * routes to a song, and back to the place that was left. Most scenarios start from the home script
 * and the shared Enter script, then act through Do; where a finger must rest or an animation be
 * started directly, they use Input or the panel's own objects. Positions are read from the live
 * panel before and after an action, so many checks compare two readings and not fixed numbers.
 */
using Vesk.App.Device;
using Vesk.App.Learning;
using Vesk.App.Worlds;

namespace Vesk.Journeys;

/// <summary>How a learner finds a song in the play world, plays it, and comes back.</summary>
public sealed class SongBookJourneys : Journey
{
    /// <summary>
    /// Needs a screen that has Play on it. The scenario that refuses the microphone spells out its
    /// own way in, since "allow" would forestall the question it wants to deny.
    /// </summary>
    const string Enter = """
        allow
        latency 0
        tap Play
        wait SongBookMapPanel
        run 2
        """;

    /// <summary>
    /// Fails when no song book exists, so read it only after the wait for SongBookMapPanel.
    /// </summary>
    static float ScrolledBy => SongBookMapPanel.instance!.Node["Scroll View/Viewport/Content"].Y;

    [Fact]
    public void A_song_is_found_by_two_characters_and_played_and_back_leads_to_where_one_was()
    {
        Do("include home", Enter, "drag 960,700 960,300 0.3", "run 1");
        var scrolled = ScrolledBy;

        Do("tap Search", "type \"三根\"", "wait \"三根弦的早晨\"", "tap \"三根弦的早晨\"", "wait PracticePanel", "run 2");
        Assert.Equal("三根弦的早晨", App.Playground.GetLessonData()!.chineseName);
        Do("tap PlayToggle", "tap _BackBtn", "wait SongBookMapPanel", "run 2");

        // The finger moved 400 pixels, and the range leaves room for gliding. It also rules out a
        // list that never moved, for which the next check would pass without meaning.
        Assert.InRange(scrolled, 300, 600);
        Assert.Equal(scrolled, ScrolledBy, 1);
    }

    /// <summary>
    /// The values after the panel's name become the way back: guitar and ukulele tap PlayToggle
    /// before leaving, while the keyboard's notation is left by a single tap.
    /// </summary>
    [Theory]
    [InlineData("guitar", "三根弦的早晨", "PracticePanel", "tap PlayToggle", "tap _BackBtn")]
    [InlineData("ukulele", "四根弦的早安", "PracticePanel", "tap PlayToggle", "tap _BackBtn")]
    [InlineData("keyboard", "三个琴键", "PianoMusicalNotationPanel", "tap BackButton")]
    public void Every_instrument_has_a_page_with_songs_for_beginners(
        string instrument, string song, string panel, params string[] back)
    {
        Do($"""
            sign-in {instrument}
            wait TopPanel
            run 3
            {Enter}
            see "今日推荐"
            drag 960,800 960,350 0.5
            run 1
            drag 960,800 960,350 0.5
            run 1
            tap "{song}"
            wait {panel}
            run 2
            """);
        Do(back);
        Do("wait SongBookMapPanel");
    }

    /// <summary>
    /// Enter ends the typing but must not take the results away or leave them deaf to taps.
    /// </summary>
    [Fact]
    public void A_song_that_was_found_can_be_tapped_after_the_search_was_ended_by_enter()
    {
        Do("include home", Enter, "tap Search", "type \"三根\"", "wait \"三根弦的早晨\"", "key Enter", "run 1");
        Do("tap \"三根弦的早晨\"", "wait PracticePanel");
    }

    [Fact]
    public void A_tag_brings_its_songs_and_other_songs_come_at_a_tap()
    {
        Do("include home", Enter, "tap \"儿歌\"", "run 2", "see \"小鸭子\"");
        Do("tap SongMenuSecondManager/Heading/swapSongMenu", "run 1", "gone \"儿歌\"");
    }

    [Fact]
    public void A_tag_that_stands_on_the_lowest_shelf_changes_places_with_the_one_above()
    {
        // Reads the names anew at each call, upper shelf first, so that the order before and after
        // can be compared.
        string[] Shelves() =>
        [
            .. new[] { "Second", "Third" }.Select(place =>
                App.Stage.Root.Search($"SongMenu{place}Manager")!.Require<Text>("songMenuName").Value),
        ];
        Do("include home", Enter);
        var shelves = Shelves();

        Do($"tap \"{shelves[1]}\"", "run 2");

        // The two must swap: shelves A and B become B and A. Had the tapped tag merely been copied
        // upwards, B would stand there twice.
        Assert.Equal(shelves.Reverse(), Shelves());
    }

    [Fact]
    public void Few_songs_of_a_theme_stand_on_one_board_and_many_on_two()
    {
        Do("sign-in keyboard", "wait TopPanel", "run 3", Enter, "wheel 960,600 -30", "run 2", "see \"宝岛老歌\"");
        var menu = App.Stage.Root.Search("SongMenuThirdManager")!;
        // Counts the different heights at which visible songs stand: six songs at two heights are
        // two lines. Hidden items are skipped, as they would add lines nobody sees.
        int Lines() => menu.GetAllBelow<SongMenu_SongItem>().Where(song => song.Node.Active).DistinctBy(song => song.Node.Y).Count();
        Assert.Equal(1, Lines());
        Assert.False(menu["LowerShelf"].Active);

        Do("tap SongMenuThirdManager/Heading/swapSongMenu", "run 2", "see \"一起唱\"");
        Assert.Equal(2, Lines());
        Assert.True(menu["LowerShelf"].Active);
    }

    [Fact]
    public void A_strip_pulled_beyond_its_last_song_begins_anew()
    {
        const string pull = """
            drag 1800,850 100,850 0.2
            run 1
            """;
        // The song is first shown to be out of sight, so that seeing it after two pulls proves the
        // strip has moved. The third pull then has to find the strip at its beginning again.
        Do("include home", Enter, "gone \"欢乐颂\"", pull, pull, "see \"再从第一首开始\"", "see \"欢乐颂\"", pull, "see \"十七岁的夏天\"");
    }

    [Fact]
    public void A_strip_that_is_held_before_it_is_let_go_stays_there()
    {
        Do("include home", Enter);
        var input = App.Stage.Shared<Input>();
        float[] Places() => [.. SongBookMapPanel.instance!.Node.GetAllBelow<SongBookContentEffect>().Select(strip => strip.Node.X)];
        var before = Places();
        // Pressed, moved and released by hand, because a second has to pass with the pointer still
        // down; that rest is what takes the swing out of the strip.
        App.Act(() => input.Press(Input.Mouse, new(1400, 230)));
        // Eight moves of 50 pixels, from 1350 down to 1000, make 400 in all from the press at
        // 1400.
        for (var x = 1350; x >= 1000; x -= 50)
            App.Act(() => input.Move(Input.Mouse, new(x, 230)));
        App.Run(1);
        var held = Places();
        App.Act(() => input.Release(Input.Mouse, new(1000, 230)));
        App.Run(1);
        Assert.Equal(held, Places());
        // Just one strip may have followed the pointer, by more than 300 of the 400 pixels; a
        // second one would fail here.
        Assert.Single(before.Zip(held), strip => strip.First - strip.Second > 300);
    }

    [Theory]
    [InlineData("drag 960,900 960,400 0.15", "600,700")]
    [InlineData("drag 900,850 100,850 0.1", "100,850")]
    public void A_finger_that_stops_a_gliding_list_begins_no_song_but_the_next_one_does(string fling, string place)
    {
        // A drag that ends where it began is a press of 0.2 seconds. The same press is used twice:
        // 0.05 seconds after the fling it must merely stop the list, and once the list is at rest
        // it must open a song.
        var press = $"drag {place} {place} 0.2";
        Do("include home", Enter, fling, "run 0.05", press, "run 3", "wait SongBookMapPanel 0", press, "wait PracticePanel");
    }

    [Fact]
    public void The_player_of_a_chosen_show_sways_for_a_while()
    {
        Do("include home", Enter);
        var shows = SongBookMapPanel.instance!.Node.GetBelow<VeskShowManager>()!;
        // Hidden cards are dropped first, so that index 1 is the second card on show.
        var cards = shows.Node.GetAllBelow<VeskShowItem>().FindAll(card => card.Node.Active);
        App.Act(() => shows.SwitchSelectAnima(cards[1].GetItemData()._id));
        App.Run(0.25);
        // A quarter of a second catches the sway in its course; the card that was not chosen must
        // stay level.
        Assert.InRange(cards[1].Node["player"].Rotation, 1.5, 2);
        Assert.Equal(0, cards[0].Node["player"].Rotation);

        App.Run(8);
        // After the sway both turn and size have to be back at rest, or the player would stay
        // crooked.
        Assert.Equal(0, cards[1].Node["player"].Rotation);
        Assert.Equal(1, cards[1].Node["player"].Scale.X);
    }

    /// <summary>
    /// Refusing leads to a choice whose "看谱" opens the sheet instead of the practice screen. From
    /// there, back must reach the book without stopping at the question again.
    /// </summary>
    [Fact]
    public void Whoever_refuses_the_microphone_reads_the_song_and_comes_back() => Do("""
        include home
        tap Play
        wait SongBookMapPanel
        run 2
        tap Search
        type "三根"
        tap "三根弦的早晨"
        tap ok
        tap Deny
        tap "看谱"
        wait TablaturePanel
        run 1
        tap _BackBtn
        wait SongBookMapPanel
        """);

    [Theory]
    [InlineData("playMap;", "SongBookMapPanel")]
    [InlineData("type;playCourse;order;3;", "PlayCoursePanel")]
    [InlineData("music&courseOrder=3&lessonIdx=2&lessonName=Intro;", "PlayCoursePanel")]
    public void A_notification_leads_to_the_song_book_an_album_or_a_song(string route, string panel)
    {
        // playmap1 is marked as done beforehand, so that its guide does not stand between the
        // route and the panel.
        Do("include home", "run 3", "done playmap1");
        App.Act(() => VeskApplication.instance.LocateTo(route));
        Do($"wait {panel}", "run 2");
    }

    [Fact]
    public void All_songs_stand_by_initial_and_the_book_opens_where_it_was_left()
    {
        Do("include home", Enter, "tap IndexBtn", "wait SongBookIndexPanel", "run 1", "see \"阿里郎\"",
            "wheel 1300,500 -1", "gone \"阿里郎\"");
        Do("tap \"S\"", "run 1", "tap \"三根弦的早晨\"");
        // The tuner is a detour on top of the practice screen; after it, back must still lead to
        // the index and to the song chosen there.
        Do("wait PracticePanel", "run 2", "tap PlayToggle", "tap _Tuner", "wait TunerPanel", "run 1");
        Do("tap BackButton", "wait PracticePanel", "run 2");
        Do("tap PlayToggle", "tap _BackBtn", "wait SongBookIndexPanel", "run 1", "see \"三根弦的早晨\"",
            "tap BackButton", "wait SongBookMapPanel");

        App.Act(() => InstrumentSwitcher.SelectInstrument(Instrument.Ukulele, CourseGrade.Null));
        App.Act(() => InstrumentSwitcher.SwitchInstrument(false));
        Do("wait TopPanel", "run 2", Enter, "tap IndexBtn", "wait SongBookIndexPanel", "run 1");
        // A place left in one instrument's index must not be offered in the index of another.
        Assert.False(App.Shows("Previous"));
    }

    [Fact]
    public void A_title_points_to_the_songs_of_the_day_on_the_first_two_visits()
    {
        const string visit = """
            tap Play
            wait SongBookMapPanel
            run 2
            """;
        const string home = """
            run 3
            tap CD
            wait TopPanel
            run 3
            """;
        // The third visit proves the limit; two visits alone would also pass if the title came for
        // ever.
        Do("include home", visit, "see \"从这里挑一首\"", home, visit, "see \"从这里挑一首\"", home, visit, "gone \"从这里挑一首\"");
    }

    [Fact]
    public void The_third_song_may_give_way_to_an_invitation_to_notifications_unless_they_are_allowed_or_it_was_there_lately()
    {
        const string time = "OpenMessagePushPanel_OpenTime";
        // Relies on the search words being typed already. That is why the script for playing ends
        // by typing them again, and the two can follow each other in turn.
        const string song = """
            tap Search
            wait "三根弦的早晨"
            tap "三根弦的早晨"
            """;
        const string played = """
            wait PracticePanel
            run 2
            tap PlayToggle
            tap _BackBtn
            wait SongBookMapPanel
            run 2
            tap Search
            type "三根"
            """;
        Do("include home", Enter, "tap Search", "type \"三根\"", song, played, song, played);
        // Changed after two songs have been played, so that the third meets all the conditions at
        // once: an old opening time and no permission.
        App.Act(() => StoredSettings.SetString(time, "1"));
        App.Act(() => DevicePermissions.Set(DevicePermissions.Notifications, false));

        // Closing the invitation does not start the song, so it is tapped again. This time it
        // opens, since the invitation has just renewed its stored time.
        Do(song, "wait OpenMessagePushPanel", "tap close", "gone OpenMessagePushPanel", song, "wait PracticePanel");
        Assert.NotEqual("1", StoredSettings.GetString(time));

        Do("start", "wait TopPanel", "run 2");
        // The time is made old once more, so that the permission alone can be the reason why no
        // invitation comes.
        App.Act(() => StoredSettings.SetString(time, "1"));
        App.Act(() => DevicePermissions.Set(DevicePermissions.Notifications, true));
        Do(Enter, "tap Search", "type \"三根\"", song, played, song, played, song, "wait PracticePanel");
    }
}
