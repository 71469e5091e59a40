/*
 * Serves two uses of one form, told apart by isExchangeGift. For instruments, OnClickOkBtn passes
 * to SendToOrders, which calls SendAddress for every order without an address. For gifts it passes
 * to ExchangeCheckout, which adds the form's data to its own request through Describe and calls
 * SendAddress once the order has an id. The region is not typed but chosen in selectAddressBg and
 * kept here.
 */
namespace Vesk.App.Store;

/// <summary>
/// The label of a parcel. It is sent for each bought instrument that has no address yet, or goes with gifts whose freight is then
/// paid.
/// </summary>
public sealed class MyAddressContent : AddressForm
{
    public InputField consigneeInputField = null!;
    public InputField wechatInputField = null!;
    public InputField consigneePhoneNumInputField = null!;
    public InputField addressInputField = null!;
    public InputField remarkInputField = null!;
    public Node addCity = null!;
    public Text addCityText = null!;
    public Node placeholderText = null!;
    public SelectAddress selectAddressBg = null!;
    public Node freight = null!;

    Region region;
    /// <summary>
    /// Only changes the words on the button; whether the form is frozen depends on the orders.
    /// </summary>
    bool hasKnownAddress;

    /// <summary>The address is for gifts that wait in the cart of the exchange store.</summary>
    public static bool isExchangeGift { get => Visit.IsExchange; set => Visit.IsExchange = value; }

    static PurchasesVisit Visit => PurchasesVisit.Current;

    /// <summary>
    /// Gifts have no order before the checkout, so the base rule would freeze their form although
    /// it still has to be filled in.
    /// </summary>
    protected override bool isFrozen => !isExchangeGift && base.isFrozen;

    /// <summary>
    /// The order matters: FindMissing takes the first three as required and treats the last two
    /// apart.
    /// </summary>
    InputField[] Fields =>
        [consigneeInputField, wechatInputField, consigneePhoneNumInputField, addressInputField, remarkInputField];

    /// <param name="orders">The orders that are to be shipped.</param>
    public void Init(List<string> orders, List<Json_AddressInfo> addressInfos)
    {
        SetOrders(orders, addressInfos);
        hasKnownAddress = addressInfos.Count > 0;
        // The last known address is taken, where GiftBagAddress takes the first.
        if (hasKnownAddress)
            Fill(addressInfos[^1]);
        // Comes after SetOrders and hasKnownAddress, since the button's state and words are read
        // from both.
        SetState();
    }

    public void OnClickOkBtn()
    {
        if (FindMissing() is { } missing)
            missing.Require<Shake>().BeginShake();
        else if (isExchangeGift)
            Node.Require<ExchangeCheckout>().Begin();
        else
            SendToOrders();
    }

    public void InitSelectAddress()
    {
        // A frozen form must not change its region either, and the picker is no input field that
        // could be made read-only.
        if (isFrozen)
            addCity.Require<Shake>().BeginShake();
        else
            selectAddressBg.Open(region);
    }

    /// <summary>Adds what the form holds to a request, and under which name the consignee is known in the chat.</summary>
    public HttpRequest Describe(HttpRequest request) => request
        .set("userId", ServerInterface.getUserId())
        .set("name", consigneeInputField.Text.Trim())
        .set("wechatId", wechatInputField.Text.Trim())
        .set("phone", consigneePhoneNumInputField.Text.Trim())
        .set("memo", remarkInputField.Text.Trim());

    public override void SendAddress(string order, Action onSent, Action onFailed) =>
        Describe(HttpRequest.Post("/address/createOne"))
        .enableMask(true)
        .set("orderId", order)
        .set("province", region.Province).set("city", region.City).set("area", region.Area)
        .set("detailAddress", addressInputField.Text.Trim())
        .setOnResponse(_ =>
        {
            if (!IsDestroyed)
                Node.Require<Animator>("Form/Stamp").Play("send");
            // Called even if the form is gone, because the caller counts on an answer for each
            // order it sent.
            onSent();
        })
        .setOnError(_ => onFailed()).setOnNetError(onFailed)
        .send();

    protected override void OnCreate()
    {
        // Chosen is read when the learner saves, not now, so the form gets the latest choice.
        selectAddressBg.OnSaved.Add(() => ShowRegion(selectAddressBg.Chosen));
        foreach (var field in Fields)
            ShakeWhenFrozen(field.Node, field.Node.Require<Shake>());
    }

    protected override void SetState()
    {
        freight.Active = isExchangeGift;
        okButton.Interactable = !isFrozen;
        // Tested from left to right: gifts come first, then a frozen form, and only an open form
        // for instruments asks whether an address was known.
        okText.Value = StrRes.GetText(isExchangeGift ? "400012" : isFrozen ? "400018" : hasKnownAddress ? "400016" : "400013");
        foreach (var field in Fields)
            field.ReadOnly = isFrozen;
    }

    void Fill(Json_AddressInfo address)
    {
        consigneeInputField.Text = address.name;
        wechatInputField.Text = address.wechatId;
        consigneePhoneNumInputField.Text = address.phone;
        // A record from the one-line form may lack the detail, and then its whole line is put
        // here.
        addressInputField.Text = address.detailAddress.Length > 0 ? address.detailAddress : address.address;
        remarkInputField.Text = address.memo;
        ShowRegion(new Region(address.province, address.city, address.area));
    }

    void ShowRegion(Region chosen)
    {
        // The field is what SendAddress sends and the picker opens with, so it must change
        // together with the text shown.
        region = chosen;
        addCityText.Value = $"{region}";
        placeholderText.Active = !region.IsKnown;
    }

    Node? FindMissing()
    {
        // Consignee, chat name and phone are checked first. With those filled, a missing region
        // shakes addCity, and only then is the address line checked. The remark may stay blank,
        // and null means that nothing is missing.
        if (Array.Find(Fields[..3], field => string.IsNullOrWhiteSpace(field.Text)) is { } field)
            return field.Node;
        return !region.IsKnown ? addCity : string.IsNullOrWhiteSpace(addressInputField.Text) ? addressInputField.Node : null;
    }
}
