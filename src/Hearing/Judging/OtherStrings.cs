namespace Vesk.Hearing;

/// <summary>Tells a note that was played by itself from one that sounds because a hand went over all strings.</summary>
sealed class OtherStrings(Ear ear)
{
    const int Lowest = 36;
    const int Count = 55;
    const int Strongest = 4;
    const int FramesAround = 12;
    const int Step = 2;

    // In log-odds. One string may be brushed by accident; what speaks for more of them is added up.
    const float AnyOther = 3;
    const float MostForOthers = 7;
    const float MostAfterSweep = 3;

    // Who has just gone over all strings will do so again, so that quick answers are left alone for a while, or until one string
    // is played by itself.
    const int FramesRemembered = 600;

    readonly Target[] strings = [.. Enumerable.Range(Lowest, Count).Select(midi => new Target(midi, [midi]))];

    long lastSweep = -FramesRemembered;

    /// <summary>The bits that stand for a pitch and those beside it.</summary>
    public static long BitsOf(int midi) => midi is > Lowest and < Lowest + Count ? 7L << (midi - Lowest - 1) : 0;

    /// <summary>
    /// Whether several are struck around a frame. A quick look cannot tell a string that is brushed from the first of them, and
    /// leaves both to a careful one.
    /// </summary>
    /// <param name="expected">The bits of the pitches that may be struck.</param>
    public bool AreSwept(long frame, long expected, bool careful)
    {
        var isLikely = frame - lastSweep < FramesRemembered;
        if (!careful)
            return isLikely || Listen(frame, frame, expected).Surest > AnyOther;
        var others = Listen(frame - FramesAround, frame + FramesAround, expected).Others;
        var isSwept = others >= (isLikely ? MostAfterSweep : MostForOthers);
        lastSweep = isSwept ? frame : -FramesRemembered;
        return isSwept;
    }

    (float Surest, float Others) Listen(long first, long last, long expected)
    {
        Span<float> surest = stackalloc float[Strongest];
        surest.Clear();
        for (var i = 0; i < Count; i++)
        {
            var odds = 0f;
            for (var frame = first; frame <= last && (expected >> i & 1) == 0; frame += Step)
                odds = Math.Max(odds, ear.Struck(frame, strings[i], careful: false));
            foreach (ref var one in surest)
                (one, odds) = (Math.Max(one, odds), Math.Min(one, odds));
        }
        return (surest[0], Dsp.Sum(surest[1..]));
    }
}
