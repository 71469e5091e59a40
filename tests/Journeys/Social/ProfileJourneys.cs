/*
 * Works through the profile: choosing an instrument and loading its content, the ways back to
 * where the user came from, the leaderboard and the nickname. Many tests stop the server, move
 * content files away or go back at an awkward moment, and then check that the app neither hangs
 * nor changes the instrument behind the user's back. Rename is shared by the tests that need a
 * certain nickname, and the last test checks the wording of a rank without any screen.
 */
using Vesk.App.Account;
using Vesk.App.Social;
using Vesk.App.Store;

namespace Vesk.Journeys;

public sealed class ProfileJourneys : Journey
{
    static VeskUser Me => VeskApplication.instance.userManager.me!;

    [Fact]
    public void Another_instrument_brings_its_content_and_then_its_worlds()
    {
        // Publishing a change to a ukulele bundle makes the installed content out of date, so that
        // choosing the instrument has to download. The second start comes without a further choice
        // and must still find the ukulele.
        Do("""
            include home
            publish ukulele/studymappanel/unlockaudios.archive/courses.aliases "extra = sounds/click"
            start
            wait TopPanel
            run 2
            tap "Guitar"
            wait ProfilePanel
            run 1
            tap ukuleleBtn
            wait "正在下载新内容"
            gone "正在下载新内容"
            wait "四弦新手"
            run 1
            tap _BackButton
            wait TopPanel
            run 3
            see "Ukulele"
            tap Study
            wait StudyMapPanel
            stop
            start
            wait TopPanel
            """);
        Assert.Equal(Instrument.Ukulele, GlobalData.CurrentInstrument);
    }

    [Fact]
    public void Whoever_cannot_have_another_instrument_or_does_not_wait_for_it_keeps_the_old_one()
    {
        Do("""
            include home
            publish ukulele/studymappanel/unlockaudios.archive/courses.aliases "extra = sounds/click"
            start
            wait TopPanel
            run 2
            tap "Guitar"
            wait ProfilePanel
            run 1
            """);
        // A folder with something in it stands where the downloaded file should go, so that
        // writing fails and the app has to mention the storage.
        var inTheWay = Path.Combine(ResLoader.GetPersistentPathForBundle("ukulele/studymappanel/unlockaudios"), "in the way");
        Directory.CreateDirectory(inTheWay);
        Do("tap ukuleleBtn", "wait \"请检查存储空间\"", "tap \"知道了\"", "gone \"正在下载新内容\"");
        // The parent is removed, that is, the folder with the bundle's own name; the path would
        // otherwise stay blocked for the downloads below.
        Directory.Delete(Path.GetDirectoryName(inTheWay)!, recursive: true);

        // First the bundle itself is missing from the store, then the list of files, so the
        // download gets stuck at two different stages.
        foreach (var lost in new[] { "ukulele/studymappanel/unlockaudios", UConfig.FileList })
        {
            var file = Path.Combine(App.ContentStore!, "android", lost);
            File.Move(file, $"{file}.lost");
            // Escape gives up the waiting. That must end quietly, without a message box.
            Do("run 1", "tap ukuleleBtn", "wait \"正在下载新内容\"", "run 5", "key Escape", "gone \"正在下载新内容\"");
            Assert.False(MessageBox.Instance.IsShow);
            // The file comes back and ten more seconds pass. A download that was given up may not
            // finish late and change the instrument after all.
            File.Move($"{file}.lost", file);
            App.Run(10);
            Assert.Equal(Instrument.Guitar, GlobalData.CurrentInstrument);
        }
        // After all the failures the same button must still work.
        Do("tap ukuleleBtn", "wait \"四弦新手\"");
    }

    [Fact]
    public void New_scripts_that_come_with_an_instrument_need_a_new_start()
    {
        Do("include home", "publish scripts/ProfilePanel.lua \"-- new\"", "start", "wait TopPanel", "run 2");
        // The update appears after the app has started, so the running scripts are already older
        // than those that come with the instrument.
        App.ExtendUpdate("scripts/ProfilePanel.lua", "-- newer");
        Do("tap \"Guitar\"", "wait ProfilePanel", "run 1", "tap ukuleleBtn", "wait \"请重新打开 Tavo\"");
    }

