namespace Vesk.Hearing;

/// <summary>Follows how far the whole instrument is out of tune, from all that is struck near what is asked for.</summary>
sealed class TuningTracker(Spectra spectra)
{
    const int LeastNotes = 3;
    const float MostCents = 55;
    const float LeastNovelty = 0.3f;

    // In cents, for what the learner is told. Sharp frets alone may bring notes 45 apart on strings that the tuner has let pass.
    const float Mistuned = 35;
    const float Uneven = 45;
    const float PerhapsCapo = 80;
    const float Alike = 30;
    const float LeastShareAlike = 0.75f;
    const int MostFretsOff = 3;

    // Strings in tune that speak against an instrument that is off by frets; a single one may only seem to be in tune.
    const int LeastInTune = 2;

    // Shares of a note's partials, or of a chord's notes. The judge makes do with fewer partials, because others may belong to
    // other notes of the chord; what the learner is told must be sure.
    const float LeastShare = 0.6f;
    const float LeastShareToJudge = 0.4f;

    // The votes that the judge goes by, the sure ones among them, of these the ones that the nets hear too, and all that was
    // played in place of what was asked for. Some partials of a wrong note may lie as if the right one were out of tune, but the
    // nets don't hear that one there. So of single strings only those tell that the nets hear.
    readonly TuningVotes votes = new();
    readonly TuningVotes sureVotes = new();
    readonly TuningVotes heardVotes = new();
    readonly TuningVotes allVotes = new();

    public bool IsKnown => votes.Count >= LeastNotes;

    /// <summary>What the learner's right strings suffer from.</summary>
    public Mistuning Mistuning { get; private set; }

    public void Reset()
    {
        votes.Clear();
        spectra.Tuning = 1;
        ForgetMistuning();
    }

    /// <summary>What is told begins anew, while the judge goes on with what it knows.</summary>
    public void ForgetMistuning()
    {
        sureVotes.Clear();
        heardVotes.Clear();
        allVotes.Clear();
        Mistuning = Mistuning.None;
    }

    /// <summary>Until enough is known of the whole instrument, each note is heard as it is tuned itself.</summary>
    public void Learn(long frame, ReadOnlySpan<ExpectedNote> notes)
    {
        if (notes is not [.., var last])
            return;
        if (spectra.Brief.Novelty(frame) >= LeastNovelty)
        {
            LearnOffsets(frame, notes);
            Mistuning = FindMistuning();
        }
        var cents = IsKnown ? Median(votes) : votes[last.Target.Midi] is { } own && Math.Abs(own) < MostCents ? own : 0;
        spectra.Tuning = MathF.Pow(2, Math.Clamp(cents, -MostCents, MostCents) / 1200);
    }

    static float Median(TuningVotes votes)
    {
        Span<float> sorted = stackalloc float[votes.Count];
        votes.CopySorted(sorted);
        return sorted[sorted.Length / 2];
    }

    /// <summary>
    /// Looks by how many frets the notes are off, as on an instrument that is tuned much too low or has a capo. In a chord another
    /// string may lie beside one of them, but not beside most.
    /// </summary>
    void LearnOffsets(long frame, ReadOnlySpan<ExpectedNote> notes)
    {
        Span<float?> offsets = stackalloc float?[notes.Length];
        for (var i = 0; i <= 2 * MostFretsOff; i++)
        {
            var frets = i % 2 == 0 ? i / 2 : -(i + 1) / 2;
            var heard = 0;
            for (var note = 0; note < notes.Length; note++)
            {
                var (cents, share) = OffsetOf(notes[note].Target, frame, frets);
                offsets[note] = share >= LeastShare ? cents : null;
                heard += offsets[note] is null ? 0 : 1;
                if (frets == 0 && share >= LeastShareToJudge)
                    votes.Add(notes[note].Target.Midi, cents);
                if (frets == 0 && share >= LeastShare && notes[note].LastHeard >= frame - 1)
                    heardVotes.Add(notes[note].Target.Midi, cents);
            }
            if (frets == 0)
                Add(sureVotes, notes, offsets, frets);
            if (heard < LeastShare * notes.Length)
                continue;
            Add(allVotes, notes, offsets, frets);
            if (frets != 0)
                CorrectVotes(notes, offsets);
            return;
        }
    }

    /// <summary>
    /// The first moment of a wrong note may pass for the right one, far out of tune. Once it is heard for what it is, it tells by how
    /// much it lies beside its own fret.
    /// </summary>
    void CorrectVotes(ReadOnlySpan<ExpectedNote> notes, ReadOnlySpan<float?> offsets)
    {
        for (var note = 0; note < notes.Length; note++)
        {
            var midi = notes[note].Target.Midi;
            if (offsets[note] is { } offset && Math.Abs(offset) < Alike && votes[midi] is not null)
                votes.Add(midi, offset);
        }
    }

