using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Vesk.Hearing;
using Vesk.Scene;
using static SDL.SDL3;

namespace Vesk.Desktop.Tests;

// These run against a PulseAudio server of their own, whose microphone hears its speaker.
[Collection("SDL")]
public sealed unsafe class SoundTests : IDisposable
{
    const string Server = "/usr/bin/pulseaudio";

    static volatile bool isNewsTold;

    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vesk-pulse");
    readonly Stage stage = new();
    Process? server;

    string Socket => Path.Combine(folder.FullName, "socket");

    public void Dispose()
    {
        stage.Dispose();
        server?.Kill();
        SDL_unsetenv_unsafe("PULSE_SERVER");
        folder.Delete(recursive: true);
    }

    [Fact]
    public void The_engine_hears_whatever_is_plugged_in_and_outlives_the_server()
    {
        Assert.SkipUnless(File.Exists(Server), "PulseAudio is not installed.");
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "dummy");
        SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
        SDL_setenv_unsafe("PULSE_SERVER", Socket, overwrite: 1);
        StartServer();
        using var window = new SceneWindow(stage, "Test", (320, 180));
        var guitar = window.Sound.OpenSpeaker();
        using var engine = new MusicEngine(new(window.Sound.OpenSpeaker(), window.Sound.Microphone, new SystemAudioClock()));
        using var thread = new AudioThread(engine);
        var heard = 0f;
        engine.TunerRead += reading => heard = reading.Midi;
        engine.TunerOn = true;
        Assert.False(engine.HasSpeaker);
        Assert.False(engine.HasMicrophone);

        PlugSpeaker(hertz: 44100);
        PlugMicrophone();
        Hear(45);
        Assert.False(engine.IsTooLoud);
        Tell("set-sink-volume speaker 130%");
        RunUntil(() => engine.IsTooLoud);
        Tell("set-sink-volume speaker 100%");
        RunUntil(() => !engine.IsTooLoud);

        // As when the microphone of a wireless headset is opened.
        Tell("load-module module-null-sink sink_name=other");
        var changes = 0;
        engine.DevicesChanged += () => changes++;
        Tell("set-default-sink other");
        var back = stage.Clock.RealTime + 0.8;
        RunUntil(() => stage.Clock.RealTime > back);
        Tell("set-default-sink speaker");
        Assert.Equal(0, changes);
        Tell("set-default-sink other");
        RunUntil(() => engine.DeviceKey == "other|microphone");
        Tell("set-default-sink speaker");

        Tell("unload-module module-remap-source");
        RunUntil(() => engine.HasSpeaker && !engine.HasMicrophone);
        PlugMicrophone();
        Hear(50, secondChannel: -1);

        // In one long frame. SDL's threads leave the news of a lost device to the main thread, as this one does.
        server!.Kill();
        var messenger = new Thread(() => SDL_RunOnMainThread(&TakeNews, 0, wait_complete: false));
        messenger.Start();
        messenger.Join();
        WaitUntil(() =>
        {
            window.Sound.Watch();
            return !guitar.IsConnected;
        });
        Assert.True(isNewsTold, "SDL's sound was ended before its news was taken.");
        RunUntil(() => !engine.HasSpeaker && !engine.HasMicrophone);
        StartServer();
        PlugSpeaker(hertz: 16000);
        PlugMicrophone();
        Hear(55);

        Tell("unload-module module-null-sink");
        RunUntil(() => !engine.HasSpeaker && !engine.HasMicrophone);

        void Hear(int midi, float secondChannel = 1)
        {
            RunUntil(() => engine.DeviceKey == "speaker|microphone" && engine.HasMicrophone);
            var pluck = SynthPlayer.Render(Timbre.Guitar, [new(0, [midi], 1)]).Samples;
            var pair = Sound.FromChannels(Sound.DeviceRate, pluck, [.. pluck.Select(sample => secondChannel * sample)]);
            RunUntil(() =>
            {
                if (guitar.QueuedFrames == 0)
                    guitar.Write(pair.Samples);
                return Math.Abs(heard - midi) < 0.01;
            });
        }

        void RunUntil(Func<bool> isReached) => WaitUntil(() =>
        {
            window.RunFrame();
            engine.Dispatch();
            return isReached();
        });
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void TakeNews(nint nothing) => isNewsTold = true;

    static void WaitUntil(Func<bool> isReached) => Assert.True(SpinWait.SpinUntil(isReached, TimeSpan.FromMinutes(1)));

    void StartServer()
    {
        var listener = $"module-native-protocol-unix auth-anonymous=1 socket={Socket}";

        // It ends by itself, too, should this process crash.
        server = Start(Server, "-n", "--exit-idle-time=60", "--use-pid-file=no", "--load", listener);
        WaitUntil(() => Try("info"));
    }

    void PlugSpeaker(int hertz) => Tell($"load-module module-null-sink sink_name=speaker rate={hertz} norewinds=1");

    void PlugMicrophone() => Tell("load-module module-remap-source source_name=microphone master=speaker.monitor");

    void Tell(string command) => Assert.True(Try(command), command);

    bool Try(string command)
    {
        using var process = Start("pactl", ["--server", Socket, .. command.Split(' ')]);
        process.WaitForExit();
        return process.ExitCode == 0;
    }

    Process Start(string program, params string[] arguments) => Process.Start(new ProcessStartInfo(program, arguments)
    {
        RedirectStandardOutput = true,
        RedirectStandardError = true,
        Environment = { ["PULSE_RUNTIME_PATH"] = folder.FullName, ["PULSE_STATE_PATH"] = folder.FullName },
    })!;
}
