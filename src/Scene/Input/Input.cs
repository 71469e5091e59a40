using System.Numerics;

namespace Vesk.Scene;

public enum CursorShape { Arrow, Hand, Text }

/// <summary>What mouse, fingers and keys did in this frame. Positions are pixels from the lower left.</summary>
public sealed partial class Input
{
    /// <summary>The id of the touch that the mouse makes.</summary>
    public const int Mouse = 0;

    readonly List<Touch> touches = [];
    readonly HashSet<Key> heldKeys = [];
    readonly HashSet<Key> newKeys = [];

    public Input()
    {
        var stage = Stage.Current;
        stage.InputPhase += () =>
        {
            BeginFrame();
            var pointer = stage.Shared<PointerDispatcher>();
            if (newKeys.Count > 0)
                newKeys.RemoveWhere(pointer.ClickByKey);
            pointer.Dispatch(this);
        };
    }

    public static Input Current => Stage.Current.Shared<Input>();

    /// <summary>In the order in which they began; a touch is listed a last time in the frame in which it ends.</summary>
    public IReadOnlyList<Touch> Touches => touches;

    /// <summary>Where the first touch is, or without one where the pointer was last.</summary>
    public Vector2 PointerPosition { get; private set; }

    public bool WentDown => touches is [{ Phase: TouchPhase.Began }, ..];

    public bool IsDown => touches is [{ IsOver: false }, ..];

    public bool WentUp => touches is [{ IsOver: true }, ..];

    /// <summary>The notches that the wheel turned in this frame: y away from the user, x to the right.</summary>
    public Vector2 Wheel { get; private set; }

    /// <summary>The clock's time at which the mouse, a finger or a key last did anything.</summary>
    public double LastUse { get; private set; }

    /// <summary>The shape that the host gives the mouse cursor.</summary>
    public CursorShape Cursor { get; internal set; }

    /// <summary>While text is being edited, the caret's place in pixels, for the input method's window.</summary>
    public Rect? TextArea { get; internal set; }

    /// <summary>A field was left amid syllables. The host empties the input method, and then this.</summary>
    public bool HasLeftComposition { get; set; }

    /// <summary>The last thing that went down was a key, not the pointer.</summary>
    internal bool IsByKeyboard { get; private set; }

    /// <summary>Where the mouse is; null until it has moved over the window.</summary>
    internal Vector2? MousePosition { get; private set; }

    /// <summary>
    /// Takes all typing except for keys that answer a box over it. Meanwhile screens see no keys, so that Escape leaves the field
    /// and not the screen.
    /// </summary>
    internal ITextReceiver? TextReceiver { get; set; }

    public bool KeyWentDown(Key key) => newKeys.Contains(key);
}

/// <summary>What edits text with the keyboard.</summary>
interface ITextReceiver
{
    void OnKey(Key key, KeyModifiers modifiers, bool isRepeat);

    void OnText(string text);

    void OnComposition(string text);

    /// <summary>What an input method shows becomes part of the text.</summary>
    void KeepComposition();
}
