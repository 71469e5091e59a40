using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>A fretted instrument and the pitches of its open strings, string 1 first.</summary>
public sealed record StringInstrument(string Name, int[] Open)
{
    public const int HighestFret = 14;

    public static readonly StringInstrument Guitar = new("guitar", [.. OpenStrings.Guitar]);
    public static readonly StringInstrument Ukulele = new("ukulele", [.. OpenStrings.Ukulele]);
    public static readonly StringInstrument[] All = [Guitar, Ukulele];

    public bool IsUkulele => this == Ukulele;

    public Stop At(int number, int fret, int finger = 0) => new(Open[number - 1] + fret, number, fret, finger);
}
