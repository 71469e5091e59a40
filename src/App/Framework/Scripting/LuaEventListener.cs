/*
 * Forwards the events of one scene object to functions that a script supplies. Life-cycle events
 * go to single delegate fields, which may stay null; pointer events go to listeners lists, which
 * hold any number of functions. The two-finger slots have no event of their own: WithTwoFingers
 * checks the current touches on pointer down and in Update.
 */
using Lua;

namespace Vesk.App.Framework;

/// <summary>
/// Lets a script give an object behaviour: it calls the functions in its slots on life-cycle and pointer events.
/// </summary>
[Scriptable]
public sealed class LuaEventListener : Component,
    IBeginDragHandler, IDragHandler, IEndDragHandler,
    IPointerDownHandler, IPointerUpHandler, IPointerClickHandler, IPointerEnterHandler, IPointerExitHandler
{
    public Action<Node>? start;
    public Action<Node>? update;
    public Action<Node>? lateUpdate;
    public Action<Node>? fixedUpdate;
    public Action<Node>? onPreRender;
    public Action<Node>? onDestroy;
    public Action<bool>? onApplicationPause;
    /// <summary>
    /// Runs in each Update while exactly two fingers touch, whereas onDownTwoFingers is tried only
    /// on a pointer-down event.
    /// </summary>
    public Action<Touch, Touch>? onTwoFingers;
    public Action<Touch, Touch>? onDownTwoFingers;
    public Action<string, Node>? onEndEdit;

    readonly LuaTable table = new();

    public listeners onBeginDrag { get; } = new();
    public listeners onDrag { get; } = new();
    public listeners onEndDrag { get; } = new();
    public listeners onPointerDown { get; } = new();
    public listeners onPointerUp { get; } = new();
    public listeners onPointerClick { get; } = new();
    public listeners onPointerEnter { get; } = new();
    public listeners onPointerExit { get; } = new();

    /// <summary>Keeps a value of the script with this object.</summary>
    public void Set(LuaValue k, LuaValue v) => table[k] = v;

    public LuaValue Get(LuaValue k) => table[k];

    public void OnBeginDrag(PointerEvent e) => onBeginDrag.Call(e, Node);

    public void OnDrag(PointerEvent e) => onDrag.Call(e, Node);

    public void OnEndDrag(PointerEvent e) => onEndDrag.Call(e, Node);

    public void OnPointerDown(PointerEvent e)
    {
        onPointerDown.Call(e, Node);
        WithTwoFingers(onDownTwoFingers);
    }

    public void OnPointerUp(PointerEvent e) => onPointerUp.Call(e, Node);

    public void OnPointerClick(PointerEvent e) => onPointerClick.Call(e, Node);

    public void OnPointerEnter(PointerEvent e) => onPointerEnter.Call(e, Node);

    public void OnPointerExit(PointerEvent e) => onPointerExit.Call(e, Node);

    /// <summary>
    /// The InputField is looked up once, so one added later is not heard. The lambda reads
    /// onEndEdit when editing ends, so a script may fill or replace the slot after creation.
    /// </summary>
    protected override void OnCreate() => Node.Get<InputField>()?.OnEndEdit.Add(text => onEndEdit?.Invoke(text, Node));

    protected override void OnEnable() => Stage.LayoutPhase += BeforeDrawing;

    /// <summary>
    /// Must mirror OnEnable: a subscription left behind would keep calling a disabled component,
    /// and enabling it again would run onPreRender twice per phase.
    /// </summary>
    protected override void OnDisable() => Stage.LayoutPhase -= BeforeDrawing;

    protected override void OnStart() => start?.Invoke(Node);

    protected override void Update()
    {
        update?.Invoke(Node);
        WithTwoFingers(onTwoFingers);
    }

    protected override void LateUpdate() => lateUpdate?.Invoke(Node);

    protected override void FixedUpdate() => fixedUpdate?.Invoke(Node);

    protected override void OnPause(bool paused) => onApplicationPause?.Invoke(paused);

    protected override void OnDestroy() => onDestroy?.Invoke(Node);

    void BeforeDrawing() => onPreRender?.Invoke(Node);

    static void WithTwoFingers(Action<Touch, Touch>? slot)
    {
        // The list pattern matches exactly two touches; with one or three the slot is not called.
        if (slot != null && Input.Current.Touches is [var first, var second])
            slot(first, second);
    }

    /// <summary>The script functions for one pointer event, called in the order in which they were added.</summary>
    [Scriptable]
    public sealed class @listeners
    {
        readonly List<Action<object?, Node>> functions = [];

        public void AddListener(Action<object?, Node> function) => functions.Add(function);

        /// <summary>Replaces all others.</summary>
        public void SafeAddListener(Action<object?, Node> function)
        {
            Clear();
            AddListener(function);
        }

        public void Clear() => functions.Clear();

        public void Call(object? parameter, Node node)
        {
            // Indexing lets a function change the list while it is being walked, which would make
            // foreach throw. A function added during the pass still runs in it. If the first
            // function calls SafeAddListener, Count is 1 and index becomes 1, so the new function
            // waits for the next event.
            for (var index = 0; index < functions.Count; index++)
                functions[index](parameter, node);
        }
    }
}
