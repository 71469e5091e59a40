using System.Text.RegularExpressions;

namespace Vesk.Songs;

/// <summary>
/// The items of the keyboard's trainers, whose names say all there is to them: "key-Fs4", "rhythm-3-qqq-hq", and
/// "rhythm-4L-hh" for the left hand, an octave below middle C.
/// </summary>
public static partial class DrillTunes
{
    const int KeyTempo = 120;
    const int RhythmTempo = 80;

    static readonly Dictionary<char, string> RhythmSigns =
        new() { ['w'] = "C8", ['h'] = "C4", ['d'] = "C3", ['q'] = "C2", ['e'] = "C", ['r'] = "z2", ['-'] = "|" };

    /// <summary>The drill in ABC, or null when the name is that of a tune.</summary>
    public static string? Abc(string name)
    {
        if (Key().Match(name) is { Success: true, Groups: var key })
        {
            var octave = int.Parse(key[3].Value) - 4;
            var pitch = (key[2].Length > 0 ? "^" : "") + key[1].Value + new string(octave < 0 ? ',' : '\'', Math.Abs(octave));
            return Head(name, "4", KeyTempo) + pitch + "8|]";
        }
        if (Rhythm().Match(name) is { Success: true, Groups: var rhythm })
        {
            var countIn = $"z{2 * int.Parse(rhythm[1].Value)}|";
            var notes = string.Concat(rhythm[3].Value.Select(sign => RhythmSigns[sign]));
            return Head(name, rhythm[1].Value, RhythmTempo) + countIn
                + (rhythm[2].Length > 0 ? notes.Replace("C", "C,") : notes) + "|]";
        }
        return null;
    }

    static string Head(string title, string beats, int tempo) => $"T:{title}\nM:{beats}/4\nL:1/8\nQ:1/4={tempo}\nK:C\n";

    [GeneratedRegex("^key-([A-G])(s?)([2-6])$")]
    private static partial Regex Key();

    [GeneratedRegex("^rhythm-([34])(L?)-([whdqer-]+)$")]
    private static partial Regex Rhythm();
}
