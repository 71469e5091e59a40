namespace Vesk.Server;

/// <summary>The monthly card that a learner has. It counts for 30 days, beginning with the day of purchase.</summary>
sealed record HeldCard(MonthlyCard Card, int Tier, DateOnly LastDay)
{
    const int Days = 30;

    /// <summary>The highest tier that still counts today.</summary>
    public static HeldCard? Of(Call call) =>
        (from tier in call.Worlds.Rewards.Shop.Cards.Index()
         let order = Order.Latest(call.Learner, tier.Item.Product.Id)
         where order is not null
         let bought = DateOnly.FromDateTime(call.Backend.Clock.Local(order.Time).DateTime)
         select new HeldCard(tier.Item, tier.Index, bought.AddDays(Days - 1)))
        .LastOrDefault(held => held.LastDay >= call.Today);

    /// <summary>What signing in for a day pays with this card.</summary>
    public Reward Raise(Reward reward, DateOnly day) => reward.Currency == Reward.PickCoin && day <= LastDay
        ? reward with { Amount = reward.Amount + Card.SignInExtra }
        : reward;
}
