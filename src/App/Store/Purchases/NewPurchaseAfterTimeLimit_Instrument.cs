using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>The offer that comes with a bought instrument: films of the learner who plays it.</summary>
public sealed class NewPurchaseAfterTimeLimit_Instrument : Component
{
    // How many days the parcel takes, which don't count, and what is said of the films, the beginning and the instrument.
    static (int LeadDays, string Films, string Begins, string Question) Terms =>
        GlobalData.IsGuitar ? (14, "401763", "401767", "401745") : (7, "401765", "401768", "401751");

    protected override void OnEnable() => new Http_studyPlanGetStartInfo
    {
        userId = ServerInterface.getUserId(),
        studyPlanDegree = "Primary",
    }.Send(CheckTimeLimitStart);

    /// <summary>The offer for the instrument that came with a course, or null.</summary>
    public static Json_instrumentPromotionPayload? GetInstrumentPromotion(Json_ListAllProducts catalogue)
    {
        var instrument = catalogue.package.products.FindLast(product => product is
        {
            orderInfo: not null,
            productType: "studyPlanAndInstrument",
            giftCourseType: GiftCourseType.Primary or GiftCourseType.All,
        })?.instrumentInfo;
        return instrument is null ? null : catalogue.instrumentPromotion.payload.FindLast(offer =>
            (offer.instrumentInfo.brand, offer.instrumentInfo.model) == (instrument.brand, instrument.model));
    }

    void CheckTimeLimitStart(Json_startInfo info)
    {
        if (IsDestroyed || GetInstrumentPromotion(NewPurchaseAfterPanel.Instance!.Catalogue) is not { } offer)
            return;
        Node.Require<Text>("instrumentVideo").Value = StrRes.Format("401726", offer.totalVideos);
        Node.Require<Text>("instrumentVideoHint").Value = StrRes.GetText(Terms.Films);
        Node.Require<Text>("instrumentSecond").Value = StrRes.Format("401746", offer.videoLengthInSeconds);
        Node.Require<Text>("instrumentSecondHint").Value = StrRes.Format("401747", offer.videoLengthInSeconds);
        Node.Require<Text>("instrumentText").Value = StrRes.GetText(Terms.Question);

        var start = NewPurchaseAfterTimeLimit.StartOf(info).AddDays(Terms.LeadDays);
        var end = start.AddDays(ServerText.Int(offer.finishWithinDays));
        var period = StrRes.Format("401736", NewPurchaseAfterTimeLimit.InWords(start), NewPurchaseAfterTimeLimit.InWords(end));
        Node.Require<Text>("startTime").Value = !info.isStarted && !info.canDisplayStartBtn ? StrRes.Format("401717", info.courseName)
            : !info.isStarted ? StrRes.GetText(Terms.Begins)
            : Stage.Clock.Now.Date > end.Date ? StrRes.Format("401772", period)
            : period;
    }
}
