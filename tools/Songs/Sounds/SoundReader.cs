/*
 * Turns the text of a sound into a SoundScore. Read hands the script lines to Take in order: four
 * verbs set fields, and any other verb is taken as an instrument, whose line ReadPart makes into a
 * Part. ReadPart repeats AddRound, which turns words into hits and asks Shape, Key and ChordAt
 * what a word means in its bar. A part is finished as soon as its line is read, so a "loop" line
 * must stand above the parts that fill it, while tempo, loudness and seconds are only used after
 * the last line.
 */
namespace Vesk.Songs;

/// <summary>Reads the note lists in content/sounds; docs/media.md describes them.</summary>
public sealed class SoundReader(SongSources sources, StringInstrument strings)
{
    const string LearnersStrings = "Strings";
    const int UsualVelocity = 80;
    const double StrumTicks = 9;

    readonly List<Part> parts = [];
    double tempo = 120;
    double loudness = -24;
    double seconds;
    /// <summary>
    /// Ticks in one bar. It stays 0 until a "loop" line is read, and LoopTicks with it, which is
    /// how the other methods tell an effect from a loop.
    /// </summary>
    int bar;
    Chord[] harmony = [];

    int LoopTicks => harmony.Length * bar;

    /// <param name="strings">What plays the parts of "Strings"; the guitar unless told.</param>
    public static SoundScore Read(string text, string file, SongSources sources, StringInstrument? strings = null)
    {
        var reader = new SoundReader(sources, strings ?? StringInstrument.Guitar);
        ScriptLine.Read(text, file).ForEach(reader.Take);
        return reader.parts.Count > 0
            ? new SoundScore(reader.parts, reader.tempo, reader.loudness, reader.LoopTicks, reader.seconds)
            : throw new ContentException($"{file}: no instrument plays");
    }

    /// <summary>Whether the sound is another one on each string instrument.</summary>
    public static bool IsForLearnersStrings(string text, string file) =>
        ScriptLine.Read(text, file).Exists(line => line.Verb == LearnersStrings);

    /// <summary>The strings of a chord one after another, as a downstroke meets them.</summary>
    public static IEnumerable<Hit> Strum(ChordShape shape, int start, double length, double step, int velocity) =>
        shape.Stops.Select((stop, index) => new Hit(start + (int)(index * step), length - index * step, stop.Pitch, velocity));

    void Take(ScriptLine line)
    {
        switch (line.Verb)
        {
            case "tempo":
                tempo = line.Number(line.Word(0));
                break;
            case "loudness":
                loudness = line.Number(line.Word(0));
                break;
            case "seconds":
                seconds = line.Number(line.Word(0));
                break;
            case "loop":
                // Each word is the chord of one bar, so four words with 4 beats each make a loop
                // of 16 beats.
                bar = (int)(line.Setting("beats", 4) * Ticks.Quarter);
                harmony = [.. line.Words.Select(line.Chord)];
                break;
            default:
                parts.Add(ReadPart(line));
                break;
        }
    }

    Part ReadPart(ScriptLine line)
    {
        var hits = new List<Hit>();
        var now = 0;
        // Without a loop, LoopTicks is 0 and one round is played. A line without words never moves
        // the time on, so only the check for hits ends the repetition.
        do
            now = AddRound(line, now, hits);
        while (now < LoopTicks && hits.Count > 0);
        if (hits.Count == 0)
            throw line.Error($"{line.Verb} has no notes");
        // Rounds are not cut short, so the line has to fit the loop a whole number of times: 3
        // beats in a loop of 4 run on to 6 and are reported as 2 beats over.
        if (LoopTicks > 0 && now != LoopTicks)
            throw line.Error($"the notes end {(double)(now - LoopTicks) / Ticks.Quarter} beats after the loop");

        var part = line.Verb switch
        {
            "Drums" => Part.OfDrums(DrumKit.Standard, hits),
            LearnersStrings => Part.Of(InstrumentSounds.VoiceOf(strings), hits),
            _ => OfVoice(line.Choice<Voice>(line.Verb), hits),
        };
        return part with
        {
            Level = line.Setting("level", 0),
            Pan = (float)line.Setting("pan", 0),
            Reverb = (float)line.Setting("room", LoopTicks > 0 ? 0.4 : 0.2),
            Wobble = LoopTicks > 0 ? 5 : 0,
        };
    }

