namespace Vesk.Hearing;

/// <summary>Reads the pitch of a string fifty times a second.</summary>
sealed class Tuner(Listener listener)
{
    public const int Length = 3072;
    public const int Interval = Listener.Rate / 50;

    const float FreshAttack = 1.5f;
    const float Faded = 0.1f;

    readonly PitchDetector detector = new(Length);
    float lastMidi;
    float loudest;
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
        var (midi, salience, volume) = detector.Detect(samples, struckAnew ? 0 : lastMidi);
        loudest = struckAnew ? volume : Math.Max(volume, loudest);

        // What is left when the string has faded is the hum of the room.
        if (volume < Faded * loudest && Math.Abs(midi - lastMidi) > 1)
            midi = 0;
        lastMidi = midi > 0 ? midi : lastMidi;
        reading = new TunerReading(midi, salience, Dsp.Rms(samples[^(2 * Interval)..]));
        return true;
    }
}
