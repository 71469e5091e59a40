namespace Vesk.App.Store;

/// <summary>The tab with coins, in four jars.</summary>
public sealed class RechargeManager : VeskElement
{
    /// <summary>The jars, from the smallest on.</summary>
    public List<Button> rechargeItem = [];

    static string? TitleOf(GradeOffer offer) => (offer, GlobalData.CurrentInstrument) switch
    {
        (GradeOffer.NoGrade, _) => null,
        (_, Instrument.Musicality) => "304112",
        (GradeOffer.IntermediateOnly, Instrument.Guitar) => "304103",
        (GradeOffer.IntermediateOnly, Instrument.Keyboard) => "304113",
        (GradeOffer.IntermediateOnly, _) => "304109",
        (GradeOffer.PrimaryOnly, Instrument.Guitar) => "304104",
        (GradeOffer.PrimaryOnly, _) => "304110",
        (_, Instrument.Guitar) => "302627",
        _ => "304111",
    };

    public void InitAwake(Json_ListAllProducts data, GradeOffer offer)
    {
        var title = Node.Require<Text>("titleAll");
        title.Node.Active = TitleOf(offer) is not null;
        title.Value = TitleOf(offer) is { } id ? StrRes.GetText(id) : "";
        for (var i = 0; i < rechargeItem.Count; i++)
        {
            rechargeItem[i].Node.Active = i < data.pickCoin.products.Count;
            if (rechargeItem[i].Node.Active)
                Show(rechargeItem[i], data.pickCoin.products[i]);
        }
    }

    void Show(Button jar, Json_pickCoinProduct coins)
    {
        jar.Node.Require<Text>("price").Value = StrRes.Format("300511", coins.price);
        jar.Node.Require<Text>("coin").Value = $"+{coins.rewardAmount}";
        jar.Node.Require<Text>("give").Value = StrRes.Format("300512", coins.firstTimeExtraAmount);
        jar.Node["give"].Parent!.Active = coins.isFirstTimeExtraAvailable == "true";
        jar.OnClick.Clear();
        jar.OnClick.Add(() => Node.GetAbove<GiftBagPanel>()!.Buy(coins));
    }

    protected override void OnEnable()
    {
        if (!GiftBagPanel.isGift)
            Tallyo.PageBegin($"拨片币-{GlobalData.CurrentInstrument}");
    }

    protected override void OnDisable()
    {
        if (!GiftBagPanel.isGift)
            Tallyo.PageEnd($"拨片币-{GlobalData.CurrentInstrument}");
    }
}
