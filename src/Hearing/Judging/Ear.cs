namespace Vesk.Hearing;

/// <summary>Tells how likely it is that a note, or any stroke at all, begins at a frame, and exactly where.</summary>
sealed class Ear
{
    /// <summary>The log-odds from which on a string may have slipped.</summary>
    public const float PerhapsSlip = 3;

    const float LeastProminenceDb = 5;
    const float DoubtPerDb = 1.5f;

    // Missed notes in a row after which probably nobody plays, and what seems to be a note is rather a speaker that distorts.
    const int MissedByNobody = 4;
    const float LeastProminenceDbOfNobody = 9;

    // The right note speaks against a wrong one, but may be silent, or be heard in another string's partials.
    const float ShareOfRight = 0.15f;

    // Log-odds by which the sum of the two answers about a note a fret beside the right one lies lower than a single answer.
    const float BesideBonus = 4.5f;

    // In log-odds. What is less than certain must also ring on.
    const float CertainSlip = 7;

    readonly Nets nets = Nets.Trained;
    readonly Outline outline;
    readonly CloseUp closeUp;
    readonly Target other = new();
    readonly float[] description = new float[Nets.DescriptionLength];

    public Ear(Listener listener, Timeline timeline)
    {
        Listener = listener;
        Timeline = timeline;
        Spectra = new Spectra(listener);
        outline = new Outline(Spectra);
        closeUp = new CloseUp(Spectra);
        Tuning = new TuningTracker(Spectra);
        OtherStrings = new OtherStrings(this);
        NewTones = new NewTones(listener);
    }

    public Listener Listener { get; }

    public Timeline Timeline { get; }

    public Spectra Spectra { get; }

    public TuningTracker Tuning { get; }

    public OtherStrings OtherStrings { get; }

    public NewTones NewTones { get; }

    public PitchDetector Voice { get; } = new(length: 1536);

    /// <summary>How many notes in a row were missed.</summary>
    public int Missed { get; set; }

    /// <summary>The log-odds that a note begins at a frame, roughly and cheaply.</summary>
    public float Glance(long frame, Target target)
    {
        var values = description.AsSpan(^Outline.Count..)[..Outline.GlanceCount];
        outline.Describe(frame, target, values);
        return nets.GlanceAt(values);
    }

    /// <summary>The log-odds that a note begins at a frame, more exactly; hopeless ones are not worked out.</summary>
    public float Begins(long frame, Target target) => Hear(frame, target, careful: false).Begins;

    /// <summary>The log-odds that it begins there or earlier in the same strum.</summary>
    public float Struck(long frame, Target target, bool careful) => Hear(frame, target, careful).Struck;

    /// <summary>Whether some notes are played together at a frame; each of them also remembers what was heard of it.</summary>
    public Opinion Weigh(long frame, ReadOnlySpan<ExpectedNote> notes, bool careful, double lateness)
    {
        if (!careful && !HasChance(frame, notes))
            return Opinion.None;
        Span<float> summaries = stackalloc float[notes.Length * Nets.NoteSummary];
        for (var i = 0; i < notes.Length; i++)
        {
            var summary = summaries.Slice(i * Nets.NoteSummary, Nets.NoteSummary);
            Summarise(frame, notes[i].Target, careful, summary);
            if (!careful)
                notes[i].Remember(frame, summary, lateness);
        }
        return nets.Conclude(summaries);
    }

    /// <summary>How much a careful look finds to speak for a chord, whether it is asked for or not.</summary>
    public Opinion WeighAs(long frame, ReadOnlySpan<int> chord)
    {
        Span<float> summaries = stackalloc float[chord.Length * Nets.NoteSummary];
        for (var i = 0; i < chord.Length; i++)
        {
            other.Aim(chord[i], chord);
            Summarise(frame, other, careful: true, summaries.Slice(i * Nets.NoteSummary, Nets.NoteSummary));
        }
        return nets.Conclude(summaries);
    }

    /// <summary>How much speaks for a chord of which some string sounds another note than its own.</summary>
    public float SlipOdds(long frame, ReadOnlySpan<ExpectedNote> notes, bool careful)
    {
        Span<int> chord = stackalloc int[notes.Length];
        PitchesOf(notes, chord);
        var most = 2 * Opinion.Never;
        Span<float> answers = stackalloc float[ExpectedNote.Answers];
        foreach (var note in notes)
        {
            if (careful || !note.Recall(frame, answers))
                Summarise(frame, note.Target, careful, answers);
            most = Math.Max(most, SlipOdds(frame, note.Target, chord, careful, answers, note.Slips));
        }
        return most;
    }

