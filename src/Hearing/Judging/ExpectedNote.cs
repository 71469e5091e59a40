namespace Vesk.Hearing;

/// <summary>One pitch of an open request, and what was heard of it whatever became of the rest of its chord.</summary>
sealed class ExpectedNote
{
    /// <summary>How many of the values of a note's summary are answers; they come first.</summary>
    public const int Answers = 4;

    const float HeardAlone = 2;
    const float HeardInStrum = 1;
    const float SurelyHeardInStrum = 3.5f;

    readonly float[] answers = new float[Answers];
    long answeredAt;
    float best;

    public Target Target { get; } = new();

    /// <summary>What its string may sound instead.</summary>
    public Slips Slips { get; private set; }

    /// <summary>The last frame by which a strum had reached it.</summary>
    public long LastHeard { get; private set; }

    /// <summary>The last frame by which a strum had surely reached it, and not the note a fret beside it.</summary>
    public long LastSurelyHeard { get; private set; }

    /// <summary>How late it was when heard most clearly.</summary>
    public double? HeardLateness { get; private set; }

    public void Expect(int midi, ReadOnlySpan<int> chord, Slips slips)
    {
        Target.Aim(midi, chord);
        Slips = slips;
        best = HeardAlone;
        HeardLateness = null;
        LastHeard = int.MinValue;
        LastSurelyHeard = int.MinValue;
        answeredAt = int.MinValue;
    }

    /// <param name="summary">What a quick look has made of it.</param>
    public void Remember(long frame, ReadOnlySpan<float> summary, double lateness)
    {
        summary[..Answers].CopyTo(answers);
        answeredAt = frame;
        var begins = summary[0];
        var struck = summary[1];
        if (struck > HeardInStrum)
            LastHeard = frame;
        if (struck > SurelyHeardInStrum)
            LastSurelyHeard = frame;
        if (begins > best)
        {
            best = begins;
            HeardLateness = lateness;
        }
    }

    /// <summary>Repeats the answers of the last quick look, if that was at this frame.</summary>
    public bool Recall(long frame, Span<float> result)
    {
        answers.CopyTo(result);
        return answeredAt == frame;
    }
}
