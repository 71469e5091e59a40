namespace Vesk.App.Store;

/// <summary>
/// The tab with instruments that come together with a course: a row of stages, of which the middle one is chosen.
/// </summary>
public sealed class InstrumentGift : VeskElement
{
    const float CardStep = 903.9f;

    static readonly Dictionary<string, string> VideoTexts =
        new() { ["kamad1c"] = "401759", ["halmorafg800"] = "401760", ["tomtuc200"] = "401761", ["tomtuc680m"] = "401762" };

    Json_scholarshipPromotion scholarshipPromotion = new();
    Json_giftBagProduct? current;

    public Node contentRtf { get; private set; } = null!;

    /// <summary>The light on the middle of the row, where the chosen card stands.</summary>
    public Node showDis { get; private set; } = null!;

    public List<InstrumentItem> instrumentItems { get; } = [];

    static string SkuContext => NewGiftProduct.Instance?.currCourseGiftSku switch
    {
        CourseGiftSku.none or null => "",
        CourseGiftSku.UniversalSku => "studyplanAndInstrument-1sku",
        _ => "studyplanAndInstrument-3sku",
    };

    static string OfferContext => NewGiftProduct.Instance?.Offer switch
    {
        GradeOffer.IntermediateOnly => "intermediate",
        GradeOffer.PrimaryOnly => "primary",
        GradeOffer.AllGrades => "all",
        _ => "",
    };

    public void Init(Json_ListAllProducts catalogue, Json_package package, GradeOffer offer)
    {
        scholarshipPromotion = catalogue.scholarshipPromotion;
        var isChallenge = GlobalData.showInstrumentPromotions
            && (offer == GradeOffer.AllGrades || offer == GradeOffer.PrimaryOnly && !GlobalData.IsKeyboard);
        var layout = ResLoader.LoadAndInstantiate_NoSetSizeDelta(
            $"{GlobalData.CurrentInstrument}/courseandinstrumentdetail/courseInstrument_{(isChallenge ? "B" : "A")}", Node);
        layout.MoveToBack();
        contentRtf = layout["skuContent"];
        showDis = contentRtf.Parent!["ShowDis"];
        var bundles = package.products.FindAll(product =>
            product.productType == "studyPlanAndInstrument" && Covers(offer, product.giftCourseType));
        MakeCards(bundles);
        var controller = Node.Require<InstrumentGiftScrollController>();
        controller.InitAwake(this);
        controller.UpdateSelect(instrumentItems.Count > 2 ? 1 : 0);
        if (!isChallenge)
            return;
        ShowChallenges(layout, catalogue.instrumentPromotion.payload);
        layout.Search("ShowRow")!.Require<Button>().OnClick.Add(ShowInstrumentSKU);
    }

    public void SetProduct(Json_giftBagProduct product)
    {
        current = product;
        Node.Require<Text>("Terms").Value = StrRes.Format(
            "995586", product.totalRewardAmountForDisplay, scholarshipPromotion.ChallengeOf(product));
        Node["buyButton"].Require<Text>("price").Value = product.Price;
    }

    public void BuyCurrent() => Node.GetAbove<GiftBagPanel>()!.Buy(current!);

    /// <summary>Leads from the terms of the challenge back up to the row.</summary>
    public void ShowInstrumentSKU()
    {
        SendLog("showStudyplanAndInstrument");
        Node.Require<InstrumentGiftScrollController>().ShowRow();
    }

    public void SendLog(string action) => new LogRequest("ClickPackagePurchasePanelBtn").set("action", action)
        .set("context", $"{SkuContext}-{OfferContext}").send();

    public void OpenDetail(Json_giftBagProduct product)
    {
        new LogRequest("ClickPackagePurchasePanelBtn").set("target", product.productId).set("action", "instrumentDetail")
            .set("context", SkuContext).send();
        IntrumentDetailPanel.Open(product.instrumentInfo);
        LogSender.Send_PurchaseLeads($"点击查看{product.instrumentInfo.brand}{product.instrumentInfo.model}详情");
        TallyoSender.Send_Event_Key_Value(TallyoEventID.PurchaseLeads, "Tab2_InstrumentAndCourse", "点击详情");
    }

    static bool Covers(GradeOffer offer, GiftCourseType grade) => offer switch
    {
        GradeOffer.AllGrades => true,
        GradeOffer.PrimaryOnly => grade == GiftCourseType.Primary,
        GradeOffer.IntermediateOnly => grade == GiftCourseType.Intermediate,
        _ => false,
    };

    void MakeCards(List<Json_giftBagProduct> bundles)
    {
        var first = contentRtf.GetBelow<InstrumentItem>()!;
        for (var i = 0; i < bundles.Count; i++)
        {
            var card = i == 0 ? first : first.Node.Clone(contentRtf).Require<InstrumentItem>();
            card.Node.X = first.Node.X + i * CardStep;
            instrumentItems.Add(card);
        }
        for (var i = 0; i < bundles.Count; i++)
            instrumentItems[i].Init(bundles[i], this);
        first.Node.Active = bundles.Count > 0;
    }

    // The layout has a place for each model that takes part.
    static void ShowChallenges(Node layout, List<Json_instrumentPromotionPayload> records)
    {
        foreach (var record in records)
        {
            var key = record.instrumentInfo.brand + record.instrumentInfo.model;
            Fill($"{key}FinishBefore", StrRes.GetText(GlobalData.IsGuitar ? "401754" : "401753"));
            Fill($"{key}Finish", StrRes.Format("401752", record.finishWithinDays));
            if (VideoTexts.TryGetValue(key, out var videoText))
                Fill($"{key}VideoDetail", StrRes.Format(videoText, record.totalVideos));
            Fill($"{key}Video", StrRes.Format("401722", record.totalVideos));
            Fill($"{key}SecDetail", StrRes.Format("401756", record.videoLengthInSeconds));
            Fill($"{key}Sec", StrRes.Format("401758", record.videoLengthInSeconds));
        }
        if (GlobalData.IsGuitar || GlobalData.IsUkulele)
            Fill("recommendText", StrRes.GetText(GlobalData.IsGuitar ? "401741" : "401744"));

        void Fill(string name, string text) => layout.Search(name)?.Require<Text>().Value = text;
    }
}
