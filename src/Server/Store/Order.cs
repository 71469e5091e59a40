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

    public object Describe() => new { _id = Id, orderId = Number, created = Time.Text() };
}
