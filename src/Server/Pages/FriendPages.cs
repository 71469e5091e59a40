using Microsoft.AspNetCore.Http;

namespace Vesk.Server;

/// <summary>What friends open in a browser: a shared recording, and the two kinds of invitation with their QR codes.</summary>
sealed class FriendPages(Backend backend)
{
    const string Recordings = "share";
    const string Referrals = "invite";
    const string Campaigns = "campaign";
    const string Codes = "qr";
    const int MaxIdentifierLength = 100;

    static readonly Phrase Wish = new("再来 {0} 位朋友，灯就全亮了", "再來 {0} 位朋友，燈就全亮了");
    static readonly Phrase Thanks = new("灯全亮了，谢谢你们！", "燈全亮了，謝謝你們！");

    public static bool Have(string[] address) => address is [Recordings or Referrals or Campaigns or Codes, _];

    public static string RecordingAddress(string token) => $"/{Recordings}/{token}";

    public static string ReferralAddress(string code) => $"/{Referrals}/{code}";

    public static string CampaignAddress(string code) => $"/{Campaigns}/{code}";

    /// <summary>The picture of a code that leads to an invitation. Its identifier ends in its size.</summary>
    public static string CodeAddress(string identifier) => $"/{Codes}/{identifier}";

    public async Task SendAsync(HttpContext http, string[] address)
    {
        var folder = address[0];
        var name = address[1];
        var reply = (folder == Codes ? DrawCode(name) : await backend.Database.TransactAsync(sql => Show(sql, folder, name)))
            ?? WebPage.Missing;
        await WebPage.SendAsync(http, reply);
    }

    Reply? DrawCode(string identifier) =>
        identifier.Length <= MaxIdentifierLength && identifier.Split('-') is [_, _, var size] && int.TryParse(size, out var side)
        && side is >= QrPicture.MinSide and <= QrPicture.MaxSide
            ? new Reply(StatusCodes.Status200OK, QrPicture.Draw(backend.Origin + ReferralAddress(identifier), side), "image/png")
            : null;

    Reply? Show(Sql sql, string folder, string name)
    {
        if (folder == Recordings)
        {
            var recording = sql.First<Recording>(
                $"select learner, lesson, audio, image, region from shared_recordings where token = {name}");
            return recording is null ? null : Show(sql, recording);
        }

        var invitation = Invitation.Find(sql, name.Split('-')[0]);
        var isReferral = invitation?.Campaign == Invitation.Referral;
        return invitation is null || isReferral != (folder == Referrals) ? null : Show(sql, invitation);
    }

    Reply Show(Sql sql, Recording recording)
    {
        var player = new Learner(sql, recording.Learner, backend.Clock.Now).ReadAccount();
        var lesson = backend.Worlds.FindLesson(recording.Lesson);
        return WebPage.Show(
            "recording.html",
            recording.Region,
            ("nickname", player.Nickname),
            ("avatar", player.Avatar),
            ("song", (lesson?.Name ?? Phrase.Empty).In(recording.Region)),
            ("cover", ServedPictures.CoverOf(lesson)),
            ("picture", UploadStore.AddressOf(recording.Image)),
            ("audio", UploadStore.AddressOf(recording.Audio)));
    }

    Reply Show(Sql sql, Invitation invitation)
    {
        var host = new Learner(sql, invitation.Learner, backend.Clock.Now);
        var account = host.ReadAccount();
        var terms = backend.Worlds.Rewards.Invitations;
        var friends = Invitation.FriendsOf(host, invitation.Campaign);
        var missing = terms.CampaignTarget - friends;
        return WebPage.Show(
            // Only the mainland's settings take codes.
            invitation.Campaign != Invitation.Referral ? "campaign.html"
                : account.Region == "CN" ? "invitation.html"
                : "greeting.html",
            account.Region,
            ("host", account.Subject),
            ("code", $"{invitation.Code[..4]} {invitation.Code[4..]}"),
            ("coins", terms.FriendPickCoins),
            ("target", terms.CampaignTarget),
            ("friends", friends),
            ("wish", missing > 0 ? string.Format(Wish.In(account.Region), missing) : Thanks.In(account.Region)));
    }

    sealed record Recording(string Learner, string Lesson, string Audio, string Image, string Region);
}
