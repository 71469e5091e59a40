namespace Vesk.Songs;

/// <summary>Finds string, fret and finger for every note of a melody: the path with the least movement.</summary>
public static class Fretboard
{
    const int FifthPosition = 5;
    const int SeventhFret = 7;
    const double Shift = 2.5;
    const double ShiftWithTime = 1.2;
    const double ShiftPerFret = 0.25;
    const double QuickShiftPerFret = 0.4;

    /// <summary>What a shift gains by a rest or a long note, more than by an open string.</summary>
    const double GainOfRest = 0.4;

    /// <summary>A hand that has slid somewhere stays there for the next note.</summary>
    const double ShiftAfterSlide = 0.6;
    const double PerStringCrossed = 0.15;
    const double QuickLeapOnOneString = 1.5;
    const double OpenStringAmongFingers = 1;
    const double OtherFingerAtSamePlace = 1;

    /// <summary>What a shift gains by a finger that slides along its string.</summary>
    const double GuidedByFinger = 0.5;
    const double WeakFingerBends = 2;
    const double Unplayable = 50;

    public static Stroke[] Finger(Tune tune, IReadOnlyList<Note> notes, StringInstrument instrument, bool allStrings) =>
        Finger(tune, notes, new GripFinder(instrument, allStrings,
            isRiff: notes.Count(note => note.Pitches.Length == 2) * 2 > notes.Count));

    static Stroke[] Finger(Tune tune, IReadOnlyList<Note> notes, GripFinder finder)
    {
        var high = NotesOfHighPhrases(tune, notes, finder.Instrument);
        var steps = notes.Select(note =>
        {
            var grips = GripsFor([note], tune, finder);
            return high.Contains(note) ? [.. grips.Select(DrawnToFifthPosition)] : grips;
        }).ToList();
        if (steps.Count > 0)
            steps[0] = [.. steps[0].Select(grip => grip with { Cost = grip.Cost + 2 * ShiftPerFret * (grip.Position - 1) })];

        var path = CheapestPath.Through(steps, grip => grip.Cost, (step, from, to) =>
            HandMove(from, to, notes[step - 1], notes[step]) + TechniqueCost(from.Stops[^1], to.Stops[^1], notes[step]));
        return [.. notes.Zip(path, (note, grip) => Stroke.Of(note, grip.Stops))];
    }

    /// <summary>Fingers a melody over bass notes that ring to the end of their bar, so that the hand keeps holding them.</summary>
    public static Stroke[] FingerOverBass(Tune tune, IReadOnlyList<Note> notes, StringInstrument instrument)
    {
        var finder = new GripFinder(instrument, allStrings: false, isRiff: false);
        var held = new List<Note>();
        foreach (var note in notes)
        {
            var isOverBass = held.Count > 0 && held[^1].Start / tune.Bar == note.Start / tune.Bar;
            int[] both = [.. (isOverBass ? held[^1].Pitches[..^1] : []), .. note.Pitches];
            held.Add(finder.Find([both]).Length > 0 ? note with { Pitches = both } : note);
        }
        return [.. Finger(tune, held, finder).Zip(notes, (stroke, note) =>
            stroke with { Stops = [.. stroke.Stops.Where(stop => note.Pitches.Contains(stop.Pitch))] })];
    }

    /// <summary>Fingers notes that ring on: the hand holds all that a bar needs, and moves between bars.</summary>
    public static Stroke[] FingerBars(Tune tune, IReadOnlyList<Note> notes, StringInstrument instrument)
    {
        var finder = new GripFinder(instrument, allStrings: false, isRiff: false);
        var bars = notes.GroupBy(note => note.Start / tune.Bar).Select(bar => bar.ToArray()).ToList();
        var steps = bars.ConvertAll(bar => GripsFor(bar, tune, finder));
        var path = CheapestPath.Through(steps, grip => grip.Cost, (_, from, to) =>
            PositionChange(from, to, hasTime: true)
                + OtherFingerAtSamePlace * from.Stops.Sum(left => to.Stops.Count(taken => IsRefingered(left, taken))));
        return
        [
            .. bars.Zip(path).SelectMany(held => held.First.Select(note =>
                Stroke.Of(note, [.. held.Second.Stops.Where(stop => note.Pitches.Contains(stop.Pitch))]))),
        ];
    }

    static Grip[] GripsFor(Note[] notes, Tune tune, GripFinder finder)
    {
        var beats = notes.GroupBy(note => note.Start / tune.Pulse, note => note.Pitches);
        return finder.Find([.. beats.Select(beat => beat.SelectMany(pitches => pitches).Distinct().ToArray())]) switch
        {
            [] => throw new ContentException($"bar {notes[0].Start / tune.Bar + 1}: the {finder.Instrument.Name} cannot play "
                + string.Join(' ', notes.SelectMany(note => note.Pitches))),
            var grips => grips,
        };
    }

