namespace Vesk.Hearing;

/// <summary>Reads the pitch of the string struck last, fifty times a second.</summary>
/// <remarks>
/// Which note it is gets settled in the first quarter of a second, from all the sound since the attack and none before it: a
/// clear note shows at once, and a doubtful one is given longer. From then on only its own partials are followed, so that
/// neither the octave nor the string can change while it dies away.
/// </remarks>
sealed class Tuner(SampleRing sound)
{
    public const int Interval = Listener.Rate / 50;

    /// <summary>The seconds by which readings trail the sound: about that long after a pluck they show it.</summary>
    public const double Delay = 0.1;

    // Stretches of sound, in samples.
    const int Shortest = 4 * Interval;
    const int Patience = 7 * Interval;
    const int Longest = 13 * Interval;
    const int SettlingIn = 5 * Interval;
    const int Bridged = 2 * Interval;
    const int Remembered = 6 * Interval;

    // A note without an attack is looked for in the last stretch, against one that ended a while ago.
    const int Searched = 8 * Interval;
    const int SearchedAgainst = 20 * Interval;

    // The guitar's lowest string, slackened by more than an octave.
    const double LowestHertz = 35;

    const float SalienceOfNoise = 1;

    readonly AttackFinder attacks = new();
    PeakFinder notePeaks = NewFinder();
    PeakFinder trialPeaks = NewFinder();
    long due;
    long listeningSince;
    long? attack;
    bool wasAttack;
    double proposedHertz;
    int steadyFor;
    double noteHertz;
    long noteBegan;
    long noteHeard;
    TunerReading last;

    public bool TryRead(out TunerReading reading)
    {
        reading = default;
        if (sound.Count < due)
            return false;
        if (sound.Count - due >= Interval)
        {
            listeningSince = sound.Count;
            due = sound.Count;
            attack = null;
            noteHertz = 0;
            last = default;
        }
        var volume = Dsp.Rms(Last(2 * Interval));
        last = Read();
        reading = last.Midi > 0 ? last with { Volume = volume } : new TunerReading(0, volume > 0 ? SalienceOfNoise : 0, volume);
        due += Interval;
        return true;
    }

    static PeakFinder NewFinder() => new([.. Enumerable.Range(1, Longest / Interval).Select(steps => steps * Interval)]);

    ReadOnlySpan<float> Last(int length) => sound.Slice(due - length, length);

    TunerReading Read()
    {
        WatchForAttack();
        if (attack is { } struck)
        {
            var length = (int)(due - struck);
            if (length >= Shortest)
                Try(length, before: struck - Interval);

            // The attack blurs the note before it, whose last reading stands until the new one is known.
            if (noteBegan != struck && length < Patience)
                return Repeat();
        }
        else if (due - noteHeard > Bridged)
        {
            Try(Searched, before: due - SearchedAgainst);
        }
        return noteHertz > 0 ? Follow() : default;
    }

    void WatchForAttack()
    {
        var isAttack = attacks.IsAttack(Last(AttackFinder.Length));
        if (isAttack && !wasAttack && !(due - attack <= Patience))
        {
            attack = due - Interval;
            proposedHertz = 0;
        }
        else if (due - attack > Longest)
        {
            attack = null;
        }
        wasAttack = isAttack;
    }

    TunerReading Repeat()
    {
        noteHeard = last.Midi > 0 ? due : noteHeard;
        return last;
    }

    /// <summary>Takes what is new in the last stretch for the note, if it is clear and was the same a reading ago.</summary>
    void Try(int length, long before)
    {
        // The share of its pitch by which a note may move in a reading and still be steady.
        const double Steady = 0.002;

        var isBeforeListening = before - length < listeningSince + SettlingIn;
        var earlier = sound.Slice(before - length, length);
        trialPeaks.Disregard(earlier, isBeforeListening);
        var isNoteItself = noteHertz > 0 && noteBegan == due - length;
        var peaks = new Peaks(trialPeaks.Find(Last(length), lag: attack is null ? null : (int)(due - before)));
        var (series, doubt) = PitchDetector.Explain(peaks, LowestHertz, noteHertz);
        if (isNoteItself && series.AddsOnlyOldTo(Series.Follow(peaks, noteHertz)))
            return;
        var power = Math.Max(Dsp.MeanPower(earlier), Dsp.MeanPower(Last(length)));
        var trial = new NoteTrial(series, doubt, (double)length / Listener.Rate, power, isBeforeListening);
        var isClear = (isNoteItself ? trial.IsPossible : trial.IsClear) && trial.IsNew;
        var isSettled = length < Patience
            ? trial.IsBeyondDoubt(proposedHertz)
            : series.IsNear(proposedHertz, PitchDetector.SameNote);
        steadyFor = series.IsNear(proposedHertz, Steady) ? steadyFor + 1 : 0;
        proposedHertz = isClear ? series.Hertz : 0;
        if (!isClear || !isSettled)
            return;

        // A voice glides. While a string rings, another pitch takes its place only once it has kept still; in doubt, for longer.
        var isAnother = last.Midi > 0 && !isNoteItself && !series.IsNear(noteHertz, PitchDetector.SameNote);
        var steadyReadings = length < Patience ? 1 : 2;
        if (isAnother && steadyFor < steadyReadings)
            return;
        noteHertz = series.Hertz;
        noteBegan = due - length;
        noteHeard = due;
        (notePeaks, trialPeaks) = (trialPeaks, notePeaks);
    }

    TunerReading Follow()
    {
        const double LeastClearness = 30;
        const double LeastShare = 0.003;
        const double Damped = 0.002;

        // By what share the pitch can move in a reading: as a peg is turned, and while the note cannot be heard.
        const double Turning = 0.015;
        const double Unheard = 0.004;

        var length = (int)Math.Min(Longest, due - noteBegan);
        var series = Series.Follow(new Peaks(notePeaks.Find(Last(length))), noteHertz);
        var isDamped = attacks.PowerOf(noteHertz) < Damped * series.Power;
        var leeway = length < Longest ? PitchDetector.SameNote : last.Midi > 0 ? Turning : Unheard;
        if (!isDamped && series is { Clearness: > LeastClearness, Share: > LeastShare } && series.IsNear(noteHertz, leeway))
        {
            noteHertz = series.Hertz;
            noteHeard = due;
            return new TunerReading((float)Pitch.ToMidi(noteHertz), (float)(10 * series.Share), 0);
        }
        if (due - noteHeard > Remembered)
            noteHertz = 0;
        return due - noteHeard <= Bridged ? last : default;
    }
}
