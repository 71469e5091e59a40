namespace Vesk.Hearing;

/// <summary>Converts between MIDI numbers and hertz, with A4 at 440.</summary>
public static class Pitch
{
    public const int HighestMidi = 127;

    public static double ToHertz(double midi) => 440 * Math.Pow(2, (midi - 69) / 12);

    public static double ToMidi(double hertz) => 69 + 12 * Math.Log2(hertz / 440);
}
