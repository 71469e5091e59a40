namespace Vesk.Songs;

/// <summary>Shares a tune between the hands at middle C and numbers the fingers, the thumb being 1.</summary>
public static class KeyFingering
{
    const int MiddleC = 60;
    const int Octave = 12;
    const double PerKeyOpened = 0.3;
    const double PerKeyStretched = 0.6;
    const double PerKeyClosed = 2.5;
    const double TooWide = 3;
    const double FingerChange = 10;
    const double ThumbCrossing = 2.5;
    const double FingerJump = 4;
    const double Tangle = 6;
    const double ThumbOnBlackKey = 4;
    const double AwayFromHome = 0.02;
    const double Unusual = 3;

    /// <summary>After each, bars that came back with other fingers are drawn to those that they mostly had.</summary>
    const int Rehearsals = 2;

    /// <summary>Fingers from the thumb's side for chords of three to five notes in one hand.</summary>
    static readonly int[][] Spreads = [[1, 3, 5], [1, 2, 3, 5], [1, 2, 3, 4, 5]];

    public static Stroke[] Finger(Tune tune)
    {
        var stops = FingerHand(tune, isLeft: true).Concat(FingerHand(tune, isLeft: false))
            .ToLookup(key => key.Start, key => key.Stop);
        return
        [
            .. tune.Notes.Select(note => new Stroke(note.Start, note.Length, [.. stops[note.Start].OrderBy(stop => stop.Pitch)],
                note.Marks & (Marks.Roll | Marks.Accent | Marks.Staccato))),
        ];
    }

    static IEnumerable<(int Start, Stop Stop)> FingerHand(Tune tune, bool isLeft)
    {
        var notes = tune.Notes
            .Select(note => note with { Pitches = [.. note.Pitches.Where(pitch => IsLeft(pitch, note) == isLeft)] })
            .Where(note => note.Pitches.Length > 0).ToList();
        var home = notes.SelectMany(note => note.Pitches).DefaultIfEmpty().Aggregate(isLeft ? Math.Max : Math.Min);
        var places = Places(tune, notes);
        var usual = new Dictionary<(string, int), int>();
        for (var rehearsal = 0; ; rehearsal++)
        {
            var steps = notes.Zip(places, (note, place) => Options(note, isLeft, tune.Sharps).Select(hand => (Hand: hand,
                Cost: Comfort(hand[0], home, tune.Sharps)
                    + (usual.GetValueOrDefault(place, hand[0].Finger) == hand[0].Finger ? 0 : Unusual))).ToArray()).ToList();
            var path = CheapestPath.Through(steps, option => option.Cost, (step, from, to) =>
                Move(from.Hand[0], to.Hand[0], tune.Sharps, notes[step].Start - notes[step - 1].Start));
            if (rehearsal == Rehearsals)
                return notes.Zip(path).SelectMany(step => step.Second.Hand.Select(stop => (step.First.Start, stop)));

            foreach (var place in places.Zip(path).GroupBy(step => step.First, step => step.Second.Hand[0].Finger))
            {
                if (place.CountBy(finger => finger).ToList() is [_, _, ..] fingers)
                    usual[place.Key] = fingers.MaxBy(finger => finger.Value).Key;
            }
        }
    }

    /// <summary>Equal for the same note of bars with the same notes.</summary>
    static List<(string Bar, int Start)> Places(Tune tune, List<Note> notes)
    {
        var bars = notes.GroupBy(note => note.Start / tune.Bar).ToDictionary(bar => bar.Key, bar =>
            string.Join(' ', bar.Select(note => $"{note.Start % tune.Bar}:{string.Join('+', note.Pitches)}")));
        return notes.ConvertAll(note => (bars[note.Start / tune.Bar], note.Start % tune.Bar));
    }

    /// <summary>The left hand also takes what a beginner's right hand can't reach from the top of a chord.</summary>
    static bool IsLeft(int pitch, Note note) => pitch < MiddleC || note.Top - pitch >= Octave;

    static Stop[][] Options(Note note, bool isLeft, int sharps)
    {
        var fromThumb = note.Pitches.OrderBy(pitch => isLeft ? -pitch : pitch).ToArray();
        int[][] choices = fromThumb switch
        {
            [_] => [[1], [2], [3], [4], [5]],
            [var inner, var outer] => [[1, Math.Clamp(Steps(inner, outer, sharps) + 1, 2, 5)]],
            { Length: var keys } when keys - 3 < Spreads.Length => [Spreads[keys - 3]],
            _ => throw new ContentException($"one hand cannot play {string.Join(' ', note.Pitches)}"),
        };
        return [.. choices.Select(fingers =>
            fromThumb.Zip(fingers, (pitch, finger) => new Stop(pitch, 0, 0, finger, isLeft)).ToArray())];
    }

    /// <summary>How many letters apart two keys are in the key signature. Neighbours are one apart, black ones too.</summary>
    static int Steps(int from, int to, int sharps) =>
        Math.Abs(Spelling.Of(to, sharps).Step - Spelling.Of(from, sharps).Step);

    /// <param name="home">The key that the thumb comes back to.</param>
    static double Comfort(Stop stop, int home, int sharps) =>
        AwayFromHome * Math.Abs(Steps(home, stop.Pitch, sharps) + 1 - stop.Finger)
        + (stop.Finger == 1 && Spelling.Of(stop.Pitch, 0).Alter != 0 ? ThumbOnBlackKey : 0);

    /// <param name="time">Makes all easier but a move within the hand's reach.</param>
    static double Move(Stop from, Stop to, int sharps, int time)
    {
        var direction = Math.Sign(to.Pitch - from.Pitch) * (to.IsLeftHand ? -1 : 1);
        var keys = Math.Max(1, Steps(from.Pitch, to.Pitch, sharps));
        var fingers = Math.Abs(to.Finger - from.Finger);
        var usesThumb = from.Finger == 1 || to.Finger == 1;
        var inOrder = direction != 0 && Math.Sign(to.Finger - from.Finger) == direction;
        var stretch = Math.Abs(keys - fingers) * (keys < fingers ? PerKeyClosed : usesThumb ? PerKeyOpened : PerKeyStretched);
        if (inOrder && keys <= fingers + (usesThumb ? 2 : 1))
            return stretch;

        var cost = direction == 0 ? fingers == 0 ? 0 : FingerChange
            : fingers == 0 ? FingerJump
            : inOrder ? Math.Min(stretch + TooWide, Tangle)
            : usesThumb && fingers <= 3 && keys <= 2 ? ThumbCrossing + PerKeyStretched * Math.Abs(fingers - 2)
            : Tangle;
        return time < Ticks.Half ? cost : time < Ticks.Whole ? cost / 2 : cost / 4;
    }
}
