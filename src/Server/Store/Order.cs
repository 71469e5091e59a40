namespace Vesk.Server;

/// <summary>An order in either shop. Addresses name it by its id, people and payments by its number.</summary>
sealed record Order(string Id, string Number, string Product, DateTimeOffset Time)
{
    public static Order Place(Learner learner, string productId, int price, Coupon? coupon = null)
    {
        var id = Ids.New();
        var order = new Order(id, $"{learner.Today.Year}{learner.Today.Month:00}{learner.Today.Day:00}{id[..12]}", productId, learner.Now);
        learner.Sql.Run(
            $"""
             insert into orders
             values ({id}, {order.Number}, {learner.Id}, {productId}, {price}, {coupon?.Code}, {order.Time})
             """);
        return order;
    }

    /// <summary>Oldest first.</summary>
    public static List<Order> AllOf(Learner learner) =>
        learner.Sql.Rows<Order>($"select id, number, product, time from orders where learner = {learner.Id} order by rowid");

    public static Order? Latest(Learner learner, string productId) => learner.Sql.First<Order>(
        $"select id, number, product, time from orders where learner = {learner.Id} and product = {productId} order by rowid desc");

    /// <summary>The frame around a learner's picture: that of a card which has run out gives way to a package's.</summary>
    /// <param name="latest">The one that was bought last. It stays when its product is no longer sold.</param>
    public static int FrameOf(Call call, Learner learner, int latest)
    {
        var held = HeldCard.Of(call, learner)?.Card;
        var cards = call.Worlds.Rewards.Shop.Cards.Select(card => (card.Product.Id, card.Product.Frame, Counts: card == held));
        var packages = Package.All(call.Worlds).Select(package => (package.Id, package.Product.Frame, Counts: true));
        return AllOf(learner).Join(cards.Concat(packages), order => order.Product, sold => sold.Id, (_, sold) => sold)
            .Where(sold => sold.Frame.Order > 0).OrderBy(sold => sold.Counts).LastOrDefault().Frame?.Order ?? latest;
    }

    public object Describe() => new { _id = Id, orderId = Number, created = Time.Text() };
}
