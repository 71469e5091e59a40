namespace Vesk.Hearing;

/// <summary>One measurement of the round trip: plays eight clicks and finds each in the microphone.</summary>
sealed class LatencyMeter
{
    public const int Clicks = 8;

    const int Interval = Sound.DeviceRate * 6 / 10;
    const int FirstClickAfter = Sound.DeviceRate / 2;
    const int Earliest = -Sound.DeviceRate / 50;
    const int Searched = Sound.DeviceRate / 2;
    const int LeastAgreeing = 5;
    const int Agreement = Sound.DeviceRate * 4 / 1000;
    const float AboveRest = 8;

    // A sweep sounds like a click, but unlike one it can be found in noise.
    static readonly float[] Click = [.. Dsp.Hann(480).Select((weight, i) => 0.7f * weight * MathF.Sin(i * (0.1f + i * 0.0007f)))];

    readonly int[] delays = new int[Clicks];
    readonly float[] match = new float[Searched];
    long start = -1;
    int found;

    public int ClicksDone { get; private set; }

    /// <summary>In seconds; null unless most clicks were heard after the same time.</summary>
    public double? Result
    {
        get
        {
            var heard = delays[..found].Order().ToArray();
            var agreeing = heard.Where(delay => Math.Abs(delay - heard[found / 2]) <= Agreement).ToArray();
            return agreeing.Length >= LeastAgreeing ? Math.Max(0, agreeing.Average() / Sound.DeviceRate) : null;
        }
    }

    public void AddClicks(long outputFrame, Span<float> stereo)
    {
        if (start < 0)
            start = outputFrame + FirstClickAfter;
        for (var i = 0; i < stereo.Length; i++)
        {
            var since = outputFrame + i / 2 - start;
            if (since is >= 0 and < Clicks * Interval && since % Interval < Click.Length)
                stereo[i] += Click[since % Interval];
        }
    }

    /// <summary>Looks for the next click once it must have arrived, and says whether it did look.</summary>
    /// <param name="offset">The output frame that left the queue when the microphone's frame 0 was read.</param>
    public bool Listen(SampleRing microphone, long offset)
    {
        var first = start + ClicksDone * Interval - offset + Earliest;
        if (start < 0 || ClicksDone == Clicks || microphone.Count < first + Searched + Click.Length)
            return false;
        var best = 0f;
        for (var delay = 0; delay < Searched; delay++)
            best = Math.Max(best, match[delay] = Math.Abs(Dsp.Dot(microphone.Slice(first + delay, Click.Length), Click)));

        // A reflection may be louder than the direct sound, but never earlier.
        var direct = 0;
        while (match[direct] < 0.6f * best)
            direct++;
        if (best > AboveRest * Dsp.Rms(match) + 1e-4f)
            delays[found++] = direct + Earliest;
        ClicksDone++;
        return true;
    }
}
