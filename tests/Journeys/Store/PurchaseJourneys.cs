/*
 * Buys coins, cards, gifts and courses through the app's own panels and compares the outcome with
 * what the server holds. Do plays the taps, while Ask, Catalogue and Payments read or prepare the
 * server's side without the screen. Some journeys stop the server or the app in the middle of a
 * payment, and there the order of stopping, paying and starting is the very thing under test.
 * Balances add up within a journey, so each expected number builds on the purchases before it.
 */
using Vesk.App.Api;
using Vesk.App.Store;

namespace Vesk.Journeys;

/// <summary>Coins, monthly cards and gifts for biscuits, from the shelf to the record.</summary>
public sealed class PurchaseJourneys : StoreJourney
{
    /// <summary>
    /// Read from the server and not from the app, so an order booked twice would show up as an
    /// extra entry.
    /// </summary>
    List<int> Payments() => App.Server.Backstage.Payments(Me.id);

    [Fact]
    public void Cards_and_coins_are_there_as_soon_as_they_are_paid()
    {
        // The cancelled till comes first, to show that opening it gives nothing. After that the
        // balance goes from 0 to 300 with the first card, to 1300 with the second, and to 1390
        // with Jar1, whose 90 coins include the 30 of the first-time offer.
        Do("tap MonthCard", "wait ZevorirGoldPanel", "run 1", "tap BoJin/Buy", "tap TestTill/Till/Cancel", "gone TestTill");
        Assert.Equal(0, Me.PickCoin);
        Do("tap BoJin/Buy", "tap TestTill/Till/Pay", "gone TestTill", "see \"使用中\"", "see \"有效期至 2027 年 3 月 30 日\"");
        Assert.Equal(300, Me.PickCoin);

        Do("tap ZuanShi/Buy", "tap TestTill/Till/Pay", "gone TestTill", "run 0.5");
        Assert.Equal(1300, Me.PickCoin);
        Assert.False(App.Stage.Root.Search("YueKaView")!["Months/BoJin_yiGou"].Active);

        Do("tap pay", "run 0.5", "see \"首次多送 30 个\"", "tap Jar1", "tap TestTill/Till/Pay", "gone TestTill", "run 0.5");
        Assert.Equal(1390, Me.PickCoin);
        Assert.False(App.Stage.Root.Search("Jar1")!["Ribbon"].Active);
    }

    [Fact]
    public void A_payment_that_is_cut_off_is_made_once_and_meanwhile_there_is_no_other()
    {
        // While the order for Jar1 is pending, a tap on Jar2 brings the same notice and no second
        // till. The first-time offer disappearing is the sign that the pending order has been
        // booked.
        Do("""
            tap MonthCard
            wait ZevorirGoldPanel
            run 1
            tap pay
            run 0.5
            server stop
            tap Jar1
            tap TestTill/Till/Pay
            wait "只会付一次" 30
            tap "知道了"
            gone TestTill
            tap Jar2
            wait "只会付一次"
            tap "知道了"
            server start
            gone "首次多送 30 个"
            """);
        Assert.Equal(90, Me.PickCoin);

        // The app ends when the server has booked the order, and before it has read the reply.
        Do("run 1", "tap Jar2", "wait TestTill");
        App.Act(App.Stage.Live<TestTill>()!.Pay);
        // SpinUntil gives up after a minute by returning false and does not throw, so a booking
        // that never came shows only in the assertions below.
        SpinWait.SpinUntil(() => Payments().Count == 2, TimeSpan.FromMinutes(1));
        Do("stop", "start", "wait TopPanel", "run 2");
        // The 90 coins of Jar1 and 400 for Jar2 make 490. The list has one entry for each jar, so
        // the order sent before the app ended was not sent again as a new one.
        Assert.Equal(490, Me.PickCoin);
        Assert.Equal([6, 30], Payments());
    }

