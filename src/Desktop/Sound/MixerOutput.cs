using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>Keeps a speaker supplied from the scene's mixer, on a thread of its own.</summary>
sealed class MixerOutput : IDisposable
{
    const int BlockFrames = AudioMixer.SampleRate / 200;

    static readonly TimeSpan BlockTime = TimeSpan.FromSeconds((double)BlockFrames / AudioMixer.SampleRate);

    readonly Thread thread;
    volatile bool ending;

    public MixerOutput(AudioMixer mixer, ISpeaker speaker)
    {
        mixer.HasOutput = true;
        thread = new Thread(() => Feed(mixer, speaker)) { IsBackground = true, Priority = ThreadPriority.Highest };
        thread.Start();
    }

    public void Dispose()
    {
        ending = true;
        thread.Join();
    }

    void Feed(AudioMixer mixer, ISpeaker speaker)
    {
        var block = new float[BlockFrames * Speaker.Channels];
        for (; !ending; Thread.Sleep(BlockTime))
        {
            // Without a speaker the sounds still run out, so that they don't all burst forth when one is plugged in.
            if (!speaker.IsConnected)
                mixer.Render(block);
            while (speaker.IsConnected && speaker.QueuedFrames < speaker.FramesAhead && !ending)
            {
                mixer.Render(block);
                speaker.Write(block);
            }
        }
    }
}
