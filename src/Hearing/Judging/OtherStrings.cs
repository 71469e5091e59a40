namespace Vesk.Hearing;

/// <summary>
/// Tells a note that was played by itself from one that sounds because a hand went over all strings, or on to another.
/// </summary>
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

    // A string that is only grazed stops within so many frames, and then loses power by this factor in a few of them. One that
    // rings on fades evenly.
    const int FramesOfGraze = 40;
    const int FramesOfStop = 8;
    const float LossOfStop = 4;

    readonly Target[] strings = [.. Enumerable.Range(Lowest, Count).Select(midi => new Target(midi, [midi]))];
    readonly Target own = new();
    readonly Target beside = new();

    long lastSweep = -FramesRemembered;

    /// <summary>The bits that stand for a pitch and those beside it.</summary>
    public static long BitsOf(int midi) => midi is > Lowest and < Lowest + Count ? 7L << (midi - Lowest - 1) : 0;

    /// <summary>
    /// Whether several are struck around a frame. A quick look cannot tell a string that is brushed from the first of them, and
    /// leaves both to a careful one.
    /// </summary>
    /// <param name="expected">The bits of the pitches that may be struck.</param>
    /// <param name="other">The pitch that most likely is struck as well.</param>
    public bool AreSwept(long frame, long expected, bool careful, out int? other)
    {
        var isLikely = frame - lastSweep < FramesRemembered;
        var around = careful ? FramesAround : 0;
        (var surest, var others, other) = Listen(frame - around, frame + around, expected);
        if (!careful)
            return isLikely || surest > AnyOther;
        var isSwept = others >= (isLikely ? MostAfterSweep : MostForOthers);
        lastSweep = isSwept ? frame : -FramesRemembered;
        return isSwept;
    }

    /// <summary>Whether one string is louder than another that has partials to itself.</summary>
    public bool IsLouder(long frame, int midi, int thanMidi)
    {
        ReadOnlySpan<int> both = [midi, thanMidi];
        own.Aim(thanMidi, both);
        beside.Aim(midi, both);
        return !own.Shared[0] && Power(frame, beside) > Power(frame, own);
    }

    public bool CoverGraze(long frame) => ear.Spectra.Cover(frame + FramesOfGraze, careful: false);

    /// <summary>Whether a string that was struck at a frame stops at once, while a louder one sounds on.</summary>
    public bool IsGrazed(long frame, int meant, int louder)
    {
        own.Aim(meant, [meant, louder]);
        for (var at = frame + Step; at <= frame + FramesOfGraze - FramesOfStop; at += Step)
        {
            if (Power(at, own) > LossOfStop * Power(at + FramesOfStop, own))
                return true;
        }
        return false;
    }

    float Power(long frame, Target target)
    {
        var (heard, power) = (ear.Spectra.Brief.Heard, Contrast.Floor);
        for (var partial = 0; partial < Target.Partials; partial++)
        {
            if (!target.Shared[partial])
                power += Contrast.Read(heard[frame].Power, target.Places[partial] * ear.Spectra.Tuning * heard.BinsPerHertz);
        }
        return power;
    }

    (float Surest, float Others, int? Pitch) Listen(long first, long last, long expected)
    {
        Span<float> surest = stackalloc float[Strongest];
        surest.Clear();
        int? pitch = null;
        for (var i = 0; i < Count; i++)
        {
            var odds = 0f;
            for (var frame = first; frame <= last && (expected >> i & 1) == 0; frame += Step)
                odds = Math.Max(odds, ear.Struck(frame, strings[i], careful: false));
            if (odds > Math.Max(surest[0], AnyOther))
                pitch = strings[i].Midi;
            foreach (ref var one in surest)
                (one, odds) = (Math.Max(one, odds), Math.Min(one, odds));
        }
        return (surest[0], Dsp.Sum(surest[1..]), pitch);
    }
}
