namespace Vesk.Pack.Tests;

public sealed class ExercisePanelTests
{
    [Fact]
    public void An_exercise_whose_panel_is_misspelt_fails_the_build()
    {
        using var bench = new Bench();
        foreach (var file in Directory.GetFiles(Path.Combine(PackOptions.OfCheckout().Content, "worlds")))
            bench.Write($"worlds/{Path.GetFileName(file)}", File.ReadAllText(file).Replace("SpecialPanel", "SpecalPanel"));

        var errors = bench.Pack().Errors.Where(error => error.Contains("unknown panel")).ToList();

        Assert.Equal(3, errors.Count);
        Assert.EndsWith("unknown panel 'SpecalPanel'; did you mean 'SpecialPanel'?", errors[0]);
        Assert.Contains("musicality.json:28: ", errors[0]);
    }
}
