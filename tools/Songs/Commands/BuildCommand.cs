/*
 * Turns the arguments into lists of jobs and runs them on all cores. Without arguments, Run builds
 * the packed files and then the lessons; "--lessons" leaves out the packed files, "--packed"
 * builds only them, "--first" adds the first lessons to them, and anything else is taken as names
 * of songs to build after them. Each list goes through Step, which shows the progress and turns
 * the number of failures into a status of 0 or 1. Choose and ForEach also serve CheckCommand.
 */
using System.Diagnostics;
using Vesk.Protocol;

namespace Vesk.Songs;

/// <summary>Builds the chord tables, the sounds, and the songs, exercises and videos that the worlds name.</summary>
public static class BuildCommand
{
    /// <summary>Songs and videos of each world that its first course needs.</summary>
    const int FirstSongs = 3;
    const int FirstVideos = 2;

    public static int Run(Workspace workspace, string[] arguments)
    {
        var orders = new MediaOrders(workspace.Media);
        var isWhole = arguments is [] or ["--lessons"];
        // Null for a partial build, in which case using has nothing to dispose of. Otherwise it is
        // held until Run returns, so beyond the sweep.
        using var taking = isWhole ? orders.BeginTaking() : null;
        var synth = new Synth();
        var status = arguments is ["--lessons"] ? 0 : BuildPacked(workspace, synth);
        // The |= keeps an earlier failure: the lessons are still built after a failed packed step,
        // but the status stays 1. The sweep below runs in that case too.
        status |= arguments switch
        {
            ["--packed"] => 0,
            ["--first"] => Step("first lessons", Lessons(workspace, synth)[true]),
            _ when isWhole => BuildLessons(workspace, synth, orders),
            _ => Step("songs", Choose(workspace, arguments).Select(song => JobFor(song, new SongBuilder(workspace, synth)))),
        };

        // Only now is all marked that the lessons need. The packed sounds are marked whenever they are packed anew.
        if (isWhole)
            workspace.Cache.Sweep();
        return status;
    }

    public static int Videos(Workspace workspace, string[] names)
    {
        var builder = new VideoBuilder(workspace, new Synth());
        return Step("videos", SheetCommand.Choose(workspace, names).Select(video => JobFor(video, builder)));
    }

    /// <summary>The songs named, or all that the worlds ask for.</summary>
    public static List<WantedSong> Choose(Workspace workspace, string[] names) => names.Length > 0
        ? [.. names.Select((name, rank) => new WantedSong(name, "command line", rank))]
        : WantedSongs.In(workspace);

    /// <summary>Works through the songs in their order on all cores; prints what fails and returns how many did.</summary>
    public static int ForEach(List<WantedSong> songs, Action<SongName> work) =>
        new JobQueue(songs.Select(song => JobFor(song, (name, _) => work(name)))).Run(Environment.ProcessorCount);

    static int BuildLessons(Workspace workspace, Synth synth, MediaOrders orders)
    {
        // The jobs of the first lessons stand ahead of the rest in one list. This is the only step
        // that hands the orders to its queue.
        var byFirst = Lessons(workspace, synth);
        return Step("lessons", [.. byFirst[true], .. byFirst[false]], orders);
    }

    /// <summary>All that the server hands out, by whether a first course needs it.</summary>
    static ILookup<bool, Job> Lessons(Workspace workspace, Synth synth)
    {
        var songs = new SongBuilder(workspace, synth);
        var videos = new VideoBuilder(workspace, synth);
        (bool IsFirst, Job Job)[] jobs =
        [
            .. WantedVideos.In(workspace).Select(video => (video.Rank < FirstVideos, JobFor(video, videos))),
            .. WantedSongs.In(workspace).Select(song => (song.Rank < FirstSongs, JobFor(song, songs))),
            .. new ExerciseBuilder(workspace, synth).TrackJobs().Select((job, rank) => (rank < FirstSongs, job)),
        ];
        // A lookup keeps the order within each group and gives an empty sequence for a missing
        // key, so callers can take [true] and [false] unchecked. The exercises are ranked here by
        // their place in the whole list, not by world.
        return jobs.ToLookup(each => each.IsFirst, each => each.Job);
    }

