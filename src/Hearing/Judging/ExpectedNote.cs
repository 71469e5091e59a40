namespace Vesk.Hearing;

/// <summary>One pitch of an open request, with the wrong notes that could be taken for it.</summary>
sealed class ExpectedNote
{
    const float HeardAlone = 2;
    const float RivalAllowance = 1;

    readonly Target[] rivals = [new(), new(), new(), new()];
    int rivalCount;
    float bestAlone;

    public Target Target { get; } = new();

    public Curve Quick { get; } = new();

    public Curve Careful { get; } = new();

    /// <summary>How late this pitch was heard, whatever became of the rest of its chord.</summary>
    public double? HeardLateness { get; private set; }

    public Curve CurveOf(bool careful) => careful ? Careful : Quick;

    public void Expect(int midi, ReadOnlySpan<int> chord, Technique technique)
    {
        var isBent = technique is Technique.HalfBend or Technique.FullBend;
        ReadOnlySpan<int> steps = [-1, 1, -12, 12];
        Target.Aim(midi, chord);
        rivalCount = 0;
        foreach (var step in steps[..(chord.Length > 1 ? 2 : isBent ? 1 : steps.Length)])
            if (!chord.Contains(midi + step))
                rivals[rivalCount++].AimBeside(midi, step, chord);
        Quick.Clear();
        Careful.Clear();
        (bestAlone, HeardLateness) = (HeardAlone, null);
    }

    public void Remember(long frame, double lateness)
    {
        if (Careful[frame] > bestAlone)
            (bestAlone, HeardLateness) = (Careful[frame], lateness);
    }

    /// <summary>By how much the best rival seems to begin at a frame; 0 when none does.</summary>
    public float Doubt(Ear ear, long frame, bool careful)
    {
        var doubt = 0f;
        foreach (var rival in rivals.AsSpan(0, rivalCount))
            doubt = Math.Max(doubt, (careful ? ear.Carefully(frame, rival) : ear.Quickly(frame, rival)) - RivalAllowance);
        return doubt;
    }
}
