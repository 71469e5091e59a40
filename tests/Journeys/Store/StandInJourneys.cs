/*
 * Works the windows that play the payment apps and the sharing service, by tapping their buttons
 * or calling their methods, and checks what they report back. Callbacks write into the shared
 * answers list, whose exact content shows that each action was reported once. The last journey
 * puts an upright stage on top of a scrolled panel and checks that canvas and scroll position
 * return when it goes.
 */
using Vesk.App.Device;
using Vesk.App.Store;

namespace Vesk.Journeys;

/// <summary>The windows that play payment apps and social services, and the stage that turns for some of them.</summary>
public sealed class StandInJourneys : StoreJourney
{
    /// <summary>
    /// xUnit creates a new instance for each test, so the list starts out empty every time.
    /// </summary>
    readonly List<string> answers = [];

    [Fact]
    public void Coins_are_bought_once_however_often_the_button_is_pressed_and_not_at_all_when_refused()
    {
        var pack = Catalogue().pickCoin.products[0];
        void Offer() => App.Act(() => TestTill.Buy(pack.productId, pack.name, pack.price, () => answers.Add("bought")));
        foreach (var button in new[] { "Cancel", "Fail" })
        {
            Offer();
            Do($"tap TestTill/Till/{button}", "gone TestTill");
        }
        Assert.Equal(0, Me.PickCoin);

        Offer();
        // Both presses fall into one Act, so the second comes before the app has run on and closed
        // the till. It must neither report nor book again.
        App.Act(() =>
        {
            App.Stage.Live<TestTill>()!.Pay();
            App.Stage.Live<TestTill>()!.Pay();
        });
        Do("gone TestTill");
        Assert.Equal(["bought"], answers);
        // This is the learner's first purchase of the pack, so the first-time extra comes on top
        // of the normal amount.
        Assert.Equal(int.Parse(pack.rewardAmount) + int.Parse(pack.firstTimeExtraAmount), Me.PickCoin);

        App.Expect("26007");
        var course = Catalogue().package.products[0];
        // The second round tries to buy a course that is already owned. Its callback must not run,
        // so "course" stands in the answers once after two rounds.
        for (var round = 0; round < 2; round++)
        {
            App.Act(() => TestTill.Buy(course.productId, course.name, course.Price, () => answers.Add("course")));
            Do("tap TestTill/Till/Pay", "run 1");
        }
        Do("see \"不用再点了\"");
        Assert.Equal(["bought", "course"], answers);
    }

    /// <summary>
    /// A cancelled or failed payment leaves the order at "created", and only Pay moves it to
    /// "succeeded".
    /// </summary>
    [Theory]
    [InlineData("Cancel", "androidPayFailedCallback 6001", "created")]
    [InlineData("Fail", "androidPayFailedCallback 4000", "created")]
    [InlineData("Pay", "androidPaySuccessCallback", "succeeded")]
    public void The_payment_apps_calls_tell_how_a_gift_order_ended(string button, string told, string status)
    {
        Do("credit 0 999");
        // The node's name is what Pay is given below as the receiver, so the two must stay the
        // same. Told is set to the journey's list, which lets the assertions read what the form
        // was told.
        App.Act(() => App.Stage.Root.AddChild("Form").Add<AddressForm>().Told = answers);
        var gift = Ask("GET", "warehouse/product/listAll")["products"][0]["productId"].Text;
        Ask("POST", "warehouse/product/addOneProductToCart", ("productId", gift));
        var order = Ask("POST", "warehouse/product/checkoutCart", ("provider", "alipay"));
        var number = order["order"]["orderId"].Text;

        App.Act(() => AndroidAgent.Pay(number, order["infoToInitPayment"].Text, "Form"));
        Do($"tap TestTill/Till/{button}", "gone TestTill");

        // Success hands over the order number, which is known only now, while a failure hands over
        // a code that is already part of told.
        Assert.Equal(status == "succeeded" ? $"{told} {number}" : told, Assert.Single(answers));
        Assert.Equal(status, Ask("GET", "warehouse/order/checkOrderStatus", ("orderId", number))["order"]["orderStatus"].Text);
    }

    [Fact]
    public void What_is_shared_is_posted_refused_or_left_and_told_so_once()
    {
        var sdk = VeskApplication.instance.socialSdk;
        sdk.shareHandler = (request, state, platform) => answers.Add($"{request} {state} {platform}");
        var file = Path.Combine(UConfig.DataFolder, "card.jpg");
        File.WriteAllBytes(file, App.Stage.Shared<Renderer>().Capture().ToJPG(90));
        foreach (var button in new[] { "Refuse", "Cancel" })
        {
            App.Act(() => sdk.ShareFile(PlatformType.QQ, file, "茉莉花", "今天弹了 86 分，来听听看！"));
            Do("run 0.5", $"tap ShareWindow/Letterbox/{button}", "gone ShareWindow");
        }
        // Neither refusing nor cancelling may leave a shared file behind, so not even the folder
        // exists.
        Assert.False(Directory.Exists(ShareSdk.FolderOf(PlatformType.QQ)));

        App.Act(() => sdk.ShareWebPage(PlatformType.WeChat, "http://127.0.0.1/share/1", "茉莉花", "", ""));
        App.Act(() =>
        {
            App.Stage.Live<ShareWindow>()!.Post();
            App.Stage.Live<ShareWindow>()!.Post();
        });
        Assert.Equal("茉莉花\nhttp://127.0.0.1/share/1", IClipboard.Current.Text);
        // Requests are numbered on across platforms. Refuse is reported as Fail, and the double
        // Post gives a single Success for request 3.
        Assert.Equal(["1 Fail QQ", "2 Cancel QQ", "3 Success WeChat"], answers);
    }

    [Fact]
    public void A_screen_below_an_upright_one_is_found_as_it_was_left_also_in_another_window()
    {
        Do("tap \"设置\"", "wait SettingPanel", "run 1", "drag 500,800 500,300 0.3", "run 1");
        var list = App.Wait("SettingList");
        var scrolled = list.Y;
        var panel = CanvasManager.instance.mainViews.AddChild("Upright");
        App.Act(() => panel.Add<UprightStage>().Node.Add<Image>());
        Do("run 0.2", "window 1600 900", "run 0.2");
        // The upright stage makes the canvas 1080 wide, also after the window has changed its
        // size. 1600 by 900 has the same proportions as 1920 by 1080, so the width returns to 1920
        // once the stage is destroyed.
        Assert.Equal(1080, CanvasManager.instance.canvasRtf.Width, 0.01);
        App.Act(panel.Destroy);
        Do("run 0.2");
        Assert.Equal(1920, (int)CanvasManager.instance.canvasRtf.Width);
        Assert.Equal(scrolled, list.Y);
    }

    sealed class AddressForm : Component
    {
        /// <summary>
        /// Replaced by the journey's own list before the payment starts.
        /// </summary>
        public List<string> Told = [];

        /// <summary>
        /// Nothing here calls the two callbacks directly; they are reached by their names, so
        /// renaming them would leave the answers empty.
        /// </summary>
        public void androidPaySuccessCallback(string order) => Told.Add($"androidPaySuccessCallback {order}");

        public void androidPayFailedCallback(string code) => Told.Add($"androidPayFailedCallback {code}");
    }
}
