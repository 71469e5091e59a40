namespace Vesk.Server;

/// <summary>The gifts as one learner sees them: the stock that all share, and a cart with at most one of each.</summary>
sealed class Exchange(Learner learner, Shop shop)
{
    public IReadOnlyList<Gift> Gifts => shop.Gifts;

    public List<Gift> Cart => [.. shop.Gifts.Where(gift => learner.Marks.Has(Mark.GiftInCart, gift.Id))];

    public Gift? Find(string id) => shop.Gifts.FirstOrDefault(gift => gift.Id == id);

    public int Left(Gift gift) =>
        Math.Max(0, gift.Stock - learner.Sql.First<int>($"select count from gifts_taken where gift = {gift.Id}"));

    public void AddToCart(Gift gift)
    {
        if (Left(gift) > 0)
            learner.Marks.Set(Mark.GiftInCart, gift.Id);
    }

    public void RemoveFromCart(Gift gift) => learner.Marks.Remove(Mark.GiftInCart, gift.Id);

    /// <summary>Takes a paid gift out of stock and cart.</summary>
    public void HandOver(string giftId)
    {
        learner.Sql.Run($"insert into gifts_taken values ({giftId}, 1) on conflict do update set count = count + 1");
        learner.Marks.Remove(Mark.GiftInCart, giftId);
    }
}
