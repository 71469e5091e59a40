using System.Text.RegularExpressions;

namespace Vesk.Songs;

/// <summary>Reads the part of ABC 2.1 in which the tunes are written: one voice, one metre, no repeats.</summary>
public sealed partial class AbcReader
{
    static readonly Dictionary<string, Marks> MarkNames = new()
    {
        ["^h"] = Marks.HammerOn,
        ["^p"] = Marks.PullOff,
        ["^s"] = Marks.Slide,
        ["^b1"] = Marks.HalfBend,
        ["^b2"] = Marks.FullBend,
        ["^v"] = Marks.Vibrato,
        ["^m"] = Marks.PalmMute,
        ["^t"] = Marks.ThumbKnock,
        ["^k"] = Marks.FingerKnock,
        ["^roll"] = Marks.Roll,
        ["!accent!"] = Marks.Accent,
        ["."] = Marks.Staccato,
    };

    readonly string file;
    readonly List<Note> notes = [];
    readonly List<(int Start, Chord Chord)> chords = [];
    readonly List<Word[]> lyrics = [];
    readonly Dictionary<char, int> accidentals = [];
    readonly HashSet<char> fields = [];
    Tune tune = new();
    int lineNumber;
    int unit;
    int now;
    int barStart;
    int firstNoteOfLine;
    int tripletNotesLeft;
    bool isTied;
    Marks marks;

    AbcReader(string file) => this.file = file;

    public static Tune Read(string text, string file) => new AbcReader(file).Read(text);

    Tune Read(string text)
    {
        foreach (var line in text.ReplaceLineEndings("\n").TrimEnd().Split('\n'))
        {
            lineNumber++;
            if (line is [var field, ':', .. var value] && char.IsAsciiLetter(field))
                ReadField(field, value.Trim());
            else if (line.Trim() is not ("" or ['%', ..]))
                ReadMusic(line);
        }
        if (notes.Count == 0)
            throw Error("the tune has no notes");
        if (now != barStart)
            throw Error("the last bar line is missing");
        return tune with { Bars = now / tune.Bar, Notes = notes, Chords = chords, Lyrics = lyrics };
    }

    void ReadField(char field, string value)
    {
        if (field == 'w')
        {
            ReadWords(value.Split(' ', StringSplitOptions.RemoveEmptyEntries));
            return;
        }
        if (now > 0)
            throw Error($"{field}: belongs before the first bar");

        var isFirst = fields.Add(field);
        if (field == 'L')
            unit = Ticks.Whole / Numbers(value, "^1/(1|2|4|8|16)$", "L:1/8")[0];
        tune = field switch
        {
            'T' when isFirst => tune with { Title = value },
            'C' => tune with { Composer = value },
            'M' => ReadMetre(value),
            'Q' => tune with { Tempo = Numbers(value, "^1/4=([1-9][0-9]{1,2})$", "Q:1/4=96")[0] },
            'K' => tune with { Sharps = ReadKey(value) },
            _ => tune,
        };
    }

    Tune ReadMetre(string value)
    {
        var metre = Numbers(value, "^([1-9])/(4|8)$", "M:4/4");
        return tune with { Beats = metre[0], BeatType = metre[1] };
    }

    int[] Numbers(string value, string pattern, string example) => Regex.Match(value, pattern) is { Success: true } match
        ? [.. match.Groups.Values.Skip(1).Select(group => int.Parse(group.Value))]
        : throw Error($"\"{value}\" is not of the form {example}");

    int ReadKey(string key)
    {
        if (Chord.TryParse(key) is not { Suffix: "" or "m" } tonic)
            throw Error($"\"{key}\" is no key");
        return Spelling.SharpsOf(key[0]) + 7 * Spelling.AlterOf(key) - (tonic.Suffix == "m" ? 3 : 0);
    }

    void ReadMusic(string line)
    {
        foreach (var field in "TMLQK".Where(field => !fields.Contains(field)))
            throw Error($"{field}: is missing before the first bar");

        firstNoteOfLine = notes.Count;
        for (var at = 0; at < line.Length;)
        {
            var token = Token().Match(line, at);
            if (!token.Success)
                throw Error($"cannot read \"{line[at..Math.Min(line.Length, at + 8)]}\"");
            ReadToken(token);
            at += token.Length;
        }
    }