    /// <summary>
    /// Tells for sure whether a chord has slipped, once <see cref="NewTones"/> covers its last string: what its first moment left in
    /// doubt must also ring on.
    /// </summary>
    public bool HasSlipped(long first, long last, ReadOnlySpan<ExpectedNote> notes)
    {
        Span<int> chord = stackalloc int[notes.Length];
        PitchesOf(notes, chord);
        NewTones.Compare(first, last);
        foreach (var note in notes)
        {
            if (HasSlipped(last, note, chord))
                return true;
        }
        return false;
    }

    /// <summary>
    /// Whether a chord's lowest string sounds a lower note than its own. The nets may miss that among so many partials of the others.
    /// </summary>
    /// <param name="least">How loud that note's first partial has to be against the right one's.</param>
    public bool IsLower(long first, long last, ReadOnlySpan<ExpectedNote> notes, float least)
    {
        var lowest = notes[0];
        foreach (var note in notes)
            lowest = note.Target.Midi < lowest.Target.Midi ? note : lowest;
        NewTones.Compare(first, last);
        for (var step = Slips.Lowest; step < -1; step++)
        {
            if (lowest.Slips.Include(step) && NewTones.OverRight(lowest.Target.Midi, step, Spectra.Tuning) > least)
                return true;
        }
        return false;
    }

    /// <summary>
    /// On the nets' scale, how much a note looks like a remnant of the backing track. The nets have learnt that too, but
    /// only for rooms like those they have met.
    /// </summary>
    public float EchoDoubt(long frame, Target target)
    {
        if (!Listener.HasEchoSince(frame * Listener.Hop))
            return 0;
        var prominenceDb = 10 * MathF.Log10(Spectra.Brief.Prominence(frame, target, Spectra.Tuning));
        var least = Missed < MissedByNobody ? LeastProminenceDb : LeastProminenceDbOfNobody;
        return DoubtPerDb * Math.Max(0, least - prominenceDb);
    }

    /// <summary>
    /// Whether a note sounds like a string that is stopped: that only takes power away, at its partials and in the treble.
    /// </summary>
    public bool IsStopped(long frame, Target target)
    {
        const float Audible = 3e-5f;
        const float LeastLossDb = 7;

        var sides = Spectra.Brief[frame];
        var scale = Spectra.Tuning * Spectra.Brief.Heard.BinsPerHertz;
        Span<(float Before, float After)> levels = stackalloc (float, float)[Target.Partials];
        var loudest = 0f;
        for (var partial = 0; partial < levels.Length; partial++)
        {
            var bin = target.Places[partial] * scale;
            var (before, after) = levels[partial] = (Contrast.Read(sides.Before, bin), Contrast.Read(sides.After, bin));
            loudest = Math.Max(loudest, Math.Max(before, after));
        }
        var lossDb = 0f;
        var audible = 0;
        var floor = Audible * loudest;
        foreach (var (before, after) in levels)
        {
            if (Math.Max(before, after) > floor)
            {
                lossDb += 10 * MathF.Log10(Math.Max(before, floor) / after);
                audible++;
            }
        }
        return lossDb > LeastLossDb * audible && !HasPickNoise(frame);
    }

    /// <summary>
    /// On the nets' scale, how clearly the treble jumps at a frame above what was there and what the speaker adds.
    /// </summary>
    public float Stroke(long frame)
    {
        const int After = 3 * Listener.Hop;
        const int Before = 6 * Listener.Hop;
        const float TrebleHertz = 1000;
        const float LeastRiseDb = 4;

        // A band is often shrillest on the very beats on which strings are muted. Whoever plays gets the benefit of that doubt.
        var (leak, removed) = Missed < MissedByNobody ? (0.7f, 0.1f) : (2, 0.3f);
        var start = frame * Listener.Hop;
        var echo = leak * Listener.LeakPower(start, 8 * Listener.Hop, TrebleHertz) + removed * Treble(Listener.Removed, start, After);
        var rise = Treble(Listener.Clean, start, After) / (Treble(Listener.Clean, start - Before, Before) + echo + 1e-9f);
        return 10 * MathF.Log10(rise + 1e-9f) - LeastRiseDb;
    }

    /// <summary>The sample near a frame at which the treble's steepest rise gets under way; null when it hardly rises.</summary>
    public long? Onset(long frame)
    {
        const int Step = 6;
        const int Width = 48;
        const int StepsBefore = 56;
        const int Steps = 136;
        const int RiseSteps = 16;
        const float LeastRise = 0.7f;
        const float ShareOfRise = 0.4f;

        var first = frame * Listener.Hop - StepsBefore * Step;
        var floor = 0.3f * Treble(Listener.Clean, first - 8 * Width, 8 * Width) + 1e-12f;
        Span<float> level = stackalloc float[Steps];
        for (var step = 0; step < Steps; step++)
            level[step] = MathF.Log(Treble(Listener.Clean, first + step * Step - Width / 2, Width) + floor);

        var steepest = -1;
        var rise = LeastRise;
        for (var step = 0; step + RiseSteps < Steps; step++)
        {
            if (level[step + RiseSteps] - level[step] > rise)
            {
                steepest = step;
                rise = level[step + RiseSteps] - level[step];
            }
        }
        if (steepest < 0)
            return null;
        var onset = steepest;
        while (level[onset] < level[steepest] + ShareOfRise * rise)
            onset++;
        return first + onset * Step + Width / 4;
    }

