namespace Vesk.Hearing;

/// <summary>A take under way, as the audio thread mixes it.</summary>
/// <param name="followsSong">Second n of the take is second n of the song: pauses are left out.</param>
sealed class Recording(bool followsSong)
{
    /// <summary>About 22 seconds.</summary>
    public const int BufferedFrames = 1 << 20;

    const float TrackGain = 0.5f;
    const float Knee = 0.8f;

    long count;

    public Mailbox<(float Left, float Right)> Frames { get; } = new(BufferedFrames);

    public void Add(float instrument, float trackLeft, float trackRight, in Moment song)
    {
        if (!followsSong || CatchUpWith(song))
            Post(Limit(instrument + TrackGain * trackLeft), Limit(instrument + TrackGain * trackRight));
    }

    /// <summary>Fills what the song skipped with silence. False while it stands or plays again what is recorded.</summary>
    bool CatchUpWith(in Moment song)
    {
        var due = (long)Math.Round(song.SongTime * Sound.DeviceRate);
        if (song.State != PlayState.Playing || due < count - 1)
            return false;
        while (count < due - 1)
            Post(0, 0);
        return true;
    }

    void Post(float left, float right)
    {
        Frames.TryPost((left, right));
        count++;
    }

    static float Limit(float sample)
    {
        var excess = Math.Abs(sample) - Knee;
        return excess <= 0 ? sample : MathF.CopySign(Knee + (0.95f - Knee) * MathF.Tanh(excess / (0.95f - Knee)), sample);
    }
}
