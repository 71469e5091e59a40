/*
 * Visits the tabs of the store as a learner would, buys at the till, and checks prices, texts,
 * films and what remains on offer afterwards. Unlike the journeys that start from StoreJourney,
 * each one signs in by itself, because instrument, region and first screen differ. The store is
 * opened either by a step or by GiftBagPanel.Open within App.Act, and most steps are followed by a
 * run that lets the panel settle before the next tap.
 */
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.App.Learning;
using Vesk.App.Store;
using Vesk.Pack;

namespace Vesk.Journeys;

/// <summary>Leafing through the store, and buying there.</summary>
public sealed class StoreFrontJourneys : Journey
{
    /// <summary>
    /// Only to be read after signing in: the exclamation mark quiets the compiler but does not
    /// check for null.
    /// </summary>
    static VeskUser Me => VeskApplication.instance.userManager.me!;

    [Fact]
    public void Coins_and_a_course_are_bought_at_the_till_and_the_next_visit_offers_what_is_left()
    {
        Do("""
            sign-in guitar
            include learner
            run 3
            tap PickCoinWidget
            wait GiftBagPanel
            wait Jar1
            run 0.5
            tap Jar1
            run 0.5
            tap TestTill/Till/Cancel
            gone TestTill
            """);
        Assert.Equal(0, Me.PickCoin);
        Do("tap Jar1", "run 0.5", "tap TestTill/Till/Pay", "gone TestTill", "run 1");
        Assert.Equal(90, Me.PickCoin);

        Do("""
            tap GiftAndRecharge/Gift
            run 1
            tap PrimaryCourseToggle
            tap _BeforePurchase/buyButton
            run 0.5
            see "198"
            tap TestTill/Till/Pay
            gone GiftBagPanel
            """);
        // The course brings 200 coins on top of the 90 from the jar.
        Assert.Equal(290, Me.PickCoin);

        App.Run(1);
        // Opened afresh, so prices and offers are built from what the learner owns by now: another
        // price is shown, and AllSku is no longer offered.
        App.Act(() => GiftBagPanel.Open());
        Do("run 2", "tap GiftAndRecharge/Gift", "run 1", "see \"228\"");
        Assert.False(App.Stage.Root.Search("AllSku")!.Active);
    }

    [Fact]
    public void The_course_page_shows_its_film_and_notes_and_the_map_below_the_store_knows_what_was_bought()
    {
        Do("sign-in guitar", "include learner", "map", "wait StudyPlanPanel", "run 1", "tap StudyPlanPanel/BackButton", "run 1");
        App.Act(() => GiftBagPanel.Open());
        // The numbers of stations and lessons are counted from the world's own file, so the
        // expected sentence follows the content when courses are added.
        var world = JsonTree.Parse(File.ReadAllText(Path.Combine(PackOptions.OfCheckout().Content, "worlds", "guitar.json")));
        var courses = world["grades"][0]["courses"];
        Do($"""
            run 2
            tap GiftAndRecharge/Gift
            run 3
            wheel 960,600 -4
            run 0.5
            see "{courses.Count} 站，{courses.Sum(course => course["lessons"].Count)} 节小课"
            wheel 960,600 4
            run 0.5
            tap topBg_A/videoBtn_universal
            wait FullScreenVideo
            run 1
            """);
        Assert.True(FullScreenVideo.Current!.player.IsPlaying);
        // The film has to be closed before the next steps, which work on the course page beneath
        // it.
        App.Act(FullScreenVideo.Current.Close);
        Do("""
            wheel 960,600 -40
            run 1
            tap NotesToggle
            run 0.5
            see "购买须知"
            include buy-course
            """);
        // The map was opened before the store, and it must still be loaded after buying from the
        // store on top of it.
        Assert.True(App.Playground.GetMapData(MapName.StudyMap)!.isLoaded);
    }