    static float Treble(SampleRing signal, long start, int length) => Dsp.Treble(signal.Slice(start - 1, length + 1));

    bool HasPickNoise(long frame)
    {
        const int Reach = 4;
        const int FirstBin = 60;
        const float LeastRise = 1.6f;

        for (var at = frame - Reach; at <= frame + Reach; at++)
        {
            if (Noise(at + Reach) > LeastRise * Noise(at))
                return true;
        }
        return false;

        float Noise(long at) => Dsp.Sum(Spectra.Moments[at].Power.AsSpan(FirstBin)) + 1e-9f;
    }

    bool HasChance(long frame, ReadOnlySpan<ExpectedNote> notes)
    {
        foreach (var note in notes)
        {
            if (Glance(frame, note.Target) > Nets.Hopeless)
                return true;
        }
        return false;
    }

    (float Begins, float Struck) Hear(long frame, Target target, bool careful)
    {
        if (Glance(frame, target) < Nets.Hopeless / 2)
            return (Opinion.Never, Opinion.Never);
        Span<float> answers = stackalloc float[2];
        SummariseGlanced(frame, target, careful, answers);
        return (answers[0], answers[1]);
    }

    bool HasSlipped(long last, ExpectedNote note, ReadOnlySpan<int> chord)
    {
        var own = note.Target;
        Span<float> answers = stackalloc float[3 * ExpectedNote.Answers];
        ReadOnlySpan<long> frames = [last, last + 2, last + 5];
        for (var i = 0; i < frames.Length; i++)
            Summarise(frames[i], own, careful: true, answers.Slice(ExpectedNote.Answers * i, ExpectedNote.Answers));
        for (var step = Slips.Lowest; step <= Slips.Highest; step++)
        {
            if (!note.Slips.Include(step))
                continue;
            var odds = 2 * Opinion.Never;
            for (var i = 0; i < frames.Length; i++)
                odds = Math.Max(odds, SlipOdds(frames[i], own.Midi, step, chord, careful: true, answers[(ExpectedNote.Answers * i)..]));
            if (odds > CertainSlip && Tuning.IsKnown
                || odds > PerhapsSlip && NewTones.Include(own.Midi + step, chord, Spectra.Tuning))
            {
                return true;
            }
        }
        return false;
    }

    float SlipOdds(long frame, Target own, ReadOnlySpan<int> chord, bool careful, ReadOnlySpan<float> answers, Slips slips)
    {
        var most = 2 * Opinion.Never;
        for (var step = Slips.Lowest; step <= Slips.Highest; step++)
        {
            if (slips.Include(step))
                most = Math.Max(most, SlipOdds(frame, own.Midi, step, chord, careful, answers));
        }
        return most;
    }

    /// <summary>
    /// Another string may well have the missed note's name, so the wrong note itself is looked for, as one of the chord that would
    /// then sound; one a fret beside the right one also in what is heard of that.
    /// </summary>
    /// <param name="own">The answers to the right one.</param>
    float SlipOdds(long frame, int midi, int step, ReadOnlySpan<int> chord, bool careful, ReadOnlySpan<float> own)
    {
        if (chord.Contains(midi + step))
            return 2 * Opinion.Never;
        var wrong = Struck(frame, other.AimBeside(midi, step, chord), careful);
        var beside = step == -1 ? own[2] : step == 1 ? own[3] : Opinion.Never;
        return Math.Max(wrong - ShareOfRight * own[1], beside + wrong + BesideBonus);
    }

    public static void PitchesOf(ReadOnlySpan<ExpectedNote> notes, Span<int> chord)
    {
        for (var i = 0; i < notes.Length; i++)
            chord[i] = notes[i].Target.Midi;
    }

    void Summarise(long frame, Target target, bool careful, Span<float> summary)
    {
        outline.Describe(frame, target, description.AsSpan(^Outline.Count..)[..Outline.GlanceCount]);
        SummariseGlanced(frame, target, careful, summary);
    }

    /// <summary>Goes on from what the last glance has described.</summary>
    void SummariseGlanced(long frame, Target target, bool careful, Span<float> summary)
    {
        closeUp.Describe(frame, target, careful, description);
        outline.DescribeRest(frame, target, description.AsSpan(^Outline.Count..)[Outline.GlanceCount..]);
        nets.Summarise(description, summary);
    }
}
