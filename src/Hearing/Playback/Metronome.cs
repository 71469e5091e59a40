namespace Vesk.Hearing;

/// <summary>The click on each beat, higher on the first of a bar.</summary>
static class Metronome
{
    const int Length = Sound.DeviceRate / 25;

    static readonly float[] Heavy = Click(2350, 0.5);
    static readonly float[] Light = Click(1760, 0.35);

    public static float At(Metre metre, double songTime, double speed)
    {
        var beat = (long)(songTime / metre.SecondsPerBeat);
        var frame = (songTime - beat * metre.SecondsPerBeat) / speed * Sound.DeviceRate;
        return frame is < 0 or >= Length ? 0 : (beat % metre.Beats == 0 ? Heavy : Light)[(int)frame];
    }

    // Two modes in no harmonic ratio sound like a wood block, and like no note that could be asked for.
    static float[] Click(double hertz, double gain) =>
    [
        .. from frame in Enumerable.Range(0, Length)
           let time = (double)frame / Sound.DeviceRate
           let phase = Math.Tau * hertz * time
           select (float)(gain * Math.Exp(-time / 0.005) * (0.7 * Math.Sin(phase) + 0.3 * Math.Sin(1.53 * phase))),
    ];
}