    [Fact]
    public void The_teacher_can_be_asked_about_instruments_and_events_and_the_terms_lead_back_to_the_instruments()
    {
        Do("""
            sign-in guitar
            include learner
            run 2
            open GiftBagPanel
            run 2
            tap GiftAndRecharge/GiftAndInstrument
            run 1
            wheel 960,600 -40
            gone "礼包价"
            tap ShowRow
            wait "礼包价"
            """);
        Assert.Equal("547", App.Wait("InstrumentAndCourse/buyButton").Require<Text>("price").Value);
        AskTeacher("InstrumentAndCourse");
        Do("tap GiftAndRecharge/EventPlanning", "run 1");
        AskTeacher("Event");
        Do("""
            tap Viewport/Detail
            run 1
            tap AllCourseToggle
            include buy-course
            open GiftBagPanel
            run 2
            tap GiftAndRecharge/SellInstrument
            run 1
            """);
        AskTeacher("SellGuitarOrUkulele");

        // The tab's name is part of the path, so the Help button of that very tab is pressed. The
        // panel must be gone at the end, because the caller goes on to tap the store behind it.
        void AskTeacher(string tab) =>
            Do($"tap {tab}/Help", $"wait \"{Me.wechat}\"", "run 0.5", "tap CloseButton", "gone AddTeacherQRPanel", "run 0.5");
    }

    [Fact]
    public void An_event_comes_closer_to_its_end_while_another_tab_is_shown()
    {
        Do("sign-in guitar", "include learner", "run 2", "open GiftBagPanel", "run 2",
            "tap GiftAndRecharge/EventPlanning", "run 1");
        // 3599 seconds are 59 minutes and 59 seconds. After 120 seconds on another tab about 3478
        // are left, which is 57 minutes and some seconds, so the clock must not stand still while
        // hidden.
        App.Act(() => App.Stage.Root.Search("daojishi")!.Require<DaoJiShi>().ShowTimeOf(
            new() { displayCountdownTimer = "true", countdownTimerInSeconds = "3599" }));
        var minutes = App.Wait("daojishi").Require<Text>("fen");
        Assert.Equal("59", minutes.Value);
        Do("tap GiftAndRecharge/Recharge", "run 120", "tap GiftAndRecharge/EventPlanning", "run 0.5");
        Assert.Equal("57", minutes.Value);

        // However it is moved, the tab comes to rest with one of its two pages in view.
        var pages = App.Stage.Live<EventPlanning>()!.pages;
        // Position 1 is the upper page and 0 the lower one. Each move starts where the last one
        // ended, so the order matters: a slight turn falls back to 1, a drag of 300 goes to 0, a
        // drag back of 50 is too short to leave it, and the strong turn returns to 1.
        foreach (var (move, place) in new[]
        {
            ("wheel 960,500 -0.24", 1), ("drag 960,700 960,400 0.5", 0), ("drag 960,400 960,450 0.5", 0), ("wheel 960,500 1.2 0.3", 1),
        })
        {
            Do(move, "run 1");
            Assert.Equal(place, pages.VerticalPosition);
        }
    }

    [Fact]
    public void The_older_gift_bag_offers_film_and_details_and_reminds_visitors_of_their_account()
    {
        Do("sign-in guitar", "include learner", "run 2");
        // Has to be set before the bag is opened by the next steps.
        App.Act(() => GlobalData.experiment = JsonTree.Parse("""{"giftbag": true}"""));
        Do("""
            open OldGiftBagPanel
            run 1
            tap TryLook_btn
            wait FullScreenVideo
            """);
        App.Act(FullScreenVideo.Current!.Close);
        Do("tap _GuitarToggleBP", "run 0.5", "tap detailsBtn", "wait InstrumentDetailPanel", "run 0.5");
        Do("tap _backBtn", "run 0.5", "tap _CloseButton", "wait TopPanel");
        Assert.True(GlobalData.isShowTopPanelSettingsButton);
    }

    [Theory]
    [InlineData("ukulele", "CN")]
    [InlineData("keyboard", "CN")]
    [InlineData("musicality", "CN")]
    [InlineData("guitar", "TW")]
    public void Every_tab_opens_on_every_instrument(string instrument, string region)
    {
        Do($"start --region {region}", $"sign-in {instrument}", "include learner", "run 2", "open GiftBagPanel", "run 2");
        // ToList fixes the tabs before the first tap. Without it the filter would be evaluated
        // while the taps change the panel.
        foreach (var tab in App.Wait("GiftAndRecharge").Children.Where(tab => tab.Active).ToList())
        {
            Do($"tap GiftAndRecharge/{tab.Name}", "run 1");
            // Texts within the tab bar are left out, since they are there whatever the tab shows.
            // At least two visible texts that are not empty must remain, so a page with a lone
            // heading counts as empty.
            var words = GiftBagPanel.Instance!.Node.GetAllBelow<Text>().Where(text => !text.Node.IsWithin(tab.Parent!));
            Assert.True(words.Count(text => text.Node.ActiveInHierarchy && text.Value != "") > 1, $"{tab.Name} is empty");
        }
    }
}
