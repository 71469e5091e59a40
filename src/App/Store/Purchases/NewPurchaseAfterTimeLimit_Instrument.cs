using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>The offer that comes with a bought instrument: films of the learner who plays it, and likes for them.</summary>
public sealed class NewPurchaseAfterTimeLimit_Instrument : Component
{
    // Which instrument the films are to be made with.
    static readonly Dictionary<string, string> VideoHints =
        new() { ["kamad1c"] = "401763", ["halmorafg800"] = "401764", ["tomtuc200"] = "401765", ["tomtuc680m"] = "401766" };

    /// <summary>The parcel takes some days, which don't count.</summary>
    static int LeadDays => GlobalData.IsGuitar ? 14 : GlobalData.IsUkulele ? 7 : 0;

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
        var model = offer.instrumentInfo.brand + offer.instrumentInfo.model;
        Node.Require<Text>("instrumentVideoHint").Value =
            VideoHints.TryGetValue(model, out var hint) ? StrRes.GetText(hint) : "";
        Node.Require<Text>("instrumentSecond").Value = StrRes.Format("401746", offer.videoLengthInSeconds);
        Node.Require<Text>("instrumentPraise").Value = StrRes.Format("401731", offer.likes);
        Node.Require<Text>("instrumentSecondHint").Value = StrRes.Format("401747", offer.videoLengthInSeconds);
        Node.Require<Text>("instrumentPraiseHint").Value = StrRes.Format("401732", offer.likes);
        Node.Require<Text>("instrumentText").Value = StrRes.GetText(GlobalData.IsUkulele ? "401751" : "401745");

        var start = DateTime.UnixEpoch.AddMilliseconds(info.started).ToLocalTime().AddDays(LeadDays);
        var end = start.AddDays(ServerText.Int(offer.finishWithinDays));
        Node.Require<Text>("startTime").Value = !info.isStarted ? StrRes.GetText(GlobalData.IsUkulele ? "401768" : "401767")
            : StrRes.Format("401736", NewPurchaseAfterTimeLimit.InWords(start), NewPurchaseAfterTimeLimit.InWords(end));
    }
}
