using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>The day's quests, side by side like pedals on a pedal board.</summary>
public sealed class DailyQuestPanel : Panel
{
    const string Page = "任务界面";

    static readonly string[] Categories =
        ["activeTimePerDay", "musicCellIncrementPerDay", "initOneShareActivity", "finishPracticesWithRequirement"];

    // For no, one, two and three quests: the headline, and where its gaps for coin and biscuit are.
    static readonly (string Text, float Coin, float Biscuit)[] Headlines =
        [("300706", -45.3f, 329), ("300706", -45.3f, 329), ("300707", -63, 363.7f), ("300701", -65.3f, 447.03f)];

    /// <summary>One for each category: time, music cells, sharing, songs.</summary>
    public Sprite[] typeSprites = [];

    /// <summary>The colours of the pedals, from left to right.</summary>
    public Color[] faces = [];

    WidgetViewBase pickCoinWidget = null!;
    WidgetViewBase biscuitsCoinWidget = null!;

    internal EarnedReward Earned { get; } = new();

    public override void OnOpen()
    {
        if (GuideManager.IsPending(NavigationProgressDefine.task))
            GuideManager.MarkDone(NavigationProgressDefine.task);
        Tallyo.PageBegin(Page);
        if (TopPanel.GetInstance() != null)
            TallyoSender.Send_Click("首页-任务-打开");
        pickCoinWidget = LoadHelper.LoadGameObjectAndGetScript<PickCoinWidgetView>("Widget/PickCoinWidget", Node);
        biscuitsCoinWidget = LoadHelper.LoadGameObjectAndGetScript<BiscuitsCoinWidgetView>("Widget/BiscuitsCoinWidget", Node);
        GetDailyQuests();
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(Page);
        Earned.Show();
    }

    public void OnGetDailyQuests(Json_listCurrentDailyQuestsByUserId reply)
    {
        if (IsDestroyed)
            return;
        // A coin that is still on its way goes with its card.
        Earned.Show();
        var board = Node["ShowView"];
        var quests = reply.currentDailyQuests.FindAll(quest => quest.completed.Trim() == "false");
        var headline = Headlines[Math.Min(quests.Count, Headlines.Length - 1)];
        board.Require<Text>("DescribeText").Value = StrRes.GetText(headline.Text);
        board["DescribeText/pickImg"].X = headline.Coin;
        board["DescribeText/biscuitImg"].X = headline.Biscuit;
        board["NoQuest"].Active = quests.Count == 0;
        board["QuestList"].DestroyChildren();
        foreach (var (place, quest) in quests.Index())
        {
            var card = LoadHelper.LoadGameObjectAndGetScript<DailyQuest>("DailyQuest/DailyQuest", board["QuestList"]);
            var sprite = typeSprites[GetSpriteIndex(quest.dailyQuest.dailyQuestCategory)];
            card.ShowQuest(quest, this, sprite, faces[place % faces.Length]);
            card.Connect(place, place == quests.Count - 1);
        }
        board.Active = true;
    }

    protected override void OnCreate() => FollowTheDay();

    internal Node BalanceOf(bool isBiscuit) => (isBiscuit ? biscuitsCoinWidget : pickCoinWidget).Node;

    static int GetSpriteIndex(string category) => Math.Max(0, Array.IndexOf(Categories, category.Trim()));

    // The menu bar has today's quests handed out as it appears, which for a screen left open overnight was yesterday.
    void GetDailyQuests(bool handsOut = false) => Need(new Http_listCurrentDailyQuestsByUserId
    {
        userId = ServerInterface.getUserId(), shouldAssignNewDailyQuest = handsOut ? "true" : "false",
    }, reply =>
    {
        if (reply.currentDailyQuests.Count == 0 && !handsOut)
            GetDailyQuests(handsOut: true);
        else
            OnGetDailyQuests(reply);
    });
}
