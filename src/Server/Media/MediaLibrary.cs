using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vesk.Server;

/// <summary>
/// The files that the content build renders, by their path below its folder. They may come and change at any time.
/// </summary>
internal sealed class MediaLibrary(string folder)
{
    private const int HashDigits = 32;

    private static readonly string[] LessonFolders = ["songs", "exercises"];

    private readonly ConcurrentDictionary<string, string> namesById = new();
    private readonly ConcurrentDictionary<string, (DateTime Written, long Length, string Hash)> hashes = new();

    public string PathOf(string name) => Path.Combine(folder, name);

    public bool Has(string name) => File.Exists(PathOf(name));

    public JsonNode? ReadJson(string name) => Has(name) ? JsonNode.Parse(File.ReadAllBytes(PathOf(name))) : null;

    /// <exception cref="MediaPendingException">The file has not been made yet.</exception>
    public JsonNode RequireJson(string name) => ReadJson(name) ?? throw new MediaPendingException(name);

    public MediaFile? Find(string name)
    {
        var file = new FileInfo(PathOf(name));
        if (!file.Exists)
        {
            return null;
        }

        if (!hashes.TryGetValue(name, out var known) || (known.Written, known.Length) != (file.LastWriteTimeUtc, file.Length))
        {
            using var content = file.OpenRead();
            var hash = Convert.ToHexStringLower(SHA256.HashData(content))[..HashDigits];
            known = hashes[name] = (file.LastWriteTimeUtc, file.Length, hash);
        }

        return new MediaFile(Register(name), name, known.Hash);
    }

    /// <summary>The files of a song by their own names. Its description is written last, so they are all there.</summary>
    /// <exception cref="MediaPendingException">The song has not been made yet.</exception>
    public Dictionary<string, MediaFile> SongFiles(Song song) =>
        RequireJson($"songs/{song.Name}/song.json")["files"]!.AsObject().ToDictionary(
            file => file.Key,
            file => Find($"songs/{song.Name}/{file.Key}") ?? throw new MediaPendingException($"songs/{song.Name}/{file.Key}"));

    public byte[]? ReadLessonFile(string id)
    {
        // The app may have learnt the id before this server started.
        if (!namesById.ContainsKey(id))
        {
            RegisterLessonFiles();
        }

        return namesById.TryGetValue(id, out var name) && Has(name) ? File.ReadAllBytes(PathOf(name)) : null;
    }

    /// <summary>The name of a video's file, without folder and extension: the instrument's own version if there is one.</summary>
    public string NameOf(Video video) =>
        $"{video.Clip}-{video.Instrument.ToLowerInvariant()}" is var own && Has($"videos/{own}.mp4") ? own : video.Clip;

    public int SecondsOf(Video video) =>
        ReadJson($"videos/{NameOf(video)}.json") is JsonObject facts && facts["seconds"] is { } seconds
            ? (int)Math.Round(seconds.Deserialize<double>())
            : video.PlannedSeconds;

    private string Register(string name)
    {
        var id = Ids.Of(name);
        namesById[id] = name;
        return id;
    }

    private void RegisterLessonFiles()
    {
        var files = LessonFolders.Select(PathOf).Where(Directory.Exists)
            .SelectMany(each => Directory.EnumerateFiles(each, "*", SearchOption.AllDirectories));
        foreach (var path in files)
        {
            Register(Path.GetRelativePath(folder, path).Replace('\\', '/'));
        }
    }
}

/// <summary>A rendered file. The app keeps its copy for as long as the hash stays.</summary>
internal sealed record MediaFile(string Id, string Name, string Hash);

/// <summary>Says that a request needs a file which the content build has not made yet.</summary>
internal sealed class MediaPendingException(string name) : Exception($"The content build has not made {name} yet.");
