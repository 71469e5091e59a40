using Vesk.Protocol;

namespace Vesk.App.Store;

/// <summary>The till at which everything that has a price is paid with test money, refused or left.</summary>
public sealed class TestTill : StandInWindow
{
    const float DrawerTravel = 60;
    const float PaySeconds = 0.3f;
    const float LeaveSeconds = 0.2f;

    const string Purchase = "product/buyOne";
    const string GiftPayment = "warehouse/order/payOne";

    // The payment apps' codes, which AliPayStatusParser puts into words.
    const string Processing = "8000";
    const string Failed = "4000";
    const string AlreadyPaid = "5000";
    const string Cancelled = "6001";

    const string NotedText = "990958";
    internal const string PaidText = "300544";

    /// <summary>Names of gifts for which the slip has room.</summary>
    const int NamedGifts = 2;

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

    /// <summary>Whether the server still has to answer a payment. If so, the learner is told that it isn't lost.</summary>
    public static bool IsStillPaying()
    {
        var isPaying = Outbox.Instance.Holds(Purchase) || Outbox.Instance.Holds(GiftPayment);
        if (isPaying)
            MessageBox.Tell(Outbox.Instance.UnkeptText ?? NotedText);
        return isPaying;
    }

    internal static bool IsPayment(ReportAnsweredMessage answer) => answer.IsTo(Purchase) || answer.IsTo(GiftPayment);

    /// <summary>Offers a product of the catalogue; <paramref name="onBought"/> runs once it is the learner's.</summary>
    public static void Buy(string productId, string name, string price, Action? onBought = null, string detail = "")
    {
        if (IsStillPaying())
            return;
        Open(name, detail, price, HttpRequest.Post(Purchase).set("productId", productId), reply =>
        {
            var me = VeskApplication.instance.userManager.me!;
            me.PickCoin = reply["payload"]["userAssetsInfo"]["pickCoin"].AsInt;
            onBought?.Invoke();
        });
    }

    /// <summary>Offers a gift order. The receiver is told in the way of the payment apps.</summary>
    public static void PayOrder(string paymentToken, string receiver)
    {
        HttpRequest.Get("standIn/describeOrder", Server.WarehouseServer).enableMask(true).set("paymentToken", paymentToken)
            .setOnResponse(reply => Offer(reply["payload"])).setOnError(_ => Refused(Failed)).setOnNetError(() => Refused(Failed))
            .send();

        void Offer(JsonTree order) => Open(
            NameGifts([.. order["gifts"].Select(gift => gift.Text)]), StrRes.Format("990957", order["biscuits"].Text),
            order["freight"].Text,
            HttpRequest.Post(GiftPayment, Server.WarehouseServer).set("paymentToken", paymentToken),
            _ => AndroidAgent.Answer(receiver, "androidPaySuccessCallback", order["orderId"].Text), Refused);

        void Refused(string code) => AndroidAgent.Answer(receiver, "androidPayFailedCallback", code);
    }

    public void Pay()
    {
        if (isAnswered)
            return;
        isAnswered = true;
        SetWaiting(true);
        payment.send();
    }

    public void Cancel() => Leave(Cancelled);

    public void Fail()
    {
        if (!isAnswered && onUnpaid is null)
            AndroidAgent.ShowToast(AliPayStatusParser.getInfo(Failed));
        Leave(Failed);
    }

    // Nobody is told how a payment ends whose learner has been signed out.
    protected override void OnCreate() => Listen<SessionEndedMessage>(_ => Node.Destroy());

    protected override void OnDestroy() => SetWaiting(false);

    static void Open(string name, string detail, string price, HttpRequest payment, Action<JsonTree> onPaid,
        Action<string>? onUnpaid = null)
    {
        Stage.Current.Live<TestTill>()?.Cancel();
        var till = Open<TestTill>(nameof(TestTill));
        till.goods.Value = name;
        till.detail.Value = detail;
        till.price.Value = till.total.Value = StrRes.Format("990956", price);
        till.onUnpaid = onUnpaid;
        // Once tapped, it is made once, however often it has to be sent, and also if the till or the app is closed meanwhile.
        till.payment = payment.mustArrive()
            .setOnResponse(reply =>
            {
                till.TakeMoney();
                onPaid(reply);
            })
            .setOnError(code =>
            {
                ServerInterface.notyfyHttpError(code);
                till.GiveBack(code == StrRes.GetUniformId(ErrorCodes.AlreadyDone) ? AlreadyPaid : Failed);
            })
            .setOnNetError(() =>
            {
                MessageBox.Tell(NotedText);
                till.GiveBack(Processing);
            });
    }

    static string NameGifts(List<string> gifts) => gifts.Count <= NamedGifts
        ? string.Join('、', gifts)
        : StrRes.Format("990966", gifts[0], gifts.Count);

    static void SetWaiting(bool waits) => CanvasManager.instance?.SetLoadingSplash(waits, nameof(TestTill), isDelayLoading: true);

    void GiveBack(string code)
    {
        SetWaiting(false);
        if (!IsDestroyed)
            Retract(code);
    }

    void Leave(string code)
    {
        if (!isAnswered)
            Retract(code);
    }

    void Retract(string code)
    {
        isAnswered = true;
        Close(LeaveSeconds).Insert(0, slip.TweenLocalPosition(new(0, -slip.Height), LeaveSeconds).Relative());
        onUnpaid?.Invoke(code);
    }

    void TakeMoney()
    {
        SetWaiting(false);
        if (IsDestroyed)
        {
            AndroidAgent.ShowToast(StrRes.GetText(PaidText));
            return;
        }
        var end = Close(PaySeconds).Insert(0, drawer.TweenLocalPosition(new(0, -DrawerTravel), PaySeconds).Relative());
        foreach (var note in notes.Children)
            end.Insert(0, note.TweenPosition(drawer.Position, PaySeconds)).Insert(0, note.TweenScale(0, PaySeconds));
    }
}
