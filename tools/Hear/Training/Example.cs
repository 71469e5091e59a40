namespace Vesk.Hear;

/// <summary>One question put to the nets and its true answer; the features are kept in steps of <see cref="Step"/>.</summary>
readonly record struct Example(sbyte[] Features, bool Begins)
{
    public const float Step = 1 / 40f;

    public static Example Of(float[] values, bool begins) =>
        new(Array.ConvertAll(values, value => (sbyte)Math.Clamp(MathF.Round(value / Step), -127, 127)), begins);

    public float[] Values(int count) => Array.ConvertAll(Features[..count], feature => feature * Step);
}
