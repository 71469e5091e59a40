/*
 * Builds the single answer that fills the store. List gathers the packages on offer and those
 * already bought, and describes them twice, once at the plain price and once with the learner's
 * unspent discount. Coin packs, monthly cards, promotions and addresses complete the answer. The
 * overloads of Describe each turn one kind of product into the record that is sent, and
 * DescribePrice and DescribeContents fill in the parts of a package. The discount is only shown
 * here; spending it takes an order that names the coupon.
 */
namespace Vesk.Server;

/// <summary>What the store offers a learner, and what they have bought there.</summary>
static class CatalogueOperations
{
    /// <summary>
    /// Turns a course's origin price into the coins it is said to be worth: 300 becomes 3000.
    /// </summary>
    const int PickCoinsPerYuan = 10;
    const int DailyMinutes = 20;

    static readonly Phrase SignInExtraText = new("每天签到，多得", "每天簽到，多得");

    public static IEnumerable<Operation> All => [Operation.Get("product/listAllProductsV2", List)];

    static object List(Call call)
    {
        var shop = call.Worlds.Rewards.Shop;
        // Decides which packages appear and how. One that the learner owns in part, or has no use
        // for, is not offered; what was bought for this world comes with its order.
        var rights = Rights.Of(call);
        // Null when the learner has no discount left; the discounted list is then built from the
        // same values as the plain one.
        var discount = CouponOperations.UnspentDiscount(call);

        // The app looks for the course and the instrument on offer in the first two places.
        List<(Package Package, Order? Order)> packages =
        [
            .. Package.In(call.Worlds, call.World).Where(package => !rights.OwnsPartOf(package) && rights.IsOfUse(package))
                .Select(package => (package, default(Order))),
            .. rights.BoughtFor(call.World).Select(purchase => (purchase.Package, purchase.Order)),
        ];
        return new
        {
            package = new { products = packages.Select(each => Describe(call, each.Package, each.Order, discount: null)) },
            discountedPackage = new { products = packages.Select(each => Describe(call, each.Package, each.Order, discount)) },
            pickCoin = new { products = shop.CoinPacks.Select(pack => Describe(call, pack)) },
            monthlySubscription = new
            {
                products = shop.Cards.Select(card => Describe(call, card)),
                currentMonthlyCard = HeldCard.Of(call) is { } held ? Describe(call, held) : null,
            },
            normalPromotion = new { payload = Promotions.OfTheWeek(call) },
            scholarshipPromotion = new { payload = Promotions.ForTuition(call) },
            instrumentPromotion = new { payload = Promotions.ForInstruments(call) },
            addresses = Addresses.Of(call.Learner),
            showInstrumentPackage = true,
            showMusicalityCampaign = call.Request.Region == "CN" && !rights.OwnsPartOf(rights.Musicality),
        };
    }

    /// <summary>
    /// A package may span several instruments, but degrees, stations, lessons and days count only
    /// the grades of the current world's instrument. A null order marks a package that is on offer.
    /// </summary>
    static object Describe(Call call, Package package, Order? order, Coupon? discount)
    {
        var product = package.Product;
        // The couponAmount below is the product's price less this one, both converted first, and
        // not the amount written on the coupon.
        var price = package.PriceWith(discount);
        var grades = package.Grades.Where(grade => grade.Instrument == call.World.Instrument).ToList();
        var lessons = grades.SelectMany(grade => grade.StudyMap.Lessons).ToList();
        // The first video lesson serves as the sample. Without one the address is sent as empty
        // text.
        var video = lessons.OfType<VideoLesson>().FirstOrDefault()?.Video;
        return new
        {
            productId = package.Id,
            name = call.Say(product.Name),
            productType = TypeOf(package, call.World),
            skuProductItemsIdentifier = product.Key,
            degrees = grades.Select(grade => grade.Degree),
            prices = Prices.Describe(price, product.OriginPrice),
            couponAmount = call.Local(product.Price) - call.Local(price),
            rewardAmount = product.PickCoins.Text(),
            totalRewardAmountForDisplay = product.PickCoins,
            discountDisguiseDetail = new { rewardAmount = product.PickCoins, firstTimeExtraAmount = 0 },
            avatarFrameName = call.Say(product.Frame.Name),
            avatarFrame = product.Frame.Order.Text(),
            stations = grades.Sum(grade => grade.StudyMap.Courses.Count),
            lessons = lessons.Count,
            studyPlanInfo = call.World.Instrument == World.Musicality
                ? DescribePrice(call, package.Musicality)
                : DescribePrice(call, package.Course, package.Accept(discount)),
            musicalityPrimaryStudyPlanInfo = DescribePrice(call, package.Musicality),
            instrumentInfo = DescribeContents(call, package, grades.Sum(grade => grade.Days), lessons.LastOrDefault()),
            videoInfo = new { videoUrl = video?.Id ?? "", videoLength = call.SecondsOf(video).Text() },
            isFromQinzi = "false",
            isFromDouYin = "false",

            // The app tells what is owned from what is on offer by this member alone.
            orderInfo = order?.Describe(),
        };
    }

