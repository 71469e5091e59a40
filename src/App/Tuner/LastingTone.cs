using Vesk.Hearing;

namespace Vesk.App.Tuner;

/// <summary>Tells a string that still rings from one that is newly plucked.</summary>
sealed class LastingTone
{
    const float SamePitch = 0.5f;
    const float Louder = 2;

    // Readings from a stroke, which is loud at once, until they tell which string it was.
    const int ReadingsToSettle = 10;

    TunerReading last;
    float ignoredMidi;
    float softest;
    int sinceStroke;

    /// <summary>What sounds now has had its turn.</summary>
    public void Ignore() => Ignore(last);

    public void Ignore(TunerReading reading)
    {
        ignoredMidi = reading.Midi;
        softest = reading.Volume;
        sinceStroke = 0;
    }

    /// <summary>A reading without the tone that is ignored; that one ends with another pitch or a new stroke.</summary>
    public TunerReading Filter(TunerReading reading)
    {
        last = reading;
        softest = Math.Min(softest, reading.Volume);
        if (sinceStroke > 0 || reading.Volume >= Louder * softest)
            sinceStroke++;
        var isLasting = Math.Abs(reading.Midi - ignoredMidi) < SamePitch && sinceStroke < ReadingsToSettle;
        if (reading.Midi > 0 && !isLasting)
            ignoredMidi = 0;
        return ignoredMidi > 0 ? reading with { Midi = 0 } : reading;
    }
}
