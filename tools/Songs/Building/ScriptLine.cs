using System.Globalization;

namespace Vesk.Songs;

/// <summary>A line of a sound's or a video's source: a verb, its words, and settings written name=value.</summary>
public sealed record ScriptLine(string Place, string Verb, string[] Words, IReadOnlyDictionary<string, string> Settings)
{
    /// <summary>
    /// All lines but the empty ones and those that begin with #. One that begins with a bar line continues the last.
    /// </summary>
    public static List<ScriptLine> Read(string text, string file)
    {
        var lines = new List<ScriptLine>();
        foreach (var (index, content) in text.Split('\n').Index().Where(line => line.Item.Trim() is not ("" or ['#', ..])))
        {
            var line = Parse(content, $"{file}:{index + 1}");
            if (line.Verb == "|" && lines.Count > 0)
                lines[^1] = lines[^1] with { Words = [.. lines[^1].Words, .. line.Words] };
            else
                lines.Add(line);
        }
        return lines;
    }

    public ContentException Error(string message) => new($"{Place}: {message}");

    public string Word(int index) => index < Words.Length ? Words[index] : throw Error($"\"{Verb}\" lacks a value");

    public double Number(string text) => double.TryParse(text, CultureInfo.InvariantCulture, out var number)
        ? number
        : throw Error($"\"{text}\" is not a number");

    public double Setting(string name, double fallback) => Settings.TryGetValue(name, out var text) ? Number(text) : fallback;

    public T Choice<T>(string text) where T : struct, Enum => Enum.TryParse<T>(text, ignoreCase: true, out var value)
        ? value
        : throw Error($"\"{text}\" is none of {string.Join(", ", Enum.GetNames<T>())}");

    public int Pitch(string name) => name switch
    {
        [>= 'A' and <= 'G', .. "" or "#" or "b", >= '0' and <= '8'] => Spelling.Pitch(name),
        _ => throw Error($"\"{name}\" is not a note"),
    };

    public Chord Chord(string name) => Songs.Chord.TryParse(name) ?? throw Error($"unknown chord \"{name}\"");

    static ScriptLine Parse(string text, string place)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        var settings = new Dictionary<string, string>();
        foreach (var pair in words.Skip(1).Where(word => word.Contains('=')).Select(word => word.Split('=', 2)))
            settings[pair[0]] = pair[1];
        string[] plain = [.. words.Skip(1).Where(word => !word.Contains('=') && word != "|")];

        // A caption has blanks of its own.
        return new ScriptLine(place, words[0], words[0] == "say" ? [string.Join(' ', plain)] : plain, settings);
    }
}
