using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vesk.Songs;

/// <summary>What a song's folder says about its tune beside the notes.</summary>
/// <param name="Band">One of the styles of <see cref="BandStyle"/>.</param>
/// <param name="AllStrings">Written for the ukulele: its high fourth string plays too, and full chords are strummed.</param>
/// <param name="BrokenChords">Every note is taken from the shape of the chord in force.</param>
/// <param name="RingsOn">Notes ring to the end of their bar, so the hand holds all that a bar needs.</param>
/// <param name="Plectrum">On the guitar it is picked.</param>
/// <param name="Scale">It walks up and down the major scale of its key, whose name stands over each bar.</param>
public sealed record Arrangement(string Band, bool AllStrings = false, bool BrokenChords = false, bool RingsOn = false,
    bool Plectrum = false, bool Scale = false)
{
    static readonly JsonSerializerOptions Strict = new(JsonSerializerDefaults.Web)
    {
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        RespectRequiredConstructorParameters = true,
        RespectNullableAnnotations = true,
    };

    public static Arrangement Read(string json, string file)
    {
        try
        {
            var arrangement = JsonSerializer.Deserialize<Arrangement>(json, Strict);
            return arrangement != null && BandStyle.All.ContainsKey(arrangement.Band)
                ? arrangement
                : throw new ContentException($"{file}:1: \"band\" must be one of {string.Join(", ", BandStyle.All.Keys)}");
        }
        catch (JsonException error)
        {
            throw new ContentException($"{file}:{error.LineNumber + 1}: {error.Message}");
        }
    }
}
