namespace Vesk.App.Store;

/// <summary>Drags the row of instruments and lets one of them come to rest in the middle.</summary>
public sealed class InstrumentGiftScrollController : VeskElement, IDragMsgReceiver
{
    const double TravelToNext = 209.7;
    const float SideScale = 0.74f;
    const double MoveSeconds = 0.3;

    readonly List<float> itemsPosX = [];
    InstrumentGift instrumentGift = null!;
    InstrumentItem? lastInstrumentItem;
    ScrollView? page;
    int currShowInstrumentItemIndex;
    bool isFirstMove;
    bool isUpAndDown;
    bool draging;
    float begionPosX;

    List<InstrumentItem> Cards => instrumentGift.instrumentItems;

    public void InitAwake(InstrumentGift tab)
    {
        instrumentGift = tab;
        page = Node.Search("scrollView_B")?.Require<ScrollView>();
        foreach (var (index, card) in Cards.Index())
        {
            itemsPosX.Add(card.Node.X);
            card.Node.GetOrAdd<DragMsgSender>().setTarget(this);
            card.Node.GetOrAdd<Button>().OnClick.Add(() => MoveToPos(index));
            card.Node["DetailsBtn"].GetOrAdd<DragMsgSender>().setTarget(this);
            card.Node.SetScale(SideScale);
        }
        var wheel = tab.contentRtf.GetOrAdd<WheelSteps>();
        wheel.Sideways = true;
        wheel.Page = page;
        wheel.OnStep.Add(step => MoveToPos(currShowInstrumentItemIndex + step));
    }

    public void UpdateSelect(int index)
    {
        if (index < 0 || index >= Cards.Count)
            return;
        currShowInstrumentItemIndex = index;
        var card = Cards[index];
        instrumentGift.contentRtf.TweenX(instrumentGift.showDis.X - itemsPosX[index], MoveSeconds).Ease(Ease.OutSine);
        card.Node.KillTweens();
        card.Node.TweenScale(1, MoveSeconds).Ease(Ease.OutSine).OnComplete(() => instrumentGift.showDis.Active = !draging);
        card.SetProduct();
        if (lastInstrumentItem != card)
            Shrink(lastInstrumentItem, 0.1);
        lastInstrumentItem = card;
        foreach (var (place, item) in Cards.Index())
        {
            item.SetState(item == card);
            item.Node.GetOrAdd<Shortcut>().Keys = place == index - 1 ? [Key.Left] : place == index + 1 ? [Key.Right] : [];
        }
    }

    public void ShowRow()
    {
        page?.StopMovement();
        page?.Content!.TweenY(0, MoveSeconds).Ease(Ease.OutSine);
        UpdateSelect(0);
    }

    public void MoveToPos(int index)
    {
        if (Cards.Count == 0)
            return;
        UpdateSelect(Math.Clamp(index, 0, Cards.Count - 1));
        var productId = lastInstrumentItem!.product.productId;
        LogSender.Send_PurchaseLeads($"选中{productId}礼包");
        TallyoSender.Send_Event_Key_Value(TallyoEventID.PurchaseLeads, "Tab2_InstrumentAndCourse",
            $"选中-{Node.GetAbove<GiftBagPanel>()!.GetLogTallyoInfo(productId)}");
    }

    public void OnPointerDonw(PointerEvent e)
    {
    }

    public void OnBeginDrag(PointerEvent e)
    {
        page?.OnBeginDrag(e);
        draging = true;
        isFirstMove = true;
        isUpAndDown = false;
        begionPosX = e.WorldPosition.X;
    }

    public void OnDrag(PointerEvent e)
    {
        if (isFirstMove)
        {
            // The first move decides whose the gesture is: the page's or the row's.
            var way = Vector2.Abs(e.WorldDelta);
            isUpAndDown = page is not null && (way.X == 0 || way.Y > way.X);
            if (!isUpAndDown)
            {
                instrumentGift.showDis.Active = false;
                Shrink(lastInstrumentItem, MoveSeconds);
            }
            isFirstMove = false;
        }
        if (isUpAndDown)
            page!.OnDrag(e);
        else
            instrumentGift.contentRtf.X += e.DeltaIn(instrumentGift.contentRtf.Parent!).X;
    }

    public void OnEndDrag(PointerEvent e)
    {
        draging = false;
        page?.OnEndDrag(e);
        if (isUpAndDown)
            return;
        double travel = e.WorldPosition.X - begionPosX;
        MoveToPos(currShowInstrumentItemIndex + (travel < -TravelToNext ? 1 : travel > TravelToNext ? -1 : 0));
    }

    static void Shrink(InstrumentItem? card, double seconds)
    {
        card?.Node.KillTweens();
        card?.Node.TweenScale(SideScale, seconds);
    }
}
