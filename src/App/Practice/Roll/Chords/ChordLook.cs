using System.Runtime.CompilerServices;
using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>How a chord symbol is shown; worked out once, when its song is loaded.</summary>
/// <param name="Shape">The key of the chord tables: which fret on which string.</param>
sealed record ChordLook(string Name, string Shape, Color Color, Color Ink, int[] Fingers, string FirstFret)
{
    public const float BlockFont = 50;
    public const float LabelFont = 36;
    public const float SmallFont = 30;
    public const float FirstFretFont = 22;

    public static ChordLook Of(Harmony_Node harmony) => Stage.Current.Shared<Known>().Looks.GetValue(harmony, Describe);

    /// <summary>The finger on a string, the index finger being 0; -1 for none.</summary>
    public int FingerOn(int _string) => _string >= 1 && _string <= Fingers.Length ? Fingers[_string - 1] : -1;

    /// <summary>The thinnest string that this one's finger holds at the same fret, with no lower fret in between.</summary>
    public int BarreEnd(Harmony_Node harmony, int _string)
    {
        var end = _string;
        var held = harmony.frame_notes[_string - 1];
        for (var other = _string - 1; other >= 1; other--)
        {
            var note = harmony.frame_notes[other - 1];
            if (note > 0 && note < held)
                break;
            if (note == held && FingerOn(other) == FingerOn(_string))
                end = other;
        }
        return end;
    }

    static ChordLook Describe(Harmony_Node harmony)
    {
        var name = harmony.GetName();
        var shape = harmony.GetChordStringFret();
        var firstFret = harmony.first_frets > 1 ? $"{harmony.first_frets}" : "";
        foreach (var size in new[] { BlockFont, LabelFont, SmallFont })
            CachedText.Prepare(name, size);
        CachedText.Prepare(firstFret, FirstFretFont);
        var fingers = ChordController.GetChordStringHand(shape) ?? [];
        var color = VeskTools.GetChordColor(harmony.root_step);
        var ink = VeskTools.GetChordInk(harmony.root_step);
        return new(name, shape, color, ink, fingers, firstFret);
    }

    sealed class Known
    {
        public ConditionalWeakTable<Harmony_Node, ChordLook> Looks { get; } = [];
    }
}
