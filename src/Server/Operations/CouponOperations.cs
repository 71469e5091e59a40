/*
 * Checks an entered code and, if the request has the flag directRedeem, redeems it. Validate looks
 * among the configured coupons first and takes the code for an invitation only when none matches.
 * A row in coupon_uses marks a coupon as redeemed, and an order that names its code marks a
 * discount as spent; UnspentDiscount combines the two for the catalogue. Redeem makes no checks
 * itself, so Validate must have made them.
 */
namespace Vesk.Server;

/// <summary>
/// Exchange codes: a gift pays at once, a discount is remembered and priced into the catalogue, and the code of an invitation
/// makes the learner somebody's friend.
/// </summary>
static class CouponOperations
{
    static readonly Phrase Welcome = new("朋友的邀请", "朋友的邀請");
    static readonly Phrase OwnCode = new("这是你自己的邀请码，发给朋友用吧", "這是你自己的邀請碼，傳給朋友用吧");
    static readonly Phrase Accepted = new("你已经接受过朋友的邀请了", "你已經接受過朋友的邀請了");

    /// <summary>
    /// A Get that can redeem, and so has to be marked as writing.
    /// </summary>
    public static IEnumerable<Operation> All => [Operation.Get("coupon/validate", Validate) with { Writes = true }];

    /// <summary>The largest discount that the learner has redeemed and not spent yet.</summary>
    public static Coupon? UnspentDiscount(Call call) => call.Worlds.Rewards.Coupons
        .Where(coupon => coupon.Type == Coupon.Discount && HasRedeemed(call, coupon) && !HasSpent(call, coupon))
        .MaxBy(coupon => coupon.Amount);

    /// <summary>
    /// Ignores case and surrounding spaces; a null code matches nothing. The queries use
    /// coupon.Code and not the text entered, so each spelling leads to the same rows.
    /// </summary>
    static Coupon? Find(Call call, string? code) =>
        call.Worlds.Rewards.Coupons.FirstOrDefault(coupon =>
            coupon.Code.Equals(code?.Trim(), StringComparison.OrdinalIgnoreCase));

    static bool HasRedeemed(Call call, Coupon coupon) =>
        call.Sql.Any($"select 1 from coupon_uses where code = {coupon.Code} and learner = {call.Learner.Id}");

    /// <summary>
    /// A gift pays when it is redeemed and no order follows, so it counts as spent at once. Ask
    /// this only about a coupon that the learner has redeemed.
    /// </summary>
    static bool HasSpent(Call call, Coupon coupon) => coupon.Type == Coupon.Gift
        || call.Sql.Any($"select 1 from orders where coupon = {coupon.Code} and learner = {call.Learner.Id}");

    static object? Validate(Call call)
    {
        if (Find(call, call.Request["code"]) is not { } coupon)
            return ValidateInvitation(call);

        // Whoever enters a discount again reads that it still counts.
        var isOwn = HasRedeemed(call, coupon);
        // For a learner's own coupon only their spending matters. For others, a one-time coupon is
        // gone once anybody has redeemed it.
        var isUsedUp = isOwn
            ? HasSpent(call, coupon)
            : coupon.IsOneTime && call.Sql.Any($"select 1 from coupon_uses where code = {coupon.Code}");
        // A coupon still counts on its day of expiry. Without a date the comparison is false and
        // its negation true, so it does not expire; written as Expires >= Today, a null date would
        // be refused.
        var allowToRedeem = !isUsedUp && !(coupon.Expires < call.Today);
        // Without the test of isOwn, entering a discount again would record a second use.
        if (allowToRedeem && !isOwn && call.Request.Flag("directRedeem"))
            Redeem(call, coupon);

        return Describe(call, coupon, allowToRedeem, Phrase.Empty);
    }

    static object Describe(Call call, Coupon coupon, bool allowToRedeem, Phrase memo) => new
    {
        coupon = new
        {
            code = coupon.Code,
            couponType = coupon.Type,
            rewardType = coupon.Type == Coupon.Gift ? Reward.PickCoin : "",
            rewardAmount = coupon.Amount,
            allowToRedeem,
            memo = call.Say(memo),
            description = call.Say(coupon.Description),
            isOneTime = coupon.IsOneTime,
            isOneTimePerUser = true,
        },
    };

    /// <summary>To the app this is a gift. Null if the code is none of an invitation either.</summary>
    static object? ValidateInvitation(Call call)
    {
        if (Invitation.Find(call.Sql, call.Request["code"] ?? "") is not { } invitation)
            return null;

        var welcome = new Reward(call.Worlds.Rewards.Invitations.FriendPickCoins, Reward.PickCoin);
        // Asked before Accept, so that the answer to a successful redemption doesn't carry a
        // refusal.
        var allowToRedeem = invitation.IsOpenTo(call.Learner);
        if (allowToRedeem && call.Request.Flag("directRedeem"))
            invitation.Accept(call.Learner, welcome);

        // Made only to give the answer the form of a gift; it is not stored.
        var coupon = new Coupon(invitation.Code, Coupon.Gift, welcome.Amount, IsOneTime: false, Expires: null, Welcome);
        var refusal = invitation.Learner == call.Learner.Id ? OwnCode : Accepted;
        return Describe(call, coupon, allowToRedeem, allowToRedeem ? Phrase.Empty : refusal);
    }

    static void Redeem(Call call, Coupon coupon)
    {
        call.Sql.Run($"insert into coupon_uses values ({coupon.Code}, {call.Learner.Id}, {call.Now})");
        if (coupon.Type == Coupon.Gift)
            call.Learner.Wallet.Pay(new Reward(coupon.Amount, Reward.PickCoin), "coupon", coupon.Code);
    }
}