    [Fact]
    public void A_payment_at_which_the_server_failed_is_made_later_and_known_to_a_store_opened_meanwhile()
    {
        // The store is closed and opened again while the order is pending, so the panel on show at
        // the booking is not the one in which it was paid. The new panel still has the offer and
        // must drop it by itself, as nothing is tapped after the server recovers.
        App.Server.Backstage.FailPurchases(true);
        Do("""
            tap PickCoinWidget
            wait Jar1
            run 0.5
            tap Jar1
            tap TestTill/Till/Pay
            wait "只会付一次"
            tap "知道了"
            run 1
            tap _CloseButton
            run 1
            tap PickCoinWidget
            wait "首次多送 30 个"
            """);
        App.Server.Backstage.FailPurchases(false);
        Do("gone \"首次多送 30 个\" 70");
        Assert.Equal(90, Me.PickCoin);
    }

    [Fact]
    public void Gifts_cost_biscuits_only_once_their_freight_is_paid()
    {
        // 365 biscuits pay for the mug alone but not for the mug and the tuner. The second tap on
        // the tuner takes it out of the choice again, after which the exchange is allowed.
        Do("""
            credit 0 365
            open ExchangePanel
            run 1
            tap "小鸟马克杯"
            run 0.5
            tap "夹式调音器"
            wait "饼干不够啦"
            tap ExchangeBtn
            tap "夹式调音器"
            wait "立即兑换"
            tap ExchangeBtn
            wait NewPurchaseAfterPanel
            run 1
            tap okButton
            include label
            tap addCity
            drag 560,700 560,460 0.4
            run 0.5
            tap save
            wait "河北省-石家庄市-长安区"
            """);
        // Neither a cancelled nor a failed freight payment may touch the biscuits, and the server
        // is asked for the balance, so a stale number on the screen can't hide a loss.
        foreach (var (button, told) in new[] { ("Cancel", "已取消支付"), ("Fail", "支付失败") })
        {
            Do("tap okButton", "tap zhiFuBaoButton", $"tap TestTill/Till/{button}", $"wait \"{told}\"", "run 2");
            Assert.Equal("365", Ask("GET", "user/profile")["userAssetsInfo"]["biscuit"].Text);
        }

        Do("tap okButton", "tap weiXinButton", "tap TestTill/Till/Pay", "gone TestTill");
        // The server goes away just after the till has closed, so the success panel has to come
        // through the outage. The mug costs 200 biscuits, which leaves 165 of 365.
        Do("server stop", "run 3", "server start", "wait ExchangeSuccessPanel 40", "run 1");
        Assert.Equal(165, Me.BiscuitsCoin);
        // One gift was chosen, so there is exactly one child, and its texture is set only if the
        // picture has arrived.
        Assert.NotNull(Assert.Single(App.Wait("_PurchaseSucceeded/Gifts").Children).Require<RawImage>().Texture);
        Do("tap _CheckGift", "wait NewPurchaseAfterPanel", "wait \"小鸟马克杯\"", "see \"x1\"");
    }

    [Fact]
    public void Many_gifts_share_one_line_of_the_slip()
    {
        // With three gifts the slip names the first one chosen and gives the number of all, "彩色拨片等
        // 3 件".
        Do("credit 0 900", "open ExchangePanel", "run 1", "tap \"彩色拨片\"", "run 0.5",
            "tap \"变调夹\"", "run 0.5", "tap \"民谣吉他弦\"", "run 0.5");
        Do("tap ExchangeBtn", "wait NewPurchaseAfterPanel", "run 1",
            "include label", "tap addCity", "run 0.5", "tap save", "tap okButton");
        Do("tap zhiFuBaoButton", "wait \"彩色拨片等 3 件\"");
    }

