/*
 * Packs the checkout's own world files together with a study map made for the test, and expects an
 * error that names keyboard.json and the number of nodes found.
 */
namespace Vesk.Pack.Tests;

public sealed class StationCheckTests
{
    [Theory]
    [InlineData("_Pivots", "courses, but KeyboardStudyMap has 2 stations")]
    [InlineData("_LevelBtns", "levels, but KeyboardStudyMap has 2 signs")]
    public void A_map_that_cannot_show_its_grade_fails_the_build(string container, string complaint)
    {
        using var bench = new Bench();
        foreach (var file in Directory.GetFiles(Path.Combine(PackOptions.OfCheckout().Content, "worlds")))
            bench.Write($"worlds/{Path.GetFileName(file)}", File.ReadAllText(file));
        // The repeat puts two children into the container under test, which is where the 2 in both
        // complaints comes from.
        bench.Write("keyboard/studymap/primarystudymap.archive/KeyboardStudyMap.xml",
            $"""<node><node name="{container}"><repeat count="2"><node name="$i"/></repeat></node></node>""");

        Assert.Contains(bench.Pack().Errors, error => error.Contains("keyboard.json") && error.Contains(complaint));
    }
}
