/*
 * Loads the rows of the .tsv files in one folder into a table keyed by id and sorted ordinally.
 * The constructor hands each line to AddRow, which checks it and keeps its texts in the order of
 * Regions. That shared order is how Wordings and LanguageFiles pair a text with its region again,
 * by column index.
 */
using System.Text.RegularExpressions;

namespace Vesk.Pack;

/// <summary>The texts of all languages by id, read from tab-separated tables.</summary>
sealed partial class TextTable
{
    static readonly string[] Regions = ["CN", "TW", "HK"];

    readonly SortedDictionary<string, (string[] Texts, Place Place)> rows = new(StringComparer.Ordinal);

    public TextTable(string folder, Problems problems)
    {
        if (!Directory.Exists(folder))
            return;
        // The sorted order decides which of two files keeps a repeated id: the first one read.
        foreach (var file in Directory.GetFiles(folder, "*.tsv").Order(StringComparer.Ordinal))
        {
            foreach (var (index, line) in File.ReadLines(file).Index())
            {
                // Index counts from zero and lines from one, hence the + 1.
                if (line.Length > 0 && !line.StartsWith("id\t", StringComparison.Ordinal))
                    problems.Try(() => AddRow(line.Split('\t'), new Place(file, index + 1)));
            }
        }
    }

    public static bool IsId(string text) => text.Length == 6 && text.All(char.IsAsciiDigit);

    public void Require(string id, Place place)
    {
        if (!rows.ContainsKey(id))
            throw ContentException.Unknown(place, "text id", id, rows.Keys);
    }

    public IEnumerable<(string Region, string Text)> Wordings(string id, Place place)
    {
        Require(id, place);
        return Regions.Zip(rows[id].Texts);
    }

    public IEnumerable<(string Name, byte[] Json)> LanguageFiles() => Regions.Select((region, column) =>
        ($"Language_{region}", JsonFiles.Write(writer =>
        {
            writer.WriteStartObject();
            foreach (var (id, row) in rows)
                writer.WriteString(id, row.Texts[column].Replace("\\n", "\n"));
            writer.WriteEndObject();
        })));

    void AddRow(string[] cells, Place place)
    {
        // With three regions a row needs at least four cells; further cells are ignored.
        if (!IsId(cells[0]) || cells.Length <= Regions.Length)
            throw new ContentException(place, "a row is an id of six digits and the texts for cn, tw and hk, divided by tabs");
        var texts = cells[1..(Regions.Length + 1)];
        if (texts.Any(text => text.Contains('{')) && texts.Select(GapsOf).Distinct().Count() > 1)
            throw new ContentException(place, $"the languages of {cells[0]} differ in their gaps");
        // The row is stored before the check for empty texts, so an id that lacks one language is
        // still known to Require.
        if (!rows.TryAdd(cells[0], (texts, place)))
            throw new ContentException(place, $"the id {cells[0]} is taken by {rows[cells[0]].Place}");
        var lacking = texts.IndexOf("");
        if (lacking >= 0)
            throw new ContentException(place, $"{cells[0]} has no text for {Regions[lacking].ToLowerInvariant()}");
    }

    /// <summary>
    /// "{1} of {0}" and "{0}: {1}" both give "{0{1", so languages may reorder or repeat gaps but
    /// not add or drop one.
    /// </summary>
    static string GapsOf(string text) => string.Concat(Gap().Matches(text).Select(gap => gap.Value).Distinct().Order());

    [GeneratedRegex(@"\{\d+")]
    private static partial Regex Gap();
}
