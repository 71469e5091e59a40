using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>Opens speakers and microphones and keeps them connected while devices are plugged in and out.</summary>
public sealed unsafe class SoundSystem : IDisposable
{
    const string BlockFrames = "480";

    readonly List<SoundPort> ports = [];

    public SoundSystem()
    {
        QuietenAlsa();
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, BlockFrames);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            Console.Error.WriteLine($"There is no sound on this machine: {SDL_GetError()}");
    }

    public ISpeaker OpenSpeaker() => Keep(new Speaker());

    public IMicrophone OpenMicrophone() => Keep(new Microphone());

    /// <summary>The threads that use the speakers and microphones must have ended.</summary>
    public void Dispose()
    {
        ports.ForEach(port => port.Dispose());
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    internal void Handle(in SDL_AudioDeviceEvent change)
    {
        var removed = change.type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED ? change.which : 0;
        foreach (var port in ports)
            port.Follow(removed);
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

    T Keep<T>(T port) where T : SoundPort
    {
        ports.Add(port);
        port.Follow(removed: 0);
        return port;
    }
}
