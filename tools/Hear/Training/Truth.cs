namespace Vesk.Hear;

/// <summary>Knows the right answer to any question about a scene.</summary>
sealed class Truth(Scene scene)
{
    /// <summary>Seconds from a frame within which an attack is at it; up to <see cref="Far"/> it may count or not.</summary>
    public const double Near = 0.008;
    public const double Far = 0.022;

    const double Foreseen = 0.035;
    const double Strum = 0.135;

    // How many semitones lower or higher a string may sound whose finger is missing or misplaced.
    const int MostBelow = 4;
    const int MostAbove = 3;

    static readonly int[] Beside = [0, -1, 1, -2, 2];

    /// <summary>The strokes of each note or chord that was played, in their order.</summary>
    public List<Stroke[]> Gestures { get; } =
        [.. scene.Strokes.GroupBy(stroke => Math.Round(stroke.Time - stroke.AfterFirst, 5), (_, strokes) => strokes.ToArray())];

    public Example About(double time, int[] chord)
    {
        var nearby = scene.Strokes.FindAll(stroke => Math.Abs(stroke.Time - time) < Strum);
        var gesture = Gestures.FindLast(one => time > one[0].Time - Far && time < one[^1].Time + After(one)) ?? [];
        Example.Note[] notes =
        [
            .. from midi in chord
               let areStruck = Array.ConvertAll(Beside, step => IsStruck(time, midi + step, chord, gesture))
               select new Example.Note(Begins(time, midi, chord, nearby), areStruck),
        ];
        var fits = Fits(chord, gesture);
        var isSlip = fits == false && HasSlip(chord, gesture);
        if (fits == false && !isSlip)
            return new Example(notes, false, null);

        // Another string may follow the last one that is asked for, and be the wrong one.
        var first = Array.Find(gesture, stroke => chord.Contains(stroke.Midi))!.Time - time;
        var last = (chord.Length > 1 ? gesture[^1] : Array.FindLast(gesture, stroke => chord.Contains(stroke.Midi))!).Time - time;
        return new Example(notes, isSlip ? false : Math.Abs(last) <= Near ? fits : null,
            Math.Abs(last) < Far ? ((float)(first / Listener.FrameSeconds), (float)(last / Listener.FrameSeconds)) : null)
        {
            IsSlip = chord.Length > 1 && last < Far && fits is not null ? isSlip : null,
        };
    }

    static double After(Stroke[] gesture) => gesture.Length > 1 ? Foreseen : Far;

    static bool IsMisfingered(int midi, int[] chord, IEnumerable<Stroke> strokes) =>
        strokes.Any(stroke => stroke.Midi - midi is >= -MostBelow and <= MostAbove && !chord.Contains(stroke.Midi));

    static bool IsDoubled(int midi, int[] chord, IEnumerable<Stroke> strokes) =>
        strokes.Any(stroke => (midi - stroke.Midi) % 12 == 0 && chord.Contains(stroke.Midi));

    /// <summary>Whether the chord can be recognised, but some strings sound other notes.</summary>
    static bool HasSlip(int[] chord, Stroke[] gesture) =>
        chord.Length > 1 && 2 * chord.Count(midi => gesture.All(stroke => stroke.Midi != midi)) <= chord.Length
        && HasWrongString(chord, gesture);

    static bool HasWrongString(int[] chord, Stroke[] gesture) =>
        chord.Any(midi => gesture.All(stroke => stroke.Midi != midi) && IsMisfingered(midi, chord, gesture))
        || chord.Length > 1 && gesture.Any(stroke => !chord.Contains(stroke.Midi)
            && (stroke.Meant is { } meant ? chord.Contains(meant) : chord.Any(midi => Math.Abs(midi - stroke.Midi) == 1)));

    /// <summary>
    /// A finger on the wrong fret or on none spoils a chord. Other strings that sound as well do not, nor one of three or more that
    /// stays silent, nor several that others double: in real strums there often is one.
    /// </summary>
    static bool? Fits(int[] chord, Stroke[] gesture)
    {
        if (HasWrongString(chord, gesture))
            return false;
        var missing = chord.Except(gesture.Select(stroke => stroke.Midi)).ToArray();
        if (chord.Length > 2 && missing.Length == 1 && gesture.All(stroke => chord.Any(midi => (midi - stroke.Midi) % 12 == 0)))
            return true;
        if (!missing.All(midi => IsDoubled(midi, chord, gesture)))
            return false;
        return missing.Length == 0 || chord.Length > 4 && chord.Length - missing.Length >= 3 ? true : null;
    }

    static bool? IsStruck(double time, int midi, int[] chord, Stroke[] gesture)
    {
        if (Array.Find(gesture, stroke => stroke.Midi == midi) is { } own)
            return time >= own.Time - Near && time <= gesture[^1].Time + After(gesture) ? true : null;
        return chord.Contains(midi) && IsDoubled(midi, chord, gesture) && !IsMisfingered(midi, chord, gesture) ? null : false;
    }

    static bool? Begins(double time, int midi, int[] chord, List<Stroke> nearby)
    {
        var own = nearby.Where(stroke => stroke.Midi == midi).Min(stroke => (double?)Math.Abs(stroke.Time - time)) ?? 1;
        if (own <= Far)
            return own <= Near ? true : null;
        var beside = nearby.FindAll(stroke => Math.Abs(stroke.Time - time) < Far && chord.Contains(stroke.Midi));
        var inItsStrum = beside.Count > 0 && nearby.Exists(stroke => stroke.Midi == midi && stroke.Time < time + Foreseen);
        var doubled = beside.Exists(stroke => midi - stroke.Midi is 12 or 24) && !IsMisfingered(midi, chord, nearby);
        return inItsStrum || doubled ? null : false;
    }
}
