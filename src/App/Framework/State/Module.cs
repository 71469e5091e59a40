namespace Vesk.App.Framework;

/// <summary>The names of the content modules.</summary>
public static class Module
{
    public const string Base = "base";
    public const string Guitar = "guitar";
    public const string Ukulele = "ukulele";
    public const string Musicality = "musicality";
    public const string Keyboard = "keyboard";

    public static string Of(Instrument instrument) => instrument.ToString().ToLowerInvariant();
}
