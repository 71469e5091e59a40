namespace Vesk.App.Framework;

/// <summary>
/// The busy overlay. It stays while any key is raised; a delayed raise only blocks the pointer for the first half second.
/// </summary>
public sealed class LoadingSplash : VeskElement
{
    const float Delay = 0.5f;

    static readonly Color Shade = Color.Parse("#1E2453C8");

    public Node[] balls = [];
    public Node making = null!;
    public Node bar = null!;

    readonly HashSet<string> keys = [];
    float countDown = Delay;
    Node transparentMask = null!;
    Image blueMask = null!;
    Text debugNetTxt = null!;
    bool isLeft;

    // Many requests begin by themselves. A click that was under way by then still counts.
    bool isClickUnderWay;

    public enum State { Hide = 0, PreOpen = 1, Open = 2 }

    /// <summary>What covers the screens of the keyboard, whose colours are warm.</summary>
    public static Color KeyboardShade { get; } = Color.Parse("#2D2A29CC");

    public State state { get; private set; }

    static bool IsOnePressed => Input.Current.Touches is [{ IsOver: false }];

    public void Show(string key, bool isDelayLoading)
    {
        blueMask.Color = GlobalData.IsKeyboard ? KeyboardShade : Shade;
        if (isDelayLoading && keys.Count == 0)
        {
            countDown = 0;
            isClickUnderWay = true;
        }

        // A click that has ended may have sent this request itself.
        isClickUnderWay &= IsOnePressed;
        keys.Add(key);
    }

    public void Hide(string key)
    {
        keys.Remove(key);
        setTxt("");
        if (keys.Count == 0)
            making.Active = isLeft = false;
    }

    /// <summary>Shows how far a song or video is that is still being made. False once the learner has gone back.</summary>
    public bool ShowMaking(float share, bool lacksRoom)
    {
        making.Active = true;
        bar.Width = share * bar.Parent!.Width;
        setTxt(StrRes.GetText(lacksRoom ? "998196" : "026014"));
        return !isLeft;
    }

    /// <summary>False when there is nothing to go back from.</summary>
    public bool GoBack() => isLeft = making.ActiveInHierarchy;

    public void setTxt(string? txt) => debugNetTxt.Value = txt ?? "";

    public bool IsActive() => state != State.Hide;

    protected override void OnCreate()
    {
        transparentMask = Node["_TransparentMask"];
        blueMask = Node.Require<Image>("_BlueMask");
        debugNetTxt = Node.Require<Text>("_netDebugText");
        Enter(State.Hide);
    }

    protected override void FixedUpdate()
    {
        countDown += Clock.FixedStep;
        var next = keys.Count == 0 ? State.Hide : countDown >= Delay ? State.Open : State.PreOpen;
        isClickUnderWay &= IsOnePressed;
        var letsClickEnd = next == State.PreOpen && isClickUnderWay;
        if (next != state && !letsClickEnd)
            Enter(next);
    }

    void Enter(State next)
    {
        state = next;
        transparentMask.Active = state == State.PreOpen;
        foreach (var part in balls.Append(blueMask.Node).Append(debugNetTxt.Node))
            part.Active = state == State.Open;
    }
}
