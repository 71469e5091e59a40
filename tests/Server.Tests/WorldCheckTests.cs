/*
 * Tests the checker of the world files in both directions: the shipped worlds must pass, and
 * planted errors must be found. Most tests let Spoil copy the shipped files to a temporary folder
 * with one piece of text replaced, then run WorldCheck on the copy and compare the problems with
 * the expected file, message and, for a breach, line. The last one starts a server on a spoiled
 * copy instead.
 */
namespace Vesk.Server.Tests;

public sealed class WorldCheckTests : IDisposable
{
    /// <summary>
    /// The options are created only to read their default worlds folder; no server is started with
    /// them.
    /// </summary>
    static readonly string Shipped = new ServerOptions { DataFolder = "" }.WorldsFolder;

    /// <summary>
    /// xUnit creates an instance for each test case, so each row spoils a folder of its own, which
    /// Dispose deletes.
    /// </summary>
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vesk-worlds-");

    public void Dispose() => folder.Delete(recursive: true);

    /// <summary>
    /// Given a path, Run expects the folder that contains the worlds folder, hence the parent here
    /// and the subdirectory in the next test.
    /// </summary>
    [Fact]
    public void The_shipped_worlds_keep_the_rules() => Assert.Empty(WorldCheck.Run(Path.GetDirectoryName(Shipped)!));

    [Fact]
    public void A_song_needs_its_tune()
    {
        var worlds = folder.CreateSubdirectory("worlds").FullName;
        // Only the files directly in the folder are copied, not the songs beside it, so the tune
        // is bound to be missing.
        CopyShippedTo(worlds);

        Assert.Contains(WorldCheck.Run(folder.FullName), problem => problem.Message == "songs/jasmine/tune.abc is missing");
    }

    /// <summary>
    /// Each row replaces the first occurrence of one text and gives a part of the expected message.
    /// In the first row, order 2 becomes 3, which leaves a gap in the numbering.
    /// </summary>
    [Theory]
    [InlineData("guitar.json", "\"order\": 2, \"day\": 2", "\"order\": 3, \"day\": 2", "without gaps")]
    [InlineData("guitar.json", "guitar_six-string-trip_notes", "guitar_seven-string-trip_notes", "unknown song")]
    [InlineData("guitar.json", "guitar_six-string-trip_notes", "ukulele_six-string-trip_notes", "unknown song")]
    [InlineData("guitar.json", "\"video\": \"pluck\"", "\"video\": \"plick\"", "unknown video")]
    [InlineData("guitar.json", "\"song\": \"guitar_hot-buns_notes\"", "\"video\": \"staff\"", "lesson 1 of course 3")]
    [InlineData("guitar.json", "\"order\": 0, \"day\": 3", "\"order\": 0, \"day\": 2", "stay inside a course")]
    [InlineData("guitar.json", "guitar_open-morning_notes_speed115", "guitar_open-morning_notes", "twice")]
    [InlineData("guitar.json", "右手怎么拨", "右手怎样拨", "traditional.tsv")]
    [InlineData("guitar.json", "寿星\", \"songs\": [\"guitar_birthday_notes", "寿星\", \"songs\": [\"guitar_birthday_notes_up5", "this name")]
    [InlineData("guitar.json", "guitar_first-snow_pick-a2", "guitar_first-snow_pick-a1", "this name")]
    [InlineData("guitar.json", "\"lessSlow\": true", "\"slow\": true", "this name and its scores")]
    [InlineData("ukulele.json", "\"firstCourse\": 4", "\"firstCourse\": 1", "later than the level before")]
    [InlineData("rewards.json", "\"key\": \"coins-300\"", "\"key\": \"coins-60\"", "two products have this key")]
    [InlineData("rewards.json", "\"biscuits\": 180", "\"biscuits\": -180", "at least one biscuit")]
    [InlineData("keyboard.json", "\"timer\": 4", "\"timer\": \"4\"", "a number is expected")]
    [InlineData("keyboard.json", "\"description\": \"两个黑键的左边就是 C\"", "\"text\": \"\"", "\"description\" is missing")]
    [InlineData("musicality.json", "\"type\": \"wharf\"", "\"type\" \"wharf\"", "Expected a ':'")]
    public void A_breach_is_reported_with_its_file_and_line(string file, string good, string bad, string message)
    {
        var line = Spoil(file, good, bad);

        var problems = WorldCheck.Run(Worlds.Load(folder.FullName));

        // One problem has to match in file, line and message together. Others are allowed, since a
        // single change can break several rules.
        Assert.Contains(problems, problem =>
            (Path.GetFileName(problem.File), problem.Line) == (file, line) && problem.Message.Contains(message));
    }

    /// <summary>
    /// Here something is absent from the file as a whole, so no line is compared. Single also
    /// requires that the change causes no second problem.
    /// </summary>
    [Theory]
    [InlineData("guitar.json", "        \"badge\": \"newLesson\"", "        \"badge\": \"newCourse\"", "the badge \"newLesson\"")]
    [InlineData("keyboard.json", "\"keyboard_old-folks_notes\", ", "", "the \"playSongs\" of a level")]
    [InlineData("guitar.json", "notes\", \"guitar_rain-flower", "notes\", \"guitar_open-morning", "from easy to hard")]
    [InlineData("rewards.json", "\"model\": \"d1c\"", "\"model\": \"d2c\"", "knows only kamad1c")]
    public void A_lack_is_reported_with_its_file(string file, string good, string bad, string message)
    {
        Spoil(file, good, bad);

        var problem = Assert.Single(WorldCheck.Run(Worlds.Load(folder.FullName)));

        Assert.Equal(file, Path.GetFileName(problem.File));
        Assert.Contains(message, problem.Message);
    }

    [Fact]
    public void The_server_logs_a_breach_and_runs()
    {
        // A number where a name belongs is a breach, yet the server must still serve the lessons.
        Spoil("guitar.json", "\"video\": \"pluck\"", "\"video\": 7");
        var data = Path.Combine(folder.FullName, "data");

        // The data folder lies in the temporary one and is deleted with it. The client is disposed
        // before the server, in reverse order of declaration, and both before the folder goes.
        using var server = LocalServer.Start(new ServerOptions { DataFolder = data, WorldsFolder = folder.FullName });
        using var app = new TestClient(data).SignIn();

        Assert.Equal(4, app.Lessons("GuitarStudyMap", 0).Count);
        Assert.Contains("guitar.json:", File.ReadAllText(Path.Combine(data, "server.log")));
    }

    /// <summary>
    /// The target folder must exist and must not hold these files yet, because File.Copy does not
    /// overwrite.
    /// </summary>
    static void CopyShippedTo(string target) =>
        Array.ForEach(Directory.GetFiles(Shipped), path => File.Copy(path, Path.Combine(target, Path.GetFileName(path))));

    /// <summary>Copies the worlds with one change, and returns its line.</summary>
    int Spoil(string file, string good, string bad)
    {
        CopyShippedTo(folder.FullName);
        // Cuts at the first occurrence only. If the text is no longer in the file, parts[1]
        // throws, so an outdated row fails instead of testing an unchanged copy.
        var parts = File.ReadAllText(Path.Combine(Shipped, file)).Split(good, 2);
        File.WriteAllText(Path.Combine(folder.FullName, file), parts[0] + bad + parts[1]);
        return parts[0].Count('\n') + 1;
    }
}
