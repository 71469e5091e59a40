/*
 * Fills a song's row with its names, level, cover and the figure that the board ranks by.
 * RankSongItem builds on it and overrides Place and ShowsOwned, so the click report and the coin
 * mark differ between the two pages.
 */
using Vesk.App.Worlds;

namespace Vesk.App.Social;

/// <summary>A song on a board of songs, with what it is ranked by.</summary>
public class RankListSongItem : SongItemFather
{
    /// <summary>One for each <see cref="RankSongType"/>.</summary>
    public Sprite[] kindIcons = [];

    protected virtual string Place => "\"排行榜\"外显区域";

    public virtual void Init(Json_LeaderboardSongInfo song, int index, RankSongType type)
    {
        SetCommonSongInfo(song);
        Node.Require<TextLengthControl>("songName").SetTextWithEllipsis(song.chineseName);
        Node.Require<TextLengthControl>("songWriterName").SetTextWithEllipsis(song.artist);
        Node.Require<Text>("levelText").Value = StrRes.GetLevelStr(song.level, song.degree);
        Node.Require<Text>("playNumber").Value = type.GetSongTypeStr(song.sum);
        // The enum's value is the index, so the icons must be in the order Play, MusicCell, Time.
        Node.Require<Image>("playIcon").Sprite = kindIcons[(int)type];
        Node.Require<SongCover>("coverImg").Show(song.squareImage);
        Node["coinBg"].Active = ShowsOwned(song);
        // A row without this image is simply left as it is.
        Node.Search("coverHintImg")?.Active = song.hint == "New";
    }

    public override void ClickLoad()
    {
        base.ClickLoad();
        TallyoSender.Send_Click(TallyoEventID.PerformMap, Place);
    }

    protected virtual bool ShowsOwned(Json_LeaderboardSongInfo song) => song.isPaid && GlobalData.CategoryIsPlay(song.category);
}
