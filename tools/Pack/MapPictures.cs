using System.Numerics;
using System.Text.Json;
using Vesk.Server;

namespace Vesk.Pack;

/// <summary>Draws a room for each course of the practice maps and a stage for each album of the play maps.</summary>
sealed class MapPictures(Workshop shop, string folder, Action<string, ArchiveDraft> put)
{
    /// <summary>Where the mark for something new hangs on a room, from the middle of its upper edge.</summary>
    static readonly Vector2 RibbonPlace = new(334, -128);

    // One more than fit beside each other, so that none stands beside or below its own colour.
    static readonly string[] Roofs = ["#F3A03C", "#2F4A96", "#C93B3B", "#118844", "#7C57C9"];
    static readonly string[] Frames = ["#2F7BD9", "#F07A28", "#7A4FD0", "#2AA79B", "#2F9A63", "#D94A43"];

    public void Run(Worlds worlds)
    {
        foreach (var grade in worlds.Grades)
        {
            if (grade.PracticeMap is { } map)
                Put($"{grade.Instrument}/practicemappanel/{grade.Degree}/data", "practicedata", map, Room);
        }
        foreach (var world in worlds.All)
        {
            if (world.PlayMap is { } map)
                Put($"{world.Instrument}/playmappanel/imgs", "playdata", map, Stage);
        }
        shop.Problems.Try(() =>
        {
            var others = new ArchiveDraft();
            Add(others, "defaultPractice", Room("default", 0));
            Add(others, "defaultPlay1", Stage("cover-4", 0));
            put("base/defaultimgs", others);
        });
    }

    static void Add(ArchiveDraft archive, string name, Picture picture) =>
        archive.Add(name, AssetKind.Picture, picture.Key, () => picture.Pack().Encode());

    /// <summary>The app looks a picture up by the course's name, as the server says it in the region's words.</summary>
    void Put(string archive, string dataName, Map map, Func<string, int, Picture> draw) => shop.Problems.Try(() =>
    {
        var draft = new ArchiveDraft();
        var sizes = new SortedDictionary<string, Vector2>(StringComparer.Ordinal);
        foreach (var course in map.Courses.Where(course => course.Picture != ""))
        {
            var picture = draw(course.Picture, course.Order);
            foreach (var name in course.Name.Wordings)
            {
                if (!sizes.TryAdd(name, picture.Size))
                    throw new ContentException(course.Place, $"{map.Name} has two courses called {name}");
                Add(draft, name, picture);
            }
        }
        draft.Add(dataName, AssetKind.Text, JsonFiles.Write(writer =>
        {
            writer.WriteStartObject();
            WriteTable(writer, "sizes", sizes, "width", "height");
            if (dataName == "practicedata")
                WriteTable(writer, "positions", sizes.Keys.Select(name => KeyValuePair.Create(name, RibbonPlace)), "x", "y");
            writer.WriteEndObject();
        }));
        put(ArchiveManifest.Normalise(archive), draft);
    });

    static void WriteTable(
        Utf8JsonWriter writer, string table, IEnumerable<KeyValuePair<string, Vector2>> rows, string first, string second)
    {
        writer.WriteStartObject(table);
        foreach (var (name, value) in rows)
        {
            writer.WriteStartObject(name);
            writer.WriteNumber(first, value.X);
            writer.WriteNumber(second, value.Y);
            writer.WriteEndObject();
        }
        writer.WriteEndObject();
    }

    Picture Room(string picture, int order) => Draw("practice-room", picture, "roof", Roofs[order % Roofs.Length]);

    Picture Stage(string picture, int order) => Draw("album-stage", picture, "frame", Frames[order % Frames.Length]);

    Picture Draw(string drawing, string picture, string part, string color) => shop.Pictures.Fill(
        Path.Combine(folder, $"{drawing}.svg"), new Dictionary<string, string> { ["picture"] = picture, [part] = color });
}
