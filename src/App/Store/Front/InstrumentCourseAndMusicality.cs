/*
 * Sells instrument courses bundled with the musicality course. Init loads a layout for three cards
 * or for one, fills each card that has a product, writes the reward terms and selects the last
 * card. Each choice, by Init or by a tap, goes from the card's SelectSku to SetProduct, which
 * updates price, terms and frames. BuyCurrent then passes the product kept there to the store.
 */
namespace Vesk.App.Store;

/// <summary>The tab with courses that come together with the musicality course, on the mainland only.</summary>
public sealed class InstrumentCourseAndMusicality : VeskElement
{
    const int FirstLongPeriod = 100;

    /// <summary>
    /// Holds only cards with a product, in the order of the grades.
    /// </summary>
    readonly List<InstrumentCourseAndMusicalityItem> cards = [];
    Json_scholarshipPromotion scholarshipPromotion = new();
    Json_package packageData = new();
    /// <summary>
    /// Null until SetProduct has run; BuyCurrent relies on it being set.
    /// </summary>
    Json_giftBagProduct? currentGiftProduct;

    public void Init(Json_scholarshipPromotion scholarship, Json_package package, GradeOffer offer)
    {
        scholarshipPromotion = scholarship;
        packageData = package;
        // NoGrade ends up with Intermediate as well; if that has no product, its card is hidden
        // and nothing is selected.
        var (layoutName, grades) = offer switch
        {
            GradeOffer.AllGrades => ("all", new[] { GiftCourseType.Primary, GiftCourseType.Intermediate, GiftCourseType.All }),
            GradeOffer.PrimaryOnly => ("universal", [GiftCourseType.Primary]),
            _ => ("universal", [GiftCourseType.Intermediate]),
        };
        var layout = ResLoader.LoadAndInstantiate_NoSetSizeDelta(
            $"{GlobalData.CurrentInstrument}/courseandmusicalitydetail/courseandmusicalitydetail_{layoutName}",
            Node["courseDetailRect"]);
        foreach (var grade in grades)
        {
            // Three grades give names such as PrimaryCourseToggle_Musicality, while a single one
            // is always UniversalCourseToggle_Musicality.
            var card = layout[$"{(grades.Length > 1 ? grade : "Universal")}CourseToggle_Musicality"]
                .Require<InstrumentCourseAndMusicalityItem>();
            card.Node.Active = GetGiftProduct(grade) is not null;
            if (GetGiftProduct(grade) is not { } product)
                continue;
            card.InitItem(this, product);
            cards.Add(card);
        }
        if (grades.Length > 1)
            FillTable(layout["allTimeLimit"]);
        else
            FillBoard(layout["allTimeLimit"], grades[0]);
        // With all grades on sale this is the card for both together, as All comes last in the
        // list.
        cards.LastOrDefault()?.SelectSku();
    }

    public void SetProduct(Json_giftBagProduct product)
    {
        currentGiftProduct = product;
        Node.ShowTerms(product);
        Node["buyButton"].Require<Text>("price").Value = product.Price;
        // Must come before the loop below: the card that was chosen until now is recognised by its
        // frame, which the loop switches off.
        cards.Find(card => card.json_GiftBagProduct == product)?.Node
            .TakeLightFrom(cards.Find(card => card.Node["Frameup"].Active)?.Node);
        foreach (var card in cards)
            card.SetFrameUp(card.json_GiftBagProduct == product);
    }

    public void BuyCurrent() => Node.GetAbove<GiftBagPanel>()!.Buy(currentGiftProduct!);

    Json_giftBagProduct? GetGiftProduct(GiftCourseType grade) => packageData.products.Find(product =>
        product.giftCourseType == grade && product.productType == "musicalityAndInstrumentCourse");

    /// <summary>
    /// Musicality terms are found by the instrument's name, whereas the courses' terms are asked
    /// for by grade.
    /// </summary>
    Json_scholarshipPromotionPayload? GetMusicalityPayload() =>
        scholarshipPromotion.payload.Find(terms => terms.instrumentName == "Musicality");

    void FillTable(Node table)
    {
        Fill("primary", scholarshipPromotion.TermsOf(GiftCourseType.Primary));
        Fill("intermediate", scholarshipPromotion.TermsOf(GiftCourseType.Intermediate));
        Fill("musicality", GetMusicalityPayload());

        void Fill(string row, Json_scholarshipPromotionPayload? terms)
        {
            // Without terms the row keeps the texts of the layout.
            if (terms is not null)
                GiftTimeLimit.FillRow(table, row, "302648", terms);
        }
    }

    void FillBoard(Node board, GiftCourseType grade)
    {
        var gradeName = StrRes.GetText(grade == GiftCourseType.Primary ? "400702" : "400701");
        board.Require<Text>("universalTitle/Text1").Value = StrRes.Format("302665", gradeName);
        board.Require<Text>("describeText2").Value = StrRes.Format("302664", gradeName);
        Fill("universal", scholarshipPromotion.TermsOf(grade));
        Fill("musicality", GetMusicalityPayload());
        // Missing terms count as 0 days and so get the narrow badge.
        FitBadge(board["universalTitle/Text1"], grade, scholarshipPromotion.TermsOf(grade)?.finishWithinDays ?? 0);

        void Fill(string kind, Json_scholarshipPromotionPayload? terms)
        {
            if (terms is null)
                return;
            board.Require<Text>($"{kind}Title/Text1/universalFinishText").Value = StrRes.Format("302658", terms.finishWithinDays);
            board.Require<Text>($"{kind}HourText").Value = StrRes.Format("302649", terms.totalPracticeHours);
            board.Require<Text>($"{kind}ShareText").Value = StrRes.Format("302650", terms.shareDays);
        }
    }

    /// <summary>
    /// The badge grows with a third digit: 99 days get a width of 115.47, 100 days 135.63. Below
    /// 100 the text's place also depends on the grade.
    /// </summary>
    static void FitBadge(Node title, GiftCourseType grade, int days)
    {
        title["universalFinishBg"].Width = days < FirstLongPeriod ? 115.47f : 135.63f;
        title["universalFinishText/Text"].X =
            days >= FirstLongPeriod ? 23.79f : grade == GiftCourseType.Primary ? 19.6f : 22.81f;
    }
}
