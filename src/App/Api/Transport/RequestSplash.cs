namespace Vesk.App.Api;

/// <summary>The loading splash as requests use it; before the application root exists there is none.</summary>
static class RequestSplash
{
    public static void Show(string key) => CanvasManager.instance?.SetLoadingSplash(true, key, true);

    public static void Hide(string key) => CanvasManager.instance?.SetLoadingSplash(false, key, false);

    /// <summary>False once the learner no longer waits.</summary>
    public static bool ShowMaking(float share, bool lacksRoom) =>
        CanvasManager.instance?.loadingSplash.ShowMaking(share, lacksRoom) ?? true;

    public static void SetText(string textId) =>
        CanvasManager.instance?.setLoadingDisplayTxt(textId.Length == 0 ? "" : StrRes.GetText(textId));
}
