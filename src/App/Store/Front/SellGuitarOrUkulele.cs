namespace Vesk.App.Store;

/// <summary>The tab with instruments alone, two on a rail, for learners who own all courses.</summary>
public sealed class SellGuitarOrUkulele : VeskElement
{
    const float RowStep = 666;
    const float LowestContent = 838;

    public void InitAwake(List<Json_giftBagProduct> products)
    {
        var content = Node["Scroll View/Viewport/Content"];
        content["Item"].Active = content["Rails"].Active = !GlobalData.IsKeyboard;
        var item = content[GlobalData.IsKeyboard ? "KeyboardItem" : "Item"];
        item.Active = true;
        content.Require<Text>("WavyLine/title").Value = StrRes.Format("995503", GlobalData.CurrentInstrumentName);
        var (first, columnStep) = GlobalData.CurrentInstrument switch
        {
            Instrument.Guitar => (new Vector2(204, -172), 803.6f),
            Instrument.Keyboard => (new(104, -172), 780),
            _ => (new(278, -186), 737.63f),
        };
        for (var i = 0; i < products.Count; i++)
        {
            var card = i == 0 ? item : item.Clone(content);
            card.AnchoredPosition = first + new Vector2(i % 2 * columnStep, -(i / 2) * RowStep);
            card.Require<SellInstrumentItem>().InitAwake(products[i]);
        }
        content.Height = LowestContent + (products.Count < 3 ? 0 : (products.Count - 1) / 2 * RowStep);
    }

    public void SendLog() =>
        new LogRequest("ClickPackagePurchasePanelBtn").set("action", "askForHelp").set("context", "instrumentOnly").send();
}

/// <summary>An instrument on its hook.</summary>
public sealed class SellInstrumentItem : VeskElement
{
    Json_giftBagProduct product = new();

    public void InitAwake(Json_giftBagProduct product)
    {
        this.product = product;
        var info = product.instrumentInfo;
        Node.Require<Text>("Name").Value = info.name;
        Node.Require<Text>("Description").Value = info.instrumentDetail.description;
        Node.Require<Text>("Coins").Value = StrRes.Format("995585", product.totalRewardAmountForDisplay);
        Node.Require<Text>("Price").Value = StrRes.Format("990956", product.Price);
        app.resourceManager.ShowImageFromName($"sellinstrument_{info.brand}{info.model}", Node.Require<RawImage>("Instrument"));
    }

    public void Buy() => Node.GetAbove<GiftBagPanel>()!.Buy(product);

    public void OnClickOpenDetail()
    {
        new LogRequest("ClickPackagePurchasePanelBtn").set("target", product.productId).set("action", "instrumentDetail")
            .set("context", "instrumentOnly").send();
        IntrumentDetailPanel.Open(product.instrumentInfo);
    }
}
