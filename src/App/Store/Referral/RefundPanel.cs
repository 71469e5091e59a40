using System.Collections;

namespace Vesk.App.Store;

/// <summary>The money box into which invited friends fall: how many they are, what that brings, and how to ask for it.</summary>
public sealed class RefundPanel : VeskElement
{
    const float LeastCash = 10;
    const int MostCoins = 5;
    const float SecondsEachCoin = 0.2f;

    public Text numberText = null!;
    public Text cashText = null!;
    public Text refundingText = null!;
    public Node rules = null!;
    public Button withdrawBtn = null!;
    public Text withdrawBtnText = null!;
    public Node aliPanel = null!;
    public InputField aliAccount = null!;
    public InputField aliAccountName = null!;

    JsonTree _wxShareData = JsonTree.Missing;

    /// <summary>Lays it over a screen once the server has said how things stand.</summary>
    public static void Open(Node screen) => RequestStatus(reply =>
    {
        if (screen.IsDestroyed)
            return;
        VeskResLoader.LoadAndInstantiate_Base("Prefabs/UI/Panels/RefundPanel", screen).Require<RefundPanel>().init(reply);
        TallyoSender.Send_Click(TallyoEventID.Profile, "我的返现");
    });

    public void closeBtn_Click() => Node.Destroy();

    public void wxShareToOneBtn_Click()
    {
        Report("ShareToOne", "微信邀请");
        if (_wxShareData.IsObject)
            PlatformCommunication.GetInstance().wxShareToOne($"{_wxShareData}");
    }

    public void wxShareToFriendsZoneBtn_Click()
    {
        Report("ShareToFriends", "朋友圈邀请");
        if (_wxShareData.IsObject)
            PlatformCommunication.GetInstance().wxShareToFriendsZone($"{_wxShareData}");
    }

    public void OnRulesShown(bool isShown)
    {
        if (isShown)
            Report("Rules");
    }

    public void withdrawBtn_Click()
    {
        Report("WithDraw");
        aliPanel.Active = true;
    }

    public void aliSubPanelCancelBtn_Click() => aliPanel.Active = false;

    public void aliSubPanelWithdrawBtn_Click()
    {
        var blank = new[] { aliAccountName, aliAccount }.FirstOrDefault(field => string.IsNullOrWhiteSpace(field.Text));
        if (blank is not null)
        {
            blank.Node.Require<Shake>().BeginShake();
            return;
        }
        HttpRequest.Post("/referralCashoutRequest/createOne").enableMask(true)
            .set("userId", ServerInterface.getUserId()).set("alipayAccount", aliAccount.Text).set("realName", aliAccountName.Text)
            .setOnResponse(_ => RequestStatus(init))
            .send();
    }

    static void RequestStatus(Action<JsonTree> onStatus) => HttpRequest.Get("/referralCashoutRequest/listLatestOneStatus")
        .enableMask(true).set("userId", ServerInterface.getUserId()).setOnResponse(reply => onStatus(reply["payload"])).send();

    static void Report(string target, string? invitation = null)
    {
        new LogRequest("ClickRefundPanelButton").set("target", target).send();
        TallyoSender.Send_Click($"ClickRefundPanelButton-{target}");
        if (invitation is not null)
            TallyoSender.Send_Click(TallyoEventID.CheckInAndTaskReward, invitation);
    }

    void init(JsonTree status)
    {
        if (IsDestroyed)
            return;
        var cash = status["amountInWaiting"].AsFloat;
        var reviewing = status["amountInReviewing"].AsFloat;
        if (!_wxShareData.IsObject)
            StartRoutine(DropCoins(Math.Min(status["referralCount"].AsInt, MostCoins)));
        _wxShareData = status["wechatShare"];
        numberText.Value = $"{status["referralCount"].AsInt:00}";
        cashText.Value = StrRes.Format("000301", cash);
        refundingText.Node.Active = reviewing > 0;
        refundingText.Value = StrRes.Format("000302", reviewing);
        withdrawBtn.Interactable = cash >= LeastCash;
        withdrawBtnText.Value = StrRes.GetText(cash >= LeastCash ? "300126" : "300146");
        foreach (var (line, rule) in rules.CopyFirstChild(status["referralRules"].Count).Zip(status["referralRules"]))
            line.Require<Text>("_ruleTxt").Value = rule.Text;
        aliPanel.Active = false;
    }

    IEnumerator DropCoins(int count)
    {
        for (; count > 0; count--)
        {
            Node.Require<Animator>("MoneyBox").Play("drop");
            yield return Wait.Seconds(SecondsEachCoin);
        }
    }
}
