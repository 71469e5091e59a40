namespace Vesk.App.Notation;

/// <summary>The note values of MusicXML and their lengths.</summary>
static class NoteValue
{
    public const int TicksPerQuarter = 240;

    public static double? Quarters(string? name) => name switch
    {
        "maxima" => 32,
        "long" => 16,
        "breve" => 8,
        "whole" => 4,
        "half" => 2,
        "quarter" => 1,
        "eighth" => 1 / 2.0,
        "16th" => 1 / 4.0,
        "32nd" => 1 / 8.0,
        "64th" => 1 / 16.0,
        "128th" => 1 / 32.0,
        "256th" => 1 / 64.0,
        "512th" => 1 / 128.0,
        "1024th" => 1 / 256.0,
        _ => null,
    };

    public static double Dotted(double quarters, int dots) => quarters * (2 - 1.0 / (1 << Math.Min(dots, 8)));

    /// <summary>The longest value that the app can draw within this length, or the shortest it has.</summary>
    public static DurationType Drawable(double quarters)
    {
        var ticks = (int)DurationType.Duration_whole;
        while (ticks > (int)DurationType.Duration_32nd && ticks > quarters * TicksPerQuarter + 0.5)
            ticks /= 2;
        return (DurationType)ticks;
    }
}
