/*
 * Lets the learner choose gifts and pay for them with biscuits. Opening empties the cart on the
 * server and then loads the products, one card for each. A tap on a card sends an add or remove
 * request, and ShowCart redraws cards, sum and button from the reply. The exchange button starts
 * the machine's animation, which ends by handing the chosen pictures on and opening the next
 * panel. Cards and gifts are matched by index, so each reply must keep the order of the first.
 */
using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>
/// The machine that gives gifts for biscuits. What is chosen lies in a cart on the server, for which the address form then pays.
/// </summary>
public sealed class ExchangePanel : Panel
{
    const double Beat = 1 / 12.0;
    const float LeverAngle = 35;
    const double HandOver = 25 * Beat;
    const double ScrollSeconds = 0.5;
    const float CloseButtonRoom = 158;

    public ScrollView scrollView = null!;
    public Node gifts = null!;
    public Text needBiscuits = null!;
    public Button exchangeButton = null!;
    public Node cookie = null!;

    /// <summary>The machine with its button lit, and with the button dark.</summary>
    public List<Sprite> exchangeBtnImage = [];
    public List<AudioClip> exchangeAudioClip = [];

    List<Json_ExchangeGift> allGiftList = [];
    ExchangeGiftItem[] allGiftItemList = [];
    /// <summary>
    /// True while the biscuits cover the sum. That includes a sum of 0, so OnClickExchangeBtn also
    /// asks whether anything is chosen.
    /// </summary>
    bool isCanExchange;
    /// <summary>
    /// True from a tap on a gift until ShowCart runs. Meanwhile further taps and the exchange are
    /// ignored, so that neither works with an unconfirmed cart.
    /// </summary>
    bool isChanging;

    /// <summary>
    /// Evaluated anew on each use, so it follows allGiftList when ShowCart replaces it.
    /// </summary>
    IEnumerable<Json_ExchangeGift> Chosen => allGiftList.Where(gift => gift is { isAddedToCart: true, inventory: > 0 });

    public override void OnOpen()
    {
        var userId = ServerInterface.getUserId();
        // The products are requested only once the removal is answered, so that the list comes
        // with an empty cart.
        Need(new Http_ExchangeGiftRemoveAllRecord { userId = userId },
            _ => Need(new Http_ExchangeGiftProduct { userId = userId }, OnGetListAllProducts));
    }

    public override void OnClose()
    {
    }

    public void OnClickCloseBtn()
    {
        EmptyCart();
        PopMe();
    }

    public void OnClickExchangeBtn()
    {
        if (!isCanExchange || isChanging || !Chosen.Any())
            return;
        // This also locks the gifts, since OnClickGiftItem checks it, so the cart stays unchanged
        // until the hand-over.
        exchangeButton.Interactable = false;
        ExchangeAnimation();
    }

    public void OnClickExchangeInstructionsBtn()
    {
        scrollView.StopMovement();
        scrollView.Inertia = false;
        // The furthest the content can scroll: 1500 of content in a view of 600 leaves 900, so
        // gifts 1200 high scroll by 900 only.
        var below = scrollView.Content!.Height - scrollView.Node.Height;
        scrollView.Content!.TweenY(Math.Min(gifts.Height, below), ScrollSeconds).OnComplete(() => scrollView.Inertia = true);
    }

    protected override void OnCreate() =>
        LoadHelper.LoadGameObjectAndGetScript<BiscuitsCoinWidgetView>("Widget/BiscuitsCoinWidget", Node)
            .Node.X -= CloseButtonRoom;

    static void EmptyCart() => new Http_ExchangeGiftRemoveAllRecord { userId = ServerInterface.getUserId() }.Send();

    void OnGetListAllProducts(Json_ExchangeGiftProduct reply)
    {
        // Counts the pictures still awaited. Of three, the first two leave 2 and 1 and keep
        // PreLoadImg active; the third leaves 0 and hides it.
        var missing = reply.products.Count;
        allGiftItemList = [.. gifts.CopyFirstChild(missing).Select(card => card.Require<ExchangeGiftItem>())];
        foreach (var (index, item) in allGiftItemList.Index())
            item.Init(reply.products[index], () => OnClickGiftItem(index), () => Node["PreLoadImg"].Active = --missing > 0);
        ShowCart(reply);
    }

