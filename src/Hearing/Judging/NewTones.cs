namespace Vesk.Hearing;

/// <summary>
/// Tells near tones apart once a chord rings steadily, by comparing it with what sounded before: a string that was struck brings
/// partials of its own, one that rings on or is only imagined does not.
/// </summary>
sealed class NewTones(Listener listener)
{
    const int Length = 4096;
    const int Size = 8192;
    const float BinsPerHertz = (float)Size / Listener.Rate;
    const int Bins = 1024;

    // The window begins when the pick's noise has gone.
    const int AfterLast = 2 * Listener.Hop;
    const int BeforeFirst = Listener.Hop / 2;

    const int MostPartials = 8;
    const int EnoughPartials = 5;
    const float LowestHertz = 75;
    const float HighestHertz = 2600;

    // In hertz, and as a share of the frequency. A partial that lies this near to another string's may be that one.
    const float HiddenHertz = 14;
    const float HiddenShare = 0.024f;

    // In amplitude, against the sound before and the loudest partial: 4 dB and -45 dB.
    const float LeastRise = 1.6f;
    const float LeastLevel = 0.0056f;
    const float LeastShare = 0.4f;
    const float ShareOfLower = 0.7f;
    const float Floor = 1e-7f;

    // In amplitude, against the loudest partial: -30 dB. The first one of the lowest string is among the louder ones.
    const float LeastLevelOfLowest = 0.03f;

    readonly WindowedFft fft = new(Length, Size);
    readonly float[] now = new float[Bins];
    readonly float[] before = new float[Bins];
    float loudest;

    /// <summary>Whether the sound after a string that began at a frame has been heard for long enough.</summary>
    public bool Cover(long last) => last * Listener.Hop + AfterLast + Length <= listener.Count;

    public void Compare(long first, long last)
    {
        Fill(before, first * Listener.Hop - BeforeFirst - Length);
        loudest = Fill(now, last * Listener.Hop + AfterLast);
    }

    /// <summary>Whether a note has begun that is none of a chord's, nor only a partial of a lower string beside them.</summary>
    public bool Include(int midi, ReadOnlySpan<int> chord, float tuning)
    {
        if (ShareOfNew(midi, chord, tuning) < LeastShare)
            return false;
        foreach (var lower in (ReadOnlySpan<int>)[midi - 12, midi - 19, midi - 24])
        {
            var hertz = (float)Pitch.ToHertz(lower);
            if (!IsHidden(hertz, chord) && IsNew(hertz * tuning * BinsPerHertz) && ShareOfNew(lower, chord, tuning) > ShareOfLower)
                return false;
        }
        return true;
    }

    /// <summary>
    /// How much louder than its own note a chord's lowest string sounds another one; 0 if that has not begun. Their first
    /// partials tell, which no other string hides.
    /// </summary>
    /// <param name="step">The semitones from the lowest string's own note to the other one.</param>
    public float OverRight(int lowest, int step, float tuning)
    {
        var scale = tuning * BinsPerHertz;
        var own = Top((float)Pitch.ToHertz(lowest) * scale);
        var other = Top((float)Pitch.ToHertz(lowest + step) * scale);
        var isTone = now[other] >= now[other - 1] && now[other] >= now[other + 1];
        return isTone && IsNew(other, LeastLevelOfLowest) ? now[other] / now[own] : 0;
    }

    /// <summary>What share of the first partials that no other string hides are new.</summary>
    float ShareOfNew(int midi, ReadOnlySpan<int> chord, float tuning)
    {
        var pitch = (float)Pitch.ToHertz(midi);
        var free = 0;
        var fresh = 0;
        for (var partial = 1; partial <= MostPartials && free < EnoughPartials; partial++)
        {
            var hertz = partial * pitch;
            if (hertz is < LowestHertz or > HighestHertz || IsHidden(hertz, chord))
                continue;
            free++;
            fresh += IsNew(hertz * tuning * BinsPerHertz) ? 1 : 0;
        }
        return (float)fresh / Math.Max(1, free);
    }

    static bool IsHidden(float hertz, ReadOnlySpan<int> chord)
    {
        foreach (var midi in chord)
        {
            if (Math.Abs(MathF.IEEERemainder(hertz, (float)Pitch.ToHertz(midi))) < Math.Max(HiddenHertz, HiddenShare * hertz))
                return true;
        }
        return false;
    }

    bool IsNew(float bin) => IsNew(Top(bin), LeastLevel);

    bool IsNew(int top, float leastLevel) => now[top] > leastLevel * loudest && now[top] > LeastRise * before[top];

    int Top(float bin)
    {
        const float Reach = 0.01f;

        var top = (int)(bin - Reach * bin);
        for (var other = top; other <= bin + Reach * bin + 1; other++)
            top = now[other] > now[top] ? other : top;
        return top;
    }

    float Fill(float[] level, long start)
    {
        var (re, im) = fft.PartsOf(listener.Clean.Slice(start, Length));
        return Dsp.Magnitudes(re.AsSpan(..Bins), im.AsSpan(..Bins), level) + Floor;
    }
}
