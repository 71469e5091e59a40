/*
 * Checks how media are made: the job queue with its orders and retries, the cache that keeps
 * results, and the builder that turns a tune into a folder of files. The tests really write files
 * and run the synthesizer or ffmpeg where needed. Each one works in a temporary folder of its own,
 * because the test framework creates a new instance for each test and disposes of it afterwards.
 * The queue runs with a single worker here, so that the order of the jobs can be foretold.
 */
namespace Vesk.Songs.Tests;

public sealed class BuildTests : IDisposable
{
    /// <summary>
    /// Four bars of four beats at 120 a minute last 8 s. The eight words match the eight notes,
    /// since the rest in bar 1 takes none; a word more or less would make the tune invalid.
    /// </summary>
    const string Abc = "T:Test\nM:4/4\nL:1/4\nQ:1/4=120\nK:G\n"
        + "\"G\"z4 | G, A, B, D | \"C\"E D \"G\"B,2 | G,4 |]\nw: 一 二 三 四 五 六 七 八\n";

    readonly DirectoryInfo root = Directory.CreateTempSubdirectory("vesk-songs");

    public void Dispose() => root.Delete(recursive: true);

    [Fact]
    public void What_the_server_orders_is_made_at_once_and_tells_how_far_it_is()
    {
        var orders = new Protocol.MediaOrders(root.FullName);
        using var second = new CountdownEvent(1);
        using var both = new CountdownEvent(2);
        var made = "";
        using (orders.BeginTaking())
        {
            Assert.True(orders.AreTaken);
            // The only worker is held by the first job until c and d are done, so these two can
            // run only if orders don't wait for a free worker. As c also waits for d, they must
            // run at the same time. Job b comes last, which gives "c at 0.5 b". The waits end
            // after a minute, so a broken queue fails instead of hanging.
            Job[] jobs =
            [
                new(_ =>
                {
                    orders.Place("c");
                    orders.Place("d");
                    Assert.True(both.Wait(TimeSpan.FromMinutes(1)));
                }),
                new(_ => made += "b", "b"),
                new(report =>
                {
                    report(0.5);
                    made += $"c at {orders.ProgressOf("c")} ";

                    // One order doesn't wait for another.
                    Assert.True(second.Wait(TimeSpan.FromMinutes(1)));
                    both.Signal();
                }, "c"),
                new(_ =>
                {
                    second.Signal();
                    both.Signal();
                }, "d"),
            ];
            Assert.Equal(0, new JobQueue(jobs, orders).Run(1));
        }
        Assert.Equal("c at 0.5 b", made);
        // Asking whether orders are taken must not itself look like taking them, even when many
        // threads ask at once.
        Assert.DoesNotContain(true, Enumerable.Range(0, 10_000).AsParallel().Select(_ => orders.AreTaken));
    }

    [Fact]
    public void What_failed_is_tried_once_more_after_the_others_and_then_given_up_until_the_next_build()
    {
        var orders = new Protocol.MediaOrders(root.FullName);
        var tries = "";
        using (orders.BeginTaking())
        {
            Job[] jobs = [Failing("a", times: 1), Failing("b", times: 2), Failing("c", times: 0)];
            Assert.Equal(1, new JobQueue(jobs, orders).Run(1));
        }
        // In the first round a and b fail and c succeeds. In the second a succeeds and b fails
        // again, so b is given up and Run returns 1, the number of jobs that failed for good.
        Assert.Equal("abcab", tries);
        Assert.Equal([false, true], new[] { "a", "b" }.Select(orders.IsGivenUp));
        // Beginning to take orders again clears what was given up, even if nothing is made in
        // between.
        orders.BeginTaking().Dispose();
        Assert.False(orders.IsGivenUp("b"));

        // Each call has its own copy of times, which counts down over the tries of that job: with
        // 2 the first two tries throw and a third would succeed.
        Job Failing(string name, int times) => new(_ =>
        {
            tries += name;
            if (times-- > 0)
                throw new ContentException("failed on purpose");
        }, name);
    }

    [Fact]
    public void What_finds_no_room_on_the_disk_is_made_as_soon_as_there_is_some()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only there is a disk that is always full.");
        var files = new[] { "text", "sound.wav" }.Select(name => Path.Combine(root.FullName, name)).ToList();
        // Writing to /dev/full fails as on a full disk, and the links lead the jobs' writes there.
        files.ForEach(file => File.CreateSymbolicLink(file, "/dev/full"));

        Job[] jobs = [Writing(files[0], () => File.WriteAllText(files[0], "text")), Writing(files[1], Encode)];
        Assert.Equal(0, new JobQueue(jobs).Run(1));
        // No link and some length show that the second try wrote a real file. Had a failed write
        // gone unnoticed, the job would count as done and the link would still be there.
        Assert.All(files, file => Assert.True(new FileInfo(file) is { LinkTarget: null, Length: > 0 }));

        // Some versions of ffmpeg end well though the end of a file found no room.
        void Encode() => Ffmpeg.Write(files[1], "-f s16le -ar 48000 -i pipe:0".Split(' '), input => input.Write(new byte[100]));

