namespace Vesk.Hearing;

/// <summary>Looks at the sung notes of a run for what most of the missed ones have in common.</summary>
sealed class SungNotes
{
    const int Most = 64;
    const int Least = 3;
    const double LeastShare = 0.75;

    // In semitones. A voice that stays on one pitch strays more than one that keeps its distance.
    const double OnePitch = 1;
    const double SameDistance = 0.75;

    // Whoever is nearer was right. Whoever is further away has chosen another key, and lies above the notes as well as below.
    const double LeastOff = 0.5;
    const double MostOff = 4.5;

    // Some of a loud band isn't removed, and seems to belong to the voice.
    const double LeastToDrown = 0.5;

    readonly (int Midi, double? Off, bool IsMissed)[] notes = new (int, double?, bool)[Most];
    int count;
    int missedCount;
    int changeCount;
    int lateChangeCount;
    double voicePower;
    double bandPower;

    public bool AreEnough => missedCount >= Least;

    public void Clear()
    {
        count = 0;
        missedCount = 0;
        changeCount = 0;
        lateChangeCount = 0;
        voicePower = 0;
        bandPower = 0;
    }

    public void Add(SungQuestion question)
    {
        if (count == Most)
            return;
        if (count == 0 || notes[count - 1].Midi != question.Midi)
            AddChange(question);
        notes[count++] = (question.Midi, question.Off, question.Answer is null);
        voicePower += question.VoicePower;
        if (question.Answer is null)
        {
            missedCount++;
            bandPower += question.BandPower;
        }
    }

    public MissReason Conclude()
    {
        Span<double> asked = stackalloc double[count], sung = stackalloc double[count], beside = stackalloc double[count];
        var heard = 0;
        var missed = 0;
        var behind = 0;
        var before = 0;
        foreach (var (midi, off, isMissed) in notes.AsSpan(..count))
        {
            if (off is { } known)
            {
                asked[heard] = midi;
                sung[heard] = midi + known;
                heard++;
            }
            if (off is { } aside && isMissed)
            {
                beside[missed++] = aside;
                behind += midi != before && IsNear(midi + aside, before, SameDistance) ? 1 : 0;
            }
            before = midi;
        }
        var least = LeastShare * missedCount;
        if (missed >= least)
        {
            if (MostAlike(sung[..heard], OnePitch).Share >= LeastShare && MostAlike(asked[..heard], OnePitch).Share < LeastShare)
                return MissReason.SungOnOnePitch;
            var (off, share) = MostAlike(beside[..missed], SameDistance);
            if (share >= LeastShare && Math.Abs(off) >= LeastOff)
                return Math.Abs(off) > MostOff ? MissReason.SungElsewhere : off < 0 ? MissReason.SungTooLow : MissReason.SungTooHigh;
            if (behind >= least)
                return MissReason.SungElsewhere;
        }
        return bandPower / missedCount > LeastToDrown * voicePower / count ? MissReason.Drowned
            : lateChangeCount >= LeastShare * changeCount ? MissReason.SungElsewhere
            : MissReason.Various;
    }

    /// <summary>
    /// A late voice misses the notes at which the pitch changes, or comes late to them. A repeated one counts, because the voice still
    /// holds the one before.
    /// </summary>
    void AddChange(SungQuestion question)
    {
        var isLate = question.Answer is { } answer ? answer.Lateness > MissedNotes.LeastOff : question.WasSungAround;
        changeCount++;
        lateChangeCount += isLate ? 1 : 0;
    }

    static bool IsNear(double value, double other, double semitones) => Math.Abs(Math.IEEERemainder(value - other, 12)) <= semitones;

    /// <summary>The value near which most others lie, whatever their octave, and what share of them.</summary>
    static (double Value, double Share) MostAlike(ReadOnlySpan<double> values, double near)
    {
        var most = 0;
        var common = 0.0;
        foreach (var value in values)
        {
            var alike = 0;
            foreach (var other in values)
                alike += IsNear(other, value, near) ? 1 : 0;
            if (alike > most)
            {
                most = alike;
                common = value;
            }
        }
        return (common, (double)most / values.Length);
    }
}
