using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>The default playback device. Several of these may be open; SDL adds them up.</summary>
sealed unsafe class Speaker() : SoundPort(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, Channels), ISpeaker
{
    public const int Channels = 2;

    // Long enough to bridge a garbage collection.
    const double SecondsAhead = 0.05;

    public bool IsConnected => IsOpen;

    public int FramesAhead => (int)(Math.Max(SecondsAhead, 2 * Latency) * Sound.DeviceRate);

    public int QueuedFrames => Math.Max(0, SDL_GetAudioStreamQueued(Stream)) / (Channels * sizeof(float));

    public void Write(ReadOnlySpan<float> stereo)
    {
        fixed (float* samples = stereo)
            SDL_PutAudioStreamData(Stream, (nint)samples, stereo.Length * sizeof(float));
    }

    protected override void Connect() => Open();
}
