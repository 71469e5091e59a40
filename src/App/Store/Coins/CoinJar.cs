/*
 * Fills the store's coin jars from the server's products and handles a tap on one. ShowAll pairs
 * jars with products by position, and Show writes the texts and connects the button to the till.
 * When the till calls back, the lid opens and copies of the pick fly to the balance.
 */
namespace Vesk.App.Store;

/// <summary>A pack of pick coins, sold in a jar. A tap leads to the till.</summary>
public sealed class CoinJar : Component
{
    const int Picks = 5;
    const float JumpSeconds = 0.5f;
    const float SecondsBetweenPicks = 0.06f;

    /// <summary>The first jar that still gives more than it says moves.</summary>
    public static void ShowAll(List<CoinJar> jars, List<Json_pickCoinProduct> products)
    {
        // Zip ends with the shorter list, so a jar without a product keeps the state it had.
        foreach (var (jar, coins) in jars.Zip(products))
            jar.Show(coins);
        // Reads the ribbons that Show has just set, so it must follow the loop. With no ribbon
        // active, best is null and no jar moves.
        var best = jars.Find(jar => jar.Node["Ribbon"].Active);
        jars.ForEach(jar => jar.Node.Require<Idle>().Enabled = jar == best);
    }

    void Show(Json_pickCoinProduct coins)
    {
        var price = Node.Require<Text>(AppConst.IsTraditional ? "price_TW" : "price");
        price.Node.Active = true;
        price.Value = StrRes.Format("300511", coins.price);
        Node.Require<Text>("coin").Value = $"+{coins.rewardAmount}";
        Node.Require<Text>("give").Value = StrRes.Format("300512", coins.firstTimeExtraAmount);
        Node["Ribbon"].Active = coins.isFirstTimeExtraAvailable == "true";
        Node.Active = true;

        var button = Node.Require<Button>();
        button.OnClick.SafeAddListener(() =>
        {
            new LogRequest("ClickBuyPickCoinButton").set("target", coins.productId).send();
            TestTill.Buy(coins.productId, coins.name, coins.price, () =>
            {
                // The till may call back after the jar has gone.
                if (!IsDestroyed)
                    JumpToBalance();
            });
        });
    }

    void JumpToBalance()
    {
        if (Node.GetAbove<Panel>()!.Node.Search("PickCoinWidget") is not { } balance)
            return;
        Node.Require<Animator>("Lid").Play("open");
        for (var i = 0; i < Picks; i++)
        {
            var pick = Node["Pick"].Clone(Node);
            pick.Active = true;
            // The five picks start 0.06 s apart, at 0 to 0.24 s, and fly for 0.5 s, so the last
            // lands at 0.74 s.
            Node.Sequence().Insert(i * SecondsBetweenPicks, pick.TweenPosition(balance.Position, JumpSeconds).Ease(Ease.InQuad))
                .OnComplete(pick.Destroy);
        }
    }
}
