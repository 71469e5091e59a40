namespace Vesk.Songs;

/// <summary>
/// The words of all tunes as Taiwan and Hong Kong write them: a line or a show's title, a tab, and its traditional wording.
/// </summary>
public sealed class TraditionalLyrics(string table)
{
    public const string File = "content/songs/traditional.tsv";

    readonly Dictionary<string, string> lines = table.Split('\n', StringSplitOptions.TrimEntries)
        .Select(row => row.Split('\t')).Where(row => row.Length == 2).ToDictionary(row => row[0], row => row[1]);

    public Tune Reword(Tune tune) => tune with { Lyrics = [.. tune.Lyrics.Select(Reword)] };

    public string Reword(string line) => lines.TryGetValue(line, out var wording) && wording.Length == line.Length
        ? wording
        : throw new ContentException($"{File}: \"{line}\" needs a wording of the same length");

    Word[] Reword(Word[] words)
    {
        var wording = Reword(string.Concat(words.Select(word => word.Text)));
        var end = 0;
        return [.. words.Select(word => word with { Text = wording[end..(end += word.Text.Length)] })];
    }
}
