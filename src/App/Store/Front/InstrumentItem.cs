namespace Vesk.App.Store;

/// <summary>An instrument on a stage, with the tag that adds up its price and the course's.</summary>
public sealed class InstrumentItem : VeskElement
{
    const float TagSwing = 3;
    const float SwingSeconds = 0.8f;

    InstrumentGift instrumentGift = null!;

    public Json_giftBagProduct product { get; private set; } = new();

    public void Init(Json_giftBagProduct product, InstrumentGift tab)
    {
        this.product = product;
        instrumentGift = tab;
        Node.Require<Text>("insPrice").Value = product.instrumentInfo.price;
        Node.Require<Text>("insOriginPrice").Value = StrRes.Format("302638", product.instrumentInfo.originPrice);
        Node.Require<Text>("coursePrice").Value = product.studyPlanInfo.price;
        Node.Require<Text>("courseText/originalPrice").Value = StrRes.Format("302638", product.studyPlanInfo.originPrice);
        Node.Require<Text>("specialPrice/specialPrice").Value = product.Price;
        Node.Require<Text>("Title").Value = product.instrumentInfo.name;
        Node.Require<Text>("courseText/Name").Value = product.instrumentInfo.cardOne;
        Node.Require<Button>("DetailsBtn").OnClick.Add(() => instrumentGift.OpenDetail(product));
        var picture = $"instrument_{product.giftCourseType}_{product.instrumentInfo.brand}{product.instrumentInfo.model}";
        app.resourceManager.ShowImageFromName(picture.ToLowerInvariant(), Node.Require<RawImage>("InsRawImage"));
    }

    public void SetProduct() => instrumentGift.SetProduct(product);

    /// <summary>Only the chosen one stands on yellow. Its tag still swings from the way.</summary>
    public void SetState(bool isChosen)
    {
        Node["StageOn"].Active = Node.Require<InstrumentDetailEffect>("DetailsBtn/Mark").Enabled = isChosen;
        var tag = Node["Tag"];
        tag.KillTweens();
        tag.Rotation = isChosen ? TagSwing : 0;
        if (isChosen)
            tag.TweenRotation(0, SwingSeconds).Ease(Ease.OutElastic);
    }
}
