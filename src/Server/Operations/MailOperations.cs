namespace Vesk.Server;

/// <summary>
/// The mail box. Every learner gets the same letters on the first day; what is read and collected is their own.
/// </summary>
internal static class MailOperations
{
    private const string Cause = "mail";

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("mail/listMailsByUserId", List),
        Operation.Post("mail/readOneMail", Read),
        Operation.Post("mail/redeemOneMail", Redeem),
    ];

    private static Mail Named(Call call) =>
        call.Worlds.Rewards.Mails.FirstOrDefault(mail => mail.Id == call.Request.Required("mailId"))
            ?? throw Refusal.NotFound("mail");

    private static object List(Call call)
    {
        var created = call.Learner.ReadAccount().Created;
        var read = call.Learner.Marks.All(Mark.ReadMail);
        var show = call.World.SongBook.Shows.FirstOrDefault();
        var mails = call.Worlds.Rewards.Mails
            .Where(mail => call.Backend.DeliversMail && (mail.Category != Mail.ToShow || show is not null));
        return new
        {
            announcements = mails.Select((mail, age) => new
            {
                _id = mail.Id,
                title = call.Say(mail.Title),
                payload = call.Say(mail.Text),
                isRead = read.Contains(mail.Id).Text(),
                mailType = mail.Reward is null ? "normal" : "reward",
                rewardType = mail.Reward?.Currency ?? "",
                senderAvatar = mail.Picture is null ? "" : call.Link(ServedPictures.AddressOf(mail.Picture)),
                senderAvatarStyle = "",
                mailCategory = mail.Category,
                textToCopy = mail.TextToCopy,
                practiceId = mail.Category == Mail.ToShow ? show!.Song.Id : "",

                // The app sorts by time, so no two may share one.
                created = created.AddSeconds(-age).Text(),
            }),
            events = Array.Empty<object>(),
        };
    }

    private static object Read(Call call)
    {
        var mailId = Named(call).Id;
        call.Learner.Marks.Set(Mark.ReadMail, mailId);
        return new { mailId };
    }

    private static object Redeem(Call call)
    {
        var mail = Named(call);
        var reward = mail.Reward ?? throw Refusal.BadRequest("This mail brings no reward.");
        if (!call.Learner.Wallet.Pay(reward, Cause, mail.Id))
        {
            throw Refusal.AlreadyDone("The reward has been collected.");
        }

        call.Learner.Marks.Set(Mark.ReadMail, mail.Id);
        return new
        {
            userAssetsInfo = call.Learner.Wallet.Describe(),
            amount = reward.Amount.Text(),
            transactionType = reward.Currency,
        };
    }
}
