using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>
/// The system's default device for playing or for recording. Its streams outlive the hardware that comes and goes,
/// so the audio threads never hold anything that the main thread destroys.
/// </summary>
sealed unsafe class DefaultDevice(SDL_AudioDeviceID systemDefault, int channels) : IDisposable
{
    readonly SDL_AudioSpec format = new() { format = SDL_AUDIO_F32, channels = channels, freq = Sound.DeviceRate };
    readonly List<nint> streams = [];
    volatile SDL_AudioDeviceID opened;

    public string Name { get; private set; } = "";

    /// <summary>The length of the device's block, which is all that SDL knows of its delay.</summary>
    public double Latency { get; private set; }

    public bool IsOpen => opened != 0;

    public SDL_AudioStream* AddStream()
    {
        var wanted = format;
        var stream = SDL_CreateAudioStream(&wanted, &wanted);
        streams.Add((nint)stream);
        if (IsOpen)
            SDL_BindAudioStream(opened, stream);
        return stream;
    }

    /// <summary>Opens the device if it is closed and there is one, and reads anew what it is.</summary>
    public void Open()
    {
        var wanted = format;
        if (!IsOpen && SDL_OpenAudioDevice(systemDefault, &wanted) is var device and not 0)
        {
            foreach (SDL_AudioStream* stream in streams)
            {
                SDL_ClearAudioStream(stream);
                SDL_BindAudioStream(device, stream);
            }
            opened = device;
        }
        Describe();
    }

    public void Close()
    {
        var device = opened;
        opened = 0;
        foreach (SDL_AudioStream* stream in streams)
            SDL_UnbindAudioStream(stream);
        SDL_CloseAudioDevice(device);
    }

    /// <summary>SDL moves an open device to a new default by itself; it reports it as removed only when none is left.</summary>
    public void CloseIfRemoved(in SDL_AudioDeviceEvent change)
    {
        if (change.type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED && change.which == opened)
            Close();
    }

    public void Describe()
    {
        SDL_AudioSpec actual;
        int frames;
        var which = IsOpen ? opened : systemDefault;
        Name = SDL_GetAudioDeviceName(which) ?? "";
        Latency = SDL_GetAudioDeviceFormat(which, &actual, &frames) && actual.freq > 0 ? (double)frames / actual.freq : 0;
    }

    public void Dispose()
    {
        Close();
        foreach (SDL_AudioStream* stream in streams)
            SDL_DestroyAudioStream(stream);
    }
}
