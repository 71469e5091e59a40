namespace Vesk.Songs;

/// <summary>Writes a tune's words as a karaoke script.</summary>
public static class LyricWriter
{
    public static string Write(Tune tune) => string.Concat(tune.Lyrics.Select(line => Line(tune, line)));

    /// <summary>A word lasts until the next begins, so that the fill of a line keeps time through its rests.</summary>
    static string Line(Tune tune, Word[] words)
    {
        var times = words.Select(word => word.Start).Append(words[^1].End)
            .Select(tick => (int)Math.Round(tune.SecondsAt(tick) * 1000)).ToArray();
        var durations = times.Zip(times.Skip(1), (start, end) => end - start);
        var text = words.All(word => word.Text.Length == 1)
            ? string.Concat(words.Select(word => word.Text))
            : string.Concat(words.Select(word => word.Text is [> '\u2E80'] ? word.Text : $"[{word.Text}]"));
        var quoted = text.Replace("'", "''");
        return $"karaoke.add('{Clock(times[0])}', '{Clock(times[^1])}', '{quoted}', '{string.Join(',', durations)}');\n";
    }

    static string Clock(int milliseconds) => TimeSpan.FromMilliseconds(milliseconds).ToString(@"mm\:ss\.fff");
}
