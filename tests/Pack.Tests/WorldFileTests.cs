/*
 * Edits a copy of the checkout's world files and packs it, to check the list of lesson names in
 * lessons.tsv and the search for unknown fields. Packing may itself add to that list, so tests
 * compare the list before and after. Replace does the editing and packing, and its edits stay in
 * the copy for the next call.
 */
namespace Vesk.Pack.Tests;

public sealed class WorldFileTests : IDisposable
{
    readonly Bench bench = new();

    public WorldFileTests()
    {
        foreach (var file in Directory.GetFiles(Path.Combine(PackOptions.OfCheckout().Content, "worlds")))
            bench.Write($"worlds/{Path.GetFileName(file)}", File.ReadAllText(file));
    }

    string List => File.ReadAllText(bench.In("content/worlds/lessons.tsv"));

    public void Dispose() => bench.Dispose();

    [Theory]
    [InlineData("\"name\": \"休息也算数\"", "\"name\": \"休息也要数\"", "\"formerly\": \"休息也算数\" beside its new name",
        "\"休息也要数\"", "\"休息也要数\", \"formerly\": \"休息也算数\"")]
    [InlineData("\"guitar_sakura_notes\"", "\"guitar_sakura_notes_up5\"", "\"guitar_sakura_notes\" to \"formerly\" in library",
        "\"formerly\": {", "\"formerly\": {\"guitar_sakura_notes_up5\": \"guitar_sakura_notes\", ")]
    public void A_name_with_learners_progress_is_not_lost(string old, string other, string advice, string place, string mended)
    {
        // Read before the first pack, because packing can write the file.
        var list = List;

        Assert.Contains(advice, Assert.Single(Replace(old, other), IsOfList));
        // This edit builds on the renamed state and adds the old name under "formerly", as the
        // advice says. The complaint has to disappear without any change to the list.
        Assert.DoesNotContain(Replace(place, mended), IsOfList);
        Assert.Equal(list, List);

        static bool IsOfList(string error) => error.Contains("lessons.tsv");
    }

    [Fact]
    public void A_new_lesson_joins_the_list_once_its_name_can_be_read()
    {
        var list = List;
        // Without this line the lesson counts as new. The list must stay short under the first
        // spelling and, under the second, get the line back in its former place.
        var shorter = list.Replace("lesson/MusicianStudyMap\t休息也算数\n", "");
        bench.Write("worlds/lessons.tsv", shorter);

        Replace("休息也算数", "休息也算术");
        Assert.Equal(shorter, List);
        Replace("休息也算术", "休息也算数");
        Assert.Equal(list, List);
    }

    [Theory]
    [InlineData("\"expires\": \"2026-03-31\"", "\"expire\": \"2026-03-31\"", "unknown field 'expire'; did you mean 'expires'")]
    [InlineData("\"guitar_first-snow_pick-a2\": ", "\"guitar_first-snow_pick-a3\": ", "did you mean 'guitar_first-snow_pick-a2'")]
    [InlineData("\"badge\": \"newLesson\", ", "", null)]
    [InlineData("\"lessSlow\": true, ", "", null)]
    [InlineData("\"tunes\": {", "\"tunes\": {\"new-tune\": {\"title\": \"\", \"strum\": \"\"}, ", null)]
    public void A_field_that_nothing_reads_fails_the_build(string good, string bad, string? message)
    {
        // Other errors are ignored here. A null message marks edits that must not count as unknown
        // fields: leaving out badge or lessSlow, or adding a tune with empty texts.
        var errors = Replace(good, bad).Where(error => error.Contains("unknown field"));

        if (message is null)
            Assert.Empty(errors);
        else
            Assert.Contains(message, Assert.Single(errors));
    }

    /// <summary>
    /// Replaces the text wherever it occurs in the JSON files, then packs and returns the errors. A
    /// text that isn't found changes nothing, and the pack still runs.
    /// </summary>
    IReadOnlyList<string> Replace(string text, string other)
    {
        foreach (var file in Directory.GetFiles(bench.In("content/worlds"), "*.json"))
            File.WriteAllText(file, File.ReadAllText(file).Replace(text, other));

        return bench.Pack().Errors;
    }
}
