namespace Vesk.App.Store;

/// <summary>The tab with this week's event: a picture from the server, the time that is left, and the way to the courses.</summary>
public sealed class EventPlanning : VeskElement
{
    static string Folder => Path.Combine(UConfig.DataFolder, "Promotion", $"BP{GlobalData.CurrentInstrument}");

    GiftBagPanel Store => Node.GetAbove<GiftBagPanel>()!;

    public void Init(Json_normalPromotion normalPromotion)
    {
        if (normalPromotion.GetPromotionPayloadByChannel() is not { } promotion)
            return;
        foreach (var side in new[] { "Background", "Checkmark" })
            Store.Node.Require<Text>($"GiftAndRecharge/EventPlanning/{side}/Label").Value = promotion.tabTitle;
        GetPromotionImage(promotion.image);
        var countdown = Node.GetBelow<DaoJiShi>()!;
        countdown.Node.Active = bool.TryParse(promotion.displayCountdownTimer, out var isShown) && isShown
            && int.TryParse(promotion.countdownTimerInSeconds, out _);
        if (countdown.Node.Active)
            countdown.SetStart(int.Parse(promotion.countdownTimerInSeconds));
    }

    public void OnClick()
    {
        new LogRequest("switchPurchaseItemTab").set("target", "promotion").send();
        Store.OpenGift();
        LogSender.Send_PurchaseLeads("点击参加活动");
    }

    public void SendLog() =>
        new LogRequest("ClickPackagePurchasePanelBtn").set("target", "promotion").set("action", "askForHelp").send();

    /// <summary>Shows the picture, from its file if it was the last one seen on this instrument.</summary>
    public void GetPromotionImage(string address)
    {
        // Without a plain name there is nothing to keep it under.
        var name = Uri.TryCreate(address, UriKind.Absolute, out var uri) ? Path.GetFileName(uri.LocalPath) : "";
        var file = name == "" ? null : IOTools.CombineWithin(Folder, name);
        if (File.Exists(file))
            app.resourceManager.LoadRes(file, ResourceManager.Origin.Local, picture => Show(picture.Bytes));
        else if (address != "")
            app.resourceManager.LoadRes(address, ResourceManager.Origin.Server, picture => ShowAndKeep(picture.Bytes, file));
    }

    static void Keep(byte[] picture, string file)
    {
        if (Directory.Exists(Folder))
            Directory.Delete(Folder, recursive: true);
        AtomicFile.TryWrite(file, picture);
    }

    void ShowAndKeep(byte[] picture, string? file)
    {
        Show(picture);
        if (file is not null)
            Keep(picture, file);
    }

    void Show(byte[] picture)
    {
        if (IsDestroyed)
            return;
        Node.Require<RawImage>("contentImg").Texture = Texture.Decode(picture);
        Store.DelayHidePreloadImg();
    }
}