    /// <summary>Puts the gift into the cart or takes it out. The server's answer decides what is chosen.</summary>
    void OnClickGiftItem(int index)
    {
        if (isChanging || !exchangeButton.Interactable)
            return;
        isChanging = true;
        var gift = allGiftList[index];
        var userId = ServerInterface.getUserId();
        // Taking a gift out lowers the sum before the server answers: with gifts of 30 and 20
        // chosen, a tap on the second shows 30. Putting one in waits for the reply.
        if (gift.isAddedToCart)
            ShowNeeded(Chosen.Sum(each => each.price) - gift.price);
        WarehouseOperate<Json_ExchangeGiftProduct> change = gift.isAddedToCart
            ? new Http_ExchangeGiftRemoveOneRecord { userId = userId, productId = gift.productId }
            : new Http_ExchangeGiftAddOneRecord { userId = userId, productId = gift.productId };
        // Both outcomes must reach ShowCart, because it clears isChanging; otherwise the gifts
        // would stay locked.
        change.Send(ShowCart, () => ShowCart(null));
    }

    /// <summary>Without a list, what was known last stands again.</summary>
    void ShowCart(Json_ExchangeGiftProduct? reply)
    {
        if (IsDestroyed)
            return;
        isChanging = false;
        // A missing reply makes the comparison false, just as an empty list does, so neither
        // replaces the known gifts.
        if (reply?.products.Count > 0)
            allGiftList = reply.products;
        foreach (var (item, gift) in allGiftItemList.Zip(allGiftList))
            item.Show(gift);
        ShowNeeded(Chosen.Sum(gift => gift.price));
    }

    void ShowNeeded(int biscuits)
    {
        needBiscuits.Value = $"{biscuits}";
        isCanExchange = biscuits <= app.userManager.me!.BiscuitsCoin;
        exchangeButton.Node.Require<Image>("Background").Sprite = exchangeBtnImage[isCanExchange ? 0 : 1];
        exchangeButton.Node.Require<Text>("Text").Value = StrRes.GetText(isCanExchange ? "400004" : "400005");
    }

    // The biscuit falls into the slot, then the lever goes down.
    void ExchangeAnimation()
    {
        var lever = Node["HandleImage"];
        var arrow = Node["ArrowImage"];
        var lip = exchangeButton.Node["BottomImage"];
        // Kept so that the biscuit can return to its place once it is hidden again.
        var start = cookie.AnchoredPosition;
        arrow.Active = false;
        lip.Active = true;
        cookie.Active = true;
        // In beats of 1/12 s: the biscuit falls from 5 to 10, the lever goes over from 10 to 12
        // and back by 13, and the gifts are pushed at 12. The hand-over at 25, about 2.1 s in,
        // leaves time for the push, which takes 0.4 s.
        var timeline = Node.Sequence()
            .Insert(5 * Beat, cookie.TweenAnchored(start - new Vector2(0, cookie.Height), 5 * Beat))
            .Insert(10 * Beat, lever.TweenRotation(LeverAngle, 2 * Beat))
            .Insert(12 * Beat, lever.TweenRotation(0, Beat))
            .Insert(12 * Beat, PushChosen)
            .Insert(13 * Beat, () =>
            {
                arrow.Active = true;
                lip.Active = false;
                cookie.Active = false;
                cookie.AnchoredPosition = start;
            })
            .Insert(HandOver, OpenExchangeAfterPanel);
        // Pairs the clips with beats by position: the first sounds as the biscuit starts to fall,
        // the second as the lever moves.
        foreach (var (clip, beats) in exchangeAudioClip.Zip([5, 10, 16]))
            timeline.Insert(beats * Beat, () => app.audioManager.PlaySFX(clip));
    }

    void PushChosen()
    {
        foreach (var (item, _) in allGiftItemList.Zip(allGiftList).Where(each => Chosen.Contains(each.Second)))
            item.Push();
    }

    void OpenExchangeAfterPanel()
    {
        MyAddressContent.isExchangeGift = NewPurchaseAfterPanel.isShowMyAddressContent = true;
        // Copies the picture addresses before the panel closes; ExchangeSuccessPanel reads them
        // from there.
        PurchasesVisit.Current.Gifts = [.. Chosen.Select(gift => gift.image)];
        PopMe();
        app.canvasManager.PushPanel(VeskPanel.NewPurchaseAfterPanel);
    }
}