    [Fact]
    public void Whoever_only_tried_another_instrument_goes_back_to_where_they_were()
    {
        // The map is opened first, because the return from the profile must lead there and not to
        // the home screen.
        Do("include home", "map", "wait StudyMapPanel", "run 2", "tap \"Guitar\"", "wait ProfilePanel", "run 1");
        Do("tap musicalityBtn", "wait \"心跳乘客\"", "run 1");
        // Favourites are not offered for the musicality courses.
        Assert.False(App.Shows("CollectionBtn"));

        Do("tap guitarBtn", "wait \"拨弦新手\"", "run 1", "tap _BackButton", "wait StudyMapPanel", "run 2");
        Do("tap \"Guitar\"", "wait ProfilePanel", "run 1");
        // If the choice is not taken back, the same button leads to the new instrument's map
        // instead.
        Do("tap musicalityBtn", "wait \"心跳乘客\"", "run 1", "tap _BackButton", "wait MusicalityMapPanel");
    }

    [Fact]
    public void Whoever_was_sent_to_choose_an_instrument_is_shown_the_way_on()
    {
        Do("include home");
        // Set before the profile opens, as if the user had been sent there to choose.
        App.Act(() => ProfilePanel.hasGuide = true);
        Do("tap \"Guitar\"", "wait ProfilePanel", "wait guideRect", "tap musicalityBtn", "wait GuideClickButton");
        Do("tap GuideClickButton", "wait MusicalityMapPanel");
    }

    [Fact]
    public void Whoever_has_no_instrument_yet_looks_round_and_comes_back()
    {
        Do("include home", "tap \"Guitar\"", "wait ProfilePanel", "run 1",
            "tap NoInstrument", "wait NoInstrumentMapPanel", "run 1");
        // The gramophone silences this source while the panel is open, and leaving the panel has
        // to start it again.
        var music = AudioManager.Instance.musicSource;
        Assert.True(music.IsPlaying);
        Do("tap Gramophone", "run 1");
        Assert.False(music.IsPlaying);
        Do("tap BackButton", "gone NoInstrumentMapPanel", "wait ProfilePanel", "run 1");
        Assert.True(music.IsPlaying);
    }

    [Fact]
    public void The_chest_opens_the_store_at_its_coins_whatever_was_looked_at_before()
    {
        Do("include home");
        // The store is opened once without a wish for the coins. What it showed then must not
        // decide what the chest opens.
        App.Act(() => GiftBagPanel.Open());
        Do("run 2", "key Escape", "gone GiftBagPanel", "tap \"Guitar\"", "wait ProfilePanel", "run 1",
            "tap Coins", "wait GiftBagPanel", "run 1", "wait RechargeView");
    }

    [Fact]
    public void Whoever_could_not_get_to_the_courses_for_the_ear_finds_them_chosen_and_may_choose_again()
    {
        Do("include home", "tap \"Guitar\"", "wait ProfilePanel", "run 1",
            "tap NoInstrument", "wait NoInstrumentMapPanel", "run 1");
        // The request needs time to fail, hence the long wait for the message. The server is back
        // before the user leaves.
        Do("server stop", "tap TrainEar/Front", "wait MessageBox 120", "tap \"好的\"", "server start", "run 1");
        // The musicality courses count as chosen although their map could not be reached, and the
        // guitar can still be picked instead.
        Do("tap BackButton", "gone NoInstrumentMapPanel", "wait \"心跳乘客\"", "run 1", "tap guitarBtn", "wait \"拨弦新手\"");
    }

