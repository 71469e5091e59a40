using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using Vesk.Scene;
using static SDL.SDL_EventType;
using static SDL.SDL3;

namespace Vesk.Desktop.Tests;

// SDL's dummy drivers have no OpenGL, so these also run the surface that stands in for it.
[Collection("SDL")]
public sealed unsafe class WindowTests : IDisposable
{
    readonly Stage stage = new();
    readonly SceneWindow window;
    readonly Color shownFirst;

    public WindowTests()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "dummy");
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        window = new SceneWindow(stage, "Test", (960, 540), ground: Color.Rgb(0x2F4A96));
        shownFirst = PixelAt(480, 270);
        window.RunFrame();
    }

    Input Input => stage.Shared<Input>();

    static SDL_Window* Handle
    {
        get
        {
            using var windows = SDL_GetWindows()!;
            return windows[0];
        }
    }

    public void Dispose()
    {
        stage.Dispose();
        window.Dispose();
    }

    [Fact]
    public void The_scene_reaches_the_window_also_after_its_surface_was_lost_and_resized()
    {
        var box = Place<Image>(new Vector2(0, 400));
        box.Color = Color.Rgb(0xFF8000);

        SDL_SetWindowSize(Handle, 1920, 1080);
        Send(new SDL_Event { type = (uint)SDL_EVENT_RENDER_DEVICE_RESET });

        Assert.Equal(box.Color, PixelAt(960, 140));
    }

    [Fact]
    public void The_window_has_its_ground_before_there_is_a_frame() => Assert.Equal(Color.Rgb(0x2F4A96), shownFirst);

    [Fact]
    public void A_click_counts_once_even_when_it_is_replayed()
    {
        var clicks = 0;
        Place<Image>(new Vector2(-400, 400)).Node.Add<Button>().OnClick.Add(() => clicks++);

        Click(new Vector2(280, 70), milliseconds: 1000, count: 1);
        Click(new Vector2(280, 70), milliseconds: 1001, count: 2);
        Assert.Equal(1, clicks);
        Click(new Vector2(280, 70), milliseconds: 1150, count: 3);
        Assert.Equal(2, clicks);
    }

    // Of each pen SDL makes a mouse and a finger too.
    [Fact]
    public void A_tap_with_a_pen_is_one_click()
    {
        var clicks = 0;
        Place<Image>(new Vector2(-400, 400)).Node.Add<Button>().OnClick.Add(() => clicks++);

        Tip(SDL_EVENT_MOUSE_BUTTON_DOWN, SDL_EVENT_FINGER_DOWN);
        Tip(SDL_EVENT_MOUSE_BUTTON_UP, SDL_EVENT_FINGER_UP);
        window.RunFrame();
        Assert.Equal(1, clicks);

        void Tip(SDL_EventType mouse, SDL_EventType finger)
        {
            Send(new SDL_Event
            {
                button = new() { type = mouse, which = SDL_PEN_MOUSEID, button = 1, x = 280, y = 70, clicks = 1, down = mouse == SDL_EVENT_MOUSE_BUTTON_DOWN },
            });
            Send(new SDL_Event { tfinger = new() { type = finger, touchID = SDL_PEN_TOUCHID, x = 280 / 960f, y = 70 / 540f } });
        }
    }

    [Fact]
    public void Fingers_become_touches_of_their_own_and_end_with_the_focus()
    {
        Finger(SDL_EVENT_FINGER_DOWN, 71, 0.25f, 0.5f);
        Finger(SDL_EVENT_FINGER_DOWN, 72, 0.5f, 0.5f);
        Finger(SDL_EVENT_FINGER_MOTION, 72, 0.75f, 0);
        Assert.Equal([(1, new Vector2(240, 270)), (2, new Vector2(720, 540))],
            Input.Touches.Select(touch => (touch.Id, touch.Position)));

        Send(new SDL_Event { type = (uint)SDL_EVENT_WINDOW_FOCUS_LOST });
        window.RunFrame();
        Assert.Empty(Input.Touches);
    }

    [Fact]
    public void A_field_takes_an_input_methods_text_and_the_clipboard()
    {
        var label = Place<Text>(default);
        var field = label.Node.Add<InputField>(made => made.Label = label);
        field.Focus();
        window.RunFrame();
        Assert.True(SDL_TextInputActive(Handle));

        SendText(SDL_EVENT_TEXT_EDITING, "ji ta");
        Assert.Equal("", field.Text);
        Assert.Equal("ji ta", label.Value);
        SendText(SDL_EVENT_TEXT_INPUT, "吉他");
        SDL_SetClipboardText("课");
        var control = OperatingSystem.IsMacOS() ? SDL_Keymod.SDL_KMOD_LGUI : SDL_Keymod.SDL_KMOD_LCTRL;
        Send(new SDL_Event { key = new() { type = SDL_EVENT_KEY_DOWN, key = SDL_Keycode.SDLK_V, mod = control } });
        Assert.Equal("吉他课", field.Text);

        field.Unfocus();
        window.RunFrame();
        Assert.False(SDL_TextInputActive(Handle));
    }

    [Fact]
    public void Minimising_stops_frames_and_closing_quits()
    {
        var before = (stage.Clock.Frame, stage.Clock.RealTime);
        Send(new SDL_Event { type = (uint)SDL_EVENT_WINDOW_MINIMIZED });
        window.RunFrame();
        Send(new SDL_Event { type = (uint)SDL_EVENT_WINDOW_RESTORED });
        Assert.Equal(before.Frame + 1, stage.Clock.Frame);
        Assert.Equal(before.RealTime, stage.Clock.RealTime);

        Send(new SDL_Event { type = (uint)SDL_EVENT_WINDOW_CLOSE_REQUESTED });
        Assert.True(stage.QuitRequested);
    }

    [Theory]
    [InlineData(SDL_EVENT_WINDOW_RESTORED, true)]
    [InlineData(SDL_EVENT_WINDOW_MINIMIZED, true)]
    [InlineData(SDL_EVENT_WINDOW_CLOSE_REQUESTED, false)]
    public void The_window_stays_for_the_last_work_unless_it_is_closed_again(SDL_EventType next, bool isDone)
    {
        var clicks = 0;
        Place<Image>(new Vector2(-400, 400)).Node.Add<Button>().OnClick.Add(() => clicks++);
        var work = new LastWork(() =>
        {
            Click(new Vector2(280, 70), milliseconds: 1000, count: 1);
            Send(new SDL_Event { type = (uint)next });
        });
        stage.Provide<ILastWork>(work);

        Send(new SDL_Event { type = (uint)SDL_EVENT_WINDOW_CLOSE_REQUESTED });
        window.Run();
        Assert.Equal(isDone, work.IsDone);
        Assert.Equal(0, clicks);
    }

    [Theory]
    [InlineData(true, 100, 110)]
    [InlineData(false, 1, 20)]
    public void Whoever_starts_the_app_again_during_the_last_work_goes_on_with_it_unless_it_has_ended_itself(
        bool isClosed, int leastFrames, int mostFrames)
    {
        var starts = 0;
        stage.Provide<ILastWork>(new LastWork(() =>
        {
            if (starts++ == 0)
                window.ComeForward();
        }));
        if (isClosed)
            Send(new SDL_Event { type = (uint)SDL_EVENT_WINDOW_CLOSE_REQUESTED });
        else
            stage.Quit();
        window.Run(frames: 100);
        Assert.InRange(stage.Clock.Frame, leastFrames, mostFrames);
    }

    /// <summary>Done a while after it is awaited, when something happens.</summary>
    sealed class LastWork(Action happening) : ILastWork
    {
        bool isAwaited;
        int turns;

        public bool IsDone => (isAwaited ? ++turns : turns) > 5;

        public void SetAwaited(bool isAwaited)
        {
            this.isAwaited = isAwaited;
            if (isAwaited)
                happening();
        }
    }

    T Place<T>(Vector2 at) where T : Component, new()
    {
        var node = stage.Root.AddChild("node");
        node.AnchoredPosition = at;
        return node.Add<T>();
    }

    static Color PixelAt(int x, int y)
    {
        byte red, green, blue;
        Assert.True(SDL_ReadSurfacePixel(SDL_GetWindowSurface(Handle), x, y, &red, &green, &blue, null));
        return Color.FromBytes(red, green, blue);
    }

    void Click(Vector2 at, ulong milliseconds, byte count)
    {
        foreach (var type in new[] { SDL_EVENT_MOUSE_BUTTON_DOWN, SDL_EVENT_MOUSE_BUTTON_UP })
        {
            var button = new SDL_MouseButtonEvent { type = type, button = 1, x = at.X, y = at.Y, clicks = count };
            button.down = type == SDL_EVENT_MOUSE_BUTTON_DOWN;
            button.timestamp = milliseconds * 1_000_000;
            Send(new SDL_Event { button = button });
        }
    }

    void Finger(SDL_EventType type, ulong id, float x, float y) =>
        Send(new SDL_Event { tfinger = new() { type = type, fingerID = (SDL_FingerID)id, x = x, y = y } });

    void SendText(SDL_EventType type, string text)
    {
        var bytes = (byte*)Marshal.StringToCoTaskMemUTF8(text);
        Send(type == SDL_EVENT_TEXT_INPUT
            ? new SDL_Event { text = new() { type = type, text = bytes } }
            : new SDL_Event { edit = new() { type = type, text = bytes } });
        Marshal.FreeCoTaskMem((nint)bytes);
    }

    void Send(SDL_Event happening)
    {
        SDL_PushEvent(&happening);
        window.RunFrame();
    }
}
