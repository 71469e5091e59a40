namespace Vesk.App.Framework;

/// <summary>The canvas of the app: it keeps the open panels on a stack, covers them while it waits, and answers the Back key.</summary>
public sealed partial class CanvasManager : VeskElement
{
    [Scriptable]
    public Node canvasRtf = null!;

    /// <summary>The parent of all panels.</summary>
    [Scriptable]
    public Node mainViews = null!;

    public float screenScale;
    public Vector2 referenceResolution;

    /// <summary>True from the launch screen until the home screen has been entered.</summary>
    public bool isFirstTimeEnteringTopPanel = true;

    public ProfileShareType profileShareType;

    JsonTree? param;

    [Scriptable]
    public static CanvasManager instance => Stage.Current.Live<CanvasManager>()!;

    /// <summary>Leaves a value for the next panel; it stays until it is replaced or cleared.</summary>
    public void setParam(JsonTree? param) => this.param = param;

    public JsonTree? getParam() => param;

    public void clearParam() => param = null;

    [Scriptable]
    public void SetLoadingSplash(bool isActive, string key, bool isDelayLoading = false)
    {
        Logger.Log("mask", $"Mask {isActive} {key}");
        // PENDING(framework): loadingSplash
    }

    public void setLoadingDisplayTxt(string? txt)
    {
        // PENDING(framework): loadingSplash
    }

    public void SetUIMask(bool isActive)
    {
        // PENDING(framework): uiMask
    }
}
