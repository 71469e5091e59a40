namespace Vesk.Hearing;

/// <summary>
/// Looks at missed notes again, further to either side than a note may count, for what most of them have in common. Times are in
/// seconds, from any moment.
/// </summary>
public sealed class MissedNotes
{
    /// <summary>A note that is further off wins little, even if it counts, and tells as much of the timing.</summary>
    public const double LeastOff = 0.12;

    const int Most = 48;
    const int Least = 3;
    const double LeastShare = 0.75;
    const int Octave = 12;

    // Who is always late or early is so by about the same time.
    const double Unevenness = 0.2;
    const double MostOff = 0.6;
    const double Step = 0.04;

    readonly MissedNote[] misses = [.. Enumerable.Range(0, Most).Select(_ => new MissedNote())];
    int count;
    int rightCount;

    public bool AreEnough => count >= Least;

    ReadOnlySpan<MissedNote> Misses => misses.AsSpan(..count);

    public void Clear() => (count, rightCount) = (0, 0);

    /// <param name="played">What was played already.</param>
    public void Add(IReadOnlyList<int> pitches, double due, ReadOnlySpan<(int Midi, double Time)> played)
    {
        if (count == Most)
            return;
        var miss = misses[count++];
        miss.Note(pitches, due);
        foreach (var (midi, time) in played)
            miss.Hear(midi, time);
    }

    /// <summary>One was played as it should be.</summary>
    public void AddRight() => rightCount += count < Most ? 1 : 0;

    /// <summary>Something more was played.</summary>
    public void Hear(int midi, double time)
    {
        foreach (var miss in Misses)
            miss.Hear(midi, time);
    }

    /// <param name="areKeys">All the notes may lie some keys aside.</param>
    public MissReason Conclude(bool areKeys)
    {
        if (!AreEnough)
            return MissReason.Various;
        var (late, early) = (0, 0);
        for (var off = LeastOff; off + Unevenness <= MostOff; off += Step)
            (late, early) = (Math.Max(late, CountPlayed(off)), Math.Max(early, CountPlayed(-off - Unevenness)));
        var (inTime, offTime) = (CountPlayed(-Unevenness / 2), Math.Max(late, early));
        if (areKeys && FindAside(Math.Max(inTime, offTime)) is { } aside)
            return aside;
        return offTime < LeastShare * count || inTime >= offTime ? MissReason.Various
            : IsEarly(late, early) ? MissReason.TooEarly
            : MissReason.TooLate;
    }

    /// <summary>Where one note is repeated, each may be late or the next one early. Then the first tells.</summary>
    bool IsEarly(int late, int early) => early > late || early == late && misses[0].WasPlayed(-MostOff, -LeastOff);

    int CountPlayed(double from)
    {
        var played = 0;
        foreach (var miss in Misses)
            played += miss.WasPlayed(from, from + Unevenness) ? 1 : 0;
        return played;
    }

    /// <summary>
    /// Whether most were played equally far beside their keys. But for an octave that must be true of nearly all notes: who misses only
    /// some may always take the same wrong key for the same right one.
    /// </summary>
    MissReason? FindAside(int others)
    {
        var (most, common) = (0, 0);
        for (var shift = -Octave; shift <= Octave; shift++)
        {
            var played = 0;
            foreach (var miss in Misses)
                played += miss.WasPlayedAside(shift) ? 1 : 0;
            if (shift != 0 && played > most)
                (most, common) = (played, shift);
        }
        return most < LeastShare * count || most <= others ? null
            : common == Octave ? MissReason.OctaveTooHigh
            : common == -Octave ? MissReason.OctaveTooLow
            : count >= LeastShare * (count + rightCount) ? MissReason.Transposed
            : null;
    }
}
