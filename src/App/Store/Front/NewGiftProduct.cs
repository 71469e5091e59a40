namespace Vesk.App.Store;

/// <summary>
/// The tab with the courses of the instrument: one plinth for each package, what it holds, and one price to pay.
/// </summary>
public sealed class NewGiftProduct : VeskElement
{
    GiftBagPanel newGiftBagPanel = null!;
    GiftCourseItem[] courseItems = [];
    Json_package packageData = new();
    Json_giftBagProduct? current;

    /// <summary>Null while the store is closed.</summary>
    public static NewGiftProduct? Instance => Stage.Current.Live<NewGiftProduct>();

    public CourseGiftSku currCourseGiftSku { get; private set; } = CourseGiftSku.none;

    public GradeOffer Offer { get; private set; }

    public void InitAwake(Json_scholarshipPromotion scholarship, Json_package package, GradeOffer offer)
    {
        packageData = package;
        if (GlobalData.IsMusicality)
        {
            InitMusicality(scholarship.payload.FirstOrDefault());
            return;
        }
        Offer = offer;
        InitGift(scholarship);
        Node.Require<CourseContentContro>().UpdateContent();
    }

    /// <summary>The course package of one grade that the store names first.</summary>
    public Json_giftBagProduct? GetCourseSku(GiftCourseType grade) =>
        packageData.products.Find(product => product.giftCourseType == grade && product.productType == "studyPlanOnly");

    public void Choose(GiftCourseItem card)
    {
        SetProduct(card.mProduct);
        currCourseGiftSku = card.mCourseGiftSku;
        card.Node.TakeLightFrom(Array.Find(courseItems, item => item.frameRTF.Active)?.Node);
        foreach (var item in courseItems)
            item.SetState(item == card);
    }

    public void BuyCurrent() => newGiftBagPanel.Buy(current!);

    protected override void OnCreate()
    {
        newGiftBagPanel = Node.GetAbove<GiftBagPanel>()!;
        courseItems = [.. new[] { "Primary", "Intermediate", "All", "Universal" }
            .Select(name => Node.Require<GiftCourseItem>($"{name}CourseToggle"))];
        Node["bottomTextG"].Active = GlobalData.IsGuitar;
        Node["bottomTextU"].Active = GlobalData.IsUkulele;
        Node["bottomTextK"].Active = GlobalData.IsKeyboard;
    }

    void SetProduct(Json_giftBagProduct? product)
    {
        current = product;
        if (product is not null)
            Node.ShowTerms(product);
        var button = Node["buyButton"];
        button.Require<Button>().Interactable = product is not null;
        button["price"].Active = !AppConst.IsTraditional;
        button["price_TW"].Active = AppConst.IsTraditional;
        button.Require<Text>("price").Value = button.Require<Text>("price_TW").Value = product?.Price ?? "";
    }

    void InitGift(Json_scholarshipPromotion scholarship)
    {
        var (grade, picture) = Offer switch
        {
            GradeOffer.AllGrades => (GiftCourseType.All, CourseGiftSku.AllSku),
            GradeOffer.PrimaryOnly => (GiftCourseType.Primary, CourseGiftSku.PrimarySku),
            _ => (GiftCourseType.Intermediate, CourseGiftSku.IntermediateSku),
        };
        Node["AllSku"].Active = grade == GiftCourseType.All;
        Node["OneSku"].Active = grade != GiftCourseType.All;
        Node.GetBelow<GiftTimeLimit>()!.Init(scholarship.payload, grade);
        if (grade == GiftCourseType.All)
        {
            courseItems[0].Init(CourseGiftSku.PrimarySku, GetCourseSku(GiftCourseType.Primary), CourseGiftSku.PrimarySku);
            courseItems[1].Init(CourseGiftSku.IntermediateSku, GetCourseSku(GiftCourseType.Intermediate),
                CourseGiftSku.IntermediateSku);
        }
        var preferred = courseItems[grade == GiftCourseType.All ? 2 : 3];
        preferred.Init(picture, GetCourseSku(grade),
            grade == GiftCourseType.All ? CourseGiftSku.AllSku : CourseGiftSku.UniversalSku);
        Node.GetBelow<GiftCourseDetails>()!.Init(grade, packageData);
        preferred.OnClickSetState();
    }

    void InitMusicality(Json_scholarshipPromotionPayload? terms)
    {
        Node["ContentPart"].Active = false;
        var page = ResLoader.LoadAndInstantiate_NoSetSizeDelta("musicality/coursedetail/coursedetail0", Node);
        page.SiblingIndex = 1;
        var product = packageData.products.Find(each => each.productType == "studyPlanOnly");
        SetProduct(product);
        if (product is not null)
        {
            page.Require<Text>("courseSize").Value = StrRes.Format("995510", product.stations, product.lessons);
            page.Require<Text>("productItembg/price").Value = product.Price;
            page.Require<Text>("productItembg/originalCost").Value = StrRes.Format("302638", product.OriginPrice);
        }
        page["timeLimitBg"].Active = terms is not null;
        if (terms is not null)
            GiftTimeLimit.FillRow(page, "universal", "302658", terms);
    }
}
