namespace Vesk.Songs;

/// <summary>
/// The words of all tunes as they are read, with a blank between phrases: a line or a show's title, a tab, and its wording in
/// Taiwan and Hong Kong.
/// </summary>
public sealed class Wordings(string table)
{
    public const string File = "content/songs/wordings.tsv";

    readonly Dictionary<string, (string Simplified, string Traditional)> lines = table
        .Split('\n', StringSplitOptions.TrimEntries).Select(row => row.Split('\t')).Where(row => row.Length == 2)
        .ToDictionary(row => row[0].Replace(" ", ""), row => (row[0], row[1]));

    public Tune Simplified(Tune tune) => Reword(tune, words => Find(words).Simplified);

    public Tune Traditional(Tune tune) => Reword(tune, Traditional);

    public string Traditional(string words) => Find(words).Traditional;

    static Tune Reword(Tune tune, Func<string, string> wordingOf) => tune with
    {
        Lyrics = [.. tune.Lyrics.Select(words => Reword(words, wordingOf(string.Concat(words.Select(word => word.Text)))))],
    };

    // The blank belongs to the word before it.
    static Word[] Reword(Word[] words, string wording)
    {
        var end = 0;
        return [.. words.Select(word =>
        {
            var start = end;
            end += word.Text.Length;
            end += wording.ElementAtOrDefault(end) == ' ' ? 1 : 0;
            return word with { Text = wording[start..end] };
        })];
    }

    (string Simplified, string Traditional) Find(string words) =>
        lines.TryGetValue(words, out var line) && line.Traditional.Length == line.Simplified.Length
            ? line
            : throw new ContentException($"{File}: \"{words}\" needs a wording of the same length");
}
