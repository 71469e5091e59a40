namespace Vesk.App.Worlds;

/// <summary>A song in the list of all songs.</summary>
[Scriptable]
public sealed class SongIndexItem : SongItemFather
{
    public void Init(JsonTree record)
    {
        if (JsonMapper.Read(record, typeof(Json_SongInfo)) is not Json_SongInfo song)
            return;
        SetCommonSongInfo(song);
        Node.Require<Text>("Name").Value = song.chineseName;
        Node.Require<TextLengthControl>("Artist").SetTextWithEllipsis(song.artist);
        Node.Require<Text>("Level").Value = StrRes.GetLevelStr(song.level, song.degree);
        Node["coinBg"].Active = song.isPaid;
        Node.Require<SongCover>("coverImg").Show(song.squareImage);
    }
}
