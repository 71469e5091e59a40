using Vesk.App.Practice;

namespace Vesk.App.Tests;

public sealed class TrainerRulesTests
{
    [Theory]
    [InlineData(10, new[] { 80, 80, 40, 10, 10 })]
    [InlineData(4, new[] { 80, 10 })]
    [InlineData(3, new[] { 10 })]
    public void Skips_get_cheaper_once_they_are_many(int chords, int[] penalties) =>
        Assert.Equal(penalties, Enumerable.Range(1, penalties.Length).Select(skips => TrainerRules.SkipPenalty(skips, chords)));

    [Theory]
    [InlineData(479, 5, 95)]
    [InlineData(-150, 5, 0)]
    [InlineData(0, 0, 0)]
    public void The_score_is_the_whole_mean_and_never_negative(int total, int chords, int score) =>
        Assert.Equal(score, TrainerRules.Score(total, chords));

    [Fact]
    public void Every_whole_score_is_shown_as_itself() =>
        Assert.All(Enumerable.Range(0, 101), score => Assert.Equal(score, ScoreRules.Hundredths(score / 100f)));
}
