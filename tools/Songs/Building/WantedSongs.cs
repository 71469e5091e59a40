using Vesk.Server;

namespace Vesk.Songs;

/// <summary>A song that a world asks for, where it first does, and how many others of that world come before it.</summary>
public sealed record WantedSong(string Name, string Place, int Rank);

/// <summary>Finds the songs that the worlds name.</summary>
public static class WantedSongs
{
    /// <summary>Each once, the earliest songs of all worlds first.</summary>
    public static List<WantedSong> In(Workspace workspace) =>
        [.. workspace.ReadWorlds().All.SelectMany(In).OrderBy(song => song.Rank).DistinctBy(song => song.Name)];

    // A world's file has each practice course beside its study course, which is the order in which a learner meets them.
    static IEnumerable<WantedSong> In(World world) => world.Lessons
        .SelectMany(lesson => lesson switch { SongLesson song => [song.Song], GameLesson game => game.Items, _ => [] })
        .OrderBy(song => song.Place.Line)
        .Select((song, rank) => new WantedSong(song.Name, $"{song.Place.File}:{song.Place.Line}", rank));
}
