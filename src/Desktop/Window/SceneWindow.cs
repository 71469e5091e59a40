using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Vesk.Desktop;

/// <summary>Runs a stage in a window in real time, and gives it the desktop's input, sound output and services.</summary>
public sealed unsafe class SceneWindow : IDisposable
{
    const int PausedWaitMilliseconds = 200;

    readonly NativeWindow window;
    readonly Stage stage;
    readonly WindowInput input;
    readonly MixerOutput mixerOutput;
    readonly Renderer renderer;
    readonly Func<SKCanvas, IReadOnlyList<SKRectI>> draw;
    readonly Stopwatch watch = Stopwatch.StartNew();
    readonly PosixSignalRegistration hangUp;
    double lastFrame;
    double nextFrame;
    volatile bool isCalled;
    volatile bool isHungUp;

    /// <summary>The window stays only for what must still be done, and takes neither taps nor keys.</summary>
    bool isLeaving;

    /// <param name="ground">What the window shows until the first frame.</param>
    /// <exception cref="WindowException">There is no display.</exception>
    public SceneWindow(Stage stage, string title, (int Width, int Height)? size = null, Color? ground = null)
    {
        this.stage = stage;
        window = new NativeWindow(title, size);
        window.Fill(ground ?? Color.Black);
        input = new WindowInput(window, stage);
        renderer = stage.Shared<Renderer>();
        draw = renderer.DrawChanges;
        Sound = new SoundSystem();
        var speaker = Sound.OpenSpeaker();
        mixerOutput = new MixerOutput(stage.Shared<AudioMixer>(), speaker);
        if (!speaker.IsConnected)
            stage.Warn("No speaker was found; there will be no sound until one is plugged in.");

        stage.Provide<IClipboard>(new SystemClipboard());
        stage.Provide<IFilePicker>(new FileDialog(window, stage));
        stage.Provide<IDisplayPower>(new ScreenSaver());
        stage.Provide<IUrlOpener>(new Browser());
        stage.DrawPhase += Draw;
        FollowSize();
        hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, LeaveTerminal);
    }

    public SoundSystem Sound { get; }

    public NativeWindow Native => window;

    /// <summary>Shows the window over all others with the next frame. Any thread may call this.</summary>
    public void ComeForward() => isCalled = true;

    /// <summary>
    /// Runs until the stage quits, the window is closed, the process is told to end, or that many frames have run, and then until
    /// the <see cref="ILastWork"/> is done.
    /// </summary>
    public void Run(int? frames = null)
    {
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, QuitProperly);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, QuitProperly);
        lastFrame = watch.Elapsed.TotalSeconds;
        do
            RunWhile(() => stage.Clock.Frame < (frames ?? long.MaxValue));
        while (stage.TryGet<ILastWork>() is { IsDone: false } work && IsCalledBack(work));
    }

    /// <summary>Takes the system's events and, unless minimised, runs and shows one frame.</summary>
    public void RunFrame()
    {
        // Time spent minimised does not count.
        var now = watch.Elapsed.TotalSeconds;
        var seconds = stage.IsPaused || stage.Clock.Frame == 0 ? 0 : now - lastFrame;
        lastFrame = now;

        if (isCalled)
        {
            isCalled = false;
            isLeaving = isLeaving && stage.IsOver;
            window.Raise();
        }

        SDL_Event happening;
        while (SDL_PollEvent(&happening))
            Handle(happening);
        Sound.Watch();
        FollowSize();
        stage.Step(seconds);
        input.FollowStage();
    }

    public void Dispose()
    {
        stage.DrawPhase -= Draw;
        mixerOutput.Dispose();
        Sound.Dispose();
        input.Dispose();
        window.Dispose();
        hangUp.Dispose();
    }

    void RunWhile(Func<bool> goesOn)
    {
        while (!stage.QuitRequested && goesOn())
        {
            WaitForTurn();
            RunFrame();
        }
    }

    /// <summary>
    /// Waits until the work is done. Whoever tells the run to end once more ends it at once, and whoever starts the app again
    /// meanwhile finds it as it was, unless it is over.
    /// </summary>
    bool IsCalledBack(ILastWork work)
    {
        stage.Stay();
        input.Release();
        isLeaving = true;
        work.SetAwaited(true);
        RunWhile(() => isLeaving && !work.IsDone);
        work.SetAwaited(false);
        return !isLeaving;
    }

    void Draw()
    {
        if (!stage.Screen.IsTurning)
            window.Show(draw);
    }

    void FollowSize()
    {
        var (width, height) = window.PixelSize;
        if (stage.Screen.WindowSize != new Vector2(width, height))
            stage.Screen.Resize(width, height);
    }

    void WaitForTurn()
    {
        if (stage.IsPaused)
        {
            SDL_WaitEventTimeout(null, PausedWaitMilliseconds);
            return;
        }
        var now = watch.Elapsed.TotalSeconds;
        var period = 1.0 / Math.Max(1, stage.TargetFrameRate);
        if (nextFrame > now)
            SDL_DelayNS((ulong)((nextFrame - now) * 1e9));
        nextFrame = Math.Max(nextFrame + period, now);
    }

    void Handle(in SDL_Event happening)
    {
        // Whatever has happened to the window, the system may have dropped what it showed.
        if (happening.Type is >= SDL_EventType.SDL_EVENT_WINDOW_FIRST and <= SDL_EventType.SDL_EVENT_WINDOW_LAST)
            renderer.ForgetShown();
        switch (happening.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                stage.Leave();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                stage.IsPaused = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                stage.IsPaused = false;
                break;
            case SDL_EventType.SDL_EVENT_RENDER_DEVICE_RESET or SDL_EventType.SDL_EVENT_RENDER_DEVICE_LOST:
                window.LoseSurface();
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED or SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED
                or SDL_EventType.SDL_EVENT_AUDIO_DEVICE_FORMAT_CHANGED:
                Sound.FollowDevices();
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when TogglesFullScreen(happening.key):
                input.Hold(happening.key);
                if (!happening.key.repeat)
                    window.FullScreen = !window.FullScreen;
                break;
            default:
                if (!isLeaving)
                    input.Handle(happening);
                break;
        }
    }

    static bool TogglesFullScreen(in SDL_KeyboardEvent press) =>
        press.key == SDL_Keycode.SDLK_F11 || (press.key == SDL_Keycode.SDLK_RETURN && (press.mod & SDL_Keymod.SDL_KMOD_ALT) != 0);

    void QuitProperly(PosixSignalContext signal)
    {
        // A second signal is let through, in case the frame loop hangs.
        signal.Cancel = !stage.QuitRequested;
        stage.Leave();
    }

    /// <summary>A terminal that is closed says so more than once, also while the run is ending.</summary>
    void LeaveTerminal(PosixSignalContext signal)
    {
        signal.Cancel = true;
        if (!isHungUp)
            stage.Leave();
        isHungUp = true;
    }
}
