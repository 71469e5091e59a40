/*
 * Holds the design values that other steps look up by name: colours, type styles and slice insets.
 * The constructor reads them from tokens.json and slices.json; each file is read in its own Try,
 * so a mistake in one leaves the other usable. After that the tables don't change. Color and Style
 * throw with a suggestion for an unknown name, whereas SliceOf gives default insets for a sprite
 * without an entry.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Vesk.Pack;

/// <summary>The named colours and type styles, and the nine-slice insets of the kit.</summary>
sealed class Look
{
    const string MainColors = "color.";

    readonly Dictionary<string, string> colors = new()
    {
        ["white"] = "#FFFFFF", ["black"] = "#000000", ["clear"] = "#FFFFFF00",
    };

    readonly Dictionary<string, TypeStyle> styles = [];
    readonly Dictionary<string, Insets> slices = [];

    public sealed record TypeStyle(string Size, string Weight);

    public Look(string folder, Problems problems)
    {
        problems.Try(() => ReadTokens(Path.Combine(folder, "tokens.json")));
        problems.Try(() => ReadSlices(Path.Combine(folder, "slices.json")));
    }

    /// <summary>A colour as #RRGGBB or #RRGGBBAA.</summary>
    public string Color(string text, Place place)
    {
        var parts = text.Split('/', 2, StringSplitOptions.TrimEntries);
        var hex = IsHex(parts[0]) ? parts[0] : colors.GetValueOrDefault(parts[0])
            ?? throw ContentException.Unknown(place, "colour", parts[0], colors.Keys);
        if (parts.Length == 1)
            return hex;
        if (!float.TryParse(parts[1], CultureInfo.InvariantCulture, out var opacity) || opacity is < 0 or > 1)
            throw new ContentException(place, $"the opacity in '{text}' must lie between 0 and 1");
        // The opacity replaces an alpha that the colour already has. 'white/0.5' gives 0.5 * 255 =
        // 127.5, rounded to 128, and so '#FFFFFF80'; 'clear/1' gives '#FFFFFFFF'.
        return $"{hex[..7]}{(int)MathF.Round(opacity * 255):X2}";
    }

    public TypeStyle Style(string name, Place place) =>
        styles.GetValueOrDefault(name) ?? throw ContentException.Unknown(place, "type style", name, styles.Keys);

    public Insets SliceOf(string kitSprite) => slices.GetValueOrDefault(kitSprite);

    /// <summary>
    /// Six digits, or eight with alpha; the short form #RGB is taken for a name.
    /// </summary>
    static bool IsHex(string text) => text is ['#', ..] && text.Length is 7 or 9 && text[1..].All(char.IsAsciiHexDigit);

    void ReadTokens(string file)
    {
        var tokens = JsonFiles.Read(file);
        CollectColors(tokens, "");
        // A style is an array with the size first and the weight second.
        foreach (var (name, style) in tokens["type"]!.AsObject())
            styles[name] = new TypeStyle(style![0]!.ToString(), style[1]!.ToString());
    }

    /// <summary>
    /// Walks the whole tree and builds a dotted path on the way, which always ends in a dot.
    /// </summary>
    void CollectColors(JsonNode? node, string path)
    {
        switch (node)
        {
            case JsonObject group:
                foreach (var (key, member) in group)
                    CollectColors(member, $"{path}{key}.");
                break;
            case JsonArray list:
                for (var i = 0; i < list.Count; i++)
                    CollectColors(list[i], $"{path}{i}.");
                break;
            case JsonValue value when value.TryGetValue(out string? text) && IsHex(text):
                // The leading 'color.' and the last dot are cut off: the path 'color.blue.0.'
                // becomes 'blue.0'. Colours elsewhere keep their full path.
                colors[path[(path.StartsWith(MainColors, StringComparison.Ordinal) ? MainColors.Length : 0)..^1]] = text;
                break;
        }
    }

    void ReadSlices(string file)
    {
        foreach (var (name, slice) in JsonFiles.Read(file).AsObject())
        {
            slices[name] = new Insets(Side("left"), Side("top"), Side("right"), Side("bottom"));

            // Each of the four sides has to be there; a missing one is not taken as 0.
            float Side(string side) => (float)slice![side]!;
        }
    }
}
