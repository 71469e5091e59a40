/*
 * Turns friends who came by referral into a balance and records requests to cash it out. The
 * balance is not stored: Waiting derives it from the number of friends and the rows in cash_outs.
 * Describe shows what is waiting and what has been asked for, together with the rules and an
 * invitation to share. Request asks for the whole balance at once, and its new row brings what is
 * waiting down to 0.
 */
namespace Vesk.Server;

/// <summary>What invited friends bring: a balance in play money, which can be asked for but is never paid out.</summary>
static class CashOutOperations
{
    const int MaxFieldLength = 100;

    static readonly Phrase Title = new("{0}请你一起来弹琴", "{0}請你一起來彈琴");
    static readonly Phrase Message = new("用邀请码登录，两个人一起练", "用邀請碼登入，兩個人一起練");

    /// <summary>
    /// Describe passes both amounts to each rule, the cash for a friend as {0} and the least
    /// cash-out as {1}, so a rule may use either or neither.
    /// </summary>
    static readonly Phrase[] Rules =
    [
        new("把邀请发给朋友，朋友登录自己的账号，在设置里输入邀请码。", "把邀請發給朋友，朋友登入自己的帳號，在設定裡輸入邀請碼。"),
        new("每来一位朋友，你就多 {0} 元演示余额。", "每來一位朋友，你就多 {0} 元示範餘額。"),
        new("余额满 {1} 元，就可以申请提现。", "餘額滿 {1} 元，就可以申請提領。"),
        new("这是演示活动，不会真的转账。", "這是示範活動，不會真的轉帳。"),
    ];

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("referralCashoutRequest/listLatestOneStatus", Describe),
        Operation.Command("referralCashoutRequest/createOne", Request),
    ];

    static int AskedFor(Learner learner) =>
        learner.Sql.First<int>($"select sum(amount) from cash_outs where learner = {learner.Id}");

    /// <summary>
    /// With 20 for a friend, 3 friends and 40 already asked for, 20 is waiting.
    /// </summary>
    static int Waiting(Call call) =>
        call.Worlds.Rewards.Invitations.Cash * Invitation.FriendsOf(call.Learner, Invitation.Referral) - AskedFor(call.Learner);

    static object Describe(Call call)
    {
        var terms = call.Worlds.Rewards.Invitations;
        var asked = AskedFor(call.Learner);
        return new
        {
            status = asked > 0 ? "reviewing" : "",
            referralCount = Invitation.FriendsOf(call.Learner, Invitation.Referral),
            amountInWaiting = Waiting(call),
            amountInReviewing = asked,
            alipayAccount = call.Sql.First<string>(
                $"select account from cash_outs where learner = {call.Learner.Id} order by rowid desc") ?? "",
            referralRules = Rules.Select(rule => string.Format(call.Say(rule), terms.Cash, terms.LeastCashOut)),
            wechatShare = new
            {
                imgUrl = call.Link(ServedPictures.AddressOf(ServedPictures.Bird)),
                pageUrl = call.Link(FriendPages.ReferralAddress(Invitation.Of(call.Learner, Invitation.Referral).Code)),
                title = string.Format(call.Say(Title), call.Learner.ReadAccount().Subject),
                msg = call.Say(Message),
            },
        };
    }

    static void Request(Call call)
    {
        // Trims before measuring, so spaces alone are refused as blank and padding is neither
        // counted nor stored.
        string Field(string name) => call.Request.Required(name).Trim() is { Length: > 0 and <= MaxFieldLength } text
            ? text
            : throw Refusal.BadRequest($"'{name}' is blank or too long.");
        var account = Field("alipayAccount");
        var name = Field("realName");
        var amount = Waiting(call);
        if (amount < call.Worlds.Rewards.Invitations.LeastCashOut)
            throw new Refusal(ErrorCodes.NotEnough, "The balance is too small.");

        // The values go in by position, so they must follow the columns of the table.
        call.Sql.Run($"insert into cash_outs values ({call.Learner.Id}, {amount}, {account}, {name}, {call.Now})");
    }
}
