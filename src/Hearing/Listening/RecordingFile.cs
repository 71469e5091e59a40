using System.Runtime.ExceptionServices;
using System.Runtime.InteropServices;

namespace Vesk.Hearing;

/// <summary>Encodes a take on a worker thread while it is being made. The audio thread knows nothing of this.</summary>
sealed class RecordingFile(string path, Recording recording) : IThreadPoolWorkItem
{
    const int BatchFrames = Sound.DeviceRate;

    readonly FileStream file = File.Create(path);
    readonly Mp3Writer writer = new();
    readonly Lock encoding = new();
    volatile bool isQueued;
    bool isFinished;
    ExceptionDispatchInfo? failure;

    public Recording Recording => recording;

    /// <summary>Encoding takes milliseconds, so the caller does it only when the worker has fallen far behind.</summary>
    public void Encode()
    {
        var waiting = Recording.BufferedFrames - Recording.Frames.Room;
        if (waiting > Recording.Frames.Room)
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
                while (!isFinished && Recording.Frames.Peek() is { IsEmpty: false } frames)
                {
                    writer.Add(MemoryMarshal.Cast<(float, float), float>(frames));
                    Recording.Frames.Drop(frames.Length);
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
}
