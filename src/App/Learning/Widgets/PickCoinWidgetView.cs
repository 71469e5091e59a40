using Vesk.App.Store;

namespace Vesk.App.Learning;

/// <summary>The balance of pick coins. A tap opens the store.</summary>
[Scriptable]
public sealed class PickCoinWidgetView : WidgetViewBase
{
    public Vector2 initAnchorPos = new(-518.8f, -83.4f);
    public Vector2 initPivot = new(0, 0.5f);

    Text text = null!;

    public static PickCoinWidgetView? GetInstance() => Stage.Current.Live<PickCoinWidgetView>();

    public override void Init()
    {
        text = Node.GetBelow<Text>()!;
        Node["Plus"].Active = Node.GetAbove<GiftBagPanel>() == null;
        Listen<RefreshPickCoinMessage>(RefreshPickCoin);
        rtf.Pivot = initPivot;
        rtf.AnchoredPosition = initAnchorPos;
        var user = app.userManager.me;
        Http_profile.Refresh(profile =>
        {
            if (int.TryParse(profile.userAssetsInfo.pickCoin, out var balance))
                user?.PickCoin = balance;
        });
        RefreshPickCoin();
    }

    public override void Show() => Node.Active = true;

    public override void Hide() => Node.Active = false;

    public override void UpdateView() => RefreshPickCoin();

    public void RefreshPickCoin() => text.Value = $"{app.userManager.me?.PickCoin ?? 0}";

    public void RefreshPickCoin(RefreshPickCoinMessage message) => text.Value = $"{message.currentPickCoinCount}";

    public void TryOpenZevorirGoldPanel()
    {
        var canvas = app.canvasManager;
        if (canvas.CheckTopPanel(VeskPanel.GiftBagPanel))
            return;
        app.audioManager.PlaySFXOnClickFunItem();
        StoreEntry.CloseRewardPanel();
        if (canvas.CheckTopPanel(VeskPanel.GiftBagPanel))
            return;
        var top = canvas.ReturnTopPanel();
        Http_LogEvent.LogEventToServer("enterPickCoinPurchasePage", $"{top?.Node.Name} ({top?.GetType().Name})");
        GiftBagPanel.Open(StoreWish.Coins);
        StoreEntry.SendLog(byCoins: true);
    }
}
