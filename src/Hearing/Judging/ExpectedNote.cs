namespace Vesk.Hearing;

/// <summary>One pitch of an open request, and what was heard of it whatever became of the rest of its chord.</summary>
sealed class ExpectedNote
{
    const float HeardAlone = 2;
    const float HeardInStrum = 1;

    float best;

    public Target Target { get; } = new();

    /// <summary>The last frame by which a strum had reached it.</summary>
    public long LastHeard { get; private set; }

    /// <summary>How late it was when heard most clearly.</summary>
    public double? HeardLateness { get; private set; }

    public void Expect(int midi, ReadOnlySpan<int> chord)
    {
        Target.Aim(midi, chord);
        (best, HeardLateness, LastHeard) = (HeardAlone, null, int.MinValue);
    }

    public void Remember(long frame, float begins, float struck, double lateness)
    {
        if (struck > HeardInStrum)
            LastHeard = frame;
        if (begins > best)
            (best, HeardLateness) = (begins, lateness);
    }
}
