using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>Keeps speakers and microphone connected while devices are plugged in and out.</summary>
public sealed unsafe class SoundSystem : IDisposable
{
    // With half of this, PulseAudio drops sound on a busy machine.
    const string BlockFrames = "960";

    readonly DefaultDevice playback = new(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, Speaker.Channels);
    readonly DefaultDevice recording = new(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, 1);
    readonly Microphone microphone;

    public SoundSystem()
    {
        QuietenAlsa();
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, BlockFrames);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            Console.Error.WriteLine($"There is no sound on this machine: {SDL_GetError()}");
        microphone = new Microphone(recording);
        Connect();
    }

    public IMicrophone Microphone => microphone;

    public ISpeaker OpenSpeaker() => new Speaker(playback);

    /// <summary>The threads that use the speakers and the microphone must have ended.</summary>
    public void Dispose()
    {
        playback.Dispose();
        recording.Dispose();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    internal void Handle(in SDL_AudioDeviceEvent change)
    {
        playback.CloseIfRemoved(change);
        recording.CloseIfRemoved(change);
        Connect();
    }

    void Connect()
    {
        playback.Open();
        microphone.FollowDevices();
    }

    // Without a sound card, ALSA prints a page of complaints at every attempt to open one.
    static void QuietenAlsa()
    {
        if (NativeLibrary.TryLoad("libasound.so.2", out var alsa)
            && NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out var setHandler))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)setHandler)(&Ignore);

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void Ignore()
        {
        }
    }
}
