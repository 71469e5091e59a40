using Vesk.App.Learning;
using Vesk.App.Worlds;

namespace Vesk.App.Tests.Worlds;

public sealed class MapTests
{
    [Fact]
    public void A_search_ignores_case_and_width_and_puts_the_closest_name_first()
    {
        MusicInfo[] songs = [.. new[] { "xabx", "ＡB", "ba" }
            .Select(name => new MusicInfo(0, new() { chineseName = name, order = "0" }))];

        var found = SearchMusicWidget.GetMatchMusicList(songs, "ab");

        Assert.Equal([("ＡB", 1), ("xabx", 0.5f)], found.Select(song => (song.musicInfo.chineseName, song.matchLevel)));
    }

    [Theory]
    [InlineData(1, true, true, true, true)]
    [InlineData(2, true, true, false, false)]
    [InlineData(4, true, false, false, false)]
    public void The_dial_s_sector_begins_at_twelve(int sections, bool upperRight, bool lowerRight, bool lowerLeft, bool upperLeft)
    {
        var sector = MapLevelDisplay.InitSector(40, sections);
        bool IsWhite(int x, int y) => sector.GetPixel(x, y).A > 0;
        Assert.Equal(upperRight, IsWhite(28, 28));
        Assert.Equal(lowerRight, IsWhite(28, 11));
        Assert.Equal(lowerLeft, IsWhite(11, 11));
        Assert.Equal(upperLeft, IsWhite(11, 28));
        Assert.False(IsWhite(39, 39));
    }
}