    /// <summary>The font's warm pad lies off zero, so a sound that begins or ends with it would knock.</summary>
    static Part OfVoice(Voice voice, List<Hit> hits) =>
        Part.Of(voice, hits) with { LowCut = voice == Voice.WarmPad ? 80 : null };

    /// <summary>Plays the line's words once from <paramref name="now"/> and returns the tick at which they end.</summary>
    int AddRound(ScriptLine line, int now, List<Hit> hits)
    {
        // Length and velocity hold until a word changes them: after "C4:0.5@90", a plain "D4" also
        // lasts half a beat at 90. They start afresh in each round, so the repetitions are alike.
        var length = Ticks.Quarter;
        var velocity = UsualVelocity;
        foreach (var word in line.Words)
        {
            var accented = word.Split('@');
            var timed = accented[0].Split(':');
            velocity = accented is [_, var force] ? (int)line.Number(force) : velocity;
            length = timed is [_, var beats] ? (int)Math.Round(line.Number(beats) * Ticks.Quarter) : length;
            if (length <= 0)
                throw line.Error($"\"{word}\" has no length");
            // "ring" lets a note sound on under the following words. It changes only the hit, as
            // the time moves on by the written length.
            var held = Math.Max(length, line.Setting("ring", 0) * Ticks.Quarter);
            // In a strum, each string starts a step later and is shorter by as much, so the
            // strings end together.
            hits.AddRange(timed[0] switch
            {
                "r" => [],
                ['[', .. var name, ']'] => Strum(Shape(line, name, now), now, held, line.Setting("strum", StrumTicks), velocity),
                var keys => keys.Split('+').Select(key => new Hit(now, held, Key(line, key, now), velocity)),
            });
            now += length;
        }
        return now;
    }

    ChordShape Shape(ScriptLine line, string name, int now)
    {
        var instrument = line.Verb == LearnersStrings ? strings
            : line.Settings.GetValueOrDefault("shapes") == "ukulele" ? StringInstrument.Ukulele
            : StringInstrument.Guitar;
        // Empty brackets, "[]", play the chord of the current bar.
        var chord = name == "" ? ChordAt(line, now) : line.Chord(name);
        return sources.Chords(instrument).Find(chord) ?? throw line.Error($"the {instrument.Name} has no shape for {chord.Name}");
    }

    /// <summary>A drum, a note, or a digit that counts the notes of the bar's chord upward from its root.</summary>
    int Key(ScriptLine line, string key, int now)
    {
        if (line.Verb == "Drums")
            return (int)line.Choice<Drum>(key);
        if (key is not [>= '1' and <= '9'])
            return line.Pitch(key);
        var chord = ChordAt(line, now);
        var floor = line.Pitch(line.Settings.GetValueOrDefault("from", "C3"));
        // Digits climb three chord tones to the octave: "5" gives octave 1 and tone 1, the second
        // tone of the chord one octave up. A fourth tone, such as a seventh, is not reached.
        var (octave, tone) = Math.DivRem(key[0] - '1', 3);
        return floor + Spelling.ClassOf(chord.Root - floor) + 12 * octave
            + Spelling.ClassOf(chord.Tones[tone % chord.Tones.Length] - chord.Root);
    }

    /// <summary>
    /// The remainder matters for a line that overruns the loop: its notes still find a chord, and
    /// ReadPart can then report the overrun.
    /// </summary>
    Chord ChordAt(ScriptLine line, int now) =>
        LoopTicks > 0
            ? harmony[now / bar % harmony.Length]
            : throw line.Error("this needs the chords of a \"loop\" line above it");
}
