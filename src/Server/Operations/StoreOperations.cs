namespace Vesk.Server;

/// <summary>
/// The store, in which no real money moves. So far course packages; coins, instruments and gifts belong here too.
/// </summary>
internal static class StoreOperations
{
    private static readonly (string Currency, float PerYuan)[] Currencies = [("cny", 1), ("twd", 4.5f), ("hkd", 1.1f)];

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("product/listAllProductsV2", Catalogue),
        Operation.Post("product/buyOne", Buy),
    ];

    /// <summary>
    /// The packages of a world: those of its grades, and the musicality course, which goes with every instrument.
    /// </summary>
    private static IEnumerable<Offer> OffersIn(Worlds worlds, World world) =>
        from product in worlds.Rewards.Products
        let taught = product.Degrees.Count == 0
            ? worlds.Find(World.Musicality)
            : world.Instrument == World.Musicality ? null : world
        where taught is not null && product.Degrees.All(degree => taught.Grades.Any(grade => grade.Degree == degree))
        let grades = taught.Grades.Where(grade => product.Degrees.Count == 0 || product.Degrees.Contains(grade.Degree))
        select new Offer(
            Ids.Of($"product/{taught.Instrument}/{product.Key}"), product, taught, [.. grades.Select(grade => grade.StudyMap)]);

    private static object Catalogue(Call call)
    {
        var progress = call.Learner.ReadProgress();
        var listed = OffersIn(call.Worlds, call.World)
            .Where(offer => OrderOf(call, offer) is not null || !offer.Maps.Any(progress.Owns)).ToList();
        var none = new { products = Array.Empty<object>(), payload = Array.Empty<object>() };
        return new
        {
            package = new { products = listed.Select(offer => Describe(call, offer, null)) },
            discountedPackage = new { products = listed.Select(offer => Describe(call, offer, DiscountOn(call, offer))) },
            pickCoin = none,
            monthlySubscription = none,
            normalPromotion = none,
            scholarshipPromotion = none,
            instrumentPromotion = none,
            addresses = Array.Empty<object>(),
            showInstrumentPackage = false,
        };
    }

    private static object Describe(Call call, Offer offer, Coupon? coupon)
    {
        var product = offer.Product;
        var price = offer.PriceWith(coupon);
        var described = new Dictionary<string, object>
        {
            ["productId"] = offer.Id,
            ["name"] = call.Say(product.Name),
            ["productType"] = product.Degrees.Count == 0 ? "musicalityAndInstrumentCourse" : "studyPlanOnly",
            ["degrees"] = product.Degrees,
            ["prices"] = Currencies.Select(each => new
            {
                currency = each.Currency,
                price = MathF.Round(price * each.PerYuan),
                originPrice = MathF.Round(product.OriginPrice * each.PerYuan),
            }),
            ["couponAmount"] = product.Price - price,
            ["rewardAmount"] = product.PickCoins.Text(),
            ["totalRewardAmountForDisplay"] = product.PickCoins,
            [product.Degrees.Count == 0 ? "musicalityPrimaryStudyPlanInfo" : "studyPlanInfo"] =
                new { price = price.Text(), originPrice = product.OriginPrice.Text() },
        };

        // The app tells what is owned from what is on offer by this member alone.
        if (OrderOf(call, offer) is { } order)
        {
            described["orderInfo"] = order;
        }

        return described;
    }

    private static object Buy(Call call)
    {
        var id = call.Request.Required("productId");
        var offer = call.Worlds.All.SelectMany(world => OffersIn(call.Worlds, world)).FirstOrDefault(each => each.Id == id)
            ?? throw Refusal.NotFound("product");
        var learner = call.Learner;
        if (offer.Maps.Any(learner.ReadProgress().Owns))
        {
            throw Refusal.AlreadyDone("The learner owns this course.");
        }

        var coupon = DiscountOn(call, offer);
        var order = Ids.New();
        var number = $"{call.Now:yyyyMMdd}{order[..12]}";
        call.Sql.Run(
            $"""
             insert into orders
             values ({order}, {number}, {learner.Id}, {id}, {offer.PriceWith(coupon)}, {coupon?.Code}, {call.Now})
             """);
        learner.Wallet.Pay(new Reward(offer.Product.PickCoins, Reward.PickCoin), "order", order);
        offer.Maps.ForEach(map => learner.Marks.Set(Mark.OwnedMap, map.Name));
        return new { orderInfo = OrderOf(call, offer), userAssetsInfo = learner.Wallet.Describe() };
    }

    private static Coupon? DiscountOn(Call call, Offer offer) =>
        offer.World.Instrument is World.Guitar or World.Ukulele ? CouponOperations.UnspentDiscount(call) : null;

    private static object? OrderOf(Call call, Offer offer) => call.Sql
        .Rows<(string Id, string Number, DateTimeOffset Time)>(
            $"select id, number, time from orders where learner = {call.Learner.Id} and product = {offer.Id}")
        .Select(order => new { _id = order.Id, orderId = order.Number, created = order.Time.Text() })
        .FirstOrDefault();

    /// <summary>A product as it is sold for one instrument, and the study maps that it opens.</summary>
    private sealed record Offer(string Id, Product Product, World World, List<Map> Maps)
    {
        public int PriceWith(Coupon? coupon) => Math.Max(0, Product.Price - (coupon?.Amount ?? 0));
    }
}
