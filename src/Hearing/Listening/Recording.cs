namespace Vesk.Hearing;

/// <summary>A take under way, as the audio thread mixes it.</summary>
abstract class Recording
{
    /// <summary>About 11 seconds.</summary>
    public const int BufferedFrames = 1 << 19;

    const float TrackGain = 0.5f;
    const float Knee = 0.8f;

    public Mailbox<(float Left, float Right)> Frames { get; } = new(BufferedFrames);

    /// <param name="played">The frame of output that the learner was hearing at the first of these samples.</param>
    /// <param name="sinceNote">How many frames before it the last note that was asked for began.</param>
    public void Add(ReadOnlySpan<float> instrument, OutputPath output, Timeline timeline, long played, long sinceNote)
    {
        ReadOnlySpan<float> left = output.Left.Slice(played, instrument.Length);
        ReadOnlySpan<float> right = output.Right.Slice(played, instrument.Length);
        for (var i = 0; i < instrument.Length; i++)
        {
            var frame = (Limit(instrument[i] + TrackGain * left[i]), Limit(instrument[i] + TrackGain * right[i]));
            Add(frame, timeline.At(played + i), sinceNote + i);
        }
    }

    /// <param name="song">Where it stood for the learner.</param>
    protected abstract void Add((float Left, float Right) frame, in Moment song, long sinceNote);

    static float Limit(float sample)
    {
        var excess = Math.Abs(sample) - Knee;
        return excess <= 0 ? sample : MathF.CopySign(Knee + (0.95f - Knee) * MathF.Tanh(excess / (0.95f - Knee)), sample);
    }
}
