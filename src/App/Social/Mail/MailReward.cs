using Vesk.App.Learning;
using Vesk.Protocol;

namespace Vesk.App.Social;

/// <summary>The key that collects what a mail brings. It is hidden for a mail that brings nothing.</summary>
public sealed class MailReward : VeskElement
{
    const string Reward = "reward";
    const string Biscuits = "biscuit";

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
                (me.PickCoin, me.BiscuitsCoin) = (ServerText.Int(reply.userAssetsInfo.pickCoin), reply.userAssetsInfo.biscuit);
            Finish(wanted);
            MessageBox.Tell(reply.transactionType == Biscuits ? "992711" : "301413", "301408");
        });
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
    }
}
