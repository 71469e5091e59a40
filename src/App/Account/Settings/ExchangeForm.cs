using Vesk.App.Store;

namespace Vesk.App.Account;

/// <summary>Takes exchange codes: a gift pays at once, a discount leads to the store.</summary>
public sealed class ExchangeForm : VeskElement
{
    const string ForGuitar = "guitar";
    const string ForUkulele = "ukll";
    const string ForAll = "all";
    const string PickCoinReward = "pickCoin";

    static readonly Dictionary<string, (string Kind, string Label, string Success)> Discounts = new()
    {
        ["discountGuitarCoursePackage"] = (ForGuitar, "300942", "301801"),
        ["discountUkuleleCoursePackage"] = (ForUkulele, "300943", "301802"),
        ["discountGuitarAndUkuleleCoursePackage"] = (ForAll, "300944", "301803"),
        ["discountGuitarAndUkuleleCourseAndInstrumentPackages"] = (ForAll, "300944", "301810"),
        ["discountGuitarPrimaryPackage"] = (ForGuitar, "300942", "302801"),
        ["discountGuitarIntermediatePackage"] = (ForGuitar, "300942", "302802"),
        ["discountGuitarPrimaryAndIntermediatePackage"] = (ForGuitar, "300942", "302803"),
        ["discountUkulelePrimaryPackage"] = (ForUkulele, "300943", "302804"),
        ["discountGuitarOrUkulelePrimaryOrIntermediatePackage"] = (ForAll, "300944", "302805"),
    };

    public Node exchangeGo = null!;
    public Node resultGo = null!;
    public InputField inputText = null!;
    public Text faildResultText = null!;
    public Text successResultText = null!;
    public Text openGiftBagPanelButtonLabel = null!;
    public Button openGiftBagPanelButton = null!;
    public Button useCouponCodeButton = null!;

    SettingsPages Pages => Node.Require<SettingsPages>();

    public void Exchange()
    {
        Clear();
        Pages.ShowPopUp(exchangeGo);
        inputText.Focus();
    }

    public void Clear() => inputText.Text = faildResultText.Value = "";

    public void StartExchange()
    {
        var code = inputText.Text.Trim();
        faildResultText.Value = code.Length == 0 ? StrRes.GetText("300954") : "";
        if (code.Length == 0)
            return;
        new Http_CouponValidate { userId = ServerInterface.getUserId(), code = code, directRedeem = "true" }
            .Send(reply => OnCoupon(reply.coupon));
    }

    /// <summary>Offers the way to the store if the discount is one for the current instrument.</summary>
    public void showUseCouponCodeButton(string instrumentName)
    {
        var applies = instrumentName switch
        {
            ForGuitar => GlobalData.IsGuitar,
            ForUkulele => GlobalData.IsUkulele,
            _ => instrumentName == ForAll && (GlobalData.IsGuitar || GlobalData.IsUkulele),
        };
        openGiftBagPanelButton.Node.Active = useCouponCodeButton.Node.Active = applies;
        resultGo["Done"].Active = !applies;
    }

    public void changeGiftBagPanelLabel(string text) => openGiftBagPanelButtonLabel.Value = text;

    public void UseCouponCodeEnterGiftPanel()
    {
        Pages.DisableBounced();
        OldGiftBagPanel.FromPage = "Setting-CouponCode";
        GiftBagPanel.Open(StoreWish.Course);
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "initiativeClick", "设置");
    }

    protected override void OnCreate()
    {
        openGiftBagPanelButton.OnClick.Add(UseCouponCodeEnterGiftPanel);
        useCouponCodeButton.OnClick.Add(UseCouponCodeEnterGiftPanel);
    }

    void OnCoupon(Json_Coupon_ coupon)
    {
        if (IsDestroyed)
            return;
        if (!coupon.allowToRedeem)
        {
            faildResultText.Value = coupon.memo.Length > 0 ? coupon.memo
                : StrRes.GetText(coupon.code.Length == 0 ? "300947" : "300946");
            return;
        }

        resultGo.Require<Text>("ResultText").Value = StrRes.GetText("300940");
        ShowReward(coupon);
        Pages.ShowPopUp(resultGo);
    }

    void ShowReward(Json_Coupon_ coupon)
    {
        if (Discounts.TryGetValue(coupon.couponType, out var discount))
        {
            showUseCouponCodeButton(discount.Kind);
            changeGiftBagPanelLabel(StrRes.GetText(discount.Label));
            successResultText.Value = $"{coupon.description}\n{StrRes.GetText(discount.Success)}";
            return;
        }

        var paysCoins = coupon is { couponType: "gift", rewardType: PickCoinReward };
        showUseCouponCodeButton(PickCoinReward);
        successResultText.Value = paysCoins ? StrRes.Format("300955", coupon.rewardAmount) : "";
        if (paysCoins)
            app.userManager.RefreshUserProfile();
    }
}
