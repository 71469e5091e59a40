using Vesk.Pack;

namespace Vesk.Journeys;

/// <summary>Which finger numbers the keys bear while a song is played.</summary>
public sealed class HandPositionTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    /// <param name="notes">Hand, key and finger.</param>
    [Theory]
    [InlineData("R60:1 R62:2 R64:3", "60:1 62:2 64:3 | 60:1 62:2 64:3 | 60:1 62:2 64:3")]
    // The thumb passes under the third finger.
    [InlineData("R60:1 R62:2 R64:3 R65:1 R67:2",
        "60:1 62:2 64:3 | 60:1 62:2 64:3 | 64:3 65:1 67:2 | 64:3 65:1 67:2 | 64:3 65:1 67:2")]
    // No little finger lies left of the ring finger, and no thumb right of a finger that it hasn't just passed.
    [InlineData("R64:3 R67:5 R69:4", "64:3 67:5 | 64:3 67:5 | 69:4")]
    [InlineData("R62:2 R67:3 R64:1", "62:2 67:3 | 64:1 67:3 | 64:1 67:3")]
    // The other hand changes nothing, and one that rests lies ready for its next note.
    [InlineData("R60:1 L48:5 L55:1 R67:1", "60:1 | 67:1 | 67:1 | 67:1")]
    [InlineData("R60:1 L48:5", "60:1 | 60:1")]
    [InlineData("L48:5", "")]
    public void Numbers_never_contradict_the_next_note(string notes, string right)
    {
        var chords = notes.Split(' ').Select(note =>
        {
            var parts = note[1..].Split(':');
            return $"{{ hand = {{ '{note[0]}' }}, midi = {{ {parts[0]} }}, finger = {{ {parts[1]} }} }}";
        });
        using var env = new LuaEnv(name =>
            File.ReadAllText(Path.Combine(PackOptions.OfCheckout().Content, "scripts", "keyboard", $"{name}.lua")));
        env.DoString($$"""
            local song = setmetatable({ chords = { {{string.Join(", ", chords)}} } }, require "KeyboardSong")
            local positions, texts = song:PositionsOf("R"), {}
            for index in ipairs(song.chords) do
              local keys = {}
              for midi, finger in pairs(positions[index] and positions[index].fingers or {}) do
                table.insert(keys, midi .. ":" .. finger)
              end
              table.sort(keys)
              texts[index] = table.concat(keys, " ")
            end
            result = table.concat(texts, " | ")
            """);
        Assert.Equal(right, env.Global["result"].ToString());
    }
}
