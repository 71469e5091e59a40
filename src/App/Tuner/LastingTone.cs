using Vesk.Hearing;

namespace Vesk.App.Tuner;

/// <summary>Tells a string that still rings from one that is newly plucked.</summary>
sealed class LastingTone
{
    const float SamePitch = 0.5f;
    const float Louder = 2;

    TunerReading last;
    float ignoredMidi;
    float softest;

    /// <summary>What sounds now has had its turn.</summary>
    public void Ignore() => (ignoredMidi, softest) = (last.Midi, last.Volume);

    /// <summary>A reading without the tone that is ignored; that one ends with another pitch or a new stroke.</summary>
    public TunerReading Filter(TunerReading reading)
    {
        last = reading;
        softest = Math.Min(softest, reading.Volume);
        var isLasting = Math.Abs(reading.Midi - ignoredMidi) < SamePitch && reading.Volume < Louder * softest;
        if (reading.Midi > 0 && !isLasting)
            ignoredMidi = 0;
        return ignoredMidi > 0 ? reading with { Midi = 0 } : reading;
    }
}
