using Vesk.App.Account;
using Vesk.App.Store;

namespace Vesk.Journeys;

/// <summary>Leafing through the store, and buying there.</summary>
public sealed class StoreFrontJourneys : Journey
{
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
        Do("tap Jar1\nrun 0.5\ntap TestTill/Till/Pay\ngone TestTill\nrun 1");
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
        Assert.Equal(290, Me.PickCoin);

        App.Act(() => GiftBagPanel.isGift = true);
        Do("run 1\nopen GiftBagPanel\nrun 2\ntap GiftAndRecharge/Gift\nrun 1\nsee \"228\"");
        Assert.False(App.Stage.Root.Search("AllSku")!.Active);
    }

    [Theory]
    [InlineData("ukulele", "CN")]
    [InlineData("keyboard", "CN")]
    [InlineData("musicality", "CN")]
    [InlineData("guitar", "TW")]
    public void Every_tab_opens_on_every_instrument(string instrument, string region)
    {
        Do($"start --region {region}\nsign-in {instrument}\ninclude learner\nrun 2\nopen GiftBagPanel\nrun 2");
        foreach (var tab in App.Wait("GiftAndRecharge").Children.Where(tab => tab.Active).ToList())
            Do($"tap GiftAndRecharge/{tab.Name}\nrun 1\nshot build/drive/store-{instrument}-{region}-{tab.Name}.png");
    }
}
