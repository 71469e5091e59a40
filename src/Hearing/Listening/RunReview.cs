namespace Vesk.Hearing;

/// <summary>
/// Looks at the missed notes of a run again, further to either side than a note may count, for the reason that most of them share.
/// </summary>
sealed class RunReview(Ear ear)
{
    const int MostMisses = 48;
    const int LeastMisses = 3;
    const double LeastShare = 0.75;
    const double SilentSeconds = 3;

    // Who is always late or early is so by about the same time.
    const double Unevenness = 0.2;
    const double LeastOff = 0.12;
    const double MostOff = 0.6;
    const double Step = 0.04;

    // A string that seems to begin again so soon is the same stroke, heard more clearly.
    const int FramesOfOne = 20;

    readonly MissedNote[] misses = [.. Enumerable.Range(0, MostMisses).Select(_ => new MissedNote())];
    readonly (long Frame, int Midi)[] begun = new (long, int)[128];
    readonly long[] latest = new long[Pitch.HighestMidi + 1];
    int missCount;
    int begunCount;
    bool isNewRun = true;
    bool isSilent;
    long switchedOn;
    long lastHeard;
    long firstQuestion = long.MaxValue;

    /// <summary>Why the notes of the last run were missed.</summary>
    public MissReason Reason { get; private set; }

    /// <summary>A note has been waited for, and the microphone has brought none since it was switched on.</summary>
    public bool HearsNothing => ear.Listener.Count - firstQuestion > SilentSeconds * Listener.Rate
        && Math.Max(lastHeard, ear.OtherStrings.Beginnings.Latest * Listener.Hop) <= switchedOn;

    ReadOnlySpan<MissedNote> Misses => misses.AsSpan(..missCount);

    /// <summary>The microphone was switched on.</summary>
    public void Begin() => (switchedOn, firstQuestion) = (ear.Listener.Count, long.MaxValue);

    public void Forget() => (isNewRun, missCount, Reason) = (true, 0, MissReason.Various);

    /// <summary>The next question will belong to another run; until then this one can be asked about.</summary>
    public void EndRun() => isNewRun = true;

    public void Ask()
    {
        firstQuestion = Math.Min(firstQuestion, ear.Listener.Count);
        if (isNewRun)
            (isNewRun, isSilent, missCount, Reason) = (false, true, 0, MissReason.Various);
    }

    /// <summary>Takes note of a question that the judge hands back.</summary>
    public void Add(Question question)
    {
        var now = ear.Listener.Count;
        if (question.Answer is not null)
            (lastHeard, isSilent) = (now, false);

        // One that only just counted wins little, and tells as much of the timing.
        var isMissed = question.Answer is { } answer ? Math.Abs(answer.Lateness) > LeastOff : question.IsOver;
        if (isMissed && missCount < MostMisses && question.Lateness(ear, now) is var late && !double.IsNaN(late))
            AddMiss(question, now - (long)(late * Listener.Rate));
    }

    /// <summary>Takes in what has begun since the last call.</summary>
    public void Listen()
    {
        var hasNew = false;
        for (var midi = 0; midi < latest.Length; midi++)
        {
            if (ear.OtherStrings.Beginnings.Within(latest[midi] + 1, long.MaxValue, midi) is not var (frame, _))
                continue;
            if (frame - latest[midi] > FramesOfOne)
                AddBeginning(frame, midi);
            (latest[midi], hasNew, isSilent) = (frame, true, false);
        }
        if (hasNew)
            Reason = Conclude();
    }

    void AddMiss(Question question, long due)
    {
        var miss = misses[missCount++];
        miss.Note(question, due);
        if (miss.SungSide != 0)
            (lastHeard, isSilent) = (ear.Listener.Count, false);
        foreach (var (frame, midi) in begun.AsSpan(..Math.Min(begunCount, begun.Length)))
            miss.Hear(frame * Listener.Hop, midi);
        Reason = Conclude();
    }

    void AddBeginning(long frame, int midi)
    {
        begun[begunCount++ % begun.Length] = (frame, midi);
        foreach (var miss in Misses)
            miss.Hear(frame * Listener.Hop, midi);
    }

    MissReason Conclude()
    {
        var (low, high, least) = (0, 0, Math.Max(LeastMisses, LeastShare * missCount));
        foreach (var miss in Misses)
            (low, high) = (low + (miss.SungSide < 0 ? 1 : 0), high + (miss.SungSide > 0 ? 1 : 0));
        if (low >= least || high >= least)
            return low > high ? MissReason.SungTooLow : MissReason.SungTooHigh;
        if (missCount >= LeastMisses && isSilent)
            return MissReason.NothingHeard;

        var (late, early) = (0, 0);
        for (var off = LeastOff; off + Unevenness <= MostOff; off += Step)
            (late, early) = (Math.Max(late, CountPlayed(off)), Math.Max(early, CountPlayed(-off - Unevenness)));
        return Math.Max(late, early) < least || CountPlayed(-Unevenness / 2) >= Math.Max(late, early) ? MissReason.Various
            : IsEarly(late, early) ? MissReason.TooEarly
            : MissReason.TooLate;
    }

    /// <summary>Where one note is repeated, each may be late or the next one early. Then the first tells.</summary>
    bool IsEarly(int late, int early) => early > late || early == late && misses[0].WasPlayed(-MostOff, -LeastOff);

    int CountPlayed(double from)
    {
        var count = 0;
        foreach (var miss in Misses)
            count += miss.WasPlayed(from, from + Unevenness) ? 1 : 0;
        return count;
    }
}
