using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>A queue into the playback device; SDL adds up all of them.</summary>
sealed unsafe class Speaker(DefaultDevice device) : ISpeaker
{
    public const int Channels = 2;

    // Long enough to bridge a garbage collection.
    const double SecondsAhead = 0.05;

    readonly SDL_AudioStream* stream = device.AddStream();

    public string Name => device.Name;

    public double Latency => device.Latency;

    public bool IsConnected => device.IsOpen;

    public bool IsTooLoud => device.IsTooLoud;

    public int FramesAhead => (int)(Math.Max(SecondsAhead, 2 * device.BlockSeconds) * Sound.DeviceRate);

    public int QueuedFrames => Math.Max(0, SDL_GetAudioStreamQueued(stream)) / (Channels * sizeof(float));

    public void Write(ReadOnlySpan<float> stereo)
    {
        fixed (float* samples = stereo)
            SDL_PutAudioStreamData(stream, (nint)samples, stereo.Length * sizeof(float));
    }
}
