/*
 * Turns the words of a script line into timed touches. Read walks through the words with a running
 * clock and hands each note or gesture to ReadTouch, which finds the stops through Swept for a
 * gesture or ReadStop for notes and then applies the options. The held chord and the last touch
 * live on from one Read to the next, so lines have to be read in the order of the script. Input
 * that cannot be played ends in an error made by the line.
 */
namespace Vesk.Songs;

/// <summary>Reads the played examples of a video's script, and remembers the chord that the left hand holds.</summary>
/// <param name="chords">Null for the keyboard.</param>
public sealed class ExampleReader(ChordBook? chords)
{
    /// <summary>
    /// An upstroke takes the last three stops of the chord, so a shape needs at least that many.
    /// </summary>
    const int UpstrokeStrings = 3;

    static readonly Dictionary<string, Marks> Gestures = new()
    {
        ["D"] = Marks.Down, ["U"] = Marks.Up, ["R"] = Marks.Roll, ["X"] = Marks.Chop,
        ["T"] = Marks.ThumbKnock, ["K"] = Marks.FingerKnock,
    };

    ChordShape? shape;
    /// <summary>
    /// The touch before the one being read, even if it is from an earlier line. A slide starts from
    /// it.
    /// </summary>
    Touch? last;

    /// <summary>The touches of a line, and the time at which it ends.</summary>
    public (List<Touch> Touches, double End) Read(ScriptLine line, double start, double beatSeconds)
    {
        var touches = new List<Touch>();
        var now = start;
        // A length holds for the words after it until another is given, and starts again at one
        // beat on each line.
        var beats = 1.0;
        foreach (var word in Enumerable.Repeat(line.Words, (int)line.Setting("times", 1)).SelectMany(words => words))
        {
            if (word is ['[', .. var name, ']'])
            {
                // A chord in brackets takes no time and holds for later lines too; empty brackets
                // let go of it.
                shape = name == "" ? null : Shape(line, name);
                continue;
            }
            var timed = word.Split(':');
            beats = timed is [_, var length] ? line.Number(length) : beats;
            // A rest only moves the clock. It leaves the last touch as it was, so a slide may lead
            // across it.
            if (timed[0] != "r")
                touches.Add(last = ReadTouch(line, timed[0].Split(','), now, beats * beatSeconds));
            now += beats * beatSeconds;
        }

        var from = line.Setting("cents", 0);
        var to = line.Setting("to", line.Setting("cents", 0));
        // Done after the loop because the bend is spread over the whole line, whose end is known
        // only now. With cents=0 and to=100, a moment halfway through the line is at 50. Without
        // "to" the value is the same throughout.
        return (touches.ConvertAll(touch => touch with { Cents = (CentsAt(touch.Time), CentsAt(touch.End)) }), now);

        double CentsAt(double time) => double.Lerp(from, to, (time - start) / (now - start));
    }

    public ChordShape Shape(ScriptLine line, string name) =>
        Book(line).Find(line.Chord(name), fullBarre: line.Setting("barre", 0) > 0)
            ?? throw line.Error($"there is no shape for {name}");

    ChordBook Book(ScriptLine line) => chords ?? throw line.Error("the keyboard has neither strings nor chord shapes");

    Touch ReadTouch(ScriptLine line, string[] parts, double time, double length)
    {
        var position = (int)line.Setting("position", 1);
        var marks = Gestures.GetValueOrDefault(parts[0]);
        // A first part that is no gesture is read as notes, joined by a plus when they sound
        // together.
        var stops = marks != Marks.None
            ? Swept(line, marks)
            : [.. parts[0].Split('+').Select(note => ReadStop(line, note, position))];
        var touch = new Touch(time, length, stops, marks, shape);

        // What a note says itself holds over what its line says of all.
        foreach (var option in (line.Settings.GetValueOrDefault("with")?.Split(',') ?? []).Concat(parts.Skip(1)))
        {
            // A plucker or manner replaces the one before it, while marks add up. The line's
            // options come first, so the note's own win.
            touch = Enum.TryParse<Plucker>(option, ignoreCase: true, out var finger) ? touch with { Plucker = finger }
                : Enum.TryParse<Manner>(option, ignoreCase: true, out var manner) ? touch with { Manner = manner }
                : touch with { Marks = touch.Marks | line.Choice<Marks>(option) };
        }
        if (!touch.Has(Marks.Slide))
            return touch;
        // Both ends have to be single notes. The result is counted from the target fret: from fret
        // 5 to fret 7 it is -2.
        return last is { Stops: [var from] } && stops is [var to]
            ? touch with { SlideFrom = from.Fret - to.Fret }
            : throw line.Error("a slide leads from one note to another");
    }

    /// <summary>
    /// A knock touches no string and so needs no chord; the other gestures do.
    /// </summary>
    Stop[] Swept(ScriptLine line, Marks gesture) => (gesture & Marks.Knock) != 0 ? []
        : shape == null ? throw line.Error("a strum needs a chord before it, like [Am]")
        : gesture == Marks.Up ? shape.Stops[^UpstrokeStrings..] : shape.Stops;

    /// <summary>
    /// A note name, B for the chord's bass, or string/fret; after a dot the finger, with L for a pianist's left hand.
    /// </summary>
    Stop ReadStop(ScriptLine line, string text, int position)
    {
        var fingered = text.Split('.');
        var finger = fingered is [_, var digit] ? (int?)line.Number(digit.TrimEnd('L')) : null;
        if (chords == null)
            return new Stop(line.Pitch(fingered[0]), 0, 0, finger ?? 0, IsLeftHand: text.EndsWith('L'));

        var open = chords.Instrument.Open;
        // A fret of -1 stands for wherever the held chord stops that string. With a chord, "3"
        // gives string 3 at -1, and without one the open string 3; "2/5" is string 2 at fret 5.
        var (number, fret) = fingered[0].Split('/') switch
        {
            ["B"] when shape != null => (shape.Stops[0].String, -1),
            [[>= '1' and <= '9'] only] => (only[0] - '0', shape == null ? 0 : -1),
            [var first, var second] => ((int)line.Number(first), (int)line.Number(second)),
            _ => Nearest(line, line.Pitch(fingered[0])),
        };
        // With a fret of -1 the held chord must have exactly one stop on the string, which the
        // return below relies on.
        if (number < 1 || number > open.Length || fret < 0 && shape?.On(number) is not [_])
            throw line.Error($"string {number} cannot be played here");
        return fret < 0
            ? shape!.On(number)[0]
            : chords.Instrument.At(number, fret, fret == 0 ? 0 : finger ?? Math.Clamp(fret - position + 1, 1, 4));
    }

    /// <summary>A melody keeps off the ukulele's fourth string, which is higher than its neighbours.</summary>
    (int String, int Fret) Nearest(ScriptLine line, int pitch)
    {
        var instrument = Book(line).Instrument;
        // The string with the lowest fret wins, and of equal ones the lower number. If none can
        // reach the pitch, the default has string 0, fails the pattern and leads to the error.
        return instrument.Open.Take(instrument.IsUkulele ? 3 : 6).Select((open, index) => (String: index + 1, Fret: pitch - open))
            .Where(place => place.Fret >= 0)
            .OrderBy(place => place.Fret).FirstOrDefault() is { String: > 0 } found
            ? found
            : throw line.Error("a note is too low for the instrument");
    }
}
