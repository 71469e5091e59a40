/*
 * Shows one entry of today's list on a card that serves both kinds. Init stores the entry,
 * switches the parts for a song or a theme on and off, and fills them; ClickLoad later reads the
 * same entry to decide between loading the song and opening the theme's tag. Init can run again
 * with another entry, so it sets each part's visibility both ways.
 */
namespace Vesk.App.Worlds;

/// <summary>A song to play today, or a theme with several.</summary>
public sealed class RecommendationItem : SongItemFather
{
    const string Practice = "practice";

    Json_TodayPlay json_TodayPlay = new();

    public void Init(Json_TodayPlay item)
    {
        json_TodayPlay = item;
        var isSong = item.playItemType == Practice;
        Node["songName"].Active = Node["levelBg"].Active = Node["playNumber"].Active = isSong;
        Node["datail_title"].Active = Node["themeBg"].Active = !isSong;
        // For a theme the left side already decides, and isPaid isn't read.
        Node["coinBg"].Active = isSong && item.practice.isPaid;
        SetCommonSongInfo(item.practice);
        if (isSong)
            InitPracticeUI(item.practice);
        else
            InitTagUI(item.tag);
    }

    public override void ClickLoad()
    {
        // Only a song takes the inherited way; a theme passes its id to the song book, if that is
        // open.
        if (json_TodayPlay.playItemType == Practice)
            base.ClickLoad();
        else
            SongBookMapPanel.instance?.AppointTagToTagView(json_TodayPlay.playItemId);
        TallyoSender.Send_Click(TallyoEventID.PerformMap, "\"今天弹什么\"区域");
    }

    void InitPracticeUI(Json_TodayPlayPractice song)
    {
        Node.Require<TextLengthControl>("songName").ShowSong(song);
        Node.Require<Text>("levelText").Value = StrRes.GetLevelStr(song.level, song.degree);
        Node.Require<Text>("playNumber").Value = $"{song.playTimes}";
        ShowDetail(song.tags.AnyTheme(), song.image);
    }

    void InitTagUI(Json_TodayPlayTag tag)
    {
        Node.Require<TextLengthControl>("datail_title").SetTextWithEllipsis(tag.desc);
        ShowDetail(tag.displayName, tag.image);
    }

    void ShowDetail(string detail, string picture)
    {
        var band = Node["detailBg"];
        var label = Node.Require<TextLengthControl>("detail");
        label.SetTextWithEllipsis(detail);
        band.Active = detail != "";
        // Measured after the text is set. The label's X serves as the margin on both sides: a text
        // 100 wide at X 12 gives a band of 124.
        band.Width = label.thisText.PreferredWidth + 2 * label.Node.X;
        Node.Require<SongCover>("coverImg").Show(picture);
    }
}
