namespace Vesk.Hearing;

/// <summary>
/// Looks at missed notes again, further to either side than a note may count, for what most of them have in common. Times are in
/// seconds, from any moment.
/// </summary>
public sealed class MissedNotes
{
    /// <summary>A note that is further off wins little, even if it counts, and tells as much of the timing.</summary>
    public const double LeastOff = 0.12;

    /// <summary>What is further off is no delay.</summary>
    public const double MostOff = 0.5;

    const int Most = 48;
    const int Least = 3;
    const double LeastShare = 0.75;
    const int Octave = 12;

    // With so many right notes for each missed one, a delay isn't the reason. A late stroke of quick strumming falls on the time
    // of the next one and counts for it, so where hardly any stroke was left out, it takes more right ones to rule a delay out.
    const double RightWithoutDelay = 1;
    const double RightWithoutDelayIfAllStruck = 1.5;

    // Whoever is always late or early is so by about the same time.
    const double Unevenness = 0.1;
    const double Step = 0.04;

    readonly MissedNote[] misses = [.. Enumerable.Range(0, Most).Select(_ => new MissedNote())];
    int count;
    int rightCount;

    public bool AreEnough => count >= Least;

    ReadOnlySpan<MissedNote> Misses => misses.AsSpan(..count);

    public void Clear()
    {
        count = 0;
        rightCount = 0;
    }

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
    /// <param name="areAllStruck">Hardly any note was left out.</param>
    public MissReason Conclude(bool areKeys, double mostOff = MostOff, bool areAllStruck = false)
    {
        if (!AreEnough)
            return MissReason.Various;

        // Where notes are repeated, each may be late or the next one early. Then the nearer tells.
        var most = CountPlayed(0);
        var common = 0.0;
        for (var off = LeastOff; off <= mostOff; off += Step)
        {
            foreach (var shift in (ReadOnlySpan<double>)[off, -off])
            {
                var played = CountPlayed(shift);
                if (played > most)
                {
                    most = played;
                    common = shift;
                }
            }
        }

        // A stroke that is left out in each bar seems to have come with the one beside it. But a delay shifts most notes.
        var rightWithoutDelay = areAllStruck ? RightWithoutDelayIfAllStruck : RightWithoutDelay;
        var wereMostRight = rightCount >= rightWithoutDelay * count;
        return areKeys && FindAside(most) is { } aside ? aside
            : most < LeastShare * count || common == 0 || wereMostRight ? MissReason.Various
            : common < 0 ? MissReason.TooEarly
            : MissReason.TooLate;
    }

    int CountPlayed(double shift)
    {
        var played = 0;
        foreach (var miss in Misses)
            played += miss.WasPlayed(shift - Unevenness, shift + Unevenness) ? 1 : 0;
        return played;
    }

    /// <summary>
    /// Whether most were played equally far beside their keys, be it in semitones or in white keys, which lie one or two apart. But for
    /// an octave that must be true of nearly all notes: who misses only some may always take the same wrong key for the same right one.
    /// </summary>
    MissReason? FindAside(int others)
    {
        var most = 0;
        var common = 0;
        for (var shift = -Octave; shift <= Octave; shift++)
        {
            var played = 0;
            var next = shift is -Octave or -1 or Octave - 1 or Octave ? shift : shift + 1;
            foreach (var miss in Misses)
                played += miss.WasPlayedAside(shift, next) ? 1 : 0;
            if (shift != 0 && (played > most || played == most && shift == Octave))
            {
                most = played;
                common = shift;
            }
        }
        return most < LeastShare * count || most <= others ? null
            : common == Octave ? MissReason.OctaveTooHigh
            : common == -Octave ? MissReason.OctaveTooLow
            : count >= LeastShare * (count + rightCount) ? MissReason.Transposed
            : null;
    }
}