        Job Writing(string file, Action write) => new(_ =>
        {
            try
            {
                write();
            }
            catch
            {
                // This removes the link and not the device behind it, so the next try finds room.
                // The exception must go on, or the queue wouldn't try again.
                File.Delete(file);
                throw;
            }
        });
    }

    [Fact]
    public void A_song_is_rendered_once_passes_the_check_and_follows_its_tune()
    {
        var workspace = new Workspace(root.FullName, new BuildCache(Path.Combine(root.FullName, "cache")));
        var tune = Path.Combine(root.CreateSubdirectory("content/songs/test").FullName, "tune.abc");
        File.WriteAllText(tune, Abc);
        File.WriteAllText(Path.Combine(workspace.Content, "songs/test/arrangement.json"), """{"band": "folk"}""");
        File.WriteAllText(Path.Combine(workspace.Content, "songs/guitar-chords.tsv"), "");
        // Each row has the simplified wording, a tab and the traditional one. The first row fits
        // the tune's words and brings the space that the lyrics must show after the fourth. The
        // second fits them once the last word has been changed below.
        File.WriteAllText(Path.Combine(root.FullName, Wordings.File), "一二三四 五六七八\t壹貳參肆 伍陸柒捌\n一二三四五六七九\t壹貳參肆伍陸柒玖");
        var builder = new SongBuilder(workspace, new Synth());
        var sources = new SongSources(workspace);
        var name = SongName.Parse("guitar_test_notes");

        var folder = builder.Build(name);
        Assert.Empty(CheckCommand.Faults(sources.Arrange(name), folder));
        Assert.Contains("一二三[四 ]五", File.ReadAllText(Path.Combine(folder, SongBuilder.LyricFile)));

        var score = Path.Combine(folder, SongBuilder.ScoreFile);
        var written = File.GetLastWriteTimeUtc(score);
        builder.Build(name);
        // An unchanged time of writing shows that the second build took the finished file instead
        // of making it again.
        Assert.Equal(written, File.GetLastWriteTimeUtc(score));

        File.WriteAllText(tune, Abc.Replace('八', '九'));
        Assert.Contains("九", File.ReadAllText(Path.Combine(builder.Build(name), SongBuilder.LyricFile)));
        // New words don't change the sound, so both builds share one track. This is counted before
        // the slower song is built, which has a track of its own.
        Assert.Single(Directory.GetDirectories(Path.Combine(root.FullName, "cache/tracks")));

        var slower = builder.Build(SongName.Parse("guitar_test_notes_speed80"));
        File.Copy(Path.Combine(slower, SongBuilder.TrackFile), Path.Combine(folder, SongBuilder.TrackFile), overwrite: true);
        // At 80 % of the speed the 16 beats come at 96 a minute and last 10 s, so the swapped
        // track no longer fits the score of 8 s.
        Assert.Contains("the track lasts 10.0000 s, the score 8.0000 s", CheckCommand.Faults(sources.Arrange(name), folder));
    }

    [Fact]
    public void The_cache_makes_a_result_once_and_forgets_a_failed_attempt()
    {
        var cache = new BuildCache(root.FullName);
        Assert.Throws<ContentException>(() => cache.Folder("kind", ["input"], folder =>
        {
            File.WriteAllText(Path.Combine(folder, "half"), "");
            throw new ContentException("failed");
        }));
        // What a failed attempt had written is gone, so a later call can't take half a result for
        // a whole one.
        Assert.Empty(Directory.GetDirectories(Path.Combine(root.FullName, "kind")));

        var made = 0;
        // Four threads ask for the same key at once, and only one may run the maker while the
        // others get its folder. An empty folder is a valid result.
        Parallel.For(0, 4, _ => Assert.Empty(Directory.GetFiles(cache.Folder("kind", [], _ => Interlocked.Increment(ref made)))));
        Assert.Equal(1, made);
        Assert.Empty(Directory.GetFiles(cache.Folder("kind", ["input"], _ => { })));
    }

    [Fact]
    public void What_no_build_has_used_for_a_month_goes_from_the_cache()
    {
        var cache = new BuildCache(root.FullName);
        string Make(string name) => cache.Folder("kind", [name], folder => File.WriteAllText(Path.Combine(folder, name), ""));
        var song = Make("song");
        var forgotten = Make("forgotten");
        // The age is read from the folder's time of last writing, so setting it back by 31 days
        // stands for a month without use.
        foreach (var entry in new[] { song, forgotten })
            Directory.SetLastWriteTimeUtc(entry, DateTime.UtcNow.AddDays(-31));

        // Asking again finds the entry and renews its time. This has to come before the sweep,
        // which otherwise would remove both.
        Make("song");
        cache.Sweep();

        Assert.True(Directory.Exists(song));
        Assert.False(Directory.Exists(forgotten));
    }

    [Fact]
    public void What_builds_put_in_place_outlasts_the_cache_also_where_a_link_into_it_lay()
    {
        var cached = Path.Combine(root.FullName, "cached");
        var place = Path.Combine(root.CreateSubdirectory("media").FullName, "track");
        File.WriteAllText(cached, "sound");
        File.CreateSymbolicLink(place, cached);

        Parallel.For(0, 16, _ => BuildCache.LinkFile(cached, place));
        File.Delete(cached);

        // The text can still be read after the cached file is gone, so the place no longer holds a
        // link to its path. The last check shows that sixteen simultaneous calls left no temporary
        // file beside it.
        Assert.Equal("sound", File.ReadAllText(place));
        Assert.Equal([place], Directory.GetFiles(Path.GetDirectoryName(place)!));
    }

    [Fact]
    public void A_full_scale_sine_in_one_channel_has_the_loudness_that_the_standard_names()
    {
        float[] sine = [.. Enumerable.Range(0, Synth.Rate * 2)
            .Select(frame => (float)Math.Sin(Math.Tau * 997 * frame / Synth.Rate))];
        // A sine of full scale has a mean square of one half, and 10 · log10(0.5) is -3.01. At 997
        // Hz the filter's gain and the constant of the loudness formula cancel out, so nothing
        // else is added.
        Assert.Equal(-3.01, Loudness.Of(sine), 0.02);
    }
}
