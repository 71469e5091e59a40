namespace Vesk.Songs;

/// <summary>Finds string, fret and finger for every note of a melody: the path with the least movement.</summary>
public static class Fretboard
{
    const int FifthPosition = 5;
    const double Shift = 2.5;
    const double ShiftWithTime = 1.2;
    const double ShiftPerFret = 0.25;
    const double PerStringCrossed = 0.15;
    const double QuickLeapOnOneString = 1.5;
    const double WeakFingerBends = 2;
    const double Unplayable = 50;

    public static Stroke[] Finger(Tune tune, IReadOnlyList<Note> notes, StringInstrument instrument, bool allStrings)
    {
        var finder = new GripFinder(instrument, allStrings,
            isRiff: notes.Count(note => note.Pitches.Length == 2) * 2 > notes.Count);
        var high = NotesOfHighPhrases(tune, notes, instrument);
        var steps = notes.Select(note => finder.Find(note.Pitches) switch
        {
            [] => throw new ContentException(
                $"bar {note.Start / tune.Bar + 1}: the {instrument.Name} cannot play {string.Join(' ', note.Pitches)}"),
            var grips => high.Contains(note) ? [.. grips.Select(DrawnToFifthPosition)] : grips,
        }).ToList();
        if (steps.Count > 0)
            steps[0] = [.. steps[0].Select(grip => grip with { Cost = grip.Cost + 2 * ShiftPerFret * (grip.Position - 1) })];

        var path = CheapestPath.Through(steps, grip => grip.Cost, (step, from, to) =>
            HandMove(from, to, notes[step - 1], notes[step]) + TechniqueCost(from.Stops[^1], to.Stops[^1], notes[step]));
        return [.. notes.Zip(path, (note, grip) => Stroke.Of(note, grip.Stops))];
    }

    /// <summary>A phrase with two or more notes above the fifth fret is better played up there as a whole.</summary>
    static HashSet<Note> NotesOfHighPhrases(Tune tune, IReadOnlyList<Note> notes, StringInstrument instrument) =>
    [
        .. notes.GroupBy(note => (note.Start + tune.Opening) / (2 * tune.Opening))
            .Where(phrase => phrase.All(note => note.Pitches.Length == 1))
            .Where(phrase => phrase.Count(note => note.Top > instrument.Open[0] + FifthPosition) > 1)
            .SelectMany(phrase => phrase),
    ];

    static Grip DrawnToFifthPosition(Grip grip) => grip with
    {
        Cost = grip.Cost + 1.5 * Math.Max(0, FifthPosition - grip.Position) + (grip.Stops[0].Fret == 0 ? 2 : 0)
            - GripFinder.PerPosition * (Math.Min(grip.Position, FifthPosition) - 1),
    };

    static double HandMove(Grip from, Grip to, Note before, Note note)
    {
        var frets = Math.Abs(from.Position - to.Position);
        var hasTime = note.Start - before.End >= Ticks.Eighth || before.Length >= Ticks.Half
            || from.Stops.All(stop => stop.Finger == 0);
        var cost = frets == 0 ? 0 : (hasTime ? ShiftWithTime : Shift) + ShiftPerFret * frets;
        if (from.Stops is [var single] && to.Stops is [var next])
            cost += PerStringCrossed * Math.Abs(single.String - next.String);

        foreach (var left in from.Stops)
        {
            foreach (var taken in to.Stops)
            {
                if (left.String == taken.String && Math.Abs(left.Pitch - taken.Pitch) > 4
                    && note.Start - before.Start < Ticks.Quarter)
                {
                    cost += QuickLeapOnOneString;
                }
                if (frets == 0 && left.Finger > 0 && left.Finger == taken.Finger && left != taken && !note.Has(Marks.Slide))
                    cost += FingerJump(left, taken);
            }
        }
        return cost;
    }

    static double FingerJump(Stop from, Stop to) =>
        from.Fret == to.Fret && from.Finger == 1 ? 0.2 : from.String == to.String ? 0.6 : 0.8;

    static double TechniqueCost(Stop from, Stop to, Note note) =>
        (CanPlay(note.Marks, from, to) ? 0 : Unplayable) + (note.Has(Marks.Bend) && to.Finger is 1 or 4 ? WeakFingerBends : 0);

    /// <summary>Whether the techniques marked on a note are possible at its place, coming from the place before.</summary>
    public static bool CanPlay(Marks marks, Stop from, Stop to) =>
        (to.Fret > 0 || (marks & (Marks.HammerOn | Marks.Slide | Marks.Vibrato | Marks.Bend)) == 0)
        && (from.Fret > 0 || (marks & (Marks.PullOff | Marks.Slide)) == 0)
        && (from.String == to.String || (marks & Marks.Joined) == 0);
}
