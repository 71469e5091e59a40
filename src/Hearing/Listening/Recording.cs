using System.Runtime.ExceptionServices;

namespace Vesk.Hearing;

/// <summary>A take under way: the audio thread mixes it, a worker thread encodes it.</summary>
/// <param name="followsSong">Second n of the take is second n of the song: pauses are left out.</param>
sealed class Recording(string path, bool followsSong) : IThreadPoolWorkItem
{
    const int BufferedSeconds = 20;
    const int BatchFrames = Sound.DeviceRate / 4;
    const float TrackGain = 0.5f;
    const float Knee = 0.8f;

    readonly FileStream file = File.Create(path);
    readonly Mp3Writer writer = new(channels: 2);
    readonly Mailbox<(float Left, float Right)> frames = new(BufferedSeconds * Sound.DeviceRate);
    readonly Lock encoding = new();
    long count;
    volatile bool isQueued;
    bool isFinished;
    ExceptionDispatchInfo? failure;

    public void Add(float instrument, float trackLeft, float trackRight, in Moment song)
    {
        if (!followsSong || CatchUpWith(song))
            Post(Limit(instrument + TrackGain * trackLeft), Limit(instrument + TrackGain * trackRight));
    }

    /// <summary>Encoding takes milliseconds, so the caller does it only when the worker has fallen far behind.</summary>
    public void Encode()
    {
        var waiting = BufferedSeconds * Sound.DeviceRate - frames.Room;
        if (waiting > frames.Room)
        {
            Drain();
        }
        else if (waiting >= BatchFrames && !isQueued)
        {
            isQueued = true;
            ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
        }
    }

    public void Finish()
    {
        using (file)
        {
            Drain(isLast: true);
            failure?.Throw();
            file.Write(writer.Finish());
        }
    }

    void IThreadPoolWorkItem.Execute()
    {
        Drain();
        isQueued = false;
    }

    void Drain(bool isLast = false)
    {
        lock (encoding)
        {
            try
            {
                while (!isFinished && frames.TryTake(out var frame))
                {
                    writer.Add(frame.Left);
                    writer.Add(frame.Right);
                }
            }
            catch (Exception error)
            {
                // On a worker it would end the process; it is thrown when the take is finished.
                failure = ExceptionDispatchInfo.Capture(error);
            }
            isFinished |= isLast || failure is not null;
        }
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
        frames.TryPost((left, right));
        count++;
    }

    static float Limit(float sample)
    {
        var excess = Math.Abs(sample) - Knee;
        return excess <= 0 ? sample : MathF.CopySign(Knee + (0.95f - Knee) * MathF.Tanh(excess / (0.95f - Knee)), sample);
    }
}
