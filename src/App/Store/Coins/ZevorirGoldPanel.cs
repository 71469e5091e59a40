/*
 * Loads the catalogue on opening and shares it between the monthly cards and the coin jars. A new
 * day or a purchase loads it again, so ribbons, prices and the held card follow the latest reply.
 * A duration log runs alongside, begun on opening and sent with its id on closing.
 */
using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>The coin store: monthly cards on one tab, packs of pick coins on the other.</summary>
public sealed class ZevorirGoldPanel : Panel
{
    const string DurationLog = "PickCoinPurchaseDuration";

    public MoonCard moonCard = null!;

    /// <summary>The jars, from the smallest on.</summary>
    public List<CoinJar> tempPickCoinPurchaseItemList = [];

    /// <summary>
    /// Null until the callback of BeginDuration has delivered the id.
    /// </summary>
    string? _logId;

    public override void OnOpen()
    {
        ReportFromHome("打开");
        GetListAllProducts();
        Listen<NewDayMessage>(_ => GetListAllProducts());
        Listen<PurchaseMessage>(_ => GetListAllProducts());
        new LogRequest(DurationLog).BeginDuration(logId => _logId = logId);
    }

    public override void OnClose()
    {
        ReportFromHome("关闭");
        new LogRequest(DurationLog).set("logId", _logId).send();
    }

    public void QuitZevorirGoldPanel() => PopMe();

    public void GetListAllProducts() => this.NeedCatalogue(OnGetListAllProducts);

    /// <summary>
    /// CoinJar searches the panel for this name to find where its picks should fly, so the two
    /// strings must agree.
    /// </summary>
    protected override void OnCreate() =>
        LoadHelper.LoadGameObjectAndGetScript<PickCoinWidgetView>("Widget/PickCoinWidget", Node).Node.Name = "PickCoinWidget";

    void OnGetListAllProducts(Json_ListAllProducts data)
    {
        moonCard.Init(data.monthlySubscription);
        CoinJar.ShowAll(tempPickCoinPurchaseItemList, data.pickCoin.products);
    }

    void ReportFromHome(string action)
    {
        if (app.canvasManager.Contains(VeskPanel.TopPanel))
            TallyoSender.Send_Click($"首页-拨片币-{action}");
    }
}
