namespace Vesk.App.Social;

/// <summary>A poster with which the learner invites friends, and how many have come.</summary>
public sealed class InvitationForGiftPanel : SharingPanel
{
    const int Slogans = 2;
    const int TitleToSentence = 10;
    const string Highlight = "#FFD25E";

    public Node captureArea = null!;

    static int FirstTitle => GlobalData.CurrentInstrument switch
    {
        Instrument.Guitar => 995601,
        Instrument.Ukulele => 995603,
        Instrument.Keyboard => 995605,
        _ => 995607,
    };

    public override void OnOpen()
    {
        base.OnOpen();
        Set("Id", app.userManager.me?.NickName ?? "");
        var title = FirstTitle + Stage.Random.Next(Slogans);
        var lines = StrRes.GetText($"{title}").Split('\n');
        Set("mainTitleblack", string.Join('\n', lines));
        Set("mainTitlewhite", string.Join('\n', [.. lines[..^1], $"<color={Highlight}>{lines[^1]}</color>"]));
        Set("dis", StrRes.GetText($"{title + TitleToSentence}"));
        SetContent(new());
        new Http_listFreeReferralInfoByUserId { userId = ServerInterface.getUserId() }.Send(SetContent);
    }

    /// <summary>A poster without its code would lead nobody here.</summary>
    public void ShareBtnEvent() => Node.Require<FriendCode>("Code").Await(() =>
        StartRoutine(Photograph(captureArea, ShowSharePanel, hidden: Node["Sparks"])));

    protected override void OnShared(PlatformType platform)
    {
        if (platform is PlatformType.WeChat or PlatformType.WeChatMoments)
            TallyoSender.Send_Click(TallyoEventID.Profile, $"邀请有礼/分享到{(platform == PlatformType.WeChat ? "微信好友" : "朋友圈")}");
    }

    void ShowSharePanel()
    {
        new Http_createOneShareActivityHaveGift { userId = ServerInterface.getUserId(), targetDestination = "noCashReferral" }
            .Send();
        Offer(new ShareContent(PicturePath), AppConst.SharePlatformsNew);
    }

    void SetContent(Json_freeReferralInfo data)
    {
        if (!IsDestroyed)
            Set("invitateNum", StrRes.Format("995620", $"{data.referralCount:D2}"));
    }

    void Set(string name, string value) => Node.Require<Text>(name).Value = value;
}
