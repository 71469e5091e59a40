namespace Vesk.Pack.Tests;

public sealed class NameCheckTests
{
    [Theory]
    [InlineData("301322\t和弦填空\t和弦填空\t和弦填空", null)]
    [InlineData("301322\t和弦填空\t和弦填充\t和弦填空", "guitar.json")]
    [InlineData("300542\t黄金月卡\t黃金月卡\t黃金月卡", "rewards.json")]
    [InlineData("400803\t三拍子\t三拍子\t三拍", "ukulele.json")]
    [InlineData("400803\t华尔兹\t華爾滋\t華爾茲", null)]
    public void A_name_that_the_app_would_not_recognise_fails_the_build(string row, string? faultyFile)
    {
        using var bench = new Bench();
        foreach (var file in Directory.GetFiles(Path.Combine(PackOptions.OfCheckout().Content, "worlds")))
            bench.Write($"worlds/{Path.GetFileName(file)}", File.ReadAllText(file));
        bench.Write("texts/names.tsv", row);

        var errors = bench.Pack().Errors.Where(error => error.Contains($"by the text {row[..6]}"));

        if (faultyFile is null)
            Assert.Empty(errors);
        else
            Assert.Contains(errors, error => error.Contains(faultyFile));
    }

    [Fact]
    public void A_text_that_a_region_lacks_fails_the_build()
    {
        using var bench = new Bench();

        var errors = bench.Write("texts/menu.tsv", "000011\t节奏\t節奏\t節奏\n000012\t音准\t\t").Pack().Errors;

        Assert.Contains("menu.tsv:2: error: 000012 has no text for tw", Assert.Single(errors));
    }
}
