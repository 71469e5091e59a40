using Vesk.Protocol;

namespace Vesk.App.Store;

/// <summary>The till at which everything that has a price is paid with test money, refused or left.</summary>
public sealed class TestTill : StandInWindow
{
    const float DrawerTravel = 60;
    const float PaySeconds = 0.3f;
    const float LeaveSeconds = 0.2f;

    // The payment apps' codes, which AliPayStatusParser puts into words.
    const string Failed = "4000";
    const string AlreadyPaid = "5000";
    const string Cancelled = "6001";

    public Text goods = null!;
    public Text detail = null!;
    public Text price = null!;
    public Text total = null!;
    public Node slip = null!;
    public Node drawer = null!;
    public Node notes = null!;

    HttpRequest payment = null!;
    Action<string>? onUnpaid;
    bool isAnswered;

    /// <summary>Offers a product of the catalogue; <paramref name="onBought"/> runs once it is the learner's.</summary>
    public static void Buy(string productId, string name, string price, Action onBought)
    {
        var purchase = HttpRequest.Post("product/buyOne").set("productId", productId).set("couponCode", GlobalData.couponCode);
        Open(name, "", price, purchase, reply =>
        {
            var me = VeskApplication.instance.userManager.me!;
            me.PickCoin = reply["payload"]["userAssetsInfo"]["pickCoin"].AsInt;
            onBought();
        });
    }

    /// <summary>Offers a gift order. The receiver is told in the way of the payment apps.</summary>
    public static void PayOrder(string paymentToken, string receiver)
    {
        HttpRequest.Get("standIn/describeOrder", Server.WarehouseServer).enableMask(true).set("paymentToken", paymentToken)
            .setOnResponse(reply => Offer(reply["payload"])).setOnError(_ => Refused(Failed)).setOnNetError(() => Refused(Failed))
            .send();

        void Offer(JsonTree order) => Open(
            string.Join('、', order["gifts"].Select(gift => gift.Text)), StrRes.Format("990957", order["biscuits"].Text),
            order["freight"].Text,
            HttpRequest.Post("warehouse/order/payOne", Server.WarehouseServer).set("paymentToken", paymentToken),
            _ => AndroidAgent.Answer(receiver, "androidPaySuccessCallback", order["orderId"].Text), Refused);

        void Refused(string code) => AndroidAgent.Answer(receiver, "androidPayFailedCallback", code);
    }

    public void Pay()
    {
        if (!isAnswered)
            payment.send();
        isAnswered = true;
    }

    public void Cancel() => Leave(Cancelled);

    public void Fail()
    {
        if (!isAnswered && onUnpaid is null)
            AndroidAgent.ShowToast(StrRes.GetText("300546"));
        Leave(Failed);
    }

    static void Open(string name, string detail, string price, HttpRequest payment, Action<JsonTree> onPaid,
        Action<string>? onUnpaid = null)
    {
        Stage.Current.Live<TestTill>()?.Cancel();
        var till = Open<TestTill>(nameof(TestTill));
        (till.goods.Value, till.detail.Value) = (name, detail);
        till.price.Value = till.total.Value = StrRes.Format("990956", price);
        till.onUnpaid = onUnpaid;
        till.payment = payment.enableMask(true)
            .setOnResponse(reply =>
            {
                till.TakeMoney();
                Http_profile.Refresh(VeskApplication.instance.userManager.me!.SetData);
                onPaid(reply);
            })
            .setOnError(code => till.Reject(code, () => ServerInterface.notyfyHttpError(code)))
            .setOnNetError(() => till.Reject("", () => ServerInterface.notifyNetError(null)));
    }

    void Reject(string code, Action explain)
    {
        explain();
        isAnswered = false;
        Leave(code == StrRes.GetUniformId(ErrorCodes.AlreadyDone) ? AlreadyPaid : Failed);
    }

    void Leave(string code)
    {
        if (isAnswered)
            return;
        isAnswered = true;
        Close(LeaveSeconds).Insert(0, slip.TweenLocalPosition(new(0, -slip.Height), LeaveSeconds).Relative());
        onUnpaid?.Invoke(code);
    }

    void TakeMoney()
    {
        var end = Close(PaySeconds).Insert(0, drawer.TweenLocalPosition(new(0, -DrawerTravel), PaySeconds).Relative());
        foreach (var note in notes.Children)
            end.Insert(0, note.TweenPosition(drawer.Position, PaySeconds)).Insert(0, note.TweenScale(0, PaySeconds));
    }
}
