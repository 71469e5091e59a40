using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>The default recording device; it is open only between Start and Stop.</summary>
sealed unsafe class Microphone() : SoundPort(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, 1), IMicrophone
{
    volatile bool isWanted;
    volatile bool isPluggedIn;

    public bool IsConnected => isPluggedIn && (IsOpen || !isWanted);

    public void Start()
    {
        Open();
        isWanted = true;
    }

    public void Stop()
    {
        isWanted = false;
        Close();
    }

    public int Read(Span<float> mono)
    {
        fixed (float* samples = mono)
            return IsOpen ? Math.Max(0, SDL_GetAudioStreamData(Stream, (nint)samples, mono.Length * sizeof(float))) / sizeof(float) : 0;
    }

    protected override void Connect()
    {
        using var devices = SDL_GetAudioRecordingDevices();
        isPluggedIn = devices?.Count > 0;
        if (isWanted)
            Open();
    }
}
