/*
 * Adds a place number, a ground and a staggered entrance to the common song row.
 */
namespace Vesk.App.Social;

/// <summary>A song on the page of all boards, with its place.</summary>
public sealed class RankSongItem : RankListSongItem
{
    const float SecondsBetween = 0.05f;

    /// <summary>The grounds, in turn.</summary>
    public Sprite[] songBgSprites = [];

    protected override string Place => "\"排行榜\"页面";

    public override void Init(Json_LeaderboardSongInfo song, int index, RankSongType type)
    {
        base.Init(song, index, type);
        Node.Require<Image>().Sprite = songBgSprites[index % songBgSprites.Length];
        Node.Require<Text>("currentIndexText").Value = $"{index + 1}";
        var arrival = Node.Require<Arrival>();
        // The delay starts over with each round of grounds: with 5 of them, row 7 waits 2 * 0.05 =
        // 0.1 seconds. It must be set before Begin.
        arrival.delay = index % songBgSprites.Length * SecondsBetween;
        arrival.Begin();
    }

    /// <summary>
    /// The reverse of the base row: the mark is for paid songs whose category can't be played.
    /// </summary>
    protected override bool ShowsOwned(Json_LeaderboardSongInfo song) => song.isPaid && !GlobalData.CategoryIsPlay(song.category);
}
