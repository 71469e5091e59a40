/*
 * Tests what learners gain by bringing others: invitation codes, the five-friend campaign, shared
 * recordings, the cash-out of referral money and the reward for a first share. A code starts at
 * one learner, through CodeOf, an invitation page or a campaign link, and Enter redeems it as
 * another learner. The tests then read counts, coins and balances on either side, and repeat the
 * action to show that it is rewarded once. Friends are fresh installs that sign in, because a
 * learner can accept only one invitation.
 */
using System.Buffers.Binary;
using System.Text.RegularExpressions;

namespace Vesk.Server.Tests;

public class InvitationTests : ServerTest
{
    const string CampaignName = "musicality-campaign-202007";

    [Fact]
    public void A_friend_who_enters_the_code_counts_once()
    {
        // The name contains markup so that the page shows whether it is escaped.
        App.Post("user/updateNicknameById", new { nickname = "<b>小满" });
        var picture = App.Get("user/getQRCode", new { imageSize = 148, location = "scorePage" });
        var page = App.Fetch($"/invite/{picture.Text("identifier")}").Body;
        Assert.Contains("&lt;b&gt;小满请你", page);
        // The page prints the code as four characters, a space and two more. The space stays in,
        // and the code is entered below in lower case, so neither may matter.
        var code = Regex.Match(page, "<b>([A-Z0-9]{4} [A-Z0-9]{2})</b>").Groups[1].Value;
        var friend = Install().SignIn();
        var other = Install().SignIn();

        Assert.Contains("自己的邀请码", App.Get("coupon/validate", new { code }).Text("coupon.memo"));
        // In turn: one's own code is refused, a friend's first entry counts, and the same friend's
        // second does not.
        Assert.Equal([false, true, false], new[] { App, friend, friend }.Select(app => Enter(app, code.ToLowerInvariant())));
        Assert.Equal("0", Coins(App));
        Assert.Equal("10", Coins(friend));
        Assert.False(Enter(friend, CodeOf(other)));
        Assert.Contains("已经接受过", friend.Get("coupon/validate", new { code = CodeOf(other) }).Text("coupon.memo"));
        // Looking at a code without directRedeem only checks it, so the count below is still 1.
        Assert.Empty(other.Get("coupon/validate", new { code }).Text("coupon.memo"));
        Assert.Equal(1, App.Get("referral/listFreeReferralInfoByUserId").Int("referralCount"));

        // A friend who leaves still counts for the one who invited them.
        friend.Post("user/applyForDeletion");
        Assert.Equal(1, App.Get("referral/listFreeReferralInfoByUserId").Int("referralCount"));
    }

    [Theory]
    [InlineData("CN", true)]
    [InlineData("TW", false)]
    public void Friends_are_told_a_code_where_it_can_be_entered(string region, bool isTold)
    {
        var app = Install();
        // The learner signs in first in the other region, then in the one under test. The code's
        // visibility must follow the later region.
        app.Region = region == "CN" ? "TW" : "CN";
        app.SignIn();
        app.Region = region;
        var picture = app.SignIn().Get("user/getQRCode", new { imageSize = 148, location = "scorePage" });

        var page = app.Fetch($"/invite/{picture.Text("identifier")}").Body;
        Assert.Equal(isTold, page.Contains("ticket\">"));
        // A learner without a nickname appears under a default one with four digits; the pattern
        // accepts both scripts.
        Assert.Matches("[学學] [0-9]{4} [请請]", page);
    }

    [Theory]
    [InlineData(148, "scorePage")]
    [InlineData(223, "profilePage")]
    public void The_QR_picture_has_the_size_asked_for(int imageSize, string location)
    {
        var code = App.Get("user/getQRCode", new { imageSize, location });
        var picture = App.Fetch(code.Text("qrCodeImageLink"));

        // In a PNG the width follows the 8-byte signature and the 4-byte length and 4-byte type of
        // the first chunk, so it is a big-endian number at offset 16.
        var width = BinaryPrimitives.ReadInt32BigEndian(picture.Bytes.AsSpan(16));
        Assert.Equal("image/png", picture.ContentType);
        Assert.Equal(imageSize, width);
        Assert.Matches("^[A-Za-z0-9_-]+$", code.Text("identifier"));
        // Asking again must give the same identifier, or invitations already handed out would
        // differ from new ones.
        Assert.Equal(code.Text("identifier"), App.Get("user/getQRCode", new { imageSize, location }).Text("identifier"));
        Assert.Equal(404, App.Fetch("/qr/AAAAAA-s-100000").Status);
        Assert.Equal(404, App.Fetch($"/qr/{new string('A', 3000)}-s-100").Status);
    }