    static Job JobFor(WantedVideo video, VideoBuilder builder) =>
        new(progress => builder.Build(video, progress), builder.NamesOf(video));

    static Job JobFor(WantedSong song, SongBuilder builder) => JobFor(song, (name, progress) => builder.Build(name, progress));

    /// <summary>
    /// The name is parsed inside the job, so a malformed one fails that job and not the making of
    /// the list. A ContentException is thrown anew with the place and the song in front, as the
    /// builder's message need not tell which song it was; other exceptions pass unchanged.
    /// </summary>
    static Job JobFor(WantedSong song, Action<SongName, Action<double>> work) => new(progress =>
    {
        try
        {
            work(SongName.Parse(song.Name), progress);
        }
        catch (ContentException error)
        {
            throw new ContentException($"{song.Place}: {song.Name}: {error.Message}");
        }
    }, song.Name);

    /// <summary>What is packed with the app.</summary>
    static int BuildPacked(Workspace workspace, Synth synth)
    {
        // Written before the queue starts, so an exception here ends the command instead of
        // counting as a failed job. The lesson check, by contrast, is a job among the others, and
        // all its faults together make one failure.
        WriteChordTables(workspace);
        var jobs = new ExerciseBuilder(workspace, synth).ClipJobs()
            .Concat(new SoundBuilder(workspace, synth).Jobs())
            .Concat(new GripPictures(workspace).Jobs())
            .Concat(new LessonCards(workspace, synth).Jobs())
            .Prepend(() => CheckLessons(workspace));
        return Step("sounds", jobs.Select(work => new Job(_ => work())));
    }

    /// <returns>The program's status.</returns>
    static int Step(string kind, IEnumerable<Job> jobs, MediaOrders? orders = null)
    {
        var watch = Stopwatch.StartNew();
        // The sequence is lazy and is needed for both the count and the run; without the list its
        // jobs would be made twice.
        var all = jobs.ToList();
        int failures;
        // The bar is disposed of before the summary is printed, so that the two don't mix on the
        // console.
        using (var bar = new ProgressBar(kind, all.Count))
            failures = new JobQueue(all.Select(job => Counted(job, bar)), orders).Run(Environment.ProcessorCount);
        Console.WriteLine($"{kind}: {all.Count - failures} of {all.Count} ready in {watch.Elapsed.TotalSeconds:0.0} s");
        return failures == 0 ? 0 : 1;
    }

    /// <summary>
    /// Copies the job with its Work wrapped and the rest kept. The bar advances only after Work
    /// returns, so a job that throws doesn't move it.
    /// </summary>
    static Job Counted(Job job, ProgressBar bar) => job with
    {
        Work = onProgress =>
        {
            job.Work(onProgress);
            bar.Advance();
        },
    };

    static void CheckLessons(Workspace workspace)
    {
        // Joins all faults into one exception, so that a single run shows them all.
        if (LessonCheck.Faults(workspace).ToList() is [_, ..] faults)
            throw new ContentException(string.Join('\n', faults));
    }

    static void WriteChordTables(Workspace workspace)
    {
        foreach (var instrument in StringInstrument.All)
        {
            var tables = new ChordTables(new SongSources(workspace).Chords(instrument));
            // Ends in a letter and not in a folder, as the file names below are glued to it: a
            // name that starts with g gives GChordNameReplace.json. Two instruments with the same
            // first letter would overwrite each other's files.
            var config = $"content/base/data/config.archive/{char.ToUpperInvariant(instrument.Name[0])}";
            Write($"chords/{instrument.Name}.json", tables.Rules);
            Write($"{config}ChordNameReplace.json", ChordTables.Replacements);
            Write($"{config}ChordName_StringFret.json", tables.NamesByShape);
            Write($"content/{instrument.Name}/chordtrainerpanel/example.archive/ChordsTemp.json", tables.TrainerShapes);
        }

        void Write(string file, object table) => Json.Write(Path.Combine(workspace.Media, file), table);
    }
}