    static void Add(TuningVotes votes, ReadOnlySpan<ExpectedNote> notes, ReadOnlySpan<float?> offsets, int frets)
    {
        for (var note = 0; note < notes.Length; note++)
        {
            if (offsets[note] is { } offset)
                votes.Add(notes[note].Target.Midi, offset + 100 * frets);
        }
    }

    Mistuning FindMistuning()
    {
        if (CommonOffset(allVotes) is not { } cents || Math.Abs(cents) >= PerhapsCapo && CountInTune(heardVotes) >= LeastInTune)
            cents = CommonOffset(sureVotes) ?? 0;
        if (Math.Abs(cents) > Mistuned)
            return cents < 0 ? Mistuning.TooLow : cents < PerhapsCapo ? Mistuning.TooHigh : Mistuning.PerhapsCapo;
        return Math.Max(Spread(allVotes), Spread(heardVotes)) > Uneven ? Mistuning.Uneven : Mistuning.None;
    }

    static int CountInTune(TuningVotes votes)
    {
        Span<float> sorted = stackalloc float[votes.Count];
        votes.CopySorted(sorted);
        var count = 0;
        foreach (var cents in sorted)
            count += Math.Abs(cents) < Alike ? 1 : 0;
        return count;
    }

    /// <summary>How many cents lie between the lowest and the highest string; what is off by a fret was a wrong note.</summary>
    static float Spread(TuningVotes votes)
    {
        Span<float> sorted = stackalloc float[votes.Count];
        votes.CopySorted(sorted);
        var lowest = PerhapsCapo;
        var highest = -PerhapsCapo;
        var count = 0;
        foreach (var cents in sorted)
        {
            if (Math.Abs(cents) < PerhapsCapo)
            {
                lowest = Math.Min(lowest, cents);
                highest = Math.Max(highest, cents);
                count++;
            }
        }
        return count < LeastNotes ? 0 : highest - lowest;
    }

    /// <summary>
    /// By how many cents most pitches are off; null when they don't agree. Frets beside the right ones are the instrument's fault only
    /// where no string is in tune.
    /// </summary>
    static float? CommonOffset(TuningVotes votes)
    {
        if (votes.Count < LeastNotes)
            return null;
        Span<float> sorted = stackalloc float[votes.Count];
        votes.CopySorted(sorted);
        var median = sorted[sorted.Length / 2];
        var alike = 0;
        var inTune = 0;
        foreach (var cents in sorted)
        {
            alike += Math.Abs(cents - median) < Alike ? 1 : 0;
            inTune += Math.Abs(cents) < Alike ? 1 : 0;
        }
        return alike < LeastShareAlike * sorted.Length || Math.Abs(median) >= PerhapsCapo && inTune > 0 ? null : median;
    }

    /// <summary>
    /// How many cents a note's new partials lie beside their places, or those of a note some frets higher, and what share of
    /// them agrees: 0 when that tells nothing.
    /// </summary>
    (float Cents, float Share) OffsetOf(Target target, long frame, int frets)
    {
        const float Reach = 1.08f;
        const float LargestOffset = 60;
        const float Agreement = 12;
        const int LeastPartials = 3;

        var heard = spectra.Brief.Heard;
        var fret = MathF.Pow(2, frets / 12f);
        float[] after = heard[frame].Power, before = heard[frame - spectra.Brief.FramesBack].Power;
        Span<float> cents = stackalloc float[Target.Partials];
        cents.Fill(float.NaN);
        var found = 0;
        for (var partial = 0; partial < cents.Length; partial++)
        {
            var hertz = target.Places[partial] * fret;
            if (hertz is < 400 or > 4500)
                continue;
            var bin = hertz * heard.BinsPerHertz;
            int low = (int)(bin / Reach), high = (int)(bin * Reach) + 1, peak = low;
            for (var other = low; other <= high; other++)
                peak = after[other] > after[peak] ? other : peak;
            if (peak == low || peak == high || after[peak] < 6 * before[peak] + 1e-10f)
                continue;
            var exact = peak + Dsp.PeakOffset(Math.Log(after[peak - 1]), Math.Log(after[peak]), Math.Log(after[peak + 1]));
            cents[partial] = (float)(1200 * Math.Log2(exact / bin));
            found++;
        }
        var common = 0f;
        var most = 0;
        var partials = 0;
        foreach (var centre in cents)
        {
            var sum = 0f;
            var agreeing = 0;
            var which = 0;
            for (var partial = 0; partial < cents.Length; partial++)
            {
                if (Math.Abs(cents[partial] - centre) < Agreement)
                {
                    sum += cents[partial];
                    agreeing++;
                    which |= 1 << partial;
                }
            }
            if (agreeing > most)
            {
                common = sum / agreeing;
                most = agreeing;
                partials = which;
            }
        }

        // A note on another string may be a fifth lower. Its partials lie at every second place, but not at neighbouring ones.
        var isOther = frets != 0 && target.ChordSize == 1 && (partials & partials << 1) == 0;
        return (common, most >= LeastPartials && !isOther && Math.Abs(common) < LargestOffset ? (float)most / found : 0);
    }
}
