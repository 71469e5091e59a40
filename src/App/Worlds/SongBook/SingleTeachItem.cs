namespace Vesk.App.Worlds;

/// <summary>The booklet of a song that is taught by itself.</summary>
public sealed class SingleTeachItem : SongItemFather
{
    public void Init(Json_SingleTutorial song)
    {
        SetCommonSongInfo(song);
        Node.Require<TextLengthControl>("songName").ShowSong(song);
        Node.Require<TextLengthControl>("detail").SetTextWithEllipsis(song.tags.AnyTheme(sparesLast: true));
        Node.Require<Text>("levelText").Value = StrRes.GetLevelStr(song.level, song.degree);
        Node.Require<Text>("playNumber").Value = $"{song.playTimes}";
        Node.Require<SongCover>("coverImg").Show(song.image);
    }

    public override void ClickLoad()
    {
        base.ClickLoad();
        TallyoSender.Send_Click(TallyoEventID.PerformMap, "\"单曲示范教学\"区域");
    }
}
