namespace Vesk.App.Notation;

/// <summary>Which line of a lyric stands at a time, and how far its words have been sung.</summary>
public sealed class LyricTimeline
{
    readonly Line[] lines;

    /// <param name="widthOf">Measures the beginning of a line.</param>
    public LyricTimeline(IReadOnlyList<KSC.KscWord> script, Func<string, float> widthOf)
    {
        if (script.Count == 0)
            throw new FormatException("the lyrics have no line");
        var sorted = script.OrderBy(line => line.PerLineLyricStartTimer).ToArray();
        lines = [.. sorted.Select((line, index) => Lay(line, sorted.ElementAtOrDefault(index + 1), widthOf))];
    }

    public float Start => lines[0].Times[0];

    public IEnumerable<string> Texts => lines.Select(line => line.Text);

    /// <summary>Each word of a line with the second at which it begins.</summary>
    public static IEnumerable<(string Word, float Start)> Words(KSC.KscWord line) => line.PerLineLyrics.Select((word, index) =>
        (word.TrimEnd(), line.PerLineLyricStartTimer + line.PerLinePerLyricTime.Take(index).Sum() / 1000));

    public (string Text, float SweptWidth) At(float time)
    {
        var index = 0;
        while (index < lines.Length - 1 && time >= lines[index].Until)
            index++;
        return (lines[index].Text, SweptWidth(lines[index], time));
    }

    static float SweptWidth(Line line, float time)
    {
        var times = line.Times;
        var widths = line.Widths;
        var word = 0;
        while (word < times.Length && times[word] <= time)
            word++;
        if (word == 0 || word == times.Length)
            return word == 0 ? 0 : widths[^1];
        return float.Lerp(widths[word - 1], widths[word], (time - times[word - 1]) / (times[word] - times[word - 1]));
    }

    // The next line is shown halfway between the beginning of the last word and its own; that word is swept by then.
    static Line Lay(KSC.KscWord line, KSC.KscWord? next, Func<string, float> widthOf)
    {
        var count = Math.Min(line.PerLineLyrics.Length, line.PerLinePerLyricTime.Length);
        var times = new float[count + 1];
        var widths = new float[count + 1];
        times[0] = line.PerLineLyricStartTimer;
        for (var word = 1; word <= count; word++)
        {
            times[word] = times[word - 1] + line.PerLinePerLyricTime[word - 1] / 1000;
            widths[word] = widthOf(string.Concat(line.PerLineLyrics[..word]));
        }
        var until = next == null ? float.MaxValue : (times[Math.Max(count - 1, 0)] + next.PerLineLyricStartTimer) / 2;
        if (count > 0)
            times[count] = Math.Min(times[count], until);
        return new Line(string.Concat(line.PerLineLyrics), times, widths, until);
    }

    sealed record Line(string Text, float[] Times, float[] Widths, float Until);
}
