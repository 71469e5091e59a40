using System.Numerics;
using static SDL.SDL_EventType;

namespace Vesk.Desktop;

/// <summary>
/// Hands mouse, fingers, keys and input methods to the stage, and shows the cursor and text input that it asks for.
/// </summary>
sealed unsafe class WindowInput(NativeWindow window, Stage stage) : IDisposable
{
    // Under window managers that replay clicks, SDL reports a very short one twice. No hand presses again this soon.
    const ulong EchoNanoseconds = 25_000_000;

    readonly Input input = stage.Shared<Input>();
    readonly Dictionary<(SDL_TouchID, SDL_FingerID), int> fingers = [];
    SDL_Cursor* cursor;
    CursorShape cursorShape;
    Rect? textArea;
    ulong releasedAt;
    bool isEcho;

    public void Handle(in SDL_Event happening)
    {
        switch (happening.Type)
        {
            case SDL_EVENT_MOUSE_MOTION:
                input.Move(Input.Mouse, FromPointer(happening.motion.x, happening.motion.y));
                break;
            case SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EVENT_MOUSE_BUTTON_UP:
                HandleButton(happening.button);
                break;
            case SDL_EVENT_MOUSE_WHEEL:
                input.Scroll(new Vector2(happening.wheel.x, happening.wheel.y));
                break;
            case SDL_EVENT_FINGER_DOWN or SDL_EVENT_FINGER_MOTION or SDL_EVENT_FINGER_UP or SDL_EVENT_FINGER_CANCELED:
                HandleFinger(happening.tfinger);
                break;
            case SDL_EVENT_KEY_DOWN when KeyMap.ToKey(happening.key.key) is not Key.None and var key:
                input.PressKey(key, KeyMap.ToModifiers(happening.key.mod));
                break;
            case SDL_EVENT_KEY_UP when KeyMap.ToKey(happening.key.key) is not Key.None and var key:
                input.ReleaseKey(key);
                break;
            case SDL_EVENT_TEXT_INPUT:
                input.Type(happening.text.GetText() ?? "");
                break;
            case SDL_EVENT_TEXT_EDITING:
                input.Compose(happening.edit.GetText() ?? "");
                break;
            case SDL_EVENT_WINDOW_FOCUS_LOST:
                Release();
                break;
        }
    }

    /// <summary>For a press that the window takes itself.</summary>
    public void Hold(in SDL_KeyboardEvent press) => input.HoldKey(KeyMap.ToKey(press.key));

    /// <summary>Lets go of all fingers and keys.</summary>
    public void Release()
    {
        fingers.Clear();
        input.ReleaseAll();
    }

    public void FollowStage()
    {
        if (input.Cursor != cursorShape)
            ShowCursor(input.Cursor);
        ShowTextInput(input.TextArea);
    }

    public void Dispose() => SDL_DestroyCursor(cursor);

    Vector2 FromPointer(float x, float y) => stage.Screen.FromWindow(new Vector2(x, y) * window.PixelDensity);

    void HandleButton(in SDL_MouseButtonEvent button)
    {
        if (button.Button != SDLButton.SDL_BUTTON_LEFT)
            return;
        if (button.down)
            isEcho = button.clicks > 1 && button.timestamp - releasedAt < EchoNanoseconds;
        else
            releasedAt = button.timestamp;
        if (isEcho)
            return;
        if (button.down)
            input.Press(Input.Mouse, FromPointer(button.x, button.y));
        else
            input.Release(Input.Mouse, FromPointer(button.x, button.y));
    }

    // A touch pad reports fingers too, but its places are not places on the screen. A pen is a mouse already.
    static bool IsTouchScreen(SDL_TouchID device) => device != SDL_PEN_TOUCHID && SDL_GetTouchDeviceType(device)
        is not (SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE or SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_RELATIVE);

    void HandleFinger(in SDL_TouchFingerEvent touch)
    {
        var finger = (touch.touchID, touch.fingerID);
        if (touch.type == SDL_EVENT_FINGER_DOWN && IsTouchScreen(touch.touchID))
            fingers[finger] = Enumerable.Range(Input.Mouse + 1, fingers.Count + 1).Except(fingers.Values).First();
        if (!fingers.TryGetValue(finger, out var id))
            return;

        var position = stage.Screen.FromWindow(new Vector2(touch.x, touch.y) * stage.Screen.WindowSize);
        switch (touch.type)
        {
            case SDL_EVENT_FINGER_DOWN:
                input.Press(id, position);
                break;
            case SDL_EVENT_FINGER_MOTION:
                input.Move(id, position);
                break;
            case SDL_EVENT_FINGER_UP:
                fingers.Remove(finger);
                input.Release(id, position);
                break;
            default:
                fingers.Remove(finger);
                input.Cancel(id);
                break;
        }
    }

    void ShowCursor(CursorShape shape)
    {
        var old = cursor;
        cursorShape = shape;
        cursor = SDL_CreateSystemCursor(shape switch
        {
            CursorShape.Hand => SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER,
            CursorShape.Text => SDL_SystemCursor.SDL_SYSTEM_CURSOR_TEXT,
            _ => SDL_SystemCursor.SDL_SYSTEM_CURSOR_DEFAULT,
        });
        SDL_SetCursor(cursor);
        SDL_DestroyCursor(old);
    }

    void ShowTextInput(Rect? wanted)
    {
        // Under X11, SDL resets the input method as text input stops and starts. If a key's release is on its way through
        // ibus just then, ibus swallows all later keys; so the key that left the field is let go first.
        if (SDL_TextInputActive(window.Handle) && (wanted is null || input.HasLeftComposition) && !IsAnyKeyDown())
        {
            SDL_StopTextInput(window.Handle);
            input.HasLeftComposition = false;
        }

        if (wanted is { } caret && wanted != textArea)
            PlaceInputMethod(caret);
        if (wanted is not null && !SDL_TextInputActive(window.Handle))
            SDL_StartTextInput(window.Handle);
        textArea = wanted;
    }

    void PlaceInputMethod(in Rect caret)
    {
        var corner = stage.Screen.ToWindow(new Vector2(caret.Left, caret.Top)) / window.PixelDensity;
        var size = Vector2.Max(caret.Size / window.PixelDensity, Vector2.One);
        var area = new SDL_Rect { x = (int)corner.X, y = (int)corner.Y, w = (int)size.X, h = (int)size.Y };
        SDL_SetTextInputArea(window.Handle, &area, 0);
    }

    static bool IsAnyKeyDown()
    {
        int count;
        var keys = SDL_GetKeyboardState(&count);
        return new ReadOnlySpan<SDLBool>(keys, count).Contains(true);
    }
}
