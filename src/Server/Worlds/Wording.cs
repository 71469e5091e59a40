namespace Vesk.Server;

/// <summary>
/// The traditional wording of every text in the world files, which themselves are written in simplified characters. What the
/// server says by itself stands in its code, as a <see cref="Phrase"/> with both wordings.
/// </summary>
sealed class Wording
{
    public const string FileName = "traditional.tsv";

    readonly Dictionary<string, string> traditional = [];

    public Wording(string folder, List<Problem> problems)
    {
        var path = Path.Combine(folder, FileName);
        foreach (var (index, line) in (File.Exists(path) ? File.ReadLines(path) : []).Index())
        {
            if (line.Split('\t') is not [var simplified, { Length: > 0 } text] || !traditional.TryAdd(simplified, text))
                problems.Add(new Problem(path, index + 1, "a line holds a new text, a tab, and its traditional wording"));
        }
    }

    public string? Traditional(string simplified) =>
        traditional.GetValueOrDefault(simplified) ?? (simplified.Any(IsChinese) ? null : simplified);

    static bool IsChinese(char character) => character is >= '\u4E00' and <= '\u9FFF';
}

/// <summary>A text for the mainland, and for Taiwan and Hong Kong.</summary>
public sealed record Phrase(string Simplified, string Traditional)
{
    public static readonly Phrase Empty = new("", "");

    /// <summary>All that some region reads, each once.</summary>
    public IEnumerable<string> Wordings => new[] { "CN", "TW", "HK" }.Select(In).Distinct();

    public static Phrase Join(string separator, IReadOnlyList<Phrase> parts) => new(
        string.Join(separator, parts.Select(part => part.Simplified)),
        string.Join(separator, parts.Select(part => part.Traditional)));

    public string In(string region) => region switch
    {
        "TW" => Traditional,
        "HK" => HongKong.Wording(Traditional),
        _ => Simplified,
    };

    public Phrase WithRemark(Phrase remark) => new($"{Simplified}（{remark.Simplified}）", $"{Traditional}（{remark.Traditional}）");
}
