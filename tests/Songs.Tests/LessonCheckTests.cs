/*
 * Checks the lessons that ship with the project against the app, the songs and their own
 * descriptions. Most tests read the real worlds as they are; the last one copies them into a
 * temporary folder, spoils one detail and expects the matching fault.
 */
using Vesk.Server;

namespace Vesk.Songs.Tests;

public sealed class LessonCheckTests : IDisposable
{
    readonly DirectoryInfo root = Directory.CreateTempSubdirectory("vesk-lessons");

    public void Dispose() => root.Delete(recursive: true);

    [Fact]
    public void The_shipped_lessons_suit_the_app() => Assert.Empty(LessonCheck.Faults(Workspace.Locate()));

    [Fact]
    public void Only_single_notes_are_called_so()
    {
        var workspace = Workspace.Locate();
        var sources = new SongSources(workspace);
        // Picks the songs whose description says that they are a melody of single notes. A stroke
        // with more than one stop would contradict that.
        var songs = workspace.ReadWorlds().All.SelectMany(world => world.Songs)
            .Where(song => song.Description.Simplified == "单音旋律").Select(song => SongName.Parse(song.Song.Name));

        Assert.DoesNotContain(songs, song => sources.Arrange(song).Strokes.Any(stroke => stroke.Stops.Length > 1));
    }

    [Fact]
    public void What_is_to_be_played_and_sung_has_words()
    {
        var workspace = Workspace.Locate();
        var sources = new SongSources(workspace);
        var tunes = workspace.ReadWorlds().All.SelectMany(world => world.Lessons).OfType<SongLesson>()
            .Where(song => song.Name.Simplified.Contains("弹唱")).Select(song => song.Song.Tune).Distinct().ToList();

        // Without this, the next check would pass on an empty list if no lesson's name had the
        // words for playing and singing any more.
        Assert.NotEmpty(tunes);
        Assert.DoesNotContain(tunes, tune => sources.Tune(tune).Lyrics.Count == 0);
    }

    [Theory]
    [InlineData("guitar_open-morning_notes\"", "guitar_hot-buns_notes\"", "6 notes in its first 14 %")]
    [InlineData("\"Em\", \"E\"", "\"Em\", \"H7\"", "no shape for H7")]
    public void A_lesson_that_the_app_cannot_teach_is_a_fault(string good, string bad, string fault)
    {
        var shipped = Workspace.Locate();
        // Only the root differs from the shipped workspace. Songs and videos are linked, as they
        // are just read, while the worlds are copied because their text is changed. Deleting the
        // root afterwards removes the links and not what they lead to.
        var workspace = shipped with { Root = root.FullName };
        var worlds = root.CreateSubdirectory("content/worlds").FullName;
        foreach (var folder in new[] { "songs", "videos" })
            Directory.CreateSymbolicLink(Path.Combine(workspace.Content, folder), Path.Combine(shipped.Content, folder));
        foreach (var file in Directory.GetFiles(Path.Combine(shipped.Content, "worlds")))
            File.WriteAllText(Path.Combine(worlds, Path.GetFileName(file)), File.ReadAllText(file).Replace(good, bad));

        // The replacement is made in each world's file, so the fault is looked for in a line about
        // the guitar's.
        Assert.Contains(LessonCheck.Faults(workspace), line => line.Contains("guitar.json:") && line.Contains(fault));
    }
}
