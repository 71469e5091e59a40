namespace Vesk.Server;

/// <summary>
/// Bringing friends, as a referral or for the musicality course. A friend is another account that has entered the code.
/// </summary>
static class InvitationOperations
{
    static readonly Phrase CampaignTitle = new("戴上耳机，一起练耳朵", "戴上耳機，一起練耳朵");
    static readonly Phrase CampaignText = new("{0}请你来学乐感课程", "{0}請你來學樂感課程");

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("user/getQRCode", DescribeCode),
        Operation.Get("referral/listFreeReferralInfoByUserId", call =>
            new { referralCount = Invitation.FriendsOf(call.Learner, Invitation.Referral) }),
        Operation.Get("campaign/getInfoByCampaignName", DescribeCampaign),
        Operation.Post("campaign/registerOne", Register),
        Operation.Post("campaign/redeemReward", call => new { result = Redeem(call) }),
    ];

    /// <summary>The identifier names place and size too, since the app keeps each picture under it.</summary>
    static object DescribeCode(Call call)
    {
        var place = call.Request.OneOf("location", "scorePage", "profilePage");
        var size = call.Request.Integer("imageSize", QrPicture.MinSide, QrPicture.MaxSide);
        var identifier = $"{Invitation.Of(call.Learner, Invitation.Referral).Code}-{place[0]}-{size}";
        return new
        {
            qrCodeImageLink = call.Link(FriendPages.CodeAddress(identifier)),
            identifier,
            category = call.Request["category"] ?? "",
            stage = "",
            instrumentName = call.World.Instrument,
            actualExposureTimes = "0",
        };
    }

    static string NamedCampaign(Call call) =>
        call.Request["campaignName"] == Invitation.Musicality ? Invitation.Musicality : throw Refusal.NotFound("campaign");

    static object DescribeCampaign(Call call) => new
    {
        targetConversionNumber = call.Worlds.Rewards.Invitations.CampaignTarget,
        userCampaigns = Enumerable.Repeat(new { }, Invitation.FriendsOf(call.Learner, NamedCampaign(call))),
    };

    static object Register(Call call) => new
    {
        link = call.Link(FriendPages.CampaignAddress(Invitation.Of(call.Learner, NamedCampaign(call)).Code)),
        title = call.Say(CampaignTitle),
        msg = string.Format(call.Say(CampaignText), call.Learner.ReadAccount().Subject),
        imgUrl = call.Link(ServedPictures.AddressOf(ServedPictures.Listener)),
    };

    /// <summary>
    /// Gives the musicality course once there are enough friends. The order makes it one of the learner's purchases.
    /// </summary>
    static bool Redeem(Call call)
    {
        var friends = Invitation.FriendsOf(call.Learner, NamedCampaign(call));
        return friends >= call.Worlds.Rewards.Invitations.CampaignTarget && StoreOperations.GiveMusicality(call);
    }
}
