namespace Vesk.Hearing;

/// <summary>
/// Tells a note that was played by itself from one that sounds because a hand went over all strings or keys, or on to another.
/// </summary>
sealed class OtherStrings(Ear ear)
{
    const int Step = 2;

    // In log-odds. One string may be brushed by accident; what speaks for more of them is added up.
    const float MostForOthers = 4.5f;
    const float MostAfterSweep = 1;

    // Pairs of neighbouring keys that a hand presses at least when it lies on them. No accompaniment does.
    const int LeastPairs = 2;
    const int LeastPairsAfterSweep = 1;

    // Whoever has just gone over all strings will do so again, so that quick answers are left alone for a while, or until one
    // string is played by itself.
    const int FramesRemembered = 600;

    // Frames within which a string stops that is only grazed; frames of the stop itself, and the factor by which it then loses
    // power. A string that rings on fades evenly.
    const int FramesOfGraze = 40;
    const int FramesOfStop = 8;
    const float LossOfStop = 4;

    readonly Target own = new();
    readonly Target beside = new();

    long lastSweep = -FramesRemembered;

    public Beginnings Beginnings { get; } = new(ear);

    /// <param name="expected">The bits of all pitches that may be played now.</param>
    public void Listen(long expected)
    {
        var latest = Beginnings.Latest;
        Beginnings.Listen(expected);
        if (Beginnings.Latest > latest && Beginnings.Beside(Beginnings.Latest).Others > MostForOthers)
            lastSweep = Beginnings.Latest;
    }

    /// <summary>Whether nothing speaks for other strings that are struck around a frame.</summary>
    public bool IsAlone(long frame) => !IsLikelySwept(frame) && Beginnings.Beside(frame).Clearest is null;

    /// <summary>Whether several strings that nobody asked for are struck in one stroke with one that begins at a frame.</summary>
    public bool AreSwept(long frame, bool isLastLook) => Remember(
        frame, Beginnings.Beside(frame).Others > (IsLikelySwept(frame) ? MostAfterSweep : MostForOthers), isLastLook);

    /// <summary>The same as <see cref="IsAlone"/> for a key, which other keys may accompany.</summary>
    public bool IsFreeKey(long frame, int midi, long expected) =>
        !IsLikelySwept(frame) && Beginnings.PairsAround(frame, midi, expected) == 0;

    /// <summary>Whether a key is pressed at a frame by a hand that lies on all keys around it.</summary>
    public bool AreUnderHand(long frame, int midi, long expected) => Remember(
        frame, Beginnings.PairsAround(frame, midi, expected) >= (IsLikelySwept(frame) ? LeastPairsAfterSweep : LeastPairs), true);

    /// <summary>The string, if any, that is struck with another, sounds louder, and leaves that one partials to itself.</summary>
    public int? Louder(long frame, int thanMidi)
    {
        if (Beginnings.Beside(frame).Clearest is not { } midi)
            return null;
        ReadOnlySpan<int> both = [midi, thanMidi];
        own.Aim(thanMidi, both);
        beside.Aim(midi, both);
        return !own.Shared[0] && Power(frame, beside) > Power(frame, own) ? midi : null;
    }

    /// <summary>Whether enough has been heard to tell how a string goes on that was struck at a frame.</summary>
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

    bool IsLikelySwept(long frame) => frame - lastSweep < FramesRemembered;

    bool Remember(long frame, bool isSwept, bool isLastLook)
    {
        if (isSwept || isLastLook)
            lastSweep = isSwept ? frame : -FramesRemembered;
        return isSwept;
    }

    float Power(long frame, Target target)
    {
        var heard = ear.Spectra.Brief.Heard;
        var power = Contrast.Floor;
        for (var partial = 0; partial < Target.Partials; partial++)
        {
            if (!target.Shared[partial])
                power += Contrast.Read(heard[frame].Power, target.Places[partial] * ear.Spectra.Tuning * heard.BinsPerHertz);
        }
        return power;
    }
}
