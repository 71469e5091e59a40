namespace Vesk.App.Tuner;

/// <summary>
/// Tells a learner whose strings are all out of tune alike. The engine allows for that, but not for much more than half a
/// semitone.
/// </summary>
public static class WholeInstrument
{
    const double MostCents = 35;

    /// <summary>The text with one of two ids; null while the instrument is near enough.</summary>
    public static string? IsOff(string tooLow, string tooHigh) => PeluAU.Engine.CentsOff switch
    {
        < -MostCents => StrRes.GetText(tooLow),
        > MostCents => StrRes.GetText(tooHigh),
        _ => null,
    };
}
