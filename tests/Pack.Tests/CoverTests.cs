namespace Vesk.Pack.Tests;

public sealed class CoverTests
{
    [Theory]
    [InlineData("", "\"cover\" is missing")]
    [InlineData(", \"cover\": \"map-sheep\"", "a cover is named like")]
    public void A_tune_without_a_whole_cover_fails_the_build(string cover, string message)
    {
        using var bench = new Bench();
        foreach (var file in Directory.GetFiles(Path.Combine(PackOptions.OfCheckout().Content, "worlds")))
        {
            bench.Write(
                $"worlds/{Path.GetFileName(file)}", File.ReadAllText(file).Replace(", \"cover\": \"map-sheep #C2E486\"", cover));
        }

        var error = Assert.Single(bench.Pack().Errors, error => error.Contains(message));

        Assert.Contains("library.json", error);
    }
}
