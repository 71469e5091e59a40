namespace Vesk.App.Store;

/// <summary>
/// Orders the gifts in the cart, with the address of the form beside it, and has their freight paid. An order is done once the
/// server says so, whatever the payment app told.
/// </summary>
public sealed class ExchangeCheckout : VeskElement
{
    const string AlipayApp = "com.eg.android.AlipayGphone";
    const string Succeeded = "succeeded";
    const string NotOrderedText = "301411";

    // The server can't be asked at the moment.
    const string Unknown = "";
    const int MaxChecks = 6;
    const float SecondsToCheck = 2;
    const int CodeSize = 512;

    /// <summary>Where the way to pay is chosen, and where a code is shown instead.</summary>
    public Node chosePayWayGo = null!;
    public Node ways = null!;
    public Node erweimaWeChatGO = null!;
    public RawImage erweimaWeChat = null!;
    public Node payNoFinishLabel = null!;
    public Texture? erweimaWeChatIcon;
    public PayLoad payLoad = null!;

    string orderId = "";
    string codeURL = "";
    bool isPaying;

    public void Begin()
    {
        if (isPaying || TestTill.IsStillPaying())
            return;
        chosePayWayGo.Active = true;
        ways.Active = !AppConst.IsMeizu;
        erweimaWeChatGO.Active = false;
        if (AppConst.IsMeizu)
            CheckOut("wechatNative", ShowCode);
    }

    public void BuyOnZhiFuBao()
    {
        chosePayWayGo.Active = false;
        if (AndroidAgent.CheckApkExist(AlipayApp))
        {
            CheckOut("alipay", info => AndroidAgent.Pay(orderId, info.Text, Node.Name));
            return;
        }
        app.canvasManager.PushPanel(VeskPanel.VisitorModePointOutPanel);
        VisitorModePointOutPanel.GetInstance()?.SetZhifubaoHint();
    }

    public void BuyOnAndroid_WeiXin()
    {
        chosePayWayGo.Active = false;
        CheckOut("wechat", info => AndroidAgent.WxPay($"{info}", Node.Name));
    }

    /// <summary>Leaves the choice, or the code. Someone may have paid with it and then tapped beside it.</summary>
    public void OnClickQuitPaying()
    {
        if (erweimaWeChatGO.Active)
            CheckOrder(OnCodeChecked);
        chosePayWayGo.Active = false;
        isPaying = false;
    }

    public void payFinishButtonOnClick() => CheckOrder(status =>
    {
        OnCodeChecked(status);
        if (status == Succeeded || !erweimaWeChatGO.ActiveInHierarchy)
            return;
        payNoFinishLabel.Active = true;
        payNoFinishLabel.Require<Shake>().BeginShake();
    });

    /// <summary>The code leads to this machine only, so a tap on it opens its page too.</summary>
    public void OpenCodePage() => Stage.Get<IUrlOpener>().Open(codeURL);

    public void androidPaySuccessCallback(string order)
    {
        payLoad.ShowPayHint(StrRes.GetText("997839"), payingIsEnd: false);
        VerifySoon(times: 1);
    }

    public void androidPayFailedCallback(string statusCode)
    {
        Http_LogEvent.LogEventToServer("cancelOnePurchaseViaPurchagePage", "");
        Finish(AliPayStatusParser.getInfo(statusCode));
    }

    void CheckOut(string provider, Action<JsonTree> pay)
    {
        isPaying = true;
        payLoad.ShowPayHint(StrRes.GetText("301505"), payingIsEnd: false);
        Node.Require<MyAddressContent>().Describe(HttpRequest.Post("warehouse/product/checkoutCart", Server.WarehouseServer))
            .enableMask(true)
            .set("appName", "guitar").set("provider", provider)
            .setOnResponse(reply => OnCheckedOut(reply["payload"], pay))
            .setOnError(_ => Refuse(NotOrderedText)).setOnNetError(() => Refuse(NotOrderedText))
            .send();
    }

    void OnCheckedOut(JsonTree reply, Action<JsonTree> pay)
    {
        if (IsDestroyed)
            return;
        orderId = reply["order"]["orderId"].Text;
        if (orderId.Length == 0)
        {
            Finish(StrRes.GetText("301504"));
            return;
        }
        Node.Require<MyAddressContent>().SendAddress(reply["order"]["_id"].Text, () =>
        {
            if (IsDestroyed)
                return;
            payLoad.HidePayHint();
            pay(reply["infoToInitPayment"]);
        }, () => Refuse(AddressForm.NotSentText));
    }

    void ShowCode(JsonTree info)
    {
        codeURL = info["codeURL"].Text;
        erweimaWeChat.Texture = QRCodeTools.GenerateQRImageWithIcon(codeURL, CodeSize, CodeSize, erweimaWeChatIcon);
        erweimaWeChatGO.Active = true;
        payNoFinishLabel.Active = false;
    }

    void OnCodeChecked(string status)
    {
        if (status == Succeeded)
            Succeed();
    }

    // The panel waits, since this form is hidden while another tab is shown.
    void VerifySoon(int times) => Node.GetAbove<Panel>()!.After(SecondsToCheck, () => VerifyOrder(times));

    void VerifyOrder(int times) => CheckOrder(status =>
    {
        if (status == Succeeded)
            Succeed();
        else if ((status is "created" or Unknown) && times < MaxChecks)
            VerifySoon(times + 1);
        else
            Finish(StrRes.GetText(status == "created" ? "301502" : "301503"));
    }, times);

    /// <param name="times">Which check in the row it is; 0 if the learner asked for it and waits.</param>
    void CheckOrder(Action<string> onStatus, int times = 0)
    {
        var request = HttpRequest.Get("warehouse/order/checkOrderStatus", Server.WarehouseServer)
            .enableMask(times == 0)
            .set("userId", ServerInterface.getUserId()).set("orderId", orderId)
            .setOnResponse(reply => Tell(reply["payload"]["order"]["orderStatus"].Text))
            .setOnError(_ => Tell(Unknown)).setOnNetError(() => Tell(Unknown));
        if (times > 0)
            request.set("token", UserManager.StoredToken).set("times", times);
        request.send();

        void Tell(string status)
        {
            if (!IsDestroyed)
                onStatus(status);
        }
    }

    void Succeed()
    {
        Http_profile.Refresh(app.userManager.me!.SetData);
        app.canvasManager.PopPanel(VeskPanel.NewPurchaseAfterPanel);
        app.canvasManager.PushPanel(VeskPanel.ExchangeSuccessPanel);
    }

    void Refuse(string textId)
    {
        if (IsDestroyed)
            return;
        isPaying = false;
        chosePayWayGo.Active = false;
        payLoad.HidePayHint();
        MessageBox.Tell(textId);
    }

    void Finish(string result)
    {
        isPaying = false;
        payLoad.ShowPayHint(result, payingIsEnd: true);
    }
}
