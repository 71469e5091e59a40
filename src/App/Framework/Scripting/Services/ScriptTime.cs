namespace Vesk.App.Framework;

/// <summary>The app's clock, for scripts.</summary>
[Scriptable("Time")]
static class ScriptTime
{
    /// <summary>Seconds since the start, as the frames count them.</summary>
    public static double Time => Clock.Time;

    public static float DeltaTime => Clock.DeltaTime;
    public static DateTimeOffset Now => Clock.Now;

    static Clock Clock => Stage.Current.Clock;
}
