namespace Vesk.Hearing;

/// <summary>Tells from the moments at which the microphone delivers which frame of output belongs to its frame 0.</summary>
/// <remarks>
/// Sound can come late, even for seconds while a busy system works off a backlog, but never early. So an earlier offset is
/// believed soon and a later one only when it lasts. It moves in one step, for each time the room must be learnt anew.
/// </remarks>
sealed class Alignment
{
    const int Tolerance = Sound.DeviceRate * 6 / 1000;
    const int Patience = 8 * Sound.DeviceRate;
    const int SettlingReads = 24;
    const int ComparedReads = 61;

    readonly long[] offsets = new long[ComparedReads];
    long reads;
    long lastOnTime;
    long leastLate;

    public long Offset { get; private set; }

    public void Restart(long offset)
    {
        Offset = offset;
        reads = 0;
    }

    /// <summary>Takes note of one delivery, and says whether <see cref="Offset"/> has moved.</summary>
    /// <param name="leaving">The frame that is leaving the speaker's queue.</param>
    /// <param name="delivered">How many frames the microphone has given in all.</param>
    public bool Observe(long leaving, long delivered)
    {
        offsets[reads++ % ComparedReads] = leaving - delivered;
        var shift = MedianShift();
        var isSettling = reads <= SettlingReads;
        if (!isSettling && shift > Tolerance)
        {
            leastLate = Math.Min(leastLate, shift);
            if (delivered - lastOnTime < Patience)
                return false;
            shift = leastLate;
        }
        lastOnTime = delivered;
        leastLate = long.MaxValue;
        if (Math.Abs(shift) <= (isSettling ? 1 : Tolerance))
            return false;
        Offset += shift;
        return true;
    }

    long MedianShift()
    {
        Span<float> shifts = stackalloc float[(int)Math.Min(reads, ComparedReads)];
        for (var i = 0; i < shifts.Length; i++)
            shifts[i] = offsets[i] - Offset;
        shifts.Sort();
        return (long)shifts[shifts.Length / 2];
    }
}
