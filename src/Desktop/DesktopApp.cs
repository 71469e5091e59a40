using Vesk.App.Framework;
using Vesk.App.Start;
using Vesk.Hearing;
using Vesk.Protocol;

namespace Vesk.Desktop;

/// <summary>Puts window, sound, local server and app together for one run.</summary>
public static class DesktopApp
{
    /// <summary>The line printed when the frames that the command line asked for have been shown.</summary>
    public const string FramesDrawn = "Frames drawn.";

    const string Title = "Tavo";

    // The splash begins with it.
    static readonly Color launchGround = Color.Rgb(0x2F4A96);

    /// <exception cref="WindowException">There is no display.</exception>
    /// <exception cref="FileNotFoundException">The content or the server has not been built.</exception>
    internal static void Run(Options options)
    {
        var launch = options.ToLaunchOptions();
        var config = Path.Combine(launch.ContentFolder, "Config.json");
        if (!File.Exists(config))
            throw new FileNotFoundException("The content has not been packed.", config);

        // It ends last, and copies its data before. Whoever starts the app again meanwhile isn't turned away by the run.
        using var server = (ServerLauncher)launch.LocalServer!;
        using var run = SingleRun.Begin(launch.DataFolder);
        if (run is null)
            return;

        // Whoever travels takes the computer along. The server looks more often.
        using var zone = new Timer(_ => TimeZoneInfo.ClearCachedData(), null, TimeSpan.Zero, TimeSpan.FromMinutes(1));
        NativeHeap.KeepSmall();
        var stage = new Stage(new Clock(TimeProvider.System));

        // Where no session bus runs, as under xvfb-run, SDL tries to start one and reads its answer until the pipe closes. A
        // server that is started meanwhile would inherit the pipe and hold it open, and no window would ever appear.
        SDL_InitSubSystem(default);
        server.Begin();
        WarmUp.Begin(
            typeof(Stage).Assembly, typeof(VeskApp).Assembly, typeof(Lua.LuaState).Assembly, typeof(MusicEngine).Assembly);
        using var window = new SceneWindow(stage, Title, ground: launchGround);
        run.Called += window.ComeForward;
        var devices = new SoundDevices(window.Sound.OpenSpeaker(), window.Sound.Microphone, new SystemAudioClock());
        using var engine = stage.Provide(new MusicEngine(devices));
        using var audioThread = new AudioThread(engine);
        stage.Provide<IAudioDecoder>(new SoundFileDecoder());

        // The stage ends first, while its components can still reach their devices.
        using (stage)
        {
            VeskApp.Launch(launch);
            if (Resources.Load<Texture>("Logo/windowIcon") is { } icon)
                window.Native.SetIcon(icon);
            window.Run(options.Frames);
            if (stage.Clock.Frame == options.Frames)
                Console.WriteLine(FramesDrawn);
        }
    }
}
