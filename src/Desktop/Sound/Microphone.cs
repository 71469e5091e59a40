using System.Numerics;
using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>The recording device, which is open only between Start and Stop.</summary>
sealed unsafe class Microphone(DefaultDevice device) : IMicrophone
{
    const double ConverterSeconds = 0.003;

    readonly SDL_AudioStream* stream = device.AddStream();
    ChannelMixer mixer = new();

    public string Name => device.Name;

    /// <summary>A block is timed by its newest sample, so its length doesn't count; too high a guess hides the echo.</summary>
    public double Latency => ConverterSeconds;

    public bool IsConnected => device.IsPluggedIn;

    public void Start()
    {
        mixer = new();
        device.IsWanted = true;
        device.Follow();
    }

    public void Stop()
    {
        device.IsWanted = false;
        device.Close();
    }

    public int Read(Span<float> mono)
    {
        if (!device.IsOpen)
            return 0;

        var pairs = stackalloc Vector2[mono.Length];
        var frames = Math.Max(0, SDL_GetAudioStreamData(stream, (nint)pairs, mono.Length * sizeof(Vector2))) / sizeof(Vector2);
        for (var i = 0; i < frames; i++)
            mono[i] = mixer.Mix(pairs[i]);
        return frames;
    }
}
