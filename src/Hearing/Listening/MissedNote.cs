namespace Vesk.Hearing;

/// <summary>A note or chord that was not played in time, and when its pitches did begin.</summary>
sealed class MissedNote
{
    const double StepSeconds = 0.02;
    const int Steps = 64;
    const int StepsInTime = 10;
    const int MostAside = 12;

    readonly int[] pitches = new int[NoteRequest.MostPitches];

    // For each pitch one bit for each step around the moment at which it was due.
    readonly ulong[] begun = new ulong[NoteRequest.MostPitches];

    // For each pitch one bit for each one that began in time, from an octave below it to one above.
    readonly int[] aside = new int[NoteRequest.MostPitches];
    int pitchCount;
    double due;

    public void Note(IReadOnlyList<int> asked, double time)
    {
        due = time;
        pitchCount = 0;
        for (var i = 0; i < asked.Count; i++)
        {
            var midi = asked[i];
            if (midi > 0)
            {
                pitches[pitchCount] = midi;
                begun[pitchCount] = 0;
                aside[pitchCount] = 0;
                pitchCount++;
            }
        }
    }

    public void Hear(int midi, double time)
    {
        var step = (int)Math.Floor((time - due) / StepSeconds) + Steps / 2;
        if (step is < 0 or >= Steps)
            return;
        for (var i = 0; i < pitchCount; i++)
        {
            var distance = midi - pitches[i];
            if (distance == 0)
                begun[i] |= 1UL << step;
            if (Math.Abs(distance) <= MostAside && Math.Abs(step - Steps / 2) <= StepsInTime)
                aside[i] |= 1 << (distance + MostAside);
        }
    }

    /// <summary>Whether it was played between two moments, one string of a chord standing for another.</summary>
    /// <param name="from">In seconds after the note's own time, as is <paramref name="to"/>.</param>
    public bool WasPlayed(double from, double to)
    {
        var first = (int)Math.Round(from / StepSeconds) + Steps / 2;
        var last = (int)Math.Round(to / StepSeconds) + Steps / 2;
        var between = (1UL << last) - (1UL << first);
        var count = 0;
        foreach (var steps in begun.AsSpan(..pitchCount))
            count += (steps & between) != 0 ? 1 : 0;
        return count > 0 && 2 * count >= pitchCount;
    }

    /// <summary>Whether it was played in time, but by one of two numbers of semitones higher, or lower.</summary>
    public bool WasPlayedAside(int semitones, int orSemitones)
    {
        var count = 0;
        foreach (var heard in aside.AsSpan(..pitchCount))
            count += (heard >> (semitones + MostAside) | heard >> (orSemitones + MostAside)) & 1;
        return count > 0 && 2 * count >= pitchCount;
    }
}
