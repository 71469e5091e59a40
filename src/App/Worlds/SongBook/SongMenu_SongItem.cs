namespace Vesk.App.Worlds;

/// <summary>A song in one of the song book's menus.</summary>
public sealed class SongMenu_SongItem : SongItemFather
{
    bool isLevel;

    public void Init(Json_TagForUserPractice song, bool isLevel)
    {
        this.isLevel = isLevel;
        SetCommonSongInfo(song);
        Node.Require<TextLengthControl>("menuSongName").SetTextWithEllipsis(song.chineseName);
        Node.Require<TextLengthControl>("menuWriterName").SetTextWithEllipsis(song.artist);
        Node.Require<Text>("levelText").Value = StrRes.GetLevelStr(song.level, song.degree);
        Node.Require<Text>("playNumber").Value = $"{song.playTimes}";
        Node["coinBg"].Active = song.isPaid;
        Node["coverHintImg"].Active = song.hint == "New";
        Node.Require<SongCover>("coverImg").Show(song.squareImage);
    }

    public override void ClickLoad()
    {
        base.ClickLoad();
        TallyoSender.Send_Click(TallyoEventID.PerformMap, isLevel ? "\"等级\"标签区域" : "主题标签区域");
    }
}
