/*
 * Drives one quest card, from filling it in to paying its reward or swapping the quest.
 * DailyQuestPanel calls ShowQuest and then Connect on each new card. ShowQuest keeps the id, the
 * panel and the reward type for the click handlers and the coin routine, so it has to run before a
 * tap. Both handlers share isAsking, so a claim and a swap can't be under way together. A claim's
 * balances wait in the panel's Earned until the coin lands, while the reply to a swap makes the
 * panel build the row again.
 */
using System.Collections;

namespace Vesk.App.Learning;

/// <summary>A quest as an effect pedal: its meter tells how far it is, and its switch pays once the quest is done.</summary>
public sealed class DailyQuest : VeskElement
{
    const float MeterSeconds = 0.4f;
    const float MeterBesideRefresh = 250;
    const float SecondsBetween = 0.06f;

    public Sprite? pickSprite;
    public Sprite? biscuitSprite;
    public Color fullMeter;
    public AudioClip? pick1;
    public AudioClip? pick2;
    public AudioClip? pick3;
    public AudioClip? biscuit3;

    DailyQuestPanel dailyQuestPanel = null!;
    string questId = "";
    bool isBiscuitType;

    // A reply to its last tap is still to come.
    bool isAsking;

    internal void ShowQuest(Json_currentDailyQuest quest, DailyQuestPanel panel, Sprite typeSprite, Color face)
    {
        Logger.Log("debug", $"rewardType:{quest.dailyQuest.rewardType} reward:{quest.dailyQuest.rewardAmount}");
        questId = quest._id;
        dailyQuestPanel = panel;
        // Only the exact text "pickCoin" means picks; any other value is shown and paid out as
        // biscuits.
        isBiscuitType = quest.dailyQuest.rewardType != "pickCoin";
        Node.Require<Image>().Color = face;
        Node.Require<Image>("TypeImage/Icon").Sprite = typeSprite;
        Node.Require<Text>("TitleText").Value = quest.dailyQuest.title;
        Node.Require<Text>("DescirbeText").Value = quest.dailyQuest.description;
        foreach (var reward in new[] { "unfinished", "complete/ReceiveButton", "complete/ResultImage" })
        {
            Node.Require<Image>($"{reward}/CoinImage").Sprite = isBiscuitType ? biscuitSprite : pickSprite;
            Node.Require<Text>($"{reward}/RewardText").Value = $"+{quest.dailyQuest.rewardAmount}";
        }
        Node.Require<Image>("complete/moveCoinImage").Sprite = isBiscuitType ? biscuitSprite : pickSprite;

        var current = ServerText.Float(quest.currentProgress);
        var target = ServerText.Float(quest.targetProgress);
        // A target of zero or less counts as no progress, which avoids the division. Otherwise 3
        // of 4 gives 0.75, and 5 of 4 is cut to 1.
        var progress = target > 0 ? Math.Clamp(current / target, 0, 1) : 0;
        ShowProgress(progress, canRefresh: progress < 1 && ServerText.Flag(quest.replaceability));
        // A finished quest shows its target on both sides, so 5 of 4 reads as 4 and 4.
        Node.Require<Text>("Progress/current").Value = progress < 1 ? quest.currentProgress : quest.targetProgress;
        Node.Require<Text>("Progress/target").Value = quest.targetProgress;
    }

    /// <summary>Sets the pedal down after those before it, with cables to its neighbours or to the edge of the screen.</summary>
    internal void Connect(int place, bool isLast)
    {
        var arrival = Node.Require<Arrival>();
        var isFirst = place == 0;
        // Cards arrive one after another: the third, at place 2, waits 0.12 seconds. A lone card
        // is first and last at once, so it gets both leads and no cable.
        arrival.delay = place * SecondsBetween;
        arrival.Begin();
        Node["LeadIn"].Active = isFirst;
        Node["LeadOut"].Active = isLast;
        Node["Cable"].Active = !isLast;
    }

    /// <summary>
    /// The reply leaves isAsking set, so the card takes no second claim while its coin flies; only
    /// the other callback frees it for a new tap.
    /// </summary>
    void OnClickReceive()
    {
        if (isAsking)
            return;
        isAsking = true;
        new Http_redeemOneDailyQuestAssign { userId = ServerInterface.getUserId(), dailyQuestAssignId = questId }.Send(reply =>
        {
            dailyQuestPanel.Earned.Hold(reply.userAssetsInfo);
            if (IsDestroyed)
                dailyQuestPanel.Earned.Show();
            else
                StartRoutine(RefreshCoinProcess());
        }, () => isAsking = false);
    }

    /// <summary>
    /// The panel answers the reply by destroying the cards in the list, this one included, so
    /// isAsking needs no reset there.
    /// </summary>
    void OnClickRefresh()
    {
        if (isAsking)
            return;
        isAsking = true;
        new Http_replaceOneDailyQuest { userId = ServerInterface.getUserId(), dailyQuestAssignId = questId }.Send(
            dailyQuestPanel.OnGetDailyQuests, () => isAsking = false);
    }

    void ShowProgress(float progress, bool canRefresh)
    {
        var meter = Node.Require<Slider>("Progress");
        var isFinished = progress >= 1;
        // Makes room for the refresh button by moving the right edge alone: the lower corner and
        // the height stay, so a left offset of 20 gives a right one of 270.
        if (canRefresh)
            meter.Node.SetOffsets(meter.Node.OffsetMin, meter.Node.OffsetMin + meter.Node.Size with { X = MeterBesideRefresh });
        if (isFinished)
            meter.Fill!.Require<Image>().Color = fullMeter;
        Node.TweenValue(0, progress, MeterSeconds, meter.SetSilently);
        Node["RefreshButton"].Active = canRefresh;
        Node["Lamp"].Active = Node["complete"].Active = isFinished;
        Node["unfinished"].Active = !isFinished;
    }

    /// <summary>
    /// Takes about 0.6 seconds, 0.1 of rest and 0.5 of flight, before the balance changes. The
    /// claim button goes first, and the coin starts from where it lies on the card.
    /// </summary>
    IEnumerator RefreshCoinProcess()
    {
        var coin = Node["complete/moveCoinImage"];
        Node["complete/ReceiveButton"].Active = Node["complete/Glow"].Active = Node["Lamp"].Active = false;
        Node["complete/ResultImage"].Active = coin.Active = true;
        app.audioManager.PlaySFX(pick1);
        yield return Wait.Seconds(0.1);
        app.audioManager.PlaySFX(pick2);
        yield return EarnedReward.Fly(coin, dailyQuestPanel.BalanceOf(isBiscuitType));
        coin.Active = false;
        app.audioManager.PlaySFX(isBiscuitType ? biscuit3 : pick3);
        dailyQuestPanel.Earned.Show();
        if (isBiscuitType)
            dailyQuestPanel.Node.GetBelow<BiscuitsWidget>()?.Welcome();
    }
}
