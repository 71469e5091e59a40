namespace Vesk.Songs;

/// <summary>How a pitch is written: letter, sharp (1) or flat (-1), and octave.</summary>
public readonly record struct Spelling(char Letter, int Alter, int Octave)
{
    const string Letters = "CDEFGAB";
    const string Fifths = "FCGDAEB";
    static readonly int[] Naturals = [0, 2, 4, 5, 7, 9, 11];

    /// <summary>Lines and spaces of the staff, counted from C0.</summary>
    public int Step => Octave * 7 + Letters.IndexOf(Letter);

    public static int Natural(char letter) => Naturals[Letters.IndexOf(letter)];

    /// <summary>Of a name that begins like C, F# or Bb: the semitones above C, from -1 to 12.</summary>
    public static int Semitones(string name) => Natural(name[0]) + AlterOf(name);

    public static int AlterOf(string name) => name switch { [_, '#', ..] => 1, [_, 'b', ..] => -1, _ => 0 };

    /// <summary>The MIDI number of a note written like C4, F#3 or Bb2.</summary>
    public static int Pitch(string name) => 12 * (name[^1] - '0' + 1) + Semitones(name);

    public static int ClassOf(int pitch) => (pitch % 12 + 12) % 12;

    /// <summary>The key signature's sign on a letter; flat keys have fewer than 0 sharps.</summary>
    public static int AlterInKey(char letter, int sharps) => (int)Math.Floor((sharps + 6 - Fifths.IndexOf(letter)) / 7.0);

    /// <summary>The number of sharps of the major key on this letter.</summary>
    public static int SharpsOf(char letter) => Fifths.IndexOf(letter) - 1;

    /// <summary>The letter of the major key with so many sharps, if its name is a letter alone.</summary>
    public static char? MajorKey(int sharps) => sharps is >= -1 and <= 5 ? Fifths[sharps + 1] : null;

    /// <summary>Of the twelve neighbours on the circle of fifths around the key, the one with this pitch.</summary>
    public static Spelling Of(int pitch, int sharps)
    {
        var place = Math.Min(sharps - 2, -1);
        while (ClassOf(place * 7) != ClassOf(pitch))
            place++;
        var alter = (int)Math.Floor((place + 1) / 7.0);
        return new Spelling(Fifths[place + 1 - 7 * alter], alter, (pitch - alter) / 12 - 1);
    }
}
