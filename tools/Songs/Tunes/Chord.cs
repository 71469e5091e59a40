using System.Text.RegularExpressions;

namespace Vesk.Songs;

/// <summary>A chord by the pitch class of its root and the suffix of its name.</summary>
public sealed partial record Chord(int Root, string Suffix)
{
    static readonly string[] RootNames = ["C", "Db", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"];

    static readonly Dictionary<string, (string Kind, int[] Intervals)> Qualities = new()
    {
        [""] = ("major", [0, 4, 7]),
        ["m"] = ("minor", [0, 3, 7]),
        ["7"] = ("dominant", [0, 4, 7, 10]),
        ["m7"] = ("minor-seventh", [0, 3, 7, 10]),
        ["maj7"] = ("major-seventh", [0, 4, 7, 11]),
        ["5"] = ("power", [0, 7]),
    };

    public static IEnumerable<Chord> All =>
        Enumerable.Range(0, 12).SelectMany(root => Qualities.Keys.Select(suffix => new Chord(root, suffix)));

    public string RootName => RootNames[Root];

    public string Name => RootName + Suffix;

    /// <summary>The word for its quality in MusicXML.</summary>
    public string Kind => Qualities[Suffix].Kind;

    /// <summary>Pitch classes from the root upward.</summary>
    public int[] Tones => [.. Qualities[Suffix].Intervals.Select(interval => (Root + interval) % 12)];

    public int Fifth => (Root + 7) % 12;

    public static Chord? TryParse(string name)
    {
        var match = Symbol().Match(name);
        if (!match.Success || !Qualities.ContainsKey(match.Groups[1].Value))
            return null;
        return new Chord(Spelling.ClassOf(Spelling.Semitones(name)), match.Groups[1].Value);
    }

    public Chord Transposed(int semitones) => this with { Root = Spelling.ClassOf(Root + semitones) };

    [GeneratedRegex("^[A-G][b#]?(.*)$")]
    private static partial Regex Symbol();
}
