/*
 * Lets two newly signed-in friends redeem a learner's invitation and has the learner ask for the
 * reward, then compares the panel with the server's status. The code must be read before the
 * friends sign in, because Ask sends the id of whoever is signed in at that moment.
 */
namespace Vesk.Journeys;

/// <summary>Friends come by an invitation, and what they bring can be asked for.</summary>
public sealed class ReferralJourneys : StoreJourney
{
    const string Status = "referralCashoutRequest/listLatestOneStatus";

    [Fact]
    public void Two_friends_bring_enough_to_ask_for_it_once()
    {
        var code = Ask("GET", Status)["wechatShare"]["pageUrl"].Text.Split('/')[^1];
        // Each platform starts its own installation, so the friends are two accounts apart from
        // the learner's.
        foreach (var platform in new[] { "wechat", "qq" })
        {
            Do($"start --installation {platform}", "board", $"tap {platform}", "tap Accept", "signed-in");
            Ask("GET", "coupon/validate", ("code", code), ("directRedeem", "true"));
        }

        Do("""
            start
            wait TopPanel
            open ProfilePanel
            wait recommend_gift
            run 1
            tap recommend_gift
            wait "演示余额：10 元"
            see "02"
            tap _withdrawBtn
            tap _rulesBtn
            gone _withdrawNowBtn
            tap _withdrawBtn
            tap _rulesBtn
            gone _withdrawNowBtn
            tap _withdrawBtn
            tap _withdrawNowBtn
            tap _aliAccount
            type "xiaoman@example.com"
            key Enter
            type "小满"
            run 0.5
            key Enter
            wait "审核中：10 元"
            see "演示余额：0 元"
            see "满 10 元可提现"
            tap _closeBtn
            run 1
            tap _BackButton
            wait TopPanel
            run 1
            open ProfilePanel
            wait recommend_gift
            """);
        // The reward just reaches the minimum of 10, and the request moves all of it from waiting
        // to reviewing, so nothing is left for a second request.
        Assert.Equal(0, Ask("GET", Status)["amountInWaiting"].AsInt);
        Assert.Equal(10, Ask("GET", Status)["amountInReviewing"].AsInt);
    }
}
