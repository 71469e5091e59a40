namespace Vesk.Server;

/// <summary>Buying in the store, where no real money moves.</summary>
static class StoreOperations
{
    const string Cause = "order";

    public static IEnumerable<Operation> All =>
    [
        Operation.Post("product/buyOne", Buy),
        Operation.Command("address/createOne", Addresses.Keep),
    ];

    /// <summary>Returns false if the learner has the course already.</summary>
    public static bool GiveMusicality(Call call)
    {
        var rights = Rights.Of(call);
        var package = rights.Musicality;
        if (rights.OwnsPartOf(package))
            return false;

        Open(call.Learner, package);
        Sell(call.Learner, package.Id, package.Product with { Price = 0 });
        return true;
    }

    static object Buy(Call call)
    {
        var id = call.Request.Required("productId");
        var shop = call.Worlds.Rewards.Shop;
        var order = shop.CoinPacks.FirstOrDefault(each => each.Product.Id == id) is { } pack ? BuyCoins(call.Learner, pack)
            : shop.Cards.FirstOrDefault(each => each.Product.Id == id) is { } card ? BuyCard(call, card)
            : BuyPackage(call, id);
        return new { orderInfo = order.Describe(), userAssetsInfo = call.Learner.Wallet.Describe(call.World) };
    }

    static Order BuyCoins(Learner learner, CoinPack pack)
    {
        var product = pack.Product;
        var extra = Order.Latest(learner, product.Id) is null ? pack.FirstTimeExtra : 0;
        return Sell(learner, product.Id, product with { PickCoins = product.PickCoins + extra });
    }

    /// <summary>A card that is held can only be exchanged for a higher one, whose 30 days begin anew.</summary>
    static Order BuyCard(Call call, MonthlyCard card)
    {
        if (HeldCard.Of(call) is { } held && !call.Worlds.Rewards.Shop.Cards.Skip(held.Tier + 1).Contains(card))
            throw Refusal.AlreadyDone("The learner holds this card or a higher one.");

        var order = Sell(call.Learner, card.Product.Id, card.Product);
        AttendanceOperations.PayCardExtra(call, call.Today);
        return order;
    }

    static Order BuyPackage(Call call, string id)
    {
        var learner = call.Learner;
        var package = Package.All(call.Worlds).Find(each => each.Id == id) ?? throw Refusal.NotFound("product");
        if (Rights.Of(call).OwnsPartOf(package))
            throw Refusal.AlreadyDone("The learner owns this package or a part of it.");

        Open(learner, package);
        var discount = package.Accept(CouponOperations.UnspentDiscount(call));
        return Sell(learner, id, package.Product with { Price = package.PriceWith(discount) }, discount);
    }

    static void Open(Learner learner, Package package)
    {
        foreach (var grade in package.Grades)
            learner.Marks.Set(Mark.OwnedMap, grade.StudyMap.Name);
    }

    static Order Sell(Learner learner, string id, Product product, Coupon? discount = null)
    {
        var order = Order.Place(learner, id, product.Price, discount);
        learner.Wallet.Pay(new Reward(product.PickCoins, Reward.PickCoin), Cause, order.Id);
        if (product.Frame.Order > 0)
            learner.Sql.Run($"update learners set avatar_frame = {product.Frame.Order} where id = {learner.Id}");
        return order;
    }
}
