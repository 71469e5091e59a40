namespace Vesk.Hearing;

/// <summary>A take under way, as the audio thread mixes it.</summary>
/// <param name="followsSong">Second n of the take is second n of the song: pauses are left out.</param>
sealed class Recording(bool followsSong)
{
    /// <summary>About 11 seconds.</summary>
    public const int BufferedFrames = 1 << 19;

    const float TrackGain = 0.5f;
    const float Knee = 0.8f;

    long count;

    public Mailbox<(float Left, float Right)> Frames { get; } = new(BufferedFrames);

    /// <param name="played">The frame of output that the learner was hearing at the first of these samples.</param>
    public void Add(ReadOnlySpan<float> instrument, OutputPath output, Timeline timeline, long played)
    {
        Span<(float, float)> mixed = stackalloc (float, float)[instrument.Length];
        ReadOnlySpan<float> left = output.Left.Slice(played, mixed.Length), right = output.Right.Slice(played, mixed.Length);
        for (var i = 0; i < mixed.Length; i++)
            mixed[i] = (Limit(instrument[i] + TrackGain * left[i]), Limit(instrument[i] + TrackGain * right[i]));
        if (!followsSong)
            Frames.Post(mixed);
        for (var i = 0; followsSong && i < mixed.Length; i++)
        {
            if (CatchUpWith(timeline.At(played + i)))
                Post(mixed[i]);
        }
    }

    /// <summary>Fills what the song skipped with silence. False while it stands or plays again what is recorded.</summary>
    bool CatchUpWith(in Moment song)
    {
        var due = (long)Math.Round(song.SongTime * Sound.DeviceRate);
        if (song.State != PlayState.Playing || due < count - 1)
            return false;
        while (count < due - 1)
            Post(default);
        return true;
    }

    void Post((float, float) frame)
    {
        Frames.TryPost(frame);
        count++;
    }

    static float Limit(float sample)
    {
        var excess = Math.Abs(sample) - Knee;
        return excess <= 0 ? sample : MathF.CopySign(Knee + (0.95f - Knee) * MathF.Tanh(excess / (0.95f - Knee)), sample);
    }
}
