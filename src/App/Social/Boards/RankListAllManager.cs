/*
 * Asks the server for the boards and lays out one card for each, side by side. When the reply
 * comes, SetRankAllList keeps the list, then calls InitItems before SetLayout, because the layout
 * measures the cards just cloned.
 */
using Vesk.App.Worlds;

namespace Vesk.App.Social;

/// <summary>The song book's boards: which songs everybody plays.</summary>
public sealed class RankListAllManager : SongBookManagerFather
{
    List<Json_Leaderboard> leaderboardList = [];

    public void Init() =>
        new Http_PracticeLeaderboardSnapshot { userId = ServerInterface.getUserId() }.Send(SetRankAllList);

    public override void InitItems()
    {
        cloneList.ForEach(card => card.Destroy());
        CloneItem(leaderboardList.Count, selfItem);
        foreach (var (index, card) in cloneList.Index())
            card.Require<RankListItem>().Init(leaderboardList[index], index);
    }

    public override void SetLayout()
    {
        // With a start of 10, cards 300 wide and a spacing of 20, the cards stand at 10 and 330,
        // and the content becomes 650 wide, including the last gap.
        var x = startPositionX;
        foreach (var card in cloneList)
        {
            card.AnchoredPosition = new(x, 0);
            x += card.Width + spacing;
        }
        selfContent.Width = x;
    }

    public void LookAllRankClick()
    {
        if (cloneList.FirstOrDefault() is { } nearest)
            app.canvasManager.GrowFrom(nearest["Glass"], seconds: 0.2f, fades: true);
        app.canvasManager.SwitchPanel(VeskPanel.RankListViewPanel);
    }

    /// <summary>
    /// Adding the content's offset turns a card's place in the row into its place in view. A card
    /// cut off at the left is below 0 and passed over.
    /// </summary>
    public void LightUpFirst() =>
        cloneList.Find(card => card.X + selfContent.X >= 0)?.Require<RankListItem>().LightUp();

    void SetRankAllList(Json_LeaderboardSnapshot reply)
    {
        // The reply can come after the boards have been closed.
        if (IsDestroyed)
            return;
        leaderboardList = reply.leaderboardSnapshot;
        InitItems();
        SetLayout();
    }
}
