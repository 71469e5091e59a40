namespace Vesk.Pack.Tests;

public sealed class LoadingTipTests
{
    [Fact]
    public void A_loading_tip_without_its_picture_fails_the_build()
    {
        using var bench = new Bench();
        foreach (var file in Directory.GetFiles(Path.Combine(PackOptions.OfCheckout().Content, "worlds")))
            bench.Write($"worlds/{Path.GetFileName(file)}", File.ReadAllText(file));
        const string Picture = """<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>""";
        foreach (var name in new[] { "left-hand", "left-hand-ukulele", "right-hand-ukulele" })
            bench.Write($"resources/LoadingTips/{name}.svg", Picture);

        var error = Assert.Single(bench.Pack().Errors, error => error.Contains("resources/LoadingTips/"));

        Assert.Contains("right-hand", error);
    }
}
