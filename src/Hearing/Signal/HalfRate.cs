namespace Vesk.Hearing;

/// <summary>Converts between the devices' rate and the listener's, which is half of it, without shifting time.</summary>
static class HalfRate
{
    /// <summary>How many frames at the devices' rate the filter looks to either side.</summary>
    public const int Reach = 24;

    static readonly float[] Down = Kernel(2 * Reach, tap => Dsp.LowPass(tap - Reach, 0.47, 2 * Reach));
    static readonly float[] Between = Kernel(Reach, tap => Dsp.LowPass(tap - Reach / 2 + 0.5, 1, Reach));

    public static float Decimate(SampleRing full, long frame) =>
        frame + Reach > full.Count ? 0 : Dsp.Dot(full.Slice(frame - Reach, Down.Length), Down);

    public static float Interpolate(SampleRing half, long frame) =>
        frame % 2 == 0 ? half[frame >> 1] : Dsp.Dot(half.Slice((frame >> 1) - Reach / 2 + 1, Between.Length), Between);

    static float[] Kernel(int length, Func<int, double> tap) => [.. Enumerable.Range(0, length).Select(i => (float)tap(i))];
}
