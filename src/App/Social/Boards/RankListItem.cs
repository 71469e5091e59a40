/*
 * Shows one board as a card, with its title, colour, kind and first songs, and can send a light
 * through it. Init fills the rows that the card already has and adds none.
 */
namespace Vesk.App.Social;

/// <summary>A board with its first songs.</summary>
public sealed class RankListItem : VeskElement
{
    const float LightSeconds = 0.4f;
    const float FadeSeconds = 0.6f;

    /// <summary>The boards take them in turn.</summary>
    public Color[] colors = [];

    public void Init(Json_Leaderboard board, int index)
    {
        var type = RankSongTypes.Of(board.name);
        // Needs at least one colour. With 4 colours, board 5 gets colour 1 again.
        var color = colors[index % colors.Length];
        Node.Require<Image>("bottomImg").Color = Node.Require<Image>("levelIcon").Color = color;
        Node["levelIcon"].ActiveOnly($"{type}");
        Node.Require<Text>("rankListTitle").Value = board.displayName;
        Node["NoItemBg"].Active = board.leaderboard.Count == 0;
        foreach (var (place, row) in Node["Songs"].Children.Index())
        {
            // Songs beyond the last row are left out, and rows beyond the last song are hidden.
            row.Active = place < board.leaderboard.Count;
            if (row.Active)
                row.Require<RankListSongItem>().Init(board.leaderboard[place], place, type);
        }
    }

    /// <summary>A light runs through the jukebox's tube and dies away.</summary>
    public void LightUp()
    {
        var light = Node.Require<Image>("Light");
        // Stops a run still under way, which would otherwise fade the new light; the white below
        // brings back the alpha.
        light.Node.KillTweens();
        light.Color = Color.White;
        light.Node.TweenValue(0, 1, LightSeconds, share => light.FillAmount = share)
            .OnComplete(() => light.TweenAlpha(0, FadeSeconds));
    }
}
