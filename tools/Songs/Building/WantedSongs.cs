using System.Text.Json;

namespace Vesk.Songs;

/// <summary>A song that a world asks for, where it first does, and how many others of that world come before it.</summary>
public sealed record WantedSong(string Name, string Place, int Rank);

/// <summary>Finds the songs that the worlds name.</summary>
public static class WantedSongs
{
    /// <summary>Each once, the earliest songs of all worlds first.</summary>
    public static List<WantedSong> In(Workspace workspace)
    {
        var files = Directory.GetFiles(Path.Combine(workspace.Content, "worlds"), "*.json", SearchOption.AllDirectories).Order();
        return
        [
            .. files.SelectMany(file => InFile(File.ReadAllBytes(file), Path.GetRelativePath(workspace.Root, file)))
                .OrderBy(song => song.Rank).DistinctBy(song => song.Name),
        ];
    }

    static List<WantedSong> InFile(byte[] json, string file)
    {
        var songs = new List<WantedSong>();
        var reader = new Utf8JsonReader(json,
            new JsonReaderOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        string? member = null;
        try
        {
            while (reader.Read())
            {
                if (reader.TokenType == JsonTokenType.PropertyName)
                    member = reader.GetString();
                else if (reader.TokenType == JsonTokenType.String && member is "song" or "songs"
                    && SongName.Resembles(reader.GetString()!))
                    songs.Add(new(reader.GetString()!,
                        $"{file}:{json.AsSpan(0, (int)reader.TokenStartIndex).Count((byte)'\n') + 1}", songs.Count));
            }
        }
        catch (JsonException error)
        {
            throw new ContentException($"{file}:{error.LineNumber + 1}: {error.Message}");
        }
        return songs;
    }
}
