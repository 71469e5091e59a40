using System.Text.RegularExpressions;

namespace Vesk.Songs;

/// <summary>Reads the sounds of exercises: "q e e rq", "G4q. A4e", "[C]h [G7]h" or "tune jasmine+5 2-3 band".</summary>
public static partial class PhraseReader
{
    const string TuneWord = "tune ";
    const string BandWord = " band";
    const double MelodyOverBand = 3;

    /// <summary>Chords stand on their root between F3 and E4.</summary>
    const int LowestRoot = 53;

    static readonly Dictionary<string, int> Lengths = new()
    {
        ["w"] = Ticks.Whole, ["h"] = Ticks.Half, ["q"] = Ticks.Quarter, ["e"] = Ticks.Eighth, ["s"] = Ticks.Sixteenth,
    };

    public static Phrase Read(string text, SongSources sources)
    {
        if (!text.StartsWith(TuneWord, StringComparison.Ordinal))
            return Read(text);
        var withBand = text.EndsWith(BandWord, StringComparison.Ordinal);
        var excerpt = Excerpt.Read(text[TuneWord.Length..^(withBand ? BandWord.Length : 0)], sources);
        return excerpt.Melody with { Band = withBand ? excerpt.Band(MelodyOverBand) : [] };
    }

    public static Phrase Read(string text)
    {
        var attacks = new List<Attack>();
        var now = 0;
        foreach (var word in text.Split([' ', ';'], StringSplitOptions.RemoveEmptyEntries))
        {
            if (Sign().Match(word) is not { Success: true, Groups: var sign })
                throw new ContentException($"\"{word}\" is no note, chord or rest");
            var length = Lengths[sign["length"].Value] * (sign["dot"].Success ? 3 : 2) / 2;
            if (!sign["rest"].Success)
            {
                var pitch = sign["pitch"].Value;
                attacks.Add(sign["chord"].Success ? ChordAttack(sign["chord"].Value, now, length)
                    : pitch != "" ? new Attack(now, length, [Spelling.Pitch(pitch)], [pitch])
                    : Attack.Stroke(now, length));
            }
            now += length;
        }
        return attacks.Count > 0 ? new Phrase(now, attacks) : throw new ContentException($"nothing sounds in \"{text}\"");
    }

    public static Attack ChordAttack(string name, int start, int length)
    {
        var chord = Chord.TryParse(name) ?? throw new ContentException($"unknown chord \"{name}\"");
        var root = LowestRoot + Spelling.ClassOf(chord.Root - LowestRoot);
        var sharps = Spelling.ClassOf(7 * chord.Root + 6) - 6 - (IsMinor(chord) ? 3 : 0);
        int[] keys = [.. chord.Tones.Select(tone => root + Spelling.ClassOf(tone - chord.Root))];
        return Attack.Of(start, length, keys, sharps) with { Chord = name };
    }

    public static bool IsMinor(Chord chord) => chord.Suffix is "m" or "m7";

    [GeneratedRegex(@"^((?<rest>r)|(?<pitch>[A-G][#b]?\d)|\[(?<chord>[^\]]+)\])?(?<length>[whqes])(?<dot>\.)?$")]
    private static partial Regex Sign();
}
