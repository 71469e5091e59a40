namespace Vesk.Hearing;

/// <summary>Takes out the steady offset of a cheap converter, and rumble below some 10 Hz.</summary>
sealed class DcBlocker
{
    const float Pull = (float)(Math.Tau * 10 / Sound.DeviceRate);

    // Keeps the offset from sinking into the denormal numbers, which are slow.
    const float Tiny = 1e-12f;

    float? offset;

    public float Filter(float sample)
    {
        var rest = sample - (offset ??= sample);
        offset += Math.Abs(rest) > Tiny ? Pull * rest : rest;
        return rest;
    }
}
