using Vesk.Hearing;

namespace Vesk.App.Tuner;

/// <summary>
/// Tells a learner whose strings are out of tune so. The engine allows for an instrument that is off as a whole, but not for much
/// more than half a semitone, and not for strings that disagree.
/// </summary>
public static class TuningAdvice
{
    /// <summary>The one of four texts that fits; null while the instrument is near enough.</summary>
    public static string? Choose(string tooLow, string tooHigh, string perhapsCapo, string uneven) => PeluAU.Engine.Mistuning switch
    {
        Mistuning.TooLow => StrRes.GetText(tooLow),
        Mistuning.TooHigh => StrRes.GetText(tooHigh),
        Mistuning.PerhapsCapo => StrRes.GetText(perhapsCapo),
        Mistuning.Uneven => StrRes.GetText(uneven),
        _ => null,
    };
}
