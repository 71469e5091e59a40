namespace Vesk.Hearing;

/// <summary>Runs an engine in real time. It pushes sound ahead, so that a pause of the garbage collector is not heard.</summary>
public sealed class AudioThread : IDisposable
{
    const int PauseMs = 3;

    readonly Thread thread;
    volatile bool stopping;

    public AudioThread(MusicEngine engine)
    {
        thread = new Thread(() => Run(engine)) { Name = "Music engine", IsBackground = true, Priority = ThreadPriority.Highest };
        thread.Start();
    }

    public void Dispose()
    {
        stopping = true;
        thread.Join();
    }

    void Run(MusicEngine engine)
    {
        while (!stopping)
        {
            engine.Pump();
            Thread.Sleep(PauseMs);
        }
    }
}
