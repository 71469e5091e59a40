using Vesk.App.Learning;

namespace Vesk.App.Social;

/// <summary>The key that collects what a mail brings. It is hidden for a mail that brings nothing.</summary>
public sealed class MailReward : VeskElement
{
    const string Reward = "reward";
    const string Biscuits = "biscuit";

    string mailId = "";

    static HashSet<string> Collected => Stage.Current.Shared<CollectedMails>();

    public void Offer(string mailType, string id)
    {
        mailId = id;
        Node.Active = mailType == Reward;
        ShowState();
    }

    public void OnReceiveCoinClick()
    {
        var wanted = mailId;
        var request = new Http_ReceiveCoinInAnnouncement { userId = ServerInterface.getUserId(), mailId = wanted };
        request.SetHttpErrorHandle(message =>
        {
            AppLog.Warn($"领取奖励失败 {message}");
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

    // The server pays once, so a refusal means that it has been paid.
    void Finish(string collected)
    {
        Collected.Add(collected);
        if (!IsDestroyed)
            ShowState();
    }

    void ShowState()
    {
        var isDone = Collected.Contains(mailId);
        Node.Require<Button>().Interactable = !isDone;
        Node.Require<CanvasGroup>().Alpha = isDone ? 143 / 255f : 1;
        Node.GetBelow<Text>()!.Value = StrRes.GetText(isDone ? "300601" : "990042");
    }

    sealed class CollectedMails : HashSet<string>;
}
