namespace Vesk.Hearing;

/// <summary>Reads the pitch of a string fifty times a second.</summary>
sealed class Tuner(Listener listener)
{
    public const int Length = 3072;
    public const int Interval = Listener.Rate / 50;

    const float FreshAttack = 1.3f;

    readonly PitchDetector detector = new(Length);
    TunerReading last;
    long due;

    public bool TryRead(out TunerReading reading)
    {
        reading = default;
        if (listener.Count < due)
            return false;
        var end = listener.Count - due < Interval ? due : listener.Count;
        due = end + Interval;
        var samples = listener.Clean.Slice(end - Length, Length);

        // A string that dies away loses partials, but it does not change its octave.
        var struckAnew = Dsp.Rms(samples[(Length / 2)..]) > FreshAttack * Dsp.Rms(samples[..(Length / 2)]);
        last = detector.Detect(samples, struckAnew ? 0 : last.Midi);
        reading = last with { Volume = Dsp.Rms(samples[^(2 * Interval)..]) };
        return true;
    }
}
