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

    /// <summary>Fills <paramref name="full"/> from an even frame on.</summary>
    public static void Interpolate(SampleRing half, long frame, Span<float> full)
    {
        Span<float> between = stackalloc float[full.Length / 2];
        var first = frame >> 1;
        for (var tap = 0; tap < Between.Length; tap++)
            Dsp.Add(half.Slice(first - Reach / 2 + 1 + tap, between.Length), between, Between[tap]);
        for (var i = 0; i < between.Length; i++)
        {
            full[2 * i] = half[first + i];
            full[2 * i + 1] = between[i];
        }
    }

    static float[] Kernel(int length, Func<int, double> tap) => [.. Enumerable.Range(0, length).Select(i => (float)tap(i))];
}
