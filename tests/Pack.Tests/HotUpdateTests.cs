using Vesk.Protocol;
using Vesk.Server;

namespace Vesk.Pack.Tests;

public sealed class HotUpdateTests : IDisposable
{
    const int Notes = 7;

    readonly Bench bench = new();
    readonly LocalServer server;
    readonly Stage stage;
    readonly List<string> started = [];
    readonly List<string> failures = [];
    int completions;
    int total = -1;

    public HotUpdateTests()
    {
        WriteNotes("old", Notes);
        stage = bench.Start();
        bench.Pack("store");
        server = LocalServer.Start(
            new ServerOptions { DataFolder = bench.In("server"), ContentFolder = bench.In("store"), MayMove = true });
        stage.Provide(LaunchOptions.Current with { LocalServer = new ServerDoor(server.DataFolder) });
    }

    static List<BundleDes> StoredList =>
        File.Exists(UConfig.FileList_PersistentPath)
            ? IOTools.ParseDescriptions(File.ReadAllText(UConfig.FileList_PersistentPath))
            : [];

    public void Dispose()
    {
        server.Dispose();
        bench.Dispose();
    }

    [Fact]
    public void Exactly_the_changed_file_is_fetched_and_then_loaded()
    {
        Publish("new", count: 1);
        var progress = new List<float>();

        Update().SetOnProgress(progress.Add).Start();
        Run(1);

        Assert.Equal(["/base/note0"], started);
        Assert.Equal(new FileInfo(bench.In("store/android/base/note0")).Length, total);
        Assert.Equal(1f, progress[^1]);
        Assert.Equal(1, completions);
        Assert.Equal("new", Note(0));
        Assert.Equal("old", Note(1));

        Update().Start();
        Run(1);
        Assert.Single(started);
        Assert.Equal(0, total);
        Assert.Equal(2, completions);
    }

    [Theory]
    [InlineData(10, Notes, 6)]
    [InlineData(3_000_000, 2, 1)]
    public void The_list_is_stored_after_six_files_or_two_megabytes(int size, int count, int storedAfter)
    {
        Publish(new string('x', size), count);
        var wasStored = new List<bool>();

        Update().SetOnStartOne(_ => wasStored.Add(StoredList.Count > 0)).Start();
        Run(2);

        Assert.Equal(storedAfter, wasStored.IndexOf(true));
    }

    [Fact]
    public void A_cut_connection_is_reported_once_a_try_and_the_run_goes_on_at_the_backup_host()
    {
        Publish("new", count: 3);
        Update().SetOnStartOne(path =>
        {
            started.Add(path);
            if (started.Count == 2)
                server.Stop();
        }).Start();

        Run(1);
        Assert.Single(failures);
        Run(4);
        Assert.Equal(3, failures.Count);
        Assert.Equal(0, completions);
        Assert.Equal("127.0.0.1", Downloader.TransformUrl("127.0.0.1"));
        server.Resume();
        Run(2);

        Assert.Equal(3, failures.Count);
        Assert.Equal(1, completions);
        Assert.Equal("localhost", Downloader.TransformUrl("127.0.0.1"));
        Assert.Equal(["new", "new", "new"], Enumerable.Range(0, 3).Select(Note));
    }

    [Theory]
    [InlineData("base/note0")]
    [InlineData("__files.json")]
    public void A_damaged_download_is_never_stored_and_is_fetched_again(string path)
    {
        Publish("new", count: 1);
        var file = bench.In("store/android/" + path);
        var whole = File.ReadAllBytes(file);
        File.WriteAllBytes(file, [.. whole[..^1], 0]);

        Update().Start();
        Run(1);
        Assert.Single(failures);
        Assert.Equal(0, completions);
        Assert.False(Directory.Exists(UConfig.BundlesFolder));

        File.WriteAllBytes(file, whole);
        Run(2);
        Assert.Equal(1, completions);
        Assert.Equal("new", Note(0));
    }

    [Fact]
    public void A_download_that_got_damaged_on_the_disk_gives_way_to_the_shipped_file_until_it_is_fetched_again()
    {
        Publish("new", count: 1);
        Update().Start();
        Run(1);
        File.WriteAllText(ResLoader.GetPersistentPathForBundle("base/note0"), "torn");
        Assert.Equal("old", Note(0));

        Update().Start();
        Run(1);
        Assert.Equal("new", Note(0));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Files_that_are_there_are_not_fetched_again_when_the_list_was_lost_or_can_t_be_read(bool isLost)
    {
        Publish("new", count: 3);
        Update().Start();
        Run(2);
        using var held = isLost ? null : new FileStream(UConfig.FileList_PersistentPath, FileMode.Open, FileAccess.Read, FileShare.None);
        if (isLost)
            File.Delete(UConfig.FileList_PersistentPath);
        started.Clear();

        Update().Start();
        Run(1);

        Assert.Empty(started);
        Assert.Equal(2, completions);
    }

    [Fact]
    public void A_full_disk_stops_nobody_who_needs_nothing()
    {
        Directory.CreateDirectory(UConfig.FileList_PersistentPath);

        Update().SetOnWriteFileException(error => failures.Add(error.Message)).Start();
        Run(1);

        Assert.Empty(failures);
        Assert.Equal(1, completions);
    }

    [Fact]
    public void A_file_that_cannot_be_written_ends_the_run()
    {
        Publish("new", count: 2);
        AtomicFile.Write(bench.In("data/android/base"), "a file where the folder should be");
        var errors = new List<Exception>();

        Update().SetOnWriteFileException(errors.Add).Start();
        Run(3);

        Assert.Single(errors);
        Assert.Single(started);
        Assert.Equal(0, completions);
        Assert.Empty(StoredList);
    }

    [Fact]
    public void A_second_start_ends_the_first_run_and_paths_cannot_leave_the_folder()
    {
        File.WriteAllText(bench.In("store/android/__files.json"), """{"files":[{"path":"/../settings.json","hash":"1"}]}""");

        Update().Start();
        Update().Start();
        Run(1);

        Assert.Empty(started);
        Assert.Equal(1, completions);
        Assert.Contains("/base/note0", StoredList.Select(entry => entry.getPath()));
    }

    static string Note(int index) => ((TextAsset)ResLoader.LoadSync($"base/note{index}")!).Text;

    void WriteNotes(string text, int count)
    {
        for (var i = 0; i < count; i++)
            bench.Write($"base/note{i}.txt", text);
    }

    void Publish(string text, int count)
    {
        WriteNotes(text, count);
        bench.Pack("store");
    }

    HotUpdater Update() => new HotUpdater().SetServer($"{server.Address}content/CN/android").SetModules("Base")
        .SetOnStartOne(started.Add).SetOnTotalSize(size => total = size).SetOnComplete(() => completions++)
        .SetOnNetFail(error =>
        {
            failures.Add(error);
            HotUpdater.Resume(2);
        });

    void Run(int seconds)
    {
        for (var frame = 0; frame < seconds * 60; frame++)
        {
            Assert.True(stage.WaitUntilIdle(TimeSpan.FromMinutes(1)));
            stage.Step(1.0 / 60);
        }
    }
}
