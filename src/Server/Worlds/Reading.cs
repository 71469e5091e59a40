namespace Vesk.Server;

/// <summary>Reads the files of the worlds. The content build also asks it what they have beside what the server needs.</summary>
public sealed class Reading
{
    readonly List<Entry?> files = [];

    public Reading(string folder)
    {
        Folder = folder;
        Wording = new Wording(folder, Problems);
    }

    public string Folder { get; }

    /// <summary>Whether each file could be read.</summary>
    public bool IsWhole => !files.Contains(null);

    /// <summary>Kind and name, with a tab between them, of all whose ids learners' progress is stored under.</summary>
    public HashSet<string> ProgressNames { get; } = [];

    /// <summary>What no reader asks for.</summary>
    public IEnumerable<UnknownField> UnknownFields => files.OfType<Entry>().SelectMany(file => file.UnknownFields());

    internal Wording Wording { get; }

    internal List<Problem> Problems { get; } = [];

    internal Shape Shape { get; } = new();

    /// <summary>Null when the file cannot be read.</summary>
    internal Entry? Open(string name)
    {
        files.Add(Entry.Open(Path.Combine(Folder, $"{name.ToLowerInvariant()}.json"), this));
        return files[^1];
    }
}

/// <summary>A field of a world file, and those that are known where it stands.</summary>
public sealed record UnknownField(Place Place, string Name, IReadOnlyCollection<string> Known);

/// <summary>The fields that readers ask for in objects of one kind, whether a single one has them or not.</summary>
sealed class Shape
{
    readonly Dictionary<string, Shape> fields = [];
    Shape? row;

    public IReadOnlyCollection<string> Fields => fields.Keys;

    /// <summary>The shape of things with names of their own, such as the library's tunes.</summary>
    public Shape Row => row ??= new Shape();

    /// <summary>What no reader looks into is passed on as it is.</summary>
    public bool IsRead => fields.Count > 0 || row is not null;

    public Shape Field(string name) => fields.TryGetValue(name, out var known) ? known : fields[name] = new Shape();

    public Shape? Find(string name) => fields.GetValueOrDefault(name) ?? row;
}
