namespace Vesk.App.Framework;

/// <summary>
/// The canvas of the app: it keeps the open panels on a stack, covers them while it waits, and answers the Back key.
/// </summary>
public sealed partial class CanvasManager : VeskElement
{
    const string LeaveAppText = "301416";

    // Seconds after a tap in which its panel may still open, since some wait for a reply first.
    const float TapPatience = 1;

    [Scriptable]
    public Node canvasRtf = null!;

    /// <summary>The parent of all panels.</summary>
    [Scriptable]
    public Node mainViews = null!;

    public LoadingSplash loadingSplash = null!;
    public UIMask uiMask = null!;
    public float screenScale;
    public Vector2 referenceResolution;

    /// <summary>True from the launch screen until the home screen has been entered.</summary>
    public bool isFirstTimeEnteringTopPanel = true;

    public ProfileShareType profileShareType;

    JsonTree? param;
    double tapTime = double.NegativeInfinity;
    long answeredFrame = -1;

    [Scriptable]
    public static CanvasManager instance => Stage.Current.Live<CanvasManager>()!;

    bool IsTapFrame => Input.Current.WentUp && answeredFrame != Clock.Frame;

    /// <summary>The learner has just tapped something, and no panel has opened for it yet.</summary>
    bool FollowsTap => IsTapFrame || Clock.Time - tapTime < TapPatience;

    /// <summary>Leaves a value for the next panel; it stays until it is replaced or cleared.</summary>
    public void setParam(JsonTree? param) => this.param = param;

    public JsonTree? getParam() => param;

    public void clearParam() => param = null;

    [Scriptable]
    public void SetLoadingSplash(bool isActive, string key, bool isDelayLoading = false)
    {
        Logger.Log("mask", $"Mask {isActive} {key}");
        if (isActive)
            loadingSplash.Show(key, isDelayLoading);
        else
            loadingSplash.Hide(key);
    }

    public void setLoadingDisplayTxt(string? txt) => loadingSplash.setTxt(txt);

    public bool IsLoadingSplashActive() => loadingSplash.IsActive();

    public void SetUIMask(bool isActive) => uiMask.SetStatus(isActive);

    /// <summary>Pauses whatever plays, since a box opens over it.</summary>
    internal void PauseForBox()
    {
        FullScreenVideo.Current?.player.Pause();
        if (ReturnTopPanel() is { } top)
            Stage.Guard(top.OnBoxOpened, top.Node);
    }

    public bool HasMask() => uiMask.IsActive() || IsLoadingSplashActive() || app.guideManager.LiveItem is { isGuideMask: true };

    public void GetDeviceDelays()
    {
        AppLog.Info("GetDeviceDelays");
        HttpRequest.Get("deviceDelay/show").setOnResponse(reply =>
        {
            GlobalData.deviceDelays = reply["payload"].AsInt;
            AppLog.Info($"deviceDelays = {GlobalData.deviceDelays}");
        }).send();
    }

    protected override void OnCreate()
    {
        referenceResolution = Node.Require<CanvasScaler>().ReferenceResolution;
        FitCanvas();
        Stage.Screen.Resized += FitCanvas;
    }

    protected override void OnStart()
    {
        SwitchPanel(VeskPanel.LoginPanel);
        GetDeviceDelays();
    }

    protected override void Update()
    {
        if (IsTapFrame)
            tapTime = Clock.Time;
        if (Input.Current.KeyWentDown(Key.Escape) && !MessageBox.Instance.IsShow)
            GoBack();
    }

    protected override void OnDestroy() => Stage.Screen.Resized -= FitCanvas;

    // Unlike a phone's screen, a window changes its shape at any time.
    void FitCanvas()
    {
        screenScale = Stage.Screen.Width / referenceResolution.X;
        Node.Require<CanvasScaler>().Match = Stage.Screen.Ratio <= AppConst.PadAspect ? 0 : 1;
    }

    void ForgetTap()
    {
        answeredFrame = Clock.Frame;
        tapTime = double.NegativeInfinity;
    }

    void GoBack()
    {
        if (FullScreenVideo.Current is { } video)
        {
            video.Close();
            return;
        }
        if (!loadingSplash.GoBack())
            MessageBox.Confirm(LeaveAppText, Stage.Leave);
    }
}
