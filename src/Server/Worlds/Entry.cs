using System.Globalization;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Vesk.Server;

/// <summary>
/// A value in a world file that knows its line. What is missing or of a wrong type is reported and read as empty.
/// </summary>
sealed class Entry
{
    readonly Source source;
    readonly JsonElement element;

    Entry(Source source, JsonElement element)
    {
        this.source = source;
        this.element = element;
    }

    public Place Place
    {
        get
        {
            source.Bytes.AsSpan().Overlaps(JsonMarshal.GetRawUtf8Value(element), out var offset);
            return new Place(source.Path, source.Bytes.AsSpan(0, offset).Count((byte)'\n') + 1);
        }
    }

    public IEnumerable<(string Name, Entry Value)> Members => Is(JsonValueKind.Object, "an object")
        ? element.EnumerateObject().Select(member => (member.Name, new Entry(source, member.Value)))
        : [];

    /// <summary>Null when the member is missing.</summary>
    public Entry? this[string name] =>
        element.ValueKind == JsonValueKind.Object && element.TryGetProperty(name, out var value)
            ? new Entry(source, value)
            : null;

    /// <summary>Null when the file cannot be read.</summary>
    public static Entry? Open(string path, Wording wording, List<Problem> problems)
    {
        try
        {
            var bytes = File.ReadAllBytes(path);
            return new Entry(new Source(path, bytes, wording, problems), JsonDocument.Parse(bytes).RootElement);
        }
        catch (Exception error) when (error is JsonException or IOException)
        {
            problems.Add(new Problem(path, (int)((error as JsonException)?.LineNumber ?? 0) + 1, error.Message));
            return null;
        }
    }

    public void Report(string message) => source.Problems.Add(Place.Problem(message));

    public Entry? Required(string name)
    {
        var member = this[name];
        if (member is null)
            Report($"\"{name}\" is missing");

        return member;
    }

    public string Text() => Is(JsonValueKind.String, "a text") ? element.GetString()! : "";

    public string Text(string name) => Required(name)?.Text() ?? "";

    public DateOnly Date()
    {
        if (!DateOnly.TryParseExact(Text(), "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var date))
            Report("a date like 2026-12-31 is expected here");

        return date;
    }

    public string OneOf(params string[] choices)
    {
        var text = Text();
        if (!choices.Contains(text))
            Report($"\"{text}\" is none of {string.Join(", ", choices)}");

        return text;
    }

    public string OneOf(string name, string[] choices) => Required(name)?.OneOf(choices) ?? "";

    public Phrase Phrase()
    {
        var text = Text();
        var traditional = source.Wording.Traditional(text);
        if (traditional is null)
            Report($"\"{text}\" has no line in {Wording.FileName}");

        return new Phrase(text, traditional ?? text);
    }

    public Phrase Phrase(string name) => Required(name)?.Phrase() ?? Vesk.Server.Phrase.Empty;

    public float Number() => Is(JsonValueKind.Number, "a number") ? element.GetSingle() : 0;

    public bool Flag(string name) => this[name]?.element.ValueKind == JsonValueKind.True;

    public int Integer(string name) => (int)(Required(name)?.Number() ?? 0);

    public List<Entry> List(string name) => Required(name) is { } list && list.Is(JsonValueKind.Array, "a list")
        ? [.. list.element.EnumerateArray().Select(item => new Entry(source, item))]
        : [];

    public List<Entry> OptionalList(string name) => this[name] is null ? [] : List(name);

    /// <summary>A list whose items state their own position as "order".</summary>
    public List<Entry> OrderedList(string name)
    {
        var items = List(name);
        if (items.Index().FirstOrDefault(each => each.Item.Integer("order") != each.Index) is (var position, { } misplaced))
            misplaced.Report($"the order must be {position} here: orders run from 0 without gaps");

        return items;
    }

    bool Is(JsonValueKind kind, string description)
    {
        if (element.ValueKind != kind)
            Report($"{description} is expected here");

        return element.ValueKind == kind;
    }

    sealed record Source(string Path, byte[] Bytes, Wording Wording, List<Problem> Problems);
}
