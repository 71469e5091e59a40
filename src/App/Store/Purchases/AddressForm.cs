namespace Vesk.App.Store;

/// <summary>Takes down one address for all bought instruments that have none yet.</summary>
public abstract class AddressForm : VeskElement
{
    public const string NotSentText = "301409";
    const string SameForAllText = "302901";

    public Button okButton = null!;
    public Text okText = null!;

    readonly List<string> unaddressed = [];

    /// <summary>Every order has its address.</summary>
    protected virtual bool isFrozen => unaddressed.Count == 0;

    public static List<string> OrdersToShip(List<Json_giftBagProduct> owned) =>
        owned.Where(product => product.productType is "studyPlanAndInstrument" or "instrumentOnly")
            .Select(product => product.orderInfo!._id).ToList();

    public abstract void SendAddress(string order, Action onSent, Action onFailed);

    protected abstract void SetState();

    /// <summary>A frozen form answers a touch by shaking.</summary>
    protected void ShakeWhenFrozen(Node touched, Shake answer) => touched.GetOrAdd<UIDragEvent>().SetPressDownEvent(() =>
    {
        if (isFrozen)
            answer.BeginShake();
    });

    protected void SetOrders(List<string> orders, List<Json_AddressInfo> addressInfos) =>
        unaddressed.AddRange(orders.Where(order => !addressInfos.Exists(address => address.orderId == order)));

    /// <summary>Every order gets the address. Those for which that fails are sent it again with the next try.</summary>
    protected void SendToOrders()
    {
        var orders = unaddressed.ToList();
        var answers = 0;
        okButton.Interactable = false;
        foreach (var order in orders)
        {
            SendAddress(order, () =>
            {
                unaddressed.Remove(order);
                OnAnswer();
            }, OnAnswer);
        }

        void OnAnswer()
        {
            if (++answers < orders.Count || IsDestroyed)
                return;
            SetState();
            if (unaddressed.Count > 0)
            {
                MessageBox.Tell(NotSentText);
            }
            else if (orders.Count > 1)
            {
                var hint = StrRes.Format(SameForAllText, app.userManager.me!.wechat);
                MessageBox.Instance.Show().Set(hint, StrRes.GetText(MessageBox.GotItText), MessageBoxPanel.Style.Blue);
            }
        }
    }
}
