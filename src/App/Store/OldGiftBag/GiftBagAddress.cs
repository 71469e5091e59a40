/*
 * Takes one address and posts it for each order that has none yet. Init hands the orders to the
 * base form, prefills the fields from the first known address and then sets the look. A tap on the
 * button checks the fields and leaves the rest to SendToOrders, which calls SendAddress per order
 * and SetState once the last answer is in.
 */
namespace Vesk.App.Store;

/// <summary>The address form of the older gift bag, with the whole address in one line.</summary>
public sealed class GiftBagAddress : AddressForm
{
    public InputField nameInput = null!;
    public InputField wechatidInput = null!;
    public InputField detailAddressInput = null!;
    public InputField phoneInput = null!;
    public Shake hint = null!;

    InputField[] Fields => [nameInput, wechatidInput, detailAddressInput, phoneInput];

    public void Init(List<string> orders, List<Json_AddressInfo> addressInfos)
    {
        SetOrders(orders, addressInfos);
        if (addressInfos.Count > 0)
            Fill(addressInfos[0]);
        // Has to follow SetOrders, because isFrozen asks which orders that call left without an
        // address. An empty list of orders freezes the form as well.
        SetState();
    }

    public void OnSummitButtonClick()
    {
        // The remaining fields are not looked at once one is blank, so a single field shakes per
        // tap, in the order of Fields.
        if (Array.Find(Fields, field => string.IsNullOrWhiteSpace(field.Text)) is { } missing)
            missing.Node.Require<Shake>().BeginShake();
        else
            SendToOrders();
    }

    public override void SendAddress(string order, Action onSent, Action onFailed) => HttpRequest.Post("/address/createOne")
        .enableMask(true)
        .set("userId", ServerInterface.getUserId())
        .set("orderId", order)
        .set("name", nameInput.Text.Trim())
        .set("wechatId", wechatidInput.Text.Trim())
        .set("address", detailAddressInput.Text.Trim())
        .set("phone", phoneInput.Text.Trim())
        .setOnResponse(_ => onSent()).setOnError(_ => onFailed()).setOnNetError(onFailed)
        .send();

    protected override void OnCreate()
    {
        foreach (var part in Fields.Select(field => field.Node).Append(okButton.Node))
            ShakeWhenFrozen(part, hint);
    }

    protected override void SetState()
    {
        okButton.Interactable = !isFrozen;
        okText.Value = StrRes.GetText(isFrozen ? "300429" : "300421");
        hint.Node.Active = isFrozen;
        foreach (var field in Fields)
            field.ReadOnly = isFrozen;
    }

    void Fill(Json_AddressInfo address)
    {
        nameInput.Text = address.name;
        wechatidInput.Text = address.wechatId;
        phoneInput.Text = address.phone;
        // MyAddressContent posts region and detail apart instead of one line, so a record whose
        // address is empty is joined from those parts.
        detailAddressInput.Text = address.address.Length > 0 ? address.address
            : $"{new Region(address.province, address.city, address.area)} {address.detailAddress}";
    }
}
