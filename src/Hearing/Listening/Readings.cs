namespace Vesk.Hearing;

/// <param name="Midi">The pitch as a fractional MIDI number; 0 when there is none.</param>
/// <param name="Salience">How clearly the sound has that pitch, from 0 to 10.</param>
/// <param name="Volume">The root mean square of the microphone, 1 being full scale.</param>
public readonly record struct TunerReading(float Midi, float Salience, float Volume);

/// <summary>Which strings of a chord are sounding; bit i of <paramref name="Strings"/> stands for its pitch i.</summary>
public readonly record struct ChordReading(int Strings)
{
    public int Count => int.PopCount(Strings);

    public bool this[int index] => (Strings >> index & 1) != 0;
}

/// <summary>The MIDI numbers of the keys that are sounding, lowest first.</summary>
public sealed record KeyReading(int[] Keys, float Volume);
