using Vesk.App.Store;

namespace Vesk.App.Social;

// What is the learner's own, and the ways to it.
public sealed partial class ProfilePanel
{
    const int SharedRanks = 4;
    const float GrowSeconds = 0.25f;

    /// <summary>Opens the store at its coins.</summary>
    public void OnPickCoinButtonClick()
    {
        TallyoSender.Send_Click("账户-拨片币-打开");
        GrowFrom("Coins");
        GiftBagPanel.Open(StoreWish.Coins);
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "initiativeClick", "个人中心");
    }

    public void OnThisWeekPracticeButtonClick() => ShareTime(ProfileShareType.ThisWeek, "账户-本周时长", "playTimeWeekly");

    public void OnTotalPracticeButtonClick() => ShareTime(ProfileShareType.Total, "账户-总时长", "playTimeSoFar");

    void BindEntries()
    {
        Node.Require<Button>("mainPanel/share").OnClick.Add(Share);
        rankPanel.Require<Button>("share").OnClick.Add(Share);
        Node.Require<Button>("CollectionBtn").OnClick.Add(() =>
        {
            TallyoSender.Send_Click(TallyoEventID.Profile, "收藏");
            OpenFrom("CollectionBtn", VeskPanel.CollectionPanel);
        });
        Node.Require<Button>("purchase_gift").OnClick.Add(() =>
        {
            new LogRequest("ClickMyOrdersButton").send();
            TallyoSender.Send_Click(TallyoEventID.Profile, "我购买的");
            OpenPurchases();
        });
        Node["recommend_gift"].Active = false;
        Node.Require<Button>("recommend_gift").OnClick.Add(() =>
        {
            new LogRequest("ClickRefundButton").send();
            RefundPanel.Open(Node);
        });
    }

    /// <summary>Opens them at the offer of the current course while that can still be taken up.</summary>
    void OpenPurchases() => new Http_studyPlanGetStartInfo
    {
        userId = ServerInterface.getUserId(),
        studyPlanDegree = GlobalData.IsIntermediate ? "Intermediate" : "Primary",
    }.Send(offer =>
    {
        if (IsDestroyed)
            return;
        NewPurchaseAfterPanel.toApplyTimeLimit = offer is { canDisplayStartBtn: true, isStarted: false };
        OpenFrom("purchase_gift", VeskPanel.NewPurchaseAfterPanel);
    });

    void OpenFrom(string thing, VeskPanel panel)
    {
        GrowFrom(thing);
        app.canvasManager.PushPanel(panel);
    }

    /// <summary>A thing on the shelf becomes the screen for which it stands.</summary>
    void GrowFrom(string thing) => app.canvasManager.GrowFrom(Node[thing]["Thing"], seconds: GrowSeconds);

    // The orders page also lists what was exchanged, so the way there opens once that is known. Its place is kept free: what
    // stands beside it must not move.
    void SetPurchasedBtnState()
    {
        var request = new Http_ExchangeGiftRecord { userId = ServerInterface.getUserId(), succeededOnly = "true" };
        Await(request, _ =>
        {
            if (IsDestroyed)
                return;
            var entry = Node.Require<CanvasGroup>("purchase_gift");
            entry.Alpha = 1;
            entry.BlocksPointer = true;
        });
    }

    void ShareTime(ProfileShareType type, string click, string action)
    {
        TallyoSender.Send_Click(click);
        new LogRequest("clickAccountPanelActionButton").set("action", action).send();
        app.canvasManager.profileShareType = type;
        app.canvasManager.PushPanel(VeskPanel.ProfileSharePanel);
    }

    void Share()
    {
        ViewLearningRecordsTallyoLog(true);
        var canvas = app.canvasManager;
        canvas.profileShareType = Period == TimeType.Week ? ProfileShareType.ThisWeek : ProfileShareType.Total;
        canvas.PushPanel(VeskPanel.ProfileSharePanel);
        if (Figures is { } figures && ProfileSharePanel.instance is { } card)
            Fill(card, Of(figures, Period));
    }

    void Fill(ProfileSharePanel card, Json_ProfileUserAndRankData record)
    {
        var own = record.userRanking;
        var figure = ShowsTime ? "practice_time" : "music_cell";
        var title = Period switch { TimeType.Day => "000459", TimeType.Week => "000458", _ => "000457" };
        card.SetDataType(ShowsTime ? DataType.PracticeTime : DataType.MusicCell, Period, title,
            TallyoLogGetSource(), TallyoLogGetTimePeriod());
        if (rankPanel.Active)
            card.ShowRankList(record.leaderboard, own, figure, SharedRanks);
        else
            card.ShowText($"text_{figure}_{Period}".ToLowerInvariant());
        var score = ShowsTime
            ? timeParseHourMinShareFont(own.totalActiveTime)
            : CellText($"<size=84>{own.totalMusicCell}</size>", $"<size=84>{own.practiceCount}</size>");
        card.SetData(score, own.rank, own.leadingRatio);
    }
}
