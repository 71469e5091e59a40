using System.Collections;
using Vesk.App.Practice;

namespace Vesk.App.Framework;

/// <summary>The operations that were written for scripts: the user, panels, video, logs, screenshots.</summary>
[Scriptable]
public sealed class LuaInterfaces : VeskElement
{
    const float VideoCallbackDelay = 0.6f;

    static readonly string[] Menus =
        ["AvatarWidget", "GiftBagWidget", "PickCoinWidget", "BiscuitsCoinWidget", "Menu_MusicalityMap"];

    public bool needPushGiftOrAnnouncementPanel;

    static string ScreenShotPath => Path.Combine(UConfig.DataFolder, "ScreenShot.JPG");

    VeskUser? Me => app.userManager.me;
    CanvasManager Canvas => app.canvasManager;

    public static LuaInterfaces GetInstance() =>
        Stage.Current.Live<LuaInterfaces>() ?? Stage.Current.Root.AddChild("__LuaInterfaces").Add<LuaInterfaces>();

    public string getRegion() => AppConst.Region;

    public string getUserId() => Me?.id ?? "";

    public string getWechat() => Me?.wechat ?? "";

    public string getUserName() => Me?.EncodeNickName ?? "";

    public int GetUserPickCoin() => Me?.PickCoin ?? 0;

    public void SetUserPickCoin(int pickCoinNum) => Me?.PickCoin = pickCoinNum;

    /// <summary>True while the step is still to be done.</summary>
    public bool CheckNavigation(string? progress) => Me?.CheckNavigation(progress) ?? false;

    public void SetNavigation(string progress) => app.userManager.SetUserNavigationProgress(progress);

    public void pushPanel(string panel) => Canvas.PushPanel(panel);

    public void switchPanel(string panel) => Canvas.SwitchPanel(panel);

    public void popPanel(string panel) => Canvas.PopPanel(panel);

    public void switchToCoursePanel() => Canvas.SwitchToCoursePanel();

    public void switchToWishOrCollectionLastPanel() => Canvas.SwitchToWishOrCollectionLastPanel();

    public bool checkTopPanel(VeskPanel panel) => Canvas.CheckTopPanel(panel);

    /// <summary>Whether a song is open, also below another panel.</summary>
    public bool checkTopPanelIsPracticePanel() => Canvas.Node.Find("MainViews/PracticePanel") != null;

    /// <summary>Marks the first entry into the home screen as done.</summary>
    public void CheckAndPushGift(bool ignoreFirstTimeEnteringTopPanel = false) =>
        Canvas.isFirstTimeEnteringTopPanel = needPushGiftOrAnnouncementPanel = false;

    /// <summary>Loads the top bar and the menu of the musicality map.</summary>
    public void loadMenus(Node transform)
    {
        foreach (var widget in Menus)
            LoadHelper.GetPrefab($"Widget/{widget}")?.Instantiate(transform);
    }

    public void GetWidgetsInfo()
    {
    }

    /// <param name="callback">Called shortly after the start, not at the video's end.</param>
    public void PlayVideo(string url, Action? callback)
    {
        if (!app.ClaimVideo())
            return;
        if (callback != null)
            RestartRoutine(CallLater(callback));
        FullScreenVideo.Open(url);
    }

    public void GetRecordPermission(Action<string> callback) => app.GetPermission(PermissionUtils.Microphone, callback);

    public void LatencyMeasureFinishToPractice() => PracticeManager.GetInstance()?.LatencyMeasureFinish();

    public void LatencyMeasureNoFinishToCourse() => PracticeManager.GetInstance()?.LatencyMeasureNoFinish();

    public void PageBegin_Lua(string viewName)
    {
        Logger.Log("Tallyo", $"页面管理开始：{viewName}");
        Tallyo.PageBegin(viewName);
    }

    public void PageEnd_Lua(string viewName)
    {
        Logger.Log("Tallyo", $"页面管理结束：{viewName}");
        Tallyo.PageEnd(viewName);
    }

    /// <summary>The opening record brings an id, which the script passes back with the closing one.</summary>
    public void SendGameLog(bool isBegin, string? targetStr, string? logIdStr, string? score, Action<string>? callLua)
    {
        var record = new LogRequest("oneGameDuration").set("target", targetStr).set("logId", logIdStr).set("score", score);
        if (isBegin && callLua != null)
            record.setOnResponse(reply => callLua(reply["payload"]["logId"].Text));
        record.send();
    }

    public AudioClip? GetAudioClipFromBundle(string audioName) =>
        ResLoader.LoadABWithDependencies("musicality/audioclips")?.Load<AudioClip>(audioName);

    public void Unload() => Canvas.delayUnload();

    /// <summary>Saves a rectangle of the screen, in pixels from the lower left, for <see cref="ShareImage"/>.</summary>
    public void ScreenShot(int texWidth, int texHeight, float originX, float originY)
    {
        using var picture = Stage.Shared<Renderer>().Capture(new Rect(originX, originY, texWidth, texHeight));
        AtomicFile.Write(ScreenShotPath, picture.ToJPG(100));
    }

    public void ShareImage(PlatformType platformTypeStr) => app.socialSdk.ShareFile(platformTypeStr, ScreenShotPath);

    /// <summary>Splits at the first character of <paramref name="targetStr"/>.</summary>
    public string[] SplitStr(string str, string? targetStr) => string.IsNullOrEmpty(targetStr) ? [str] : str.Split(targetStr[0]);

    public long GetCurrentTimeStamp() => Clock.Now.ToUnixTimeMilliseconds();

    public void MediaPlayerEventsCallBack(VideoPlayer player, Action<MediaPlayerEvent> luaCallBack) =>
        MediaPlayerEvents.Of(player).Happened.Add(luaCallBack);

    static IEnumerator CallLater(Action callback)
    {
        yield return Wait.Seconds(VideoCallbackDelay);
        callback();
    }
}
