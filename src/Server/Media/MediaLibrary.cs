using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vesk.Server;

/// <summary>
/// The files that the content build renders, by their path below its folder. They may come and change at any time.
/// </summary>
sealed class MediaLibrary(string folder)
{
    const int HashDigits = 32;

    static readonly string[] LessonFolders = ["songs", "exercises"];

    readonly ConcurrentDictionary<string, string> namesById = new();
    readonly ConcurrentDictionary<string, (DateTime Written, long Length, string Hash)> hashes = new();
    readonly MediaOrders orders = new(folder);

    public string PathOf(string name) => Path.Combine(folder, name);

    public bool Has(string name) => File.Exists(PathOf(name));

    public JsonNode? ReadJson(string name) => Has(name) ? JsonNode.Parse(File.ReadAllBytes(PathOf(name))) : null;

    public JsonNode RequireJson(string name) => ReadJson(name) ?? throw Missing(name);

    /// <summary>
    /// While the content build is at work, has it make a missing file next, and refuses the request until then.
    /// </summary>
    public void Order(string order, string name)
    {
        if (!Has(name) && orders.AreTaken && !orders.IsGivenUp(order))
        {
            orders.Place(order);
            throw new Refusal(ErrorCodes.BeingMade, $"{name} is being made.")
            {
                Payload = new MediaProgress(orders.ProgressOf(order), orders.LacksRoom(order)),
            };
        }
    }

    /// <summary>The name of a video's file, which is ordered if it is still missing.</summary>
    public string Require(Video video)
    {
        var name = $"{OwnNameOf(video)}.mp4";
        if (Find(video) is null)
            Order(OwnNameOf(video), $"videos/{name}");
        return Find(video) ?? throw Missing(name);
    }

    public string? Find(Video video)
    {
        var name = $"{NameOf(video)}.mp4";
        return Has($"videos/{name}") ? name : null;
    }

    public MediaFile? Find(string name)
    {
        if (!Has(name))
            return null;

        var file = new FileInfo(PathOf(name));
        if (!hashes.TryGetValue(name, out var known) || (known.Written, known.Length) != (file.LastWriteTimeUtc, file.Length))
        {
            using var content = file.OpenRead();
            var hash = Convert.ToHexStringLower(SHA256.HashData(content))[..HashDigits];
            known = hashes[name] = (file.LastWriteTimeUtc, file.Length, hash);
        }

        return new MediaFile(Register(name), name, known.Hash);
    }

    /// <summary>The files of a song by their own names. Its description is written last, so they are all there.</summary>
    public Dictionary<string, MediaFile> SongFiles(Song song)
    {
        var description = PathIn("song.json");
        Order(song.Name, description);
        return RequireJson(description)["files"]!.AsObject().ToDictionary(file => file.Key, file => Require(PathIn(file.Key)));

        string PathIn(string file) => $"songs/{song.Name}/{file}";
    }

    public MediaFile Require(string name) => Find(name) ?? throw Missing(name);

    public byte[]? ReadLessonFile(string id)
    {
        // The app may have learnt the id before this server started.
        if (!namesById.ContainsKey(id))
            RegisterLessonFiles();

        return namesById.TryGetValue(id, out var name) && Has(name) ? File.ReadAllBytes(PathOf(name)) : null;
    }

    /// <summary>The name of a video's file, without folder and extension: the instrument's own version if there is one.</summary>
    public string NameOf(Video video)
    {
        var own = OwnNameOf(video);
        return Has($"videos/{own}.mp4") ? own : video.Clip;
    }

    public int SecondsOf(Video video) =>
        Fact(video, "seconds") is { } seconds ? (int)Math.Round(seconds) : video.PlannedSeconds;

    /// <summary>The second at which a video shows best what it is about.</summary>
    public double? StillOf(Video video) => Fact(video, "still");

    static Refusal Missing(string name) => new(ErrorCodes.ServerFault, $"The content build has not made {name}; 'Vesk.Songs build' does.");

    double? Fact(Video video, string name) =>
        ReadJson($"videos/{NameOf(video)}.json") is JsonObject facts ? facts[name]?.Deserialize<double>() : null;

    static string OwnNameOf(Video video) => $"{video.Clip}-{video.Instrument.ToLowerInvariant()}";

    string Register(string name)
    {
        var id = Ids.Of(name);
        namesById[id] = name;
        return id;
    }

    void RegisterLessonFiles()
    {
        var files = LessonFolders.Select(PathOf).Where(Directory.Exists)
            .SelectMany(each => Directory.EnumerateFiles(each, "*", SearchOption.AllDirectories));
        foreach (var path in files)
            Register(Path.GetRelativePath(folder, path).Replace('\\', '/'));
    }
}

/// <summary>A rendered file. The app keeps its copy for as long as the hash stays.</summary>
sealed record MediaFile(string Id, string Name, string Hash);
