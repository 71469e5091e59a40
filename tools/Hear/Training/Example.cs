namespace Vesk.Hear;

/// <summary>A note or chord that is asked for at a frame, and the truth about it; null where neither answer is wrong.</summary>
/// <param name="Times">From the frame to the first and the last string, in frames, where they are near.</param>
sealed record Example(Example.Note[] Notes, bool? IsPlayed, (float First, float Last)? Times)
{
    /// <summary>Descriptions are kept in steps of this size.</summary>
    public const float Step = 1 / 40f;

    /// <summary>Whether a strum ends here with one string a fret off, instead of with the chord; null if with neither.</summary>
    public bool? IsSlip { get; init; }

    /// <summary>How many examples it stands for.</summary>
    public float Weight { get; init; } = 1;

    public static sbyte[] Pack(float[] values) => Array.ConvertAll(
        values, value => (sbyte)float.ConvertToIntegerNative<int>(float.ClampNative(MathF.Round(value / Step), -127, 127)));

    /// <param name="AreStruck">
    /// Whether it, and the notes one and two frets beside it, are among the strings that the strum has reached by this frame.
    /// The engine doesn't ask the last two, but learning them shows the nets what to listen for.
    /// </param>
    public sealed record Note(bool? Begins, bool?[] AreStruck)
    {
        public sbyte[] Description { get; init; } = [];
    }
}
