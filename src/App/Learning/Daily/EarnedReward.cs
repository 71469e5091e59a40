using System.Collections;

namespace Vesk.App.Learning;

/// <summary>
/// The balance after a reward that the server has paid. It is shown when the coin has arrived, or at once when another reward
/// follows or the screen closes before that.
/// </summary>
sealed class EarnedReward
{
    const float FlightSeconds = 0.5f;

    Action? show;

    public void Hold(Json_UserAssetsInfo balances)
    {
        Show();
        var user = UserManager.Instance?.me;
        show = () =>
        {
            user?.BiscuitsCoin = balances.biscuit;
            user?.PickCoin = ServerText.Int(balances.pickCoin);
        };
    }

    public void Show()
    {
        show?.Invoke();
        show = null;
    }

    /// <summary>The coin rises beside its card and turns off to the balance.</summary>
    public static IEnumerator Fly(Node coin, Node balance)
    {
        var from = coin.Position;
        var to = balance.WorldRect.Center;
        var corner = new Vector2(from.X, to.Y);
        yield return coin.TweenValue(0, 1, FlightSeconds, Follow).Linear();

        void Follow(float share) =>
            coin.Position = Vector2.Lerp(Vector2.Lerp(from, corner, share), Vector2.Lerp(corner, to, share), share);
    }
}
