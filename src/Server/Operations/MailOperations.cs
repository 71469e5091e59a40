/*
 * Lists the learner's letters, marks them as read and pays out their rewards. The three requests
 * share Delivered as their filter, so a letter that is not listed for a call cannot be read or
 * redeemed by it either. The letters themselves are common data and are not changed here. What
 * belongs to the learner is kept in Marks for reading and in the Wallet for rewards.
 */
namespace Vesk.Server;

/// <summary>
/// The mail box. Every learner gets the same letters on the first day; what is read and collected is their own.
/// </summary>
static class MailOperations
{
    /// <summary>
    /// Together with the mail's id this identifies a payment in the wallet. Pay and Paid must use
    /// the same value, or collected rewards would show as open.
    /// </summary>
    const string Cause = "mail";

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("mail/listMailsByUserId", List),
        Operation.Post("mail/readOneMail", Read),
        Operation.Post("mail/redeemOneMail", Redeem),
    ];

    /// <summary>
    /// Newest first. An instrument without shows gets no invitation to one, and only the mainland's settings take codes.
    /// </summary>
    static List<Mail> Delivered(Call call) =>
    [
        .. call.Worlds.Rewards.Mails
            .Where(mail => mail.Category != Mail.ToShow || call.World.SongBook.Shows.Count > 0)
            .Where(mail => call.Request.Region == "CN" || (mail.TextToCopy == "" && mail.Category != Mail.ToInvitation)),
    ];

    /// <summary>
    /// A letter withheld by Delivered is refused in the same way as an unknown id.
    /// </summary>
    static Mail Named(Call call) =>
        Delivered(call).Find(mail => mail.Id == call.Request.Required("mailId")) ?? throw Refusal.NotFound("mail");

    static object List(Call call)
    {
        var created = call.Learner.ReadAccount().Created;
        // A lookup gives an empty sequence for a missing key, so a box without events still yields
        // an empty list.
        var mails = Delivered(call).ToLookup(mail => mail.Category == Mail.Event);
        return new
        {
            // The app sorts by time, so no two may share one.
            announcements = mails[false].Select((mail, age) => DescribeAnnouncement(call, mail, created.AddSeconds(-age))),
            events = mails[true].Select(mail => DescribeEvent(call, mail)),
        };
    }

    /// <summary>
    /// The time passed in is already shifted: the first letter has the account's creation time, the
    /// second is one second older, the third two. Taking Shows[0] relies on Delivered, which drops
    /// invitations to a show when there are none.
    /// </summary>
    static object DescribeAnnouncement(Call call, Mail mail, DateTimeOffset created) => new
    {
        _id = mail.Id,
        title = call.Say(mail.Title),
        payload = call.Say(mail.Text),
        isRead = call.Learner.Marks.Has(Mark.ReadMail, mail.Id).Text(),
        isRedeemed = IsRedeemed(call, mail),
        mailType = mail.Type,
        rewardType = mail.Reward?.Currency ?? "",
        senderAvatar = PictureOf(call, mail),
        senderAvatarStyle = "",
        mailCategory = mail.Category,
        textToCopy = mail.TextToCopy,
        practiceId = mail.Category == Mail.ToShow ? call.World.SongBook.Shows[0].Song.Id : "",
        created = created.Text(),
    };

    static object DescribeEvent(Call call, Mail mail) => new
    {
        _id = mail.Id,
        title = call.Say(mail.Title),
        payload = call.Say(mail.Text),
        isRead = call.Learner.Marks.Has(Mark.ReadMail, mail.Id).Text(),
        isRedeemed = IsRedeemed(call, mail),
        mailType = mail.Type,
        rewardType = mail.Reward?.Currency ?? "",
        image = PictureOf(call, mail),
    };

    /// <summary>
    /// Asks the wallet for the payment itself, so there is no separate mark that could disagree
    /// with it.
    /// </summary>
    static bool IsRedeemed(Call call, Mail mail) => call.Learner.Wallet.Paid(Cause, mail.Id) is not null;

    static string PictureOf(Call call, Mail mail) =>
        mail.Picture is null ? "" : call.Link(ServedPictures.AddressOf(mail.Picture));

    static object Read(Call call)
    {
        // Resolving the letter first keeps marks from being set for ids that were not delivered.
        var mailId = Named(call).Id;
        call.Learner.Marks.Set(Mark.ReadMail, mailId);
        return new { mailId };
    }

    static object Redeem(Call call)
    {
        var mail = Named(call);
        var reward = mail.Reward ?? throw Refusal.BadRequest("This mail brings no reward.");
        // Pay both attempts the payment and tells whether it was made, so no earlier check is
        // needed. On false the method ends before the letter is marked.
        if (!call.Learner.Wallet.Pay(reward, Cause, mail.Id))
            throw Refusal.AlreadyDone("The reward has been collected.");

        // Collecting a reward also counts as reading the letter.
        call.Learner.Marks.Set(Mark.ReadMail, mail.Id);
        return new
        {
            userAssetsInfo = call.Learner.Wallet.Describe(call.World),
            amount = reward.Amount.Text(),
            transactionType = reward.Currency,
        };
    }
}