    [Fact]
    public void A_bought_instrument_is_addressed_once_and_the_offer_of_its_course_can_be_taken_back()
    {
        // The bundle is bought straight at the server, without a till, so the panel opened next
        // finds an order that still lacks its address.
        var bundle = Catalogue().package.products.Find(product => product.productType == "studyPlanAndInstrument")!;
        Ask("POST", "product/buyOne", ("productId", bundle.productId));
        Do("""
            open NewPurchaseAfterPanel
            wait "提交地址"
            include label
            tap addCity
            run 0.5
            tap "天津市"
            run 0.5
            wheel 549,567 -0.4 0.2
            run 0.5
            """);
        var province = App.Stage.Root.Search("selectAddressBg")!.Require<SelectAddress>().SP;
        // An offset of exactly one rowHeight means that the list rests on its second row, 天津市, and
        // not between two rows.
        Assert.Equal(province.rowHeight, province.scrollRect.Content!.Y);
        Do("""
            tap save
            wait "天津市-市辖区-和平区"
            tap okButton
            wait "地址已提交"
            tap ToggleGiftBag
            tap PrimaryToggle
            tap startButton
            tap confirmButton
            wait "七天内可以撤回"
            tap revocationButton
            wait "开始挑战"
            tap _CloseButton
            open ProfilePanel
            tap purchase_gift
            wait "报名“初级课程”的初级挑战"
            pass GuitarStudyMap 17
            tap InstrumentToggle
            wait "“初级课程”已经学完啦"
            tap PrimaryToggle
            wait "“初级课程”已经学完啦"
            """);
        // Single also fails when the same address has been stored twice.
        var address = Assert.Single(Catalogue().addresses);
        Assert.Equal("小满", address.name);
        Assert.Equal("天津市", address.province);
        Assert.Equal("文三路1号", address.detailAddress);
    }

    [Fact]
    public void A_challenge_says_when_its_time_is_up_and_when_everything_is_learnt()
    {
        var course = Catalogue().package.products.Find(product => product.giftCourseType == GiftCourseType.Primary)!;
        Ask("POST", "product/buyOne", ("productId", course.productId));
        Ask("POST", "studyPlan/startOne", ("studyPlanDegree", "Primary"));
        // The days add up over the rounds: at 180 days the challenge is still running, and one
        // more day, 181 in all, ends it.
        foreach (var (days, told) in new[] { (180, "挑战进行中"), (1, "挑战时间到了") })
        {
            Do($"""
                stop
                date +{days}
                start
                wait TopPanel
                run 2
                open NewPurchaseAfterPanel
                run 1
                tap PrimaryToggle
                wait "{told}"
                """);
        }
        // Finishing the lessons counts even after the time is up: the praise takes the place of
        // the expired notice once the tab is left and chosen again.
        Do("pass GuitarStudyMap 17", "tap GiftToggle", "tap PrimaryToggle", "wait \"“初级课程”已经学完啦，真棒！\"");
    }

    [Fact]
    public void Another_province_begins_with_its_first_city_and_district_whatever_their_names()
    {
        Do("open NewPurchaseAfterPanel", "run 1");
        var wheels = App.Stage.Root.Search("selectAddressBg")!.Require<SelectAddress>();
        var saved = new Region("北京市", "市辖区", "朝阳区");
        App.Act(() => wheels.Open(saved));
        Assert.Equal(saved, wheels.Chosen);
        // The index counts from zero, so 6 is the seventh province. 长春市 has a 朝阳区 too, so a
        // district kept by its name would stay 朝阳区 where the first one, 南关区, is expected.
        App.Act(() => wheels.SP.InitSelect(6));
        Assert.Equal(new Region("吉林省", "长春市", "南关区"), wheels.Chosen);
    }

    [Fact]
    public void The_older_gift_bag_takes_one_address_for_all_bought_instruments()
    {
        foreach (var instrument in Catalogue().package.products.FindAll(product => product.productType == "instrumentOnly"))
            Ask("POST", "product/buyOne", ("productId", instrument.productId));
        Do("""
            open OldGiftBagPanel
            run 1
            tap _AddressToggleAP
            run 0.5
            tap _NameInput
            type "小满"
            tap _PhoneInput
            type "13800138000"
            tap _WeChatIdInput
            type "xiaoman"
            tap _SummitButton
            run 0.5
            """);
        // The detailed address was left out of the first attempt, so nothing may have been stored
        // yet.
        Assert.Empty(Catalogue().addresses);

        Do("""
            tap _DetailAddressInput
            type " 杭州市文三路1号 "
            tap _SummitButton
            wait "你有几个订单"
            key Escape
            run 1
            tap _CloseButton
            run 1
            open OldGiftBagPanel
            run 1
            tap _AddressToggleAP
            wait "已提交"
            tap _SummitButton
            """);
        // Once the address has been submitted, another press only shakes the hint. The list still
        // holds two entries, one for each instrument bought, and the spaces typed around the
        // address are gone.
        Assert.True(App.Wait("_Hint").Require<Shake>().isShaking);
        Assert.Equal(["杭州市文三路1号", "杭州市文三路1号"], Catalogue().addresses.Select(address => address.address));
    }

