namespace Vesk.Hearing;

/// <summary>A note or chord that was not played in time, and when its pitches did begin.</summary>
sealed class MissedNote
{
    const double StepSeconds = 0.02;
    const int Steps = 64;

    readonly int[] pitches = new int[NoteRequest.MostPitches];

    // For each pitch one bit for each step around the moment at which it was due.
    readonly ulong[] begun = new ulong[NoteRequest.MostPitches];
    int pitchCount;
    long due;

    /// <summary>1 when something higher was sung for most of the note, -1 when something lower was.</summary>
    public int SungSide { get; private set; }

    public void Note(Question question, long dueSample)
    {
        (due, pitchCount, SungSide) = (dueSample, 0, (question as SungQuestion)?.Side ?? 0);
        for (var i = 0; i < question.Request.Pitches.Count; i++)
        {
            if (question.Request.Pitches[i] is > 0 and var midi)
                (pitches[pitchCount], begun[pitchCount++]) = (midi, 0);
        }
    }

    public void Hear(long sample, int midi)
    {
        var step = (int)Math.Floor((sample - due) / (StepSeconds * Listener.Rate)) + Steps / 2;
        if (step is >= 0 and < Steps && pitches.AsSpan(..pitchCount).IndexOf(midi) is >= 0 and var index)
            begun[index] |= 1UL << step;
    }

    /// <summary>Whether it was played between so many seconds after its time, one string of a chord standing for another.</summary>
    public bool WasPlayed(double from, double to)
    {
        var (first, last) = ((int)Math.Round(from / StepSeconds) + Steps / 2, (int)Math.Round(to / StepSeconds) + Steps / 2);
        var (between, count) = ((1UL << last) - (1UL << first), 0);
        foreach (var steps in begun.AsSpan(..pitchCount))
            count += (steps & between) != 0 ? 1 : 0;
        return count > 0 && 2 * count >= pitchCount;
    }
}
