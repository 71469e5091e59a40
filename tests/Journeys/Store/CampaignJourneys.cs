/*
 * Plays the campaign through: a learner shares a link, five friends sign in and redeem its code,
 * and the learner collects the course and 100 coins. The order matters, since the code comes from
 * the learner's registration and the reward needs the friends.
 */
namespace Vesk.Journeys;

/// <summary>The event of the musicality course.</summary>
public sealed class CampaignJourneys() : StoreJourney("guitar")
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Friends_light_the_lamps_and_bring_the_musicality_course(bool isFirstReplyLost)
    {
        Do("""
            open GiftBagPanel
            run 2
            tap GiftAndRecharge/EventPlanning
            tap CampaignKey
            tap wxShareBtn
            run 1
            tap Post
            run 1
            """);
        // The code is the last part of the link, so a link ending in "/abc" gives "abc".
        var code = Ask(
            "POST", "campaign/registerOne", ("campaignName", "musicality-campaign-202007"))["link"].Text.Split('/')[^1];
        // Friends 0 to 4 each get an installation and a phone number of their own, the number
        // ending in that digit, so they count as five learners.
        for (var friend = 0; friend < 5; friend++)
        {
            Do($"""
                start --installation friend{friend}
                board
                tap input_phoneNum
                type "1380013800{friend}"
                tap GetCode
                tap input_smsCode
                type-code
                tap PhoneLogin
                signed-in
                """);
            Ask("GET", "coupon/validate", ("code", code), ("directRedeem", "true"));
        }
        // A start without --installation returns to the learner who shared the link.
        Do("""
            start
            wait TopPanel
            run 1
            open GiftBagPanel
            run 2
            tap GiftAndRecharge/EventPlanning
            run 1
            tap CampaignKey
            run 2
            """);
        // Collects the reward behind the app's back, as if the reply to a first try had been lost.
        // The tap that follows is then the second request and must still lead to BuySuccessPanel.
        if (isFirstReplyLost)
            Assert.True(Ask("POST", "campaign/redeemReward", ("campaignName", "musicality-campaign-202007"))["result"].AsBool);
        Do("""
            tap getProductBtn
            wait BuySuccessPanel
            run 1
            tap myBuyButton
            wait MusicalityMapPanel
            run 2
            open NewPurchaseAfterPanel
            wait "乐感课程"
            see "送你的 100 个拨片币"
            """);
        // The coins must be 100 in both cases, not 200 after a repeated request.
        Assert.Equal(100, Me.PickCoin);
        Assert.False(Catalogue().showMusicalityCampaign);
    }
}
