/*
 * Parses a karaoke script line by line into the fields of one object. Parse looks each line up in
 * a table of prefixes, and the entry found reads the value and stores it: header statements set a
 * field, while a lyric line becomes a KscWord under the next number, counted from 0. Lines that no
 * entry takes are skipped quietly or passed to the warn callback. InitKsc fills the shared
 * Instance, so a second call replaces the lyric lines of the first.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Vesk.App.Notation;

/// <summary>A karaoke script: lines of lyrics with the time of every word.</summary>
public sealed partial class KSC : Singleton<KSC>
{
    /// <summary>Stands in for an escaped apostrophe while quotes are looked for.</summary>
    const char Apostrophe = '\uE000';

    /// <summary>
    /// The prefix must match from the first character, spaces included: the entry for the video
    /// file expects no space after ":=", the one for the song name does.
    /// </summary>
    static readonly (string Prefix, Action<KSC, string> Read)[] Statements =
    [
        ("karaoke.songname := '", (ksc, line) => ksc.SongName = SplitStrInfo(line)),
        ("karaoke.internalnumber := ", (ksc, line) => ksc.InternalNumber = SplitIntInfo(line, ksc.InternalNumber)),
        ("karaoke.singer := '", (ksc, line) => ksc.Singer = SplitStrInfo(line)),
        ("karaoke.wordcount := ", (ksc, line) => ksc.WordCount = SplitIntInfo(line, ksc.WordCount)),
        ("karaoke.pinyin := '", (ksc, line) => ksc.Pinyin = SplitStrInfo(line)),
        ("karaoke.langclass := '", (ksc, line) => ksc.LangClass = SplitStrInfo(line)),
        ("karaoke.songclass := '", (ksc, line) => ksc.SongClass = SplitStrInfo(line)),
        ("karaoke.songstyle := '", (ksc, line) => ksc.SongStyle = SplitStrInfo(line)),
        ("karaoke.videofilename :='", (ksc, line) => ksc.VideoFileName = SplitStrInfo(line)),
        ("mcolor :=rgb(", (ksc, line) => ksc.Mcolor = SplitColorInfo(line)),
        ("wcolor :=rgb(", (ksc, line) => ksc.Wcolor = SplitColorInfo(line)),
        ("karaoke.tag('", (ksc, line) => ksc.listTags.Add(SplitTagInfo(line))),
        ("karaoke.add", (ksc, line) => ksc.Add[ksc.Add.Count] = ReadLyricLine(line)),
    ];

    public string? SongName;
    public int WordCount;
    public string? Pinyin;
    public string? LangClass;
    public string? SongClass;
    public string? Singer;
    public int InternalNumber;
    public string? SongStyle;
    public string? VideoFileName;
    public Color Mcolor;
    public Color Wcolor;
    public readonly List<string> listTags = [];
    public readonly Dictionary<int, KscWord> Add = [];

    /// <summary>The lines in order; whoever shows them copies them here from <see cref="Add"/>.</summary>
    public readonly List<KscWord> scaleKscWords = [];

    /// <summary>One line: start and end in seconds, its words, and the milliseconds of each.</summary>
    public sealed record KscWord(
        float PerLineLyricStartTimer, float PerLintLyricEndTimer, string[] PerLineLyrics, float[] PerLinePerLyricTime);

    /// <summary>Reads a lyric into the instance of the run.</summary>
    public static KSC InitKsc(string lyricContent) => Instance.Parse(lyricContent, Logger.Warn);

    /// <exception cref="FormatException">A line is malformed; the lines before it stay.</exception>
    public KSC Parse(string lyricContent, Action<string> warn)
    {
        Add.Clear();
        scaleKscWords.Clear();
        // Splitting at both characters turns a CRLF into an extra empty line, which SilentLine
        // accepts without a warning.
        foreach (var line in lyricContent.TrimStart('\uFEFF').Split('\r', '\n'))
        {
            // Find returns a default tuple when nothing matches, so a null Read is what marks an
            // unknown line.
            if (Array.Find(Statements, statement => line.StartsWith(statement.Prefix, StringComparison.Ordinal)).Read is { } read)
                read(this, line);
            else if (!SilentLine().IsMatch(line))
                warn("歌词含有不能解析的部分 ===> " + line);
        }
        return this;
    }

    /// <summary>
    /// The record is built in full before it is stored, so a line that throws adds no entry.
    /// </summary>
    static KscWord ReadLyricLine(string line) =>
        new(SplitLyricStartTime(line), SplitLyricEndTime(line), SplitPerLineLyrics(line), SplitPerLinePerLyricTime(line));

    static string SplitStrInfo(string line) => line[(line.IndexOf('\'') + 1)..];

    /// <summary>
    /// Takes the first run of digits; 0 keeps the value already in the field, and no digits or an
    /// int overflow throws.
    /// </summary>
    static int SplitIntInfo(string line, int whenZero) =>
        int.TryParse(Digits().Match(line).Value, out var number) ? number == 0 ? whenZero : number : throw Malformed(line);

    /// <summary>
    /// Scales the numbers from 0-255 to 0-1, so "rgb(255,0,51)" gives 1, 0 and 0.2; those after the
    /// third are ignored.
    /// </summary>
    static Color SplitColorInfo(string line) => Digits().Matches(line).Select(match => Number(match.Value) / 255).ToArray() switch
    {
        [var red, var green, var blue, ..] => new Color(red, green, blue, 1),
        _ => throw Malformed(line),
    };

    /// <summary>
    /// From "karaoke.tag('a','b');" the greedy match takes "('a','b')", which loses its brackets
    /// and quotes and ends as "a：b".
    /// </summary>
    static string SplitTagInfo(string line) => TagSigns().Replace(Tag().Match(line).Value, "").Replace(',', '：');

    static float SplitLyricStartTime(string line) => Seconds(line, 0);

    static float SplitLyricEndTime(string line) => Seconds(line, 1);

    /// <summary>
    /// The index picks the first or second time in the line; "01:02.50" is 1 * 60 + 2.5 = 62.5
    /// seconds.
    /// </summary>
    static float Seconds(string line, int index) => Time().Matches(line).ElementAtOrDefault(index) is { } time
        ? Number(time.Groups[1].Value) * 60 + Number(time.Groups[2].Value)
        : throw Malformed(line);

    static string[] SplitPerLineLyrics(string line)
    {
        // Gives each Han character its own brackets, so "[love]你" becomes "[love][你]" and later
        // splits into "love" and "你".
        if (line.Contains('['))
            line = Han().Replace(line, "[$0]");
        // A doubled quote would end the quoted lyric early for PlainLyric, so it is held as one
        // private character and turned back after the match.
        line = line.Replace("''", $"{Apostrophe}");
        if (Bracketed().Match(line) is { Success: true } words)
            return words.Value.Replace(Apostrophe, '\'').Replace("][", "/").Replace("[", "").Replace("]", "").Split('/');
        // Without brackets each character is a word of its own, white space too; no match gives an
        // empty array.
        return [.. PlainLyric().Match(line).Groups[1].Value.Replace(Apostrophe, '\'').Select(letter => letter.ToString())];
    }

    static float[] SplitPerLinePerLyricTime(string line)
    {
        var pieces = Durations().Match(line).Groups[1].Value.Split(',');
        // An empty piece covers both "500,,300" and a line without durations, since splitting an
        // empty match yields one empty string.
        return pieces.Contains("") ? throw Malformed(line) : [.. pieces.Select(Number)];
    }

    static float Number(string digits) => float.Parse(digits, CultureInfo.InvariantCulture);

    static FormatException Malformed(string line) => new("malformed line in the lyrics: " + line);

    [GeneratedRegex(@"^$|^//|CreateKaraokeObject|karaoke\.rows|karaoke\.clear;")]
    private static partial Regex SilentLine();

    [GeneratedRegex("[0-9]+")]
    private static partial Regex Digits();

    [GeneratedRegex(@"\(.*\)")]
    private static partial Regex Tag();

    [GeneratedRegex("[()']")]
    private static partial Regex TagSigns();

    [GeneratedRegex(@"([0-9]{2}):([0-9]{2}\.[0-9]{2,3})")]
    private static partial Regex Time();

    [GeneratedRegex(@"[\u4E00-\u9FA5]")]
    private static partial Regex Han();

    [GeneratedRegex(@"\[.*\]")]
    private static partial Regex Bracketed();

    [GeneratedRegex(@"'([A-Za-z0\u4E00-\u9FA5\uE000\s]+)'")]
    private static partial Regex PlainLyric();

    [GeneratedRegex("'([0-9,]+)'")]
    private static partial Regex Durations();
}