    /// <summary>
    /// The arms are tried from the top, so their order matters. A shipped instrument decides first:
    /// with a course it is studyPlanAndInstrument, even if musicality is included, and without a
    /// course it is instrumentOnly. The musicality arm is therefore reached only when nothing is
    /// shipped, and in the musicality world the same package falls through to studyPlanOnly.
    /// </summary>
    static string TypeOf(Package package, World world) => package switch
    {
        { Shipped: not null, Course: null } => "instrumentOnly",
        { Shipped: not null } => "studyPlanAndInstrument",
        { Musicality: not null } when world.Instrument != World.Musicality => "musicalityAndInstrumentCourse",
        _ => "studyPlanOnly",
    };

    /// <summary>
    /// A missing part costs 0. The discount lowers only the price, never below zero: a part at 100
    /// with a coupon of 120 gives 0, while the origin price stays as it is.
    /// </summary>
    static object DescribePrice(Call call, Product? part, Coupon? discount = null) => new
    {
        price = call.Local(Math.Max(0, (part?.Price ?? 0) - (discount?.Amount ?? 0))).Text(),
        originPrice = call.Local(part?.OriginPrice ?? 0).Text(),
    };

    static object DescribeContents(Call call, Package package, int planDays, Lesson? lastLesson)
    {
        // Musicality stands in when the package has no instrument course. Course and shipped item
        // may each be absent, and then their texts are sent empty and their prices as 0.
        var course = package.Course ?? package.Musicality;
        var shipped = package.Shipped;
        var brand = shipped?.Brand ?? "";
        var model = shipped?.Model ?? "";
        string Say(Phrase? phrase) => call.Say(phrase ?? Phrase.Empty);
        return new
        {
            name = Say(shipped?.Product.Name),
            brand,
            model,
            price = call.Local(shipped?.Product.Price ?? 0).Text(),
            originPrice = call.Local(shipped?.Product.OriginPrice ?? 0).Text(),
            pickCoinWorth = (PickCoinsPerYuan * (course?.OriginPrice ?? 0)).Text(),
            dailyMinutes = DailyMinutes.Text(),
            studyPlanDurationInDays = planDays.Text(),
            studyPlanTargetPractice = Say(lastLesson?.Name),
            studyPlanDescription = Say(course?.Description),
            cardOne = Say(course?.Name),
            cardTwo = Say(course?.Description),
            cardFour = Say(shipped?.Extras),
            instrumentDetail =
                new { brand, model, description = Say(shipped?.Product.Description), guitarPromotion = Say(shipped?.Extras) },
        };
    }

    /// <summary>
    /// Each pack has a first time of its own, judged by whether the learner has an order for that
    /// very product. A pack without an extra skips the query.
    /// </summary>
    static object Describe(Call call, CoinPack pack) => new
    {
        productId = pack.Product.Id,
        name = call.Say(pack.Product.Name),
        productType = Reward.PickCoin,
        prices = Prices.Describe(pack.Product.Price, pack.Product.OriginPrice),
        rewardAmount = pack.Product.PickCoins.Text(),
        rewardExtraAmount = "0",
        firstTimeExtraAmount = pack.FirstTimeExtra.Text(),
        isFirstTimeExtraAvailable = (pack.FirstTimeExtra > 0 && Order.Latest(call.Learner, pack.Product.Id) is null).Text(),
    };

    static object Describe(Call call, MonthlyCard card) => new
    {
        productId = card.Product.Id,
        name = call.Say(card.Product.Name),
        description = call.Say(card.Product.Description),
        price = call.Local(card.Product.Price).Text(),
        rewardAmount = card.Product.PickCoins.Text(),
        rewardExtraAmount = "0",
        attendanceExtraReward = card.SignInExtra.Text(),
        extraRewardText = call.Say(SignInExtraText),
        avatarFrameName = call.Say(card.Product.Frame.Name),
        avatarFrame = card.Product.Frame.Order.Text(),
    };

    /// <summary>
    /// The end of the last day is sent, not its start, so that day is still covered.
    /// </summary>
    static object Describe(Call call, HeldCard held) => new
    {
        productId = held.Card.Product.Id,
        endDate = call.Backend.Clock.EndOf(held.LastDay).Text(),
    };
}
