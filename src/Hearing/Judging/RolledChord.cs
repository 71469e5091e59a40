namespace Vesk.Hearing;

/// <summary>
/// Follows a chord whose strings may begin one after the other. It is over when all have been heard, or when one that is missing
/// would have come by then.
/// </summary>
sealed class RolledChord
{
    /// <summary>Frames from the first string until the chord is over, at most.</summary>
    public const int MostFrames = MostApart + MostApart / 2 + Pause;

    // Frames from the first string to the last: half a second.
    const int MostApart = 94;

    // Frames that a last string may lag behind the pace of the others.
    const int Pause = 12;

    long refused;

    /// <summary>The last stroke that the nets took for the chord, whose strings were perhaps too quick to be heard one by one.</summary>
    public (long First, long Last)? Strum { get; set; }

    public void Forget()
    {
        Strum = null;
        refused = long.MinValue;
    }

    /// <summary>The frames of its first and last string, if it is over at a frame and rightly played.</summary>
    public (long First, long Last)? Listen(Ear ear, long now, ReadOnlySpan<ExpectedNote> notes)
    {
        var beginnings = ear.OtherStrings.Beginnings;
        var last = Strum?.Last ?? long.MinValue;
        foreach (var note in notes)
            last = Math.Max(last, beginnings.Within(now - MostFrames, now, note.Target.Midi)?.Frame ?? last);
        var first = last;
        var heard = 0;
        foreach (var note in notes)
        {
            if (beginnings.Within(last - MostApart, last, note.Target.Midi) is { } one)
            {
                first = Math.Min(first, one.Frame);
                heard++;
            }
        }
        if (Strum is { } strum && strum.Last >= last - MostApart)
        {
            first = Math.Min(first, strum.First);
            heard = Math.Max(heard, notes.Length - 1);
        }
        var isOver = heard == notes.Length || heard > 1 && heard == notes.Length - 1 && now > last + MostApart / heard + Pause;
        if (!isOver || last == refused || !ear.NewTones.Cover(last))
            return null;
        if (!HasWrongString(beginnings, first - MostApart / heard, now, notes) && !ear.HasSlipped(first, last, notes))
            return (first, last);
        refused = last;
        return null;
    }

    static bool HasWrongString(Beginnings beginnings, long first, long last, ReadOnlySpan<ExpectedNote> notes)
    {
        foreach (var note in notes)
        {
            var right = beginnings.Within(first, last, note.Target.Midi);
            for (var step = Slips.Lowest; step <= Slips.Highest; step++)
            {
                var midi = note.Target.Midi + step;
                if (note.Slips.Include(step) && beginnings.Within(first, last, midi) is { } wrong && !(right?.Odds > wrong.Odds) && !IsAsked(midi, notes))
                    return true;
            }
        }
        return false;
    }

    static bool IsAsked(int midi, ReadOnlySpan<ExpectedNote> notes)
    {
        foreach (var note in notes)
        {
            if (note.Target.Midi == midi)
                return true;
        }
        return false;
    }
}
