namespace Vesk.Server;

/// <summary>A learner's balances. They are sums over the ledger, in which each cause pays at most once.</summary>
readonly struct Wallet(Learner learner)
{
    /// <summary>Returns false, and pays nothing, when this cause has been paid before.</summary>
    public bool Pay(Reward reward, string cause, string causeId) => learner.Sql.Run(
        $"""
         insert or ignore into ledger
         values ({learner.Id}, {reward.Currency}, {reward.Amount}, {cause}, {causeId}, {learner.Now})
         """) > 0;

    /// <summary>Returns false, and takes nothing, when the balance is too small or this cause has been charged before.</summary>
    public bool Spend(Reward price, string cause, string causeId) =>
        Balance(price.Currency) >= price.Amount && Pay(price with { Amount = -price.Amount }, cause, causeId);

    /// <summary>What a cause has paid; null if it has not.</summary>
    public Reward? Paid(string cause, string causeId) => learner.Sql.First<Reward>(
        $"select amount, currency from ledger where learner = {learner.Id} and cause = {cause} and cause_id = {causeId}");

    /// <summary>The balances as replies carry them. Music cells are those of one instrument, as on the boards.</summary>
    public object Describe(World world) => new
    {
        musicCell = learner.Sql.First<int>(
            $"select sum(cells) from runs where learner = {learner.Id} and instrument = {world.Instrument}").Text(),
        pickCoin = Balance(Reward.PickCoin).Text(),
        biscuit = Balance(Reward.Biscuit),
    };

    public int Balance(string currency) =>
        learner.Sql.First<int>($"select sum(amount) from ledger where learner = {learner.Id} and currency = {currency}");
}
