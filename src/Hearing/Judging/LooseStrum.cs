namespace Vesk.Hearing;

/// <summary>
/// Looks again at a strum that the nets don't take for its chord, for it may be right but for a string that stays silent, or for
/// open ones that aren't asked for.
/// </summary>
sealed class LooseStrum
{
    // In log-odds, how much more has to speak for a chord when it is taken together with the strings beside it.
    const float WideBar = 2;

    // A string is only silent while nothing speaks for another note of it. More than a little spoils the chord.
    const float Silent = 1.5f;
    const float SurelyWrong = 5;

    // Later strings may still be wrong.
    const float MostFramesLeft = 1.5f;

    const int FramesToSettle = 2;

    // The silent string's finger may also have gone to another chord's fret.
    const int MostBelow = -4;
    const int MostAbove = 3;

    readonly Target wrong = new();
    readonly List<int> beside = new(NoteRequest.MostPitches);
    readonly List<int> doubled = new(NoteRequest.MostPitches);

    /// <summary>Whether open strings beside the chord could be taken for wrong ones of it.</summary>
    public bool MayBeWide { get; private set; }

    /// <param name="asked">The chord's notes by string; 0 where none is asked for.</param>
    /// <param name="open">What each string sounds without a finger, if it is known.</param>
    public void Expect(ReadOnlySpan<int> asked, IReadOnlyList<int>? open)
    {
        beside.Clear();
        doubled.Clear();
        for (var i = 1; i < asked.Length; i++)
        {
            if (asked[i] > 0 && asked[..i].Contains(asked[i]))
                doubled.Add(asked[i]);
        }
        for (var i = 0; i < Math.Min(asked.Length, open?.Count ?? 0); i++)
        {
            if (asked[i] <= 0 && !asked.Contains(open![i]))
                beside.Add(open[i]);
        }
        var count = 0;
        var isNear = false;
        foreach (var midi in asked)
        {
            count += midi > 0 ? 1 : 0;
            isNear |= midi > 0 && IsNearBeside(midi);
        }
        MayBeWide = isNear && count > 1;
    }

    /// <summary>The better opinion of the chord alone and of all the strings.</summary>
    public Opinion Widen(Ear ear, long frame, ReadOnlySpan<ExpectedNote> notes, Opinion opinion)
    {
        Span<int> strings = stackalloc int[notes.Length + beside.Count];
        Ear.PitchesOf(notes, strings);
        beside.CopyTo(strings[notes.Length..]);
        var wide = ear.WeighAs(frame, strings);
        return wide.Score - WideBar > opinion.Score ? wide with { Score = wide.Score - WideBar } : opinion;
    }

    /// <summary>A better opinion of a chord with a silent string, if there is one; null when a string is surely wrong.</summary>
    public Opinion? LeaveOneOut(Ear ear, long frame, ReadOnlySpan<ExpectedNote> notes, Opinion opinion)
    {
        var silent = 0;
        var least = float.MaxValue;
        for (var i = 0; i < notes.Length; i++)
        {
            var odds = ear.Struck(frame, notes[i].Target, careful: true);
            if (odds < least)
            {
                silent = i;
                least = odds;
            }
        }
        Span<int> chord = stackalloc int[notes.Length], rest = stackalloc int[notes.Length - 1];
        Ear.PitchesOf(notes, chord);
        chord[..silent].CopyTo(rest);
        chord[(silent + 1)..].CopyTo(rest[silent..]);
        if (ear.WeighAs(frame, rest) is not { Score: > 0, Last: < MostFramesLeft } heard)
            return opinion;

        // One of two strings with the same note may be wrong while the other is heard.
        var other = OddsOfOther(ear, frame, chord[silent], chord);
        foreach (var midi in doubled)
            other = Math.Max(other, OddsOfOther(ear, frame, midi, chord));
        return other switch
        {
            < Silent => heard with { IsDoubtful = true },
            > SurelyWrong => null,
            _ => opinion,
        };
    }

    bool IsNearBeside(int midi)
    {
        foreach (var other in beside)
        {
            if (other - midi is >= MostBelow and <= MostAbove)
                return true;
        }
        return false;
    }

    float OddsOfOther(Ear ear, long frame, int than, ReadOnlySpan<int> chord)
    {
        var most = Opinion.Never;
        for (var step = MostBelow; step <= MostAbove; step++)
        {
            if (chord.Contains(than + step) || beside.Contains(than + step))
                continue;
            wrong.AimBeside(than, step, chord);
            most = Math.Max(most, ear.Struck(frame, wrong, careful: true));
            most = Math.Max(most, ear.Struck(frame + FramesToSettle, wrong, careful: true));
        }
        return most;
    }
}
