using System.Collections.Concurrent;
using System.Diagnostics;

namespace Vesk.Songs;

/// <summary>Builds the chord tables and the songs that the worlds name.</summary>
public static class BuildCommand
{
    /// <summary>As many songs of each world as its first course needs.</summary>
    const int FirstSongs = 3;

    public static int Run(Workspace workspace, string[] arguments)
    {
        var watch = Stopwatch.StartNew();
        WriteChordTables(workspace);
        var songs = arguments is ["--first"]
            ? WantedSongs.In(workspace).FindAll(song => song.Rank < FirstSongs)
            : Choose(workspace, arguments);
        var builder = new SongBuilder(workspace, new Synth());
        var failures = ForEach(songs, name => builder.Build(name));
        Console.WriteLine($"songs: {songs.Count - failures} of {songs.Count} ready in {watch.Elapsed.TotalSeconds:0.0} s");
        return failures == 0 ? 0 : 1;
    }

    /// <summary>The songs named, or all that the worlds ask for.</summary>
    public static List<WantedSong> Choose(Workspace workspace, string[] names) => names.Length > 0
        ? [.. names.Select((name, rank) => new WantedSong(name, "command line", rank))]
        : WantedSongs.In(workspace);

    /// <summary>Works through the songs in their order on all cores; prints what fails and returns how many did.</summary>
    public static int ForEach(List<WantedSong> songs, Action<SongName> work)
    {
        var failures = 0;
        var inOrder = Partitioner.Create(songs, EnumerablePartitionerOptions.NoBuffering);
        Parallel.ForEach(inOrder, new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount }, song =>
        {
            try
            {
                work(SongName.Parse(song.Name));
            }
            catch (ContentException error)
            {
                Interlocked.Increment(ref failures);
                Console.Error.WriteLine($"{song.Place}: {song.Name}: {error.Message}");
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