    /// <summary>
    /// A phrase with two or more notes above the fifth fret is better played up there as a whole, and on the ukulele one with any
    /// note above the seventh.
    /// </summary>
    static HashSet<Note> NotesOfHighPhrases(Tune tune, IReadOnlyList<Note> notes, StringInstrument instrument)
    {
        var length = (instrument.IsUkulele && tune.Beats == 3 ? 4 : 2) * tune.LongBar;
        return
        [
            .. notes.GroupBy(note => (note.Start + length - tune.CountIn) / length)
                .Where(phrase => phrase.All(note => note.Pitches.Length == 1))
                .Where(phrase => phrase.Count(note => note.Top > instrument.Open[0] + FifthPosition) > 1
                    || instrument.IsUkulele && phrase.Any(note => note.Top > instrument.Open[0] + SeventhFret))
                .SelectMany(phrase => phrase),
        ];
    }

    /// <summary>Takes back what the way up the neck costs, and beyond the fifth position half of it.</summary>
    static Grip DrawnToFifthPosition(Grip grip) => grip with
    {
        Cost = grip.Cost + 1.5 * Math.Max(0, FifthPosition - grip.Position) + (grip.Stops[0].Fret == 0 ? 2 : 0)
            - GripFinder.PerPosition * Math.Min(grip.Position - 1, (grip.Position + FifthPosition - 2) / 2.0),
    };

    static double HandMove(Grip from, Grip to, Note before, Note note)
    {
        var rests = note.Start - before.End >= Ticks.Eighth || before.Length >= Ticks.Half;
        var hasTime = rests || from.Stops.All(stop => stop.Finger == 0);
        var cost = PositionChange(from, to, hasTime);
        if (from.Position != to.Position)
            cost += (before.Has(Marks.Slide) ? ShiftAfterSlide : 0) - (rests ? GainOfRest : 0);
        if (from.Stops is [var single] && to.Stops is [var next])
        {
            cost += PerStringCrossed * Math.Abs(single.String - next.String);
            if (single.String == next.String && single.Finger == next.Finger && from.Position != to.Position)
                cost -= GuidedByFinger;
            if (LeavesOutLittleFinger(single, next) || LeavesOutLittleFinger(next, single))
                cost += OpenStringAmongFingers;
        }

        foreach (var left in from.Stops)
        {
            foreach (var taken in to.Stops)
            {
                if (left.String == taken.String && Math.Abs(left.Pitch - taken.Pitch) > 4
                    && note.Start - before.Start < Ticks.Quarter)
                {
                    cost += QuickLeapOnOneString;
                }
                if (!hasTime && IsRefingered(left, taken))
                    cost += OtherFingerAtSamePlace;
                if (from.Position == to.Position && left.Finger > 0 && left.Finger == taken.Finger && left != taken
                    && !note.Has(Marks.Slide))
                {
                    cost += FingerJump(left, taken);
                }
            }
        }
        return cost;
    }

    static bool IsRefingered(Stop left, Stop taken) =>
        left.String == taken.String && left.Fret == taken.Fret && left.Finger != taken.Finger;

    /// <summary>Whether an open string stands for the half step above the ring finger, as in a walk over every fret.</summary>
    static bool LeavesOutLittleFinger(Stop held, Stop open) =>
        held.Finger == 3 && open.Finger == 0 && open.Pitch == held.Pitch + 1;

    static double PositionChange(Grip from, Grip to, bool hasTime)
    {
        var frets = Math.Abs(from.Position - to.Position);
        return frets == 0 ? 0 : hasTime ? ShiftWithTime + ShiftPerFret * frets : Shift + QuickShiftPerFret * frets;
    }

    static double FingerJump(Stop from, Stop to) =>
        from.Fret == to.Fret && from.Finger == 1 ? 0.2 : from.String == to.String ? 2 : 0.8;

    static double TechniqueCost(Stop from, Stop to, Note note) =>
        (CanPlay(note.Marks, from, to) ? 0 : Unplayable) + (note.Has(Marks.Bend) && to.Finger is 1 or 4 ? WeakFingerBends : 0);

    /// <summary>Whether the techniques marked on a note are possible at its place, coming from the place before.</summary>
    public static bool CanPlay(Marks marks, Stop from, Stop to) =>
        (to.Fret > 0 || (marks & (Marks.HammerOn | Marks.Slide | Marks.Vibrato | Marks.Bend)) == 0)
        && (from.Fret > 0 || (marks & (Marks.PullOff | Marks.Slide)) == 0)
        && (from.Finger == to.Finger || (marks & Marks.Slide) == 0)
        && (from.String == to.String || (marks & Marks.Joined) == 0);
}
