namespace Vesk.Hearing;

/// <summary>Remembers when each pitch was last heard to begin, whether somebody had asked for it or not.</summary>
sealed class Beginnings(Ear ear)
{
    const int Lowest = 36;
    const int Count = 55;
    const int Step = 2;
    const int FramesLookedBack = 60;
    const float LeastNovelty = 0.03f;

    // In log-odds. A key is harder to hear between its neighbours.
    const float Clear = 1;
    const float ClearAmongKeys = 0;

    // Frames within which a second beginning of a pitch is still the first one, or the one that was asked for.
    const int FramesOfOne = 20;

    // Frames within which a stroke reaches the next string, or the one after it, should one not be heard.
    const int MostGap = 24;

    // In frames and log-odds. A note has to wait for a careful look only when another begins as near and as clearly as this.
    const int Near = 12;
    const float ClearWhenNear = 2;

    // Semitones from which on two pitches are two strings. What lies nearer are frets that a finger slides over.
    const int LeastInterval = 3;

    // Semitones to each side that a hand on the keys reaches.
    const int Hand = 7;

    readonly Target[] targets = [.. Enumerable.Range(Lowest, Count).Select(midi => new Target(midi, [midi]))];
    readonly (long Frame, float Odds)[] begun = new (long, float)[Count];
    readonly long[] asked = new long[Count];
    long next;

    /// <summary>The last frame at which something clearly began.</summary>
    public long Latest { get; private set; }

    public static long BitOf(int midi) => midi is >= Lowest and < Lowest + Count ? 1L << (midi - Lowest) : 0;

    /// <param name="expected">The bits of all pitches that may be played now.</param>
    public void Listen(long expected)
    {
        // One beside a pitch that is asked for may be that one, out of tune.
        expected |= expected << 1 | expected >> 1;
        next = Math.Max(next, ear.Listener.Count / Listener.Hop - FramesLookedBack);
        for (; ear.Spectra.Cover(next, careful: false); next += Step)
        {
            var isNew = ear.Spectra.Brief.Novelty(next) > LeastNovelty;
            for (var i = 0; i < Count; i++)
            {
                if ((expected >> i & 1) != 0)
                    asked[i] = next;
                if (isNew && ear.Spectra.Brief.Rises(next, targets[i], ear.Spectra.Tuning))
                    Remember(i, ear.Begins(next, targets[i]));
            }
        }
    }

    /// <summary>
    /// What was struck in one stroke with a string that began at a frame, and not asked for: the clearest near that frame, and how
    /// much speaks for more than one.
    /// </summary>
    public (int? Clearest, float Others) Beside(long frame)
    {
        var (first, last) = StrokeAround(frame);
        int? clearest = null;
        var most = 0f;
        var mostNear = ClearWhenNear;
        var sum = 0f;
        var previous = -LeastInterval;
        for (var i = 0; i < Count; i++)
        {
            var (at, odds) = begun[i];
            if (odds < Clear || at < first || at > last || asked[i] >= at - FramesOfOne || i - previous < LeastInterval)
                continue;
            sum += odds;
            most = Math.Max(most, odds);
            previous = i;
            if (odds > mostNear && Math.Abs(at - frame) <= Near)
            {
                clearest = Lowest + i;
                mostNear = odds;
            }
        }
        return (clearest, sum - most);
    }

    /// <summary>How much speaks for a pitch that began between two frames, and when; null when little does.</summary>
    public (long Frame, float Odds)? Within(long first, long last, int midi) =>
        BitOf(midi) != 0 && begun[midi - Lowest] is { Odds: > Clear } one && one.Frame >= first && one.Frame <= last ? one : null;

    /// <summary>How many pairs of neighbouring keys were pressed around a key that began at a frame, itself among them.</summary>
    /// <param name="expected">The bits of the keys that may be pressed with it.</param>
    public int PairsAround(long frame, int midi, long expected)
    {
        var pairs = 0;
        var key = midi - Lowest;
        var previous = -LeastInterval;
        for (var i = Math.Max(0, key - Hand); i <= Math.Min(Count - 1, key + Hand); i++)
        {
            var (at, odds) = begun[i];
            if (i != key && ((expected >> i & 1) != 0 || odds <= ClearAmongKeys || Math.Abs(at - frame) > Near))
                continue;
            pairs += i - previous < LeastInterval ? 1 : 0;
            previous = i;
        }
        return pairs;
    }

    void Remember(int index, float odds)
    {
        var (frame, before) = begun[index];
        if (odds > ClearAmongKeys)
            odds -= ear.EchoDoubt(next, targets[index]);
        if (odds <= ClearAmongKeys || next - frame <= FramesOfOne && odds <= before)
            return;
        begun[index] = (next, odds);
        if (odds > Clear)
            Latest = next;
    }

    (long First, long Last) StrokeAround(long frame)
    {
        var first = frame;
        var last = frame;
        for (var isLonger = true; isLonger;)
        {
            isLonger = false;
            foreach (var (at, odds) in begun)
            {
                if (odds < Clear || at < first - MostGap || at > last + MostGap || at >= first && at <= last)
                    continue;
                first = Math.Min(first, at);
                last = Math.Max(last, at);
                isLonger = true;
            }
        }
        return (first, last);
    }
}
