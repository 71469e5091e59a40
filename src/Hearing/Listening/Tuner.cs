namespace Vesk.Hearing;

/// <summary>Reads the pitch of the string struck last, fifty times a second.</summary>
/// <remarks>Each reading is the median of its neighbours in time, so that no stray one gets through.</remarks>
sealed class Tuner(Listener listener)
{
    public const int Length = 3072;
    public const int Interval = Listener.Rate / 50;

    /// <summary>How many later readings are awaited before one is given out.</summary>
    public const int Lag = 5;

    const int Half = Length / 2;
    const int LeastVotes = 2;
    const int VotesWhileSettling = 3;
    const int VotesToFillGap = 3;
    const int SettlingReadings = 4;
    const int EarliestReading = 3;
    const float Louder = 2.25f;
    const float Brighter = 4;
    const float Faded = 0.1f;

    readonly PitchDetector detector = new(Length);
    readonly Glimpse[] recent = new Glimpse[2 * Lag + 1];
    float lastMidi;
    float loudest;
    long due;

    public bool TryRead(out TunerReading reading)
    {
        reading = default;
        if (listener.Count < due)
            return false;
        var isBehind = listener.Count - due >= Interval;
        if (isBehind)
            Array.Clear(recent);
        var end = isBehind ? listener.Count : due;
        due = end + Interval;

        var next = Look(end - Length, recent[^1]);
        recent.AsSpan(1).CopyTo(recent);
        recent[^1] = next;
        reading = Vote(recent[Lag]);
        return true;
    }

    Glimpse Look(long start, Glimpse previous)
    {
        var samples = listener.Clean.Slice(start, Length);
        var isAttack = Dsp.MeanPower(samples[Half..]) > Louder * Dsp.MeanPower(samples[..Half])
            || Dsp.Treble(samples[Half..]) > Brighter * Dsp.Treble(samples[..Half]);
        var (stroke, age) = (previous.Stroke, isAttack ? 0 : previous.Age + 1);
        if (isAttack && !previous.IsAttack)
        {
            detector.Disregard(listener.Clean.Slice(start - Half, Length));
            stroke++;
        }

        // A string that dies away loses partials, but it does not change its octave.
        var (midi, salience, volume) = detector.Detect(samples, age <= SettlingReadings ? 0 : lastMidi);
        loudest = isAttack ? volume : Math.Max(volume, loudest);

        // What is left when the string has faded is the hum of the room.
        if (volume < Faded * loudest && Math.Abs(midi - lastMidi) > 1)
            midi = 0;
        lastMidi = midi > 0 ? midi : lastMidi;
        return new Glimpse(new TunerReading(midi, salience, Dsp.Rms(samples[^(2 * Interval)..])), stroke, age);
    }

    TunerReading Vote(Glimpse middle)
    {
        // Just after an attack the body still rings louder than some partials, so only the latest readings have a say.
        var mostVotes = middle.Age < SettlingReadings ? VotesWhileSettling : recent.Length;
        Span<TunerReading> votes = stackalloc TunerReading[mostVotes];
        var count = 0;
        for (var i = recent.Length - 1; i >= 0 && count < mostVotes; i--)
            if (recent[i] is { IsAttack: false, Reading.Midi: > 0 } && recent[i].Stroke == middle.Stroke)
                votes[count++] = recent[i].Reading;

        // The first readings of an attack are mostly of the time before it.
        var isEarly = middle.IsAttack && recent[Lag + EarliestReading].IsAttack;
        var hasPitch = !isEarly && count >= (middle.IsAttack || middle.Reading.Midi > 0 ? LeastVotes : VotesToFillGap);
        return hasPitch ? Median(votes[..count]) with { Volume = middle.Reading.Volume } : middle.Reading with { Midi = 0 };
    }

    static TunerReading Median(ReadOnlySpan<TunerReading> votes)
    {
        var (median, leastDistance) = (votes[0], double.MaxValue);
        foreach (var candidate in votes)
        {
            var distance = 0.0;
            foreach (var other in votes)
                distance += Math.Abs((double)other.Midi - candidate.Midi);
            if (distance < leastDistance)
                (median, leastDistance) = (candidate, distance);
        }
        return median;
    }

    /// <summary>A reading as it was made. One with an attack in its window is blurred by it, and has no vote.</summary>
    /// <param name="Age">How many readings ago the last attack left the window.</param>
    readonly record struct Glimpse(TunerReading Reading, int Stroke, int Age)
    {
        public bool IsAttack => Age == 0;
    }
}