    [Fact]
    public void Five_friends_bring_the_musicality_course_once()
    {
        bool Redeem() => App.Post("campaign/redeemReward", new { campaignName = CampaignName }).Bool("result");
        var link = App.Post("campaign/registerOne", new { campaignName = CampaignName }).Text("link");
        // Registering twice must keep the link, since friends may already have it.
        Assert.Equal(link, App.Post("campaign/registerOne", new { campaignName = CampaignName }).Text("link"));
        Assert.False(Redeem());

        for (var friends = 1; friends <= 5; friends++)
            Assert.True(Enter(Install().SignIn(), link.Split('/')[^1]));

        var state = App.Get("campaign/getInfoByCampaignName", new { campaignName = CampaignName });
        Assert.Equal(5, state.Int("targetConversionNumber"));
        Assert.Equal(5, state.List("userCampaigns").Count);
        Assert.Contains("灯全亮了", App.Fetch(link).Body);
        Assert.True(Redeem());
        Assert.False(Redeem());
        // The reward shows only under this instrument: the lessons are unlocked and the first
        // product has order data.
        App.Instrument = "Musicality";
        Assert.All(App.Lessons("MusicianStudyMap", 0), lesson => Assert.True(lesson.Bool("isUnlocked")));
        Assert.NotNull(App.Get("product/listAllProductsV2").List("package.products")[0]["orderInfo"]);
    }

    [Fact]
    public void A_shared_recording_has_a_page_that_plays_it()
    {
        var song = App.Get("practice/search", new { keyword = "茉莉花" }).List("practices")[0].Text("_id");
        // A new GUID per call keeps the keys apart, as a used key is refused.
        string Upload(TestClient app, byte[] file, string extension) =>
            app.Upload("upload/createOne", file, new { key = $"{Guid.NewGuid()}1800000000{extension}" }).Payload.Text("link");
        Answer Share(string audioLink, string imageLink) =>
            App.TryPost("audioShare/createOneFromLink", new { audioLink, imageLink, practiceId = song });
        // An MP3 may begin with an "ID3" tag, which lets these few bytes pass as sound.
        var audio = Upload(App, "ID3 and sound"u8.ToArray(), ".mp3");
        var picture = Upload(App, Png, ".png");

        var reply = Share(audio, picture);

        Assert.False(reply.Envelope.Bool("errorFlag"));
        var page = App.Fetch(reply.Payload.Text("pageUrl")).Body;
        // Only the paths are compared, so the page may leave out scheme and host.
        Assert.All(["茉莉花", new Uri(audio).AbsolutePath, new Uri(picture).AbsolutePath], part => Assert.Contains(part, page));
        Assert.DoesNotContain(App.UserId, page);
        // Three refusals: sound and picture swapped, a link to nothing, and a picture that another
        // learner uploaded.
        Assert.Equal(ErrorCodes.BadRequest, Share(picture, audio).Code);
        Assert.Equal(ErrorCodes.NotFound, Share(audio + "x", picture).Code);
        Assert.Equal(ErrorCodes.Forbidden, Share(audio, Upload(Install().SignIn(), Png, ".png")).Code);

        App.Post("user/applyForDeletion");
        Assert.Equal(404, App.Fetch(reply.Payload.Text("pageUrl")).Status);
    }

    [Fact]
    public void What_friends_bring_can_be_asked_for_once()
    {
        string? Ask(string realName) =>
            App.TryPost("referralCashoutRequest/createOne", new { realName, alipayAccount = "xiaoman@example.com" }).Code;
        (int, int, string) Balance()
        {
            var status = App.Get("referralCashoutRequest/listLatestOneStatus");
            return (status.Int("amountInWaiting"), status.Int("amountInReviewing"), status.Text("status"));
        }
        // One friend brings 5, which is too little to ask for; the second makes it 10, which is
        // accepted.
        Enter(Install().SignIn(), CodeOf(App));
        Assert.Equal((5, 0, ""), Balance());
        Assert.Equal(ErrorCodes.NotEnough, Ask("小满"));

        Enter(Install().SignIn(), CodeOf(App));
        // The blank name is refused without using up the balance. The accepted request moves all
        // 10 into review, leaving nothing for the third.
        Assert.Equal([ErrorCodes.BadRequest, null, ErrorCodes.NotEnough], new[] { " ", "小满", "小满" }.Select(Ask));
        Assert.Equal((0, 10, "reviewing"), Balance());
    }

    [Fact]
    public void The_first_share_is_rewarded_once()
    {
        var fields = new { campaignName = "20180501SharePromotion" };

        Assert.Equal("10", App.Post("transaction/addTransactionByCampaign", fields).Text("userAssetsInfo.pickCoin"));

        // The repeat is refused, and the coins below are still 10 rather than 20.
        Assert.Equal(ErrorCodes.AlreadyDone, App.TryPost("transaction/addTransactionByCampaign", fields).Code);
        Assert.Equal("10", Coins(App));
        Assert.Equal("true", App.Profile().Text("flags.is20180501SharePromote"));
    }

    /// <summary>
    /// directRedeem makes the check redeem the code as well, so calling this changes state. The
    /// result tells whether the code was accepted.
    /// </summary>
    static bool Enter(TestClient app, string code) =>
        app.Get("coupon/validate", new { code, directRedeem = true }).Bool("coupon.allowToRedeem");

    /// <summary>
    /// The invitation code is the first six characters of the identifier behind the QR picture.
    /// </summary>
    static string CodeOf(TestClient app) =>
        app.Get("user/getQRCode", new { imageSize = 148, location = "scorePage" }).Text("identifier")[..6];
}
