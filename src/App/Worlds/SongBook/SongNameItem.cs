namespace Vesk.App.Worlds;

/// <summary>A song that the search has found.</summary>
public sealed class SongNameItem : SongItemFather
{
    const float Gap = 24;
    const float ShortestArtist = 52;

    /// <summary>The colour of every other row.</summary>
    public Color color;

    public void Init(Json_SongInfo song, int index)
    {
        SetCommonSongInfo(song);
        if (index % 2 == 1)
            Node.Require<Image>().Color = color;
        var name = Node.Require<Text>("NameText");
        var artist = Node.Require<Text>("ArtistText");
        var level = Node.Require<Text>("LevelText");
        level.Value = StrRes.GetLevelStr(song.level, song.degree);

        var room = Node.Width + level.Node.X - level.PreferredWidth - name.Node.X - Gap;
        name.Value = song.chineseName;
        name.Node.Width = Math.Min(room, name.PreferredWidth);
        artist.Node.X = name.Node.X + name.Node.Width + Gap;
        artist.Node.Width = room - name.Node.Width - Gap;
        artist.Node.Active = artist.Node.Width >= ShortestArtist;
        artist.Node.Require<TextLengthControl>().SetTextWithEllipsis(song.artist);
    }

    public override void ClickLoad()
    {
        if (songInfo._id == "")
            return;
        base.ClickLoad();
        TallyoSender.Send_Click(TallyoEventID.PerformMap, "搜索结果展示框");
    }
}
