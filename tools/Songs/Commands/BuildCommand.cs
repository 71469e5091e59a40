using System.Collections.Concurrent;
using System.Diagnostics;

namespace Vesk.Songs;

/// <summary>Builds the chord tables, the sounds, and the songs, exercises and videos that the worlds name.</summary>
public static class BuildCommand
{
    /// <summary>As many songs and videos of each world as its first course needs.</summary>
    const int FirstSongs = 3;
    const int FirstVideos = 2;

    public static int Run(Workspace workspace, string[] arguments)
    {
        WriteChordTables(workspace);
        var songs = arguments is ["--first"]
            ? WantedSongs.In(workspace).FindAll(song => song.Rank < FirstSongs)
            : Choose(workspace, arguments);
        var synth = new Synth();
        var builder = new SongBuilder(workspace, synth);
        var failures = Step("sounds", new SoundBuilder(workspace, synth).Jobs())
            + Step("grips", new GripPictures(workspace).Jobs())
            + Step("songs", Jobs(songs, name => builder.Build(name)));
        if (arguments is [] or ["--first"])
        {
            var exercises = new ExerciseBuilder(workspace, synth);
            var tracks = exercises.TrackJobs().Take(arguments is [] ? int.MaxValue : FirstSongs);
            failures += Step("exercises", [.. tracks, .. exercises.ClipJobs()]);
            var videos = WantedVideos.In(workspace).FindAll(video => arguments is [] || video.Rank < FirstVideos);
            failures += BuildVideos(new VideoBuilder(workspace, synth), videos);
        }
        return failures == 0 ? 0 : 1;
    }

    public static int Videos(Workspace workspace, string[] names) =>
        BuildVideos(new VideoBuilder(workspace, new Synth()), SheetCommand.Choose(workspace, names)) == 0 ? 0 : 1;

    /// <summary>The songs named, or all that the worlds ask for.</summary>
    public static List<WantedSong> Choose(Workspace workspace, string[] names) => names.Length > 0
        ? [.. names.Select((name, rank) => new WantedSong(name, "command line", rank))]
        : WantedSongs.In(workspace);

    /// <summary>Works through the songs in their order on all cores; prints what fails and returns how many did.</summary>
    public static int ForEach(List<WantedSong> songs, Action<SongName> work) => RunAll(Jobs(songs, work));

    static List<Action> Jobs(List<WantedSong> songs, Action<SongName> work) => songs.ConvertAll(song => (Action)(() =>
    {
        try
        {
            work(SongName.Parse(song.Name));
        }
        catch (ContentException error)
        {
            throw new ContentException($"{song.Place}: {song.Name}: {error.Message}");
        }
    }));

    static int BuildVideos(VideoBuilder builder, List<WantedVideo> videos) =>
        Step("videos", videos.ConvertAll(video => (Action)(() => builder.Build(video))));

    static int Step(string kind, List<Action> jobs)
    {
        var watch = Stopwatch.StartNew();
        var failures = RunAll(jobs);
        Console.WriteLine($"{kind}: {jobs.Count - failures} of {jobs.Count} ready in {watch.Elapsed.TotalSeconds:0.0} s");
        return failures;
    }

    static int RunAll(List<Action> jobs)
    {
        var failures = 0;
        var inOrder = Partitioner.Create(jobs, EnumerablePartitionerOptions.NoBuffering);
        Parallel.ForEach(inOrder, new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount }, job =>
        {
            try
            {
                job();
            }
            catch (ContentException error)
            {
                Interlocked.Increment(ref failures);
                Console.Error.WriteLine(error.Message);
            }
        });
        return failures;
    }

    static void WriteChordTables(Workspace workspace)
    {
        foreach (var instrument in StringInstrument.All)
        {
            var tables = new ChordTables(new SongSources(workspace).Chords(instrument));
            var config = $"content/base/data/config.archive/{char.ToUpperInvariant(instrument.Name[0])}";
            Write($"chords/{instrument.Name}.json", tables.Rules);
            Write($"{config}ChordNameReplace.json", ChordTables.Replacements);
            Write($"{config}ChordName_StringFret.json", tables.NamesByShape);
            Write($"content/{instrument.Name}/chordtrainerpanel/example.archive/ChordsTemp.json", tables.TrainerShapes);
        }

        void Write(string file, object table) => Json.Write(Path.Combine(workspace.Media, file), table);
    }
}
