using Vesk.App.Learning;
using Vesk.App.Social;
using Vesk.App.Tests.Framework;
using Vesk.App.Worlds;

namespace Vesk.App.Tests.Social;

public sealed class BoardTests : BareRun
{
    [Theory]
    [InlineData("ActiveTimeWeekly", "3725", "1h2min")]
    [InlineData("ActiveTimeLifetime", "59", "0h0min")]
    [InlineData("ActiveTimeLifetime", "long", "0h0min")]
    [InlineData("PlayTimesWeekly", "21684", "21684")]
    public void A_board_shows_its_own_measure(string board, string sum, string shown) =>
        Assert.Equal(shown, RankSongTypes.Of(board).GetSongTypeStr(sum));

    [Theory]
    [InlineData("0.8567", "85.67")]
    [InlineData("1", "100.00")]
    [InlineData("abc", "0")]
    public void A_score_is_a_percentage(string score, string shown) => Assert.Equal(shown, RankItem.ScoreToText(score));

    [Fact]
    public void Songs_are_sorted_between_the_videos_only()
    {
        VeskLesson[] album = [Song(3), Song(1), new VeskVideo(), Song(2), Song(0)];

        var levels = PlayCoursePanel.SortSongs(album, song => song.level, isAscending: true)
            .Select(lesson => (lesson as VeskPractice)?.level);

        Assert.Equal([1, 3, null, 0, 2], levels);
    }

    static VeskPractice Song(int level) => new() { level = level };
}
