using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>
/// A stream of samples to or from the system's default device. The stream outlives devices that come and go,
/// so the audio threads never hold anything that the main thread destroys.
/// </summary>
abstract unsafe class SoundPort : IDisposable
{
    readonly SDL_AudioDeviceID systemDefault;
    readonly SDL_AudioSpec format;
    volatile SDL_AudioDeviceID device;

    protected SoundPort(SDL_AudioDeviceID systemDefault, int channels)
    {
        var wanted = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = channels, freq = Sound.DeviceRate };
        (this.systemDefault, format) = (systemDefault, wanted);
        Stream = SDL_CreateAudioStream(&wanted, &wanted);
    }

    public string Name { get; private set; } = "";

    /// <summary>The length of the device's block, which is all that SDL knows of its delay.</summary>
    public double Latency { get; private set; }

    protected SDL_AudioStream* Stream { get; }

    protected bool IsOpen => device != 0;

    /// <summary>Called when devices have come, gone or changed; <paramref name="removed"/> is 0 unless one has gone.</summary>
    public void Follow(SDL_AudioDeviceID removed)
    {
        if (IsOpen && removed == device)
            Close();
        Connect();
        Describe();
    }

    public void Dispose()
    {
        Close();
        SDL_DestroyAudioStream(Stream);
    }

    protected abstract void Connect();

    protected void Open()
    {
        if (IsOpen)
            return;
        var wanted = format;
        var opened = SDL_OpenAudioDevice(systemDefault, &wanted);
        SDL_ClearAudioStream(Stream);
        if (opened != 0 && SDL_BindAudioStream(opened, Stream))
            device = opened;
        else
            SDL_CloseAudioDevice(opened);
        Describe();
    }

    protected void Close()
    {
        var opened = device;
        device = 0;
        SDL_CloseAudioDevice(opened);
    }

    void Describe()
    {
        SDL_AudioSpec actual;
        int frames;
        var which = IsOpen ? device : systemDefault;
        Name = SDL_GetAudioDeviceName(which) ?? "";
        Latency = SDL_GetAudioDeviceFormat(which, &actual, &frames) && actual.freq > 0 ? (double)frames / actual.freq : 0;
    }
}
