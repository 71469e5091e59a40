namespace Vesk.App.Social;

/// <summary>A board with its first songs.</summary>
public sealed class RankListItem : VeskElement
{
    /// <summary>The boards take them in turn.</summary>
    public Color[] colors = [];

    public void Init(Json_Leaderboard board, int index)
    {
        var type = RankSongTypes.Of(board.name);
        var color = colors[index % colors.Length];
        Node.Require<Image>("bottomImg").Color = Node.Require<Image>("levelIcon").Color = color;
        Node["levelIcon"].ActiveOnly($"{type}");
        Node.Require<Text>("rankListTitle").Value = board.displayName;
        Node["NoItemBg"].Active = board.leaderboard.Count == 0;
        foreach (var (place, row) in Node["Songs"].Children.Index())
        {
            row.Active = place < board.leaderboard.Count;
            if (row.Active)
                row.Require<RankListSongItem>().Init(board.leaderboard[place], place, type);
        }
    }
}
