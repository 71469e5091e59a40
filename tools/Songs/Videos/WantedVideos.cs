using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vesk.Songs;

/// <summary>A video that a world asks for, and how many others of that world come before it.</summary>
/// <param name="Song">The song of a show.</param>
public sealed record WantedVideo(string Clip, string Instrument, int Rank, SongName? Song = null)
{
    public string Name => $"{Clip}-{Instrument}";

    public string GuideName => $"{Clip}-guide-{Instrument}";
}

/// <summary>Finds the videos that the worlds name.</summary>
public static class WantedVideos
{
    static readonly string[] Instruments = ["guitar", "ukulele", "keyboard"];
    static readonly JsonDocumentOptions Lenient = new() { CommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true };

    /// <summary>Each once, the earliest videos of all worlds first.</summary>
    public static List<WantedVideo> In(Workspace workspace) =>
    [
        .. Instruments.Where(instrument => File.Exists(Path.Combine(workspace.Root, FileOf(instrument))))
            .SelectMany(instrument => In(JsonNode.Parse(workspace.Read(FileOf(instrument)), documentOptions: Lenient)!,
                instrument))
            .OrderBy(video => video.Rank).DistinctBy(video => video.Name),
    ];

    static string FileOf(string instrument) => $"content/worlds/{instrument}.json";

    static IEnumerable<WantedVideo> In(JsonNode world, string instrument)
    {
        var lessons = Clips(world).Concat(Values(world["teachingVideos"])).Distinct().ToList();
        var shows = (world["songBook"]?["shows"]?.AsArray() ?? []).Select(show => SongName.Parse((string)show!["song"]!));
        return
        [
            .. lessons.Select((clip, rank) => new WantedVideo(clip, instrument, rank)),

            // The tuner, the tours and the first song can show theirs from the first minute on.
            .. Values(world["videoModes"]).Concat(Values(world["teachingVideos"]).Take(1))
                .Select(clip => new WantedVideo(clip, instrument, 1)),
            .. shows.Select(song => new WantedVideo($"show-{song.Tune}", instrument, lessons.Count, song)),
        ];
    }

    static IEnumerable<string> Values(JsonNode? table) => (table?.AsObject() ?? []).Select(entry => (string)entry.Value!);

    static IEnumerable<string> Clips(JsonNode? node) => node switch
    {
        JsonObject entry => entry.SelectMany(member => member.Key == "video" ? [(string)member.Value!] : Clips(member.Value)),
        JsonArray list => list.SelectMany(Clips),
        _ => [],
    };
}