    [Fact]
    public void Whoever_could_not_get_there_from_a_song_stays_with_the_instrument()
    {
        Do("include home", "course 0", "wait StudyCoursePanel", "run 1");
        // The panel is opened directly from a guitar course, without passing through the profile.
        App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.NoInstrumentMapPanel));
        Do("run 1", "server stop", "tap TrainEar/Front", "wait MessageBox 120", "tap \"好的\"", "server start", "run 1");
        // This time the failed attempt must not change the instrument: the way back leads to the
        // same course, and its map still opens lessons.
        Do("tap BackButton", "wait StudyCoursePanel", "wait \"初次见面\"", "tap BackButton", "wait StudyMapPanel", "run 1",
            "tap _Pivots/0", "wait StudyCoursePanel");
    }

    [Fact]
    public void Whoever_goes_back_twice_on_a_slow_connection_is_led_home_once()
    {
        Do("include home", "tap \"Guitar\"", "wait ProfilePanel", "run 1",
            "tap ukuleleBtn", "wait \"四弦新手\"", "run 1", "server stop");
        // The second tap comes while the first is still waiting for the server. The last eight
        // seconds give a second return home time to arrive and cover the map.
        Do("tap _BackButton", "run 2.2", "tap _BackButton", "run 0.2",
            "server start", "wait TopPanel 40", "run 0.3", "tap Study", "wait StudyMapPanel", "run 8");
        Assert.True(CanvasManager.instance.CheckTopPanel(VeskPanel.StudyMapPanel));
    }

    [Fact]
    public void Whoever_goes_back_while_an_instrument_is_being_changed_can_go_on_with_it()
    {
        Do("include home", "tap \"Guitar\"", "wait ProfilePanel", "run 1");
        // Both calls are made in one action, so going back falls into the middle of the change.
        // The home screen must then show the new instrument and open its song book.
        App.Act(() =>
        {
            ProfilePanel.instance!.SelectInstrument(Instrument.Keyboard);
            ProfilePanel.instance.OnBackClick();
        });
        Do("wait TopPanel", "wait \"Piano\"", "tap Play", "wait SongBookMapPanel");
    }

    [Fact]
    public void A_switch_ends_although_the_server_has_gone()
    {
        Do("include home", "tap \"Guitar\"", "wait ProfilePanel", "run 1", "server stop");
        App.Act(() => ProfilePanel.instance!.SelectInstrument(Instrument.Keyboard));
        // The loading screen has to end by itself within 60, while the server is still away.
        App.WaitUntil(() => !CanvasManager.instance.IsLoadingSplashActive(), "the end of the switch", 60);

        Do("server start", "wait \"琴键新手\"", "tap _BackButton", "wait TopPanel");
    }

    [Fact]
    public void What_was_played_since_the_last_visit_rolls_up_and_counts_on_the_board()
    {
        Do("sign-in", "include learner", "advance 0 3", "wait TopPanel", "run 2", "tap \"Guitar\"", "wait ProfilePanel", "run 2");
        Do("tap toggle_score_time/score", "run 1", "tap _BackButton", "wait TopPanel");
        // The ranking before the lesson is kept, because the checks below compare differences and
        // not fixed totals.
        var before = Me.profileUserAndRankData_MusicCell!.today.userRanking;
        Do("lesson 0 3", "play", "wait ScorePanel", "run 4", "stop", "start", "wait TopPanel", "run 2");
        Do("tap \"Guitar\"", "wait ProfilePanel", "run 2");
        Do("tap toggle_score_time/score", "wait animation/value_2", "run 4");
        var today = Me.profileUserAndRankData_MusicCell!.today.userRanking;
        Assert.Equal(before.practiceCount + 1, today.practiceCount);
        Assert.True(today.totalMusicCell > before.totalMusicCell);
        // The number rolls up, so it is compared after the run, when it has reached its final
        // value.
        Assert.Equal($"{today.totalMusicCell}", App.TextOf("score_value"));

        Do("tap musicellPanel/rank_button", "run 1");
        App.See($"{today.totalMusicCell} 细胞 {today.practiceCount} 次");
        Assert.False(App.Shows("\"心跳乘客\""), "the levels are those of the ear");
        Rename("小满", "小满");
        // A new name must reach the open leaderboard as well, where it stands in exactly two
        // labels.
        Assert.Equal(2, ProfilePanel.instance!.Node["rank"].GetAllBelow<Text>().Count(label => label.Value == "小满"));
        Do("tap rank/share", "wait Sight/cell-day", "run 1");
        App.See($"{today.totalMusicCell} 细胞 {today.practiceCount} 次");
    }

    [Fact]
    public void A_name_is_changed_three_times_a_day()
    {
        Do("include home", "tap \"Guitar\"", "wait ProfilePanel", "run 1");
        // Three changes go through; the fourth is refused with a message.
        foreach (var name in new[] { "小满", "阿澈", "林一禾" })
            Rename(name, name);
        App.Expect("updateNickname");
        Rename("周周", "昵称没有改成功");
        Do("tap \"知道了\"", "run 1", "tap mainPanel/share", "wait Sight/time-all", "run 1");
        // The card carries the last accepted name and not the refused one.
        Assert.Equal("林一禾", App.TextOf("ProfileSharePanel/bg/nickNameText"));
        Assert.NotEqual(Color.Black, App.Stage.Screen.Surround);
        Do("tap BackButton", "run 1", "see \"林一禾\"");

        // Whoever leaves the field in another way keeps the old name.
        string[][] others = [["type \"哈哈\"", "key Escape"], ["key Enter"], ["tap 1300,60"]];
        foreach (var leaving in others)
        {
            Do("tap _ChangeNameButton", "run 0.5");
            Do(leaving);
            Do("run 1", "see \"林一禾\"", "wait _ChangeNameButton");
        }
        Do("tap _BackButton", "wait TopPanel", "run 2", "see \"林一禾\"");
    }

    /// <summary>
    /// The names try a formatting tag with emoji, ten Chinese characters, nineteen Latin ones and
    /// right-to-left letters before a tag.
    /// </summary>
    [Theory]
    [InlineData("<size=200>大😂🎸")]
    [InlineData("爱弹吉他的小明同学呀")]
    [InlineData("Maximilian-Schmidts")]
    [InlineData("שלום<b>")]
    public void A_name_looks_on_every_screen_and_card_as_its_owner_typed_it(string name)
    {
        Do("sign-in", "include learner", "include tour-done", "advance 0 1", "tap UserName", "wait ProfilePanel", "run 1");
        Rename(name, name);
        SeeWhole("ProfilePanel");
        Do("tap mainPanel/share", "run 1");
        SeeWhole("ProfileSharePanel");
        Do("tap BackButton", "run 1", "tap Invite", "run 1");
        SeeWhole("InvitationForGiftPanel");
        Do("tap BackButton", "run 1", "tap _BackButton", "run 2");
        SeeWhole("TopPanel");
        Do("lesson 0 1", "play 0.9", "wait SharePanel 60", "run 1");
        SeeWhole("SharePanel");
        Do("tap SharePanel/BackButton", "wait ScorePanel", "run 1", "tap _RankButton", "run 2");
        SeeWhole("LeaderboardPanel");
        // A recorded performance is needed for the next cards: the film's own sharing panel, the
        // upright share window and the list of recordings after a restart.
        Do("stop", "start", "wait TopPanel", "run 2", "advance 0 3", "lesson 0 3", "run 1.5",
            "tap ScreenRecordingButton", "tap ok", "tap Allow");
        Do("wait StopScreenRecordingButton",
            "play-along 0.9", "tap PlayToggle", "wait ScreenRecordingSharePanel 120", "wait ProgressDone 60");
        SeeWhole("ScreenRecordingSharePanel");
        Do("run 1", "tap ShareButton", "wait SharePlatform 60", "run 0.5", "tap QQ", "run 1");
        SeeWhole("ShareWindowUpright");
        Do("stop", "start", "wait TopPanel", "run 2", "tap UserName", "wait ProfilePanel", "run 1", "tap Recordings", "run 2");
        SeeWhole("PlayRecordPanel");

        // Finds the labels that contain the name and checks that they show it literally. The list
        // must not be empty, since the checks for all labels would pass on an empty one. Rich text
        // has to be off, or a tag in the name would be swallowed, and as many characters must be
        // visible as the label holds, so nothing is cut off.
        void SeeWhole(string panel)
        {
            var labels = App.Wait(panel).GetAllBelow<Text>().FindAll(label => label.Value.Contains(name, StringComparison.Ordinal));
            Assert.NotEmpty(labels);
            Assert.All(labels, label => Assert.False(label.RichText));
            Assert.All(labels, label => Assert.Equal(label.Value.Length, label.VisibleCharacters));
        }
    }

    /// <summary>
    /// Ranks 1 to 20 are shown as a number, others as a share of the top: leading 0.9 gives 10%,
    /// 0.333 gives 67% and 0.004 gives 100%. The share never falls below 1%, even for a ratio of 1,
    /// and rank 0 is treated like a rank beyond the twentieth.
    /// </summary>
    [Theory]
    [InlineData(1, 0.9f, "<size=74>1</size>")]
    [InlineData(20, 0.5f, "<size=74>20</size>")]
    [InlineData(21, 0.9f, "前 10%")]
    [InlineData(21, 0.333f, "前 67%")]
    [InlineData(300, 0.995f, "前 1%")]
    [InlineData(300, 0.004f, "前 100%")]
    [InlineData(0, 1f, "前 1%")]
    public void A_place_is_a_number_up_to_the_twentieth(int rank, float leadingRatio, string expected)
    {
        Do("start --bare");
        App.Act(() => Assert.Equal(expected, ProfilePanel.RankText(rank, leadingRatio)));
    }

    /// <summary>
    /// Types a name and confirms it with Enter. The expected text is the name itself when the
    /// change goes through, or the message when it is refused, so the method serves both outcomes.
    /// </summary>
    void Rename(string name, string expected) =>
        Do("tap _ChangeNameButton", "run 0.5", $"type \"{name}\"", "key Enter", $"wait \"{expected}\"", "run 0.5");
}
