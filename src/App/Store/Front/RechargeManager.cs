namespace Vesk.App.Store;

/// <summary>The tab with coins, in four jars.</summary>
public sealed class RechargeManager : VeskElement
{
    /// <summary>The jars, from the smallest on.</summary>
    public List<CoinJar> rechargeItem = [];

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
        CoinJar.ShowAll(rechargeItem, data.pickCoin.products);
    }

    protected override void OnEnable()
    {
        if (GiftBagPanel.Wish == StoreWish.Coins)
            Tallyo.PageBegin($"拨片币-{GlobalData.CurrentInstrument}");
    }

    protected override void OnDisable()
    {
        if (GiftBagPanel.Wish == StoreWish.Coins)
            Tallyo.PageEnd($"拨片币-{GlobalData.CurrentInstrument}");
    }
}
