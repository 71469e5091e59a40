using Vesk.App.Worlds;

namespace Vesk.App.Social;

/// <summary>A favourite in the album.</summary>
public sealed class CollectionSongItem : SongItemFather
{
    public void Init(Json_NormalPractice song)
    {
        SetCommonSongInfo(song);
        var isOwned = song.isPaid && GlobalData.CategoryIsPlay(song.category);
        Node["coinBg"].Active = Node["coinHas"].Active = isOwned;
        Node.Require<Text>("collectionSongName").Value = song.chineseName;
        Node.Require<Text>("collectionWriterName").Value = song.artist;
        Node.Require<Text>("levelText").Value = StrRes.GetLevelStr(song.level, song.degree);
        Node.Require<SongCover>("coverImg").Show(song.squareImage);
    }
}
