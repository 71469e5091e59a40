using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>Keeps speakers and microphone connected while devices and sound servers come and go.</summary>
/// <remarks>
/// PulseAudio is reached through ALSA's plug-in, and asked directly for its devices. SDL's own driver for it crashes when
/// there is no speaker, falls ever further behind a microphone that doesn't run at 48 kHz, and may stay deaf to one that is
/// plugged in again.
/// </remarks>
public sealed unsafe class SoundSystem : IDisposable
{
    // With half of this, PulseAudio drops sound on a busy machine.
    const string BlockFrames = "960";

    // A wireless headset is gone for a moment when its microphone is opened or closed. The server plays elsewhere meanwhile.
    const int AnswersUntilReplaced = 4;

    static readonly TimeSpan WatchInterval = TimeSpan.FromSeconds(0.5);

    readonly DefaultDevice playback = new(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, Speaker.Channels) { IsWanted = true };
    readonly DefaultDevice recording = new(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, ChannelMixer.Channels) { ChannelsToOpen = 1 };
    readonly Stopwatch sinceWatched = Stopwatch.StartNew();
    PulseServer? server = PulseServer.Ask();
    Task<PulseServer?>? asking;
    int otherSpeakers;

    public SoundSystem()
    {
        QuietenAlsa();
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, BlockFrames);
        StartDriver();
        Microphone = new Microphone(recording);
    }

    public IMicrophone Microphone { get; }

    public ISpeaker OpenSpeaker() => new Speaker(playback);

    /// <summary>The threads that use the speakers and the microphone must have ended.</summary>
    public void Dispose()
    {
        playback.Dispose();
        recording.Dispose();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    internal void FollowDevices()
    {
        playback.Follow();
        recording.Follow();
    }

    /// <summary>Called every frame for what SDL doesn't report: another default device, and what the server does.</summary>
    public void Watch()
    {
        if (asking is { IsCompleted: true })
        {
            FollowServer(asking.Result ?? (server is null ? null : PulseServer.Gone));
            asking = null;
        }
        if (sinceWatched.Elapsed < WatchInterval)
            return;
        sinceWatched.Restart();
        playback.Describe();
        recording.Describe();
        if (server is not null || !playback.IsOpen)
            asking ??= Task.Run(PulseServer.Ask);
    }

    void FollowServer(PulseServer? now)
    {
        var hasSameSpeaker = now?.Speaker == server?.Speaker;
        otherSpeakers = hasSameSpeaker ? 0 : otherSpeakers + 1;
        if (hasSameSpeaker)
        {
            playback.IsTooLoud = now is { IsTooLoud: true };
            playback.ObserveLatency(now?.Latency ?? 0);
        }
        var isAsBefore = now?.Microphone == server?.Microphone
            && (hasSameSpeaker || playback.IsOpen && otherSpeakers < AnswersUntilReplaced);
        if (isAsBefore && !playback.IsLost && !recording.IsLost)
            return;
        server = now;
        otherSpeakers = 0;
        playback.Close();
        recording.Close();

        // What SDL has to tell of a lost device waits for the next events. By then it would look for the device in freed memory.
        SDL_PumpEvents();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        StartDriver();
    }

    void StartDriver()
    {
        // A driver that was chosen in the environment goes first.
        if (server is not null && SDL_SetHintWithPriority(SDL_HINT_AUDIO_DRIVER, "alsa", SDL_HintPriority.SDL_HINT_DEFAULT))
        {
            SDL_SetHint(SDL_HINT_AUDIO_ALSA_DEFAULT_DEVICE, "pulse");
            playback.NameAtServer = server.Speaker;
            playback.IsTooLoud = server.IsTooLoud;
            recording.NameAtServer = server.Microphone;

            // Asked for two channels of a microphone with more, the server leaves some out; asked for one, it adds up all.
            recording.ChannelsToOpen = server.HearsStereo ? ChannelMixer.Channels : 1;
        }
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            Console.Error.WriteLine($"There is no sound on this machine: {SDL_GetError()}");
        FollowDevices();
    }

    // Without a sound card, ALSA prints a page of complaints at every attempt to open one.
    static void QuietenAlsa()
    {
        if (NativeLibrary.TryLoad("libasound.so.2", out var alsa)
            && NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out var setHandler))
        {
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)setHandler)(&Ignore);
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void Ignore()
        {
        }
    }
}
