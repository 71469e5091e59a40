namespace Vesk.Server;

/// <summary>A cart frozen at checkout. Biscuits and stock are taken only when its freight is paid.</summary>
sealed record GiftOrder(string Id, string Number, string Learner, int Freight, string Status, string Region)
{
    public const string Created = "created";
    public const string Succeeded = "succeeded";
    public const string Closed = "closed";

    /// <summary>Stands where other orders name their product, and is the cause in the ledger.</summary>
    const string Kind = "gifts";

    static readonly TimeSpan TokenLifetime = TimeSpan.FromMinutes(15);

    public static GiftOrder Place(Call call, IReadOnlyList<Gift> gifts)
    {
        var order = Order.Place(call.Learner, Kind, call.Worlds.Rewards.Shop.Freight);
        call.Sql.Run($"insert into gift_orders (id, status, region) values ({order.Id}, {Created}, {call.Request.Region})");
        foreach (var gift in gifts)
            call.Sql.Run($"insert into gift_order_items values ({order.Id}, {gift.Id}, {call.Say(gift.Title)}, {gift.Biscuits})");

        return ByNumber(call.Sql, order.Number)!;
    }

    public static GiftOrder? ByNumber(Sql sql, string number) =>
        sql.First<GiftOrder>($"select * from whole_gift_orders where number = {number}");

    /// <summary>Null once a later checkout has replaced the token.</summary>
    public static GiftOrder? ByToken(Sql sql, string token) =>
        sql.First<GiftOrder>($"select * from whole_gift_orders where token_hash = {Ids.Hash(token)}");

    /// <summary>Finds the order of whoever comes with nothing but the token, and only as long as that is fresh.</summary>
    public static GiftOrder? ByFreshToken(Sql sql, string token, DateTimeOffset now) => sql.First<GiftOrder>(
        $"select * from whole_gift_orders where token_hash = {Ids.Hash(token)} and token_end >= {now}");

    /// <summary>The learner's unpaid order of exactly these gifts at these prices.</summary>
    public static GiftOrder? Unpaid(Learner learner, IReadOnlyList<Gift> gifts)
    {
        var wanted = gifts.Select(gift => (gift.Id, gift.Biscuits)).ToHashSet();
        return learner.Sql.Rows<GiftOrder>($"select * from whole_gift_orders where learner = {learner.Id} and status = {Created}")
            .Find(order => wanted.SetEquals(order.Items(learner.Sql).Select(item => (item.Gift, item.Biscuits))));
    }

    /// <summary>The gifts of all paid orders, summed up.</summary>
    public static List<(string Gift, int Count, string Title, int Biscuits)> Received(Learner learner) =>
        learner.Sql.Rows<(string, int, string, int)>(
            $"""
             select gift, count(*), title, biscuits from gift_order_items join whole_gift_orders using (id)
             where learner = {learner.Id} and status = {Succeeded} group by gift order by max(gift_order_items.rowid) desc
             """);

    public List<Item> Items(Sql sql) =>
        sql.Rows<Item>($"select gift, title, biscuits from gift_order_items where id = {Id} order by rowid");

    /// <summary>Returns the token with which the order can now be paid. Only its hash is stored.</summary>
    public string BeginPayment(Call call, string provider)
    {
        var token = Ids.NewToken();
        call.Sql.Run(
            $"""
             update gift_orders set provider = {provider}, token_hash = {Ids.Hash(token)}, token_end = {call.Now + TokenLifetime}
             where id = {Id}
             """);
        return token;
    }

    /// <summary>Takes biscuits and stock if both still suffice, and else closes the order. Returns it as it is then.</summary>
    public GiftOrder Pay(Sql sql, Shop shop, DateTimeOffset now)
    {
        if (Status != Created)
            return this;

        var learner = new Learner(sql, Learner, now);
        var exchange = new Exchange(learner, shop);
        var items = Items(sql);
        var suffices = items.All(item => exchange.Find(item.Gift) is { } gift && exchange.Left(gift) > 0)
            && learner.Wallet.Spend(new Reward(items.Sum(item => item.Biscuits), Reward.Biscuit), Kind, Id);
        if (suffices)
            items.ForEach(item => exchange.HandOver(item.Gift));

        var status = suffices ? Succeeded : Closed;
        sql.Run($"update gift_orders set status = {status} where id = {Id}");
        return this with { Status = status };
    }

    /// <summary>A gift as it was at checkout.</summary>
    public sealed record Item(string Gift, string Title, int Biscuits);
}
