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
    readonly Shape shape;

    Entry(Source source, JsonElement element, Shape shape)
    {
        this.source = source;
        this.element = element;
        this.shape = shape;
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
        ? element.EnumerateObject().Select(member => (member.Name, new Entry(source, member.Value, shape.Row)))
        : [];

    /// <summary>Null when the member is missing.</summary>
    public Entry? this[string name] => Find(name, shape.Field(name));

    /// <summary>Null when the file cannot be read.</summary>
    public static Entry? Open(string path, Reading reading)
    {
        try
        {
            var bytes = File.ReadAllBytes(path);
            return new Entry(new Source(path, bytes, reading), JsonDocument.Parse(bytes).RootElement, reading.Shape);
        }
        catch (Exception error) when (error is JsonException or IOException)
        {
            reading.Problems.Add(new Problem(path, (int)((error as JsonException)?.LineNumber ?? 0) + 1, error.Message));
            return null;
        }
    }

    /// <summary>One of many things that have names of their own, and needn't be used.</summary>
    public Entry? Row(string name) => Find(name, shape.Row);

    /// <summary>
    /// An id under which learners' progress is stored. It is made of a name; what was renamed names the old one as "formerly".
    /// </summary>
    public string Id(string kind, string name)
    {
        var lasting = this["formerly"]?.Text() ?? name;
        source.Reading.ProgressNames.Add($"{kind}\t{lasting}");
        return Ids.Of($"{kind}/{lasting}");
    }

    /// <summary>The fields that no reader asks for. It has to be called after all files have been read.</summary>
    public IEnumerable<UnknownField> UnknownFields() => element.ValueKind switch
    {
        JsonValueKind.Array => element.EnumerateArray().SelectMany(item => new Entry(source, item, shape).UnknownFields()),
        JsonValueKind.Object when shape.IsRead => element.EnumerateObject().SelectMany(member =>
            shape.Find(member.Name) is { } known
                ? new Entry(source, member.Value, known).UnknownFields()
                : [new UnknownField(new Entry(source, member.Value, shape).Place, member.Name, shape.Fields)]),
        _ => [],
    };

    public void Report(string message) => source.Reading.Problems.Add(Place.Problem(message));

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
        var traditional = source.Reading.Wording.Traditional(text);
        if (traditional is null)
            Report($"\"{text}\" has no line in {Wording.FileName}");

        return new Phrase(text, traditional ?? text);
    }

    public Phrase Phrase(string name) => Required(name)?.Phrase() ?? Vesk.Server.Phrase.Empty;

    public float Number() => Is(JsonValueKind.Number, "a number") ? element.GetSingle() : 0;

    public bool Flag(string name) => this[name]?.element.ValueKind == JsonValueKind.True;

    public int Integer(string name) => (int)(Required(name)?.Number() ?? 0);

    public List<Entry> List(string name) => Required(name) is { } list && list.Is(JsonValueKind.Array, "a list")
        ? [.. list.element.EnumerateArray().Select(item => new Entry(source, item, list.shape))]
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

    Entry? Find(string name, Shape found) =>
        element.ValueKind == JsonValueKind.Object && element.TryGetProperty(name, out var value)
            ? new Entry(source, value, found)
            : null;

    bool Is(JsonValueKind kind, string description)
    {
        if (element.ValueKind != kind)
            Report($"{description} is expected here");

        return element.ValueKind == kind;
    }

    sealed record Source(string Path, byte[] Bytes, Reading Reading);
}