    [Fact]
    public void The_older_gift_bag_tells_the_terms_of_the_grades_that_are_owned()
    {
        // The terms are taken from the catalogue, so the expected sentences follow the server's
        // numbers when these change.
        var catalogue = Catalogue();
        var course = catalogue.package.products.Find(product => product.giftCourseType == GiftCourseType.Primary)!;
        var terms = catalogue.scholarshipPromotion.payload.Find(offer => offer.giftCourseType == GiftCourseType.Primary)!;
        Ask("POST", "product/buyOne", ("productId", course.productId));
        Do($"""
            open OldGiftBagPanel
            run 1
            tap _ProductsToggleAP
            run 1
            see "{terms.finishWithinDays} 天内学完所有小课"
            see "练琴满 {terms.totalPracticeHours} 小时"
            see "分享打卡 {terms.shareDays} 天"
            """);
    }

    [Fact]
    public void On_one_channel_a_code_is_shown_whose_page_takes_the_payment()
    {
        // Asking for the result before anything is paid must give "还没有收到付款". The tap on
        // CodePicture comes last because it opens the address that PayOnPage reads.
        Do("""
            credit 0 565
            start --channel vesk_meizu
            wait TopPanel
            open ExchangePanel
            run 1
            tap "小鸟马克杯"
            run 0.5
            tap ExchangeBtn
            wait NewPurchaseAfterPanel
            run 1
            include label
            tap addCity
            run 0.5
            tap save
            tap okButton
            wait payFinishButton
            run 0.6
            run 0.5
            tap payFinishButton
            wait "还没有收到付款"
            tap CodePicture
            """);
        PayOnPage();
        Assert.Equal(365, Me.BiscuitsCoin);

        // Another one, for which the payment app says that it is paid before it is.
        Do("tap \"知道了\"", "open ExchangePanel", "run 1", "tap \"小鸟马克杯\"", "run 0.5",
            "tap ExchangeBtn", "wait okButton", "run 1", "tap okButton", "wait payFinishButton");
        // The callback claims success although the server has seen no payment, so the app must not
        // show the gift as bought on that word alone. Single throws unless exactly one checkout is
        // in the tree.
        App.Act(() => App.Stage.Root.GetAllBelow<ExchangeCheckout>().Single().androidPaySuccessCallback(""));
        Do("wait \"还没收到支付结果\"", "run 3", "tap CodePicture");
        PayOnPage();
        Do("tap _CheckGift", "wait NewPurchaseAfterPanel", "wait \"小鸟马克杯\"", "see \"x2\"");

        // Plays the browser of the payer: it posts to the address opened last, with that page's
        // own scheme and host as Origin, and throws on an error status. CodePicture has to be
        // tapped before each call, or the address is missing or that of the earlier order.
        void PayOnPage()
        {
            using var browser = new HttpClient(new SocketsHttpHandler { UseProxy = false });
            var page = new Uri(App.Devices.OpenedUrls[^1]);
            browser.DefaultRequestHeaders.Add("Origin", page.GetLeftPart(UriPartial.Authority));
            browser.Send(new HttpRequestMessage(HttpMethod.Post, page), TestContext.Current.CancellationToken)
                .EnsureSuccessStatusCode();
            Do("tap payFinishButton", "wait ExchangeSuccessPanel", "run 1");
        }
    }
}
