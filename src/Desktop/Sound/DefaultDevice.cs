using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>
/// The system's default device for playing or for recording. Its streams outlive the hardware and the driver,
/// so the audio threads never hold anything that the main thread destroys.
/// </summary>
sealed unsafe class DefaultDevice(SDL_AudioDeviceID systemDefault, int channels) : IDisposable
{
    const int LatenciesCompared = 5;
    const double LatencyTolerance = 0.012;

    readonly SDL_AudioSpec format = new() { format = SDL_AUDIO_F32, channels = channels, freq = Sound.DeviceRate };
    readonly List<nint> streams = [];
    readonly Queue<double> observed = [];
    volatile SDL_AudioDeviceID opened;
    double latencyAtServer;

    public string Name { get; private set; } = "";

    /// <summary>What a <see cref="PulseServer"/> calls the device; null where SDL alone knows it.</summary>
    public string? NameAtServer { get; set; }

    /// <summary>What the device is asked for; SDL gives the streams as many as they have.</summary>
    public int ChannelsToOpen { get; set; } = channels;

    /// <summary>What a <see cref="PulseServer"/> says of the volume; SDL doesn't know it.</summary>
    public bool IsTooLoud { get; set; }

    /// <summary>The length of the device's block, which is all that SDL knows of its delay.</summary>
    public double BlockSeconds { get; private set; }

    /// <summary>A server holds two blocks more, until it says something else.</summary>
    public double Latency => latencyAtServer > 0 ? latencyAtServer : NameAtServer is null ? BlockSeconds : 3 * BlockSeconds;

    /// <summary>Whether <see cref="Follow"/> is to leave the device open.</summary>
    public bool IsWanted { get; set; }

    public bool IsPluggedIn { get; private set; }

    public bool IsOpen => opened != 0;

    /// <summary>The server has the device, but SDL has given it up.</summary>
    public bool IsLost => NameAtServer is { Length: > 0 } && !IsPluggedIn;

    public SDL_AudioStream* AddStream()
    {
        var wanted = format;
        var stream = SDL_CreateAudioStream(&wanted, &wanted);
        SDL_SetBooleanProperty(SDL_GetAudioStreamProperties(stream), SDL_PROP_AUDIOSTREAM_AUTO_CLEANUP_BOOLEAN, false);
        streams.Add((nint)stream);
        if (IsOpen)
            SDL_BindAudioStream(opened, stream);
        return stream;
    }

    /// <summary>Has the device open if it is wanted and there is one.</summary>
    public void Follow()
    {
        var plays = systemDefault == SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK;
        using var devices = plays ? SDL_GetAudioPlaybackDevices() : SDL_GetAudioRecordingDevices();
        var isListed = devices?.Count > 0 && NameAtServer != "";

        // ALSA lists a default even where there is no sound card; only opening it tells.
        var mustOpen = IsWanted || NameAtServer is null && SDL_GetCurrentAudioDriver() == "alsa";
        if (isListed && mustOpen && !IsOpen)
            Open();
        IsPluggedIn = isListed && (IsOpen || !mustOpen);

        // SDL moves an open device to a new default by itself, but when none is left it only pretends to go on.
        if (!IsPluggedIn || !IsWanted)
            Close();
        Describe();
    }

    public void Close()
    {
        var device = opened;
        opened = 0;
        latencyAtServer = 0;
        observed.Clear();
        foreach (SDL_AudioStream* stream in streams)
            SDL_UnbindAudioStream(stream);
        SDL_CloseAudioDevice(device);
    }

    public void Describe()
    {
        SDL_AudioSpec actual;
        int frames;
        var which = IsOpen ? opened : systemDefault;
        Name = NameAtServer ?? SDL_GetAudioDeviceName(which) ?? "";
        BlockSeconds = SDL_GetAudioDeviceFormat(which, &actual, &frames) && actual.freq > 0 ? (double)frames / actual.freq : 0;
    }

    /// <summary>Takes note of what a <see cref="PulseServer"/> says of the delay, which goes up and down with every block.</summary>
    public void ObserveLatency(double seconds)
    {
        if (seconds <= 0)
            return;
        observed.Enqueue(seconds);
        if (observed.Count < LatenciesCompared)
            return;
        var median = observed.Order().ElementAt(LatenciesCompared / 2);
        observed.Dequeue();
        if (Math.Abs(median - Latency) > LatencyTolerance)
            latencyAtServer = median;
    }

    public void Dispose()
    {
        Close();
        foreach (SDL_AudioStream* stream in streams)
            SDL_DestroyAudioStream(stream);
    }

    void Open()
    {
        var wanted = format;
        wanted.channels = ChannelsToOpen;
        var device = SDL_OpenAudioDevice(systemDefault, &wanted);
        if (device == 0)
            return;
        foreach (SDL_AudioStream* stream in streams)
        {
            SDL_ClearAudioStream(stream);
            SDL_BindAudioStream(device, stream);
        }
        opened = device;
    }
}
