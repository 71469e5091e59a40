using Vesk.Server;

namespace Vesk.Songs;

/// <summary>A video that a world asks for, and how many others of that world come before it.</summary>
/// <param name="Show">Whose film it is.</param>
public sealed record WantedVideo(string Clip, string Instrument, int Rank, Show? Show = null)
{
    public string Name => $"{Clip}-{Instrument}";

    public string PartName(string part) => $"{new Video(Instrument, Clip, 0).Part(part).Clip}-{Instrument}";
}

/// <summary>Finds the videos that the worlds name.</summary>
public static class WantedVideos
{
    /// <summary>Each once, the earliest videos of all worlds first.</summary>
    public static List<WantedVideo> In(Workspace workspace) =>
        [.. workspace.ReadWorlds().All.SelectMany(In).OrderBy(video => video.Rank).DistinctBy(video => video.Name)];

    static IEnumerable<WantedVideo> In(World world)
    {
        var teaching = world.Lessons.OfType<SongLesson>().Select(song => song.TeachingVideo).OfType<Video>().ToList();
        var lessons = world.Lessons.SelectMany(Of).Concat(teaching).Distinct().ToList();
        return
        [
            .. lessons.Select((video, rank) => Wanted(video, rank)),

            // The tuner, the tours and the first song can show theirs from the first minute on.
            .. world.VideoModes.Values.Concat(teaching.Take(1)).Select(video => Wanted(video, 1)),
            .. world.SongBook.Shows.Select(show => Wanted(show.Video, lessons.Count, show)),
        ];
    }

    /// <summary>The clips that a lesson shows, whole.</summary>
    public static IEnumerable<Video> Of(Lesson lesson) => lesson switch
    {
        VideoLesson own => [own.Video],
        SongLesson song => song.Guides.Select(guide => guide.Whole),
        _ => [],
    };

    static WantedVideo Wanted(Video video, int rank, Show? show = null) =>
        new(video.Clip, video.Instrument.ToLowerInvariant(), rank, show);
}
