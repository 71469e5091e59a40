using System.Globalization;

namespace Vesk.Server;

/// <summary>The three kinds of promotion in the store's catalogue, as they are for the request's instrument.</summary>
static class Promotions
{
    static readonly Phrase TabTitle = new("活动", "活動");

    /// <summary>The promotions that run from Monday to Sunday, and then anew.</summary>
    public static IEnumerable<object> OfTheWeek(Call call)
    {
        var monday = AttendanceOperations.MondayOf(call.Today);
        // Its first picture is for those who can still buy the whole course.
        var progress = call.Learner.ReadProgress();
        var hasBegun = call.World.Grades.Any(grade => progress.IsOpen(grade.StudyMap));
        var start = call.Backend.Clock.EndOf(monday.AddDays(-1));
        var end = call.Backend.Clock.EndOf(monday.AddDays(6));
        return call.Worlds.Rewards.Shop.Promotions.Where(promotion => promotion.Instrument == call.World.Instrument)
            .Select(promotion => new
            {
                channel = "",
                tabTitle = call.Say(TabTitle),
                image = PictureOf(call, promotion, isAfterPurchase: hasBegun),
                imageBeforePurchase = PictureOf(call, promotion, isAfterPurchase: false),
                imageAfterPurchase = PictureOf(call, promotion, isAfterPurchase: true),
                // The offers stay when the week is over.
                displayCountdownTimer = "false",
                countdownTimerInSeconds = ((int)(end - call.Now).TotalSeconds).Text(),
                eligible = "true",
                startDate = LocalText(start.AddTicks(1)),
                currentDate = LocalText(call.Now),
                endDate = LocalText(end),
            });
    }

    /// <summary>The offers for this instrument, and that for musicality, which comes first where it is the only one.</summary>
    public static IEnumerable<object> ForTuition(Call call) => call.Worlds.Rewards.Shop.TuitionOffers
        .Where(offer => offer.Instrument == call.World.Instrument || offer.Instrument == World.Musicality)
        .Select(offer => new
        {
            instrumentName = offer.Instrument,
            degrees = offer.Degrees,
            finishWithinDays = offer.FinishWithinDays,
            totalPracticeHours = offer.PracticeHours,
            shareDays = offer.ShareDays,
            qinzi = new { finishWithinDays = offer.FinishWithinDays },
        });

    public static IEnumerable<object> ForInstruments(Call call) => call.Worlds.Rewards.Shop.Instruments
        .Where(model => model.Instrument == call.World.Instrument && model.Challenge is not null)
        .Select(model => new
        {
            instrumentName = model.Instrument,
            finishWithinDays = model.Challenge!.FinishWithinDays.Text(),
            totalVideos = model.Challenge.Videos.Text(),
            videoLengthInSeconds = model.Challenge.Seconds.Text(),
            likes = model.Challenge.Likes.Text(),
            instrumentInfo = new { brand = model.Brand, model = model.Model },
        });

    static string PictureOf(Call call, Promotion promotion, bool isAfterPurchase) => call.Link(ServedPictures.AddressOf(
        ServedPictures.PromotionOf(promotion.Instrument, isAfterPurchase, call.Request.Region)));

    static string LocalText(DateTimeOffset time) => time.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
}
