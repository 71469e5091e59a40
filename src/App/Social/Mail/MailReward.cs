using System.Collections;
using Vesk.App.Learning;
using Vesk.Protocol;

namespace Vesk.App.Social;

/// <summary>The button that collects what a mail brings. It is hidden for a mail that brings nothing.</summary>
public sealed class MailReward : VeskElement
{
    const string Reward = "reward";
    const string Biscuits = "biscuit";

    public AudioClip? clip;

    string mailId = "";

    public void Offer(string mailType, string id, bool isRedeemed)
    {
        mailId = id;
        Node.Active = mailType == Reward;
        ShowState(isRedeemed);
    }

    public void OnReceiveCoinClick()
    {
        var wanted = mailId;
        var request = new Http_ReceiveCoinInAnnouncement { userId = ServerInterface.getUserId(), mailId = wanted };
        request.SetHttpErrorHandle(reply =>
        {
            AppLog.Warn($"领取奖励失败 {reply}");
            if (ServerInterface.CodeOf(reply) == ErrorCodes.AlreadyDone)
                Finish(wanted);
        });
        request.Send(reply =>
        {
            if (app.userManager.me is { } me)
            {
                me.PickCoin = ServerText.Int(reply.userAssetsInfo.pickCoin);
                me.BiscuitsCoin = reply.userAssetsInfo.biscuit;
            }
            Finish(wanted);
            var isBiscuit = reply.transactionType == Biscuits;
            if (!IsDestroyed && Stage.Root.Search(isBiscuit ? "BiscuitsCoinWidget" : "PickCoinWidget") is { } balance)
                StartRoutine(Collect(balance, isBiscuit));
            else
                Tell(isBiscuit);
        });
    }

    static void Tell(bool isBiscuit) => MessageBox.Tell(isBiscuit ? "992711" : "301413", MessageBox.ConfirmText);

    // The balance lies on the screen below, and the box would cover the way to it.
    IEnumerator Collect(Node balance, bool isBiscuit)
    {
        if (Node.Find("Coin") is { } coin)
        {
            var flying = coin.Clone(Node.Parent);
            flying.Active = true;
            flying.Position = coin.Position;
            yield return EarnedReward.Fly(flying, balance);
            flying.Destroy();
        }
        app.audioManager.PlaySFX(clip);
        Tell(isBiscuit);
    }

    void Finish(string collected)
    {
        app.userManager.me?.MarkRedeemed(collected);
        if (!IsDestroyed && collected == mailId)
            ShowState(isRedeemed: true);
    }

    void ShowState(bool isRedeemed)
    {
        Node.Require<Button>().Interactable = !isRedeemed;
        Node.Require<CanvasGroup>().Alpha = isRedeemed ? 143 / 255f : 1;
        Node.GetBelow<Text>()!.Value = StrRes.GetText(isRedeemed ? "300601" : "990042");
        Node.Find("Coin")?.Active = !isRedeemed;
    }
}