    void ReadToken(Match token)
    {
        if (token.Groups["mark"] is { Success: true, Value: var mark })
            marks |= MarkNames.TryGetValue(mark, out var known) ? known : throw Error($"unknown mark {mark}");
        else if (token.Groups["chord"] is { Success: true, Value: var name })
            chords.Add((now, Chord.TryParse(name) ?? throw Error($"unknown chord \"{name}\"")));
        else if (token.Groups["bar"].Success)
            EndBar();
        else if (token.Groups["triplet"].Success)
            tripletNotesLeft = 3;
        else if (token.Groups["sound"].Success)
            ReadNote(token);
    }

    void EndBar()
    {
        if (now - barStart != tune.Bar)
            throw Error($"bar {barStart / tune.Bar + 1} has {(double)(now - barStart) / tune.Beat:0.##} beats, not {tune.Beats}");
        barStart = now;
        accidentals.Clear();
    }

    void ReadNote(Match token)
    {
        int[] pitches = [.. token.Groups["pitch"].Captures.Select(pitch => ReadPitch(pitch.Value)).Order()];
        var length = ReadLength(token);
        if (isTied && !pitches.SequenceEqual(notes[^1].Pitches))
            throw Error("a tie must lead to the same note");
        if (isTied)
            notes[^1] = notes[^1] with { Length = notes[^1].Length + length };
        else if (pitches.Length > 0)
            notes.Add(new Note(now, length, pitches, marks));
        isTied = pitches.Length > 0 && token.Groups["tie"].Success;
        marks = Marks.None;
        now += length;
    }

    int ReadLength(Match token)
    {
        var times = token.Groups["times"] is { Length: > 0 } written ? int.Parse(written.Value) : 1;
        var parts = token.Groups["parts"] is { Length: > 0 } below ? int.Parse(below.Value) : 1 << token.Groups["halves"].Length;
        var length = unit * times / parts;
        if (length == 0 || length % (Ticks.Sixteenth / 2) != 0)
            throw Error($"the length of {token.Value} cannot be written");
        if (tripletNotesLeft == 0)
            return length;
        tripletNotesLeft--;
        return length * 2 / 3;
    }

    int ReadPitch(string text)
    {
        var written = text.First(char.IsAsciiLetter);
        var letter = char.ToUpperInvariant(written);
        if (text[0] != written)
            accidentals[letter] = text.Count('^') - text.Count('_');
        var octave = (char.IsLower(written) ? 6 : 5) + text.Count('\'') - text.Count(',');
        return 12 * octave + Spelling.Natural(letter)
            + accidentals.GetValueOrDefault(letter, Spelling.AlterInKey(letter, tune.Sharps));
    }

    /// <summary>One sign for each note of the line above: a word, "_" to hold the word before, or "*" for none.</summary>
    void ReadWords(string[] signs)
    {
        var sung = notes[firstNoteOfLine..];
        if (signs.Length != sung.Count)
            throw Error($"{signs.Length} words for {sung.Count} notes");

        var words = new List<Word>();
        foreach (var (sign, note) in signs.Zip(sung))
        {
            if (sign == "_" && words.Count > 0)
                words[^1] = words[^1] with { End = note.End };
            else if (sign is not ("_" or "*"))
                words.Add(new Word(sign, note.Start, note.End));
        }
        if (words.Count > 0)
            lyrics.Add([.. words]);
    }

    ContentException Error(string message) => new($"{file}:{lineNumber}: {message}");

    [GeneratedRegex("""
        \G(?: \s+ | "(?<mark>\^[^"]*)" | (?<mark>![a-z]+!|\.) | "(?<chord>[^"]*)" | (?<bar>\|\]?) | (?<triplet>\(3)
            | (?<sound> z | (?<pitch>[_=^]*[A-Ga-g][,']*) | \[ (?<pitch>[_=^]*[A-Ga-g][,']*)+ \] )
              (?<times>[0-9]{0,2}) (?<halves>/{0,3}) (?<parts>[1-9]?) (?<tie>-)? )
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex Token();
}
