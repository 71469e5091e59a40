namespace Vesk.Hearing;

/// <summary>One pitch of an open request, with the wrong notes that could be taken for it.</summary>
sealed class ExpectedNote
{
    const float HeardAlone = 2;
    const float RivalAllowance = 1;

    readonly Target[] rivals;
    float bestAlone = HeardAlone;

    public ExpectedNote(int midi, int[] chord, Technique technique)
    {
        Target = new Target(midi, chord);
        var isBent = technique is Technique.HalfBend or Technique.FullBend;
        int[] steps = chord.Length > 1 ? [-1, 1] : isBent ? [-1] : [-1, 1, -12, 12];
        rivals = Target.Rivals(midi, chord, steps);
    }

    public Target Target { get; }

    public Curve Quick { get; } = new();

    public Curve Careful { get; } = new();

    /// <summary>How late this pitch was heard, whatever became of the rest of its chord.</summary>
    public double? HeardLateness { get; private set; }

    public Curve CurveOf(bool careful) => careful ? Careful : Quick;

    public void Reset()
    {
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
        foreach (var rival in rivals)
            doubt = Math.Max(doubt, (careful ? ear.Carefully(frame, rival) : ear.Quickly(frame, rival)) - RivalAllowance);
        return doubt;
    }
}
