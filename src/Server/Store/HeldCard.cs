namespace Vesk.Server;

/// <summary>The monthly card that a learner has. It counts for 30 days, beginning with the day of purchase.</summary>
sealed record HeldCard(MonthlyCard Card, int Tier, DateOnly LastDay)
{
    const int Days = 30;

    public static HeldCard? Of(Call call, Learner? learner = null) => On(call, call.Today, learner);

    /// <summary>The highest tier that counts on that day.</summary>
    public static HeldCard? On(Call call, DateOnly day, Learner? learner = null) =>
        (from tier in call.Worlds.Rewards.Shop.Cards.Index()
         from order in Order.AllOf(learner ?? call.Learner)
         where order.Product == tier.Item.Product.Id
         let ordered = DateOnly.FromDateTime(call.Backend.Clock.Local(order.Time).DateTime)

         // The clock may have been ahead then.
         let bought = ordered < call.Today ? ordered : call.Today
         where day >= bought && day < bought.AddDays(Days)
         select new HeldCard(tier.Item, tier.Index, bought.AddDays(Days - 1)))
        .LastOrDefault();
}
