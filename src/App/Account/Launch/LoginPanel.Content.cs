using System.Collections;
using System.Globalization;
using Vesk.App.Start;

namespace Vesk.App.Account;

public sealed partial class LoginPanel
{
    const float FULL_LENGTH = 1442;
    const float BarEasing = 0.2f;
    const float RetryDelay = 2;
    const float CompletionPause = 1;

    float _targetProgress;
    float _currProgress;
    Action? _onLoadComplete;

    Node ProgressBar => _contentT["_download/progress"];

    /// <summary>A size in megabytes with two decimals at most and no leading zero.</summary>
    public static string Megabytes(double bytes) => (bytes / 1_000_000).ToString("#.##", CultureInfo.InvariantCulture);

    public void CheckClearAllAndABUpdate()
    {
        Logger.Log("launch", "CheckClearAll() 10");
        if (StoredSettings.GetString(AppStart.key_buildId, "") != AppStart.BuildId)
        {
            SetProgressActive(false);
            StoredSettings.SetString(AppStart.key_buildId, AppStart.BuildId);
        }

        CheckUpdateABFromServer();
    }

    public void CheckUpdateABFromServer()
    {
        Logger.Log("launch", $"---------------EnableUpdate:{UConfig.EnableUpdate}");
        if (!UConfig.EnableUpdate)
        {
            OnABUpdateFinished();
            return;
        }

        HttpRequest.Get("systemConfig/findCOSBundle")
            .enableMask(true).setInfoKey("100503")
            .setOnError(textId => OfferRetry(textId, CheckUpdateABFromServer))
            .setOnNetError(() => OfferRetry(ServerInterface.NetworkErrorId, CheckUpdateABFromServer))
            .setOnResponse(reply => UpdateFrom(reply["payload"]["link"].Text))
            .send();
    }

    /// <summary>Runs one content update and shows its progress, unless there is nothing to download.</summary>
    public void StartLoad(
        string bundleServer, string[] modules, string infoString, string completeString, Action onComplete,
        bool appendSizeDisplay)
    {
        var info = _contentT.Require<Text>("_download/_text");
        var total = 0;
        _targetProgress = _currProgress = ProgressBar.Width = 0;
        info.Value = "";
        _onLoadComplete = onComplete;

        new HotUpdater().SetServer(bundleServer).SetModules(modules)
            .SetOnStartOne(path => AppLog.Info($"StartOne:{path}"))
            .SetOnNetFail(OnDownloadFailed)
            .SetOnWriteFileException(_ => OfferRetry(Disk.NotSavedText, CheckUpdateABFromServer))
            .SetOnTotalSize(OnTotalSize)
            .SetOnProgress(OnProgress)
            .SetOnComplete(OnComplete)
            .Start();

        void OnTotalSize(int bytes)
        {
            total = bytes;
            if (total <= 0)
                return;
            info.Value = infoString;
            _contentT.ActiveOnly("_download");
            SetProgressActive(true);
            RestartRoutine(UpdateProgress());
        }

        void OnProgress(float progress)
        {
            _targetProgress = progress;
            if (appendSizeDisplay)
                info.Value = $"{infoString} ({Megabytes(total * progress)}/{Megabytes(total)})Mb";
        }

        void OnComplete()
        {
            AppLog.Info("Update Complete");
            StopRoutine(nameof(UpdateProgress));
            ProgressBar.Width = FULL_LENGTH;
            info.Value = completeString;
            ResLoader.LoadManifest();
            After(total > 0 && completeString.Length > 0 ? CompletionPause : 0, OnLoadComplete);
        }
    }

    public void OnLoadComplete() => _onLoadComplete?.Invoke();

    public void SetProgressActive(bool active) => ProgressBar.Active = _contentT["_download/progressBk"].Active = active;

    /// <summary>The content is ready: the logo and the scripts start side by side.</summary>
    public void OnABUpdateFinished()
    {
        SendAppInitLog("bundleReady");
        if (app.userManager.IsSignedIn)
        {
            // A newcomer has just chosen the instrument; the account is to be read for it.
            loginBoard.Login(UserManager.StoredToken);
            return;
        }

        Logger.Log("launch", "OnABUpdateFinished(), now call ToLoginUI()");
        StartRoutine(ToLoginUI());
        LuaUtils.EnterLua(() =>
        {
            if (IsDestroyed)
                return;
            _luaPanel = Node.Add<LuaPanel>();
            _luaPanel.CallHook("OnABUpdateFinished");
        });
    }

    static void OnDownloadFailed(string error)
    {
        CrashReport.Post($"login下载资源错误！！！！！！{error}");
        AppLog.Info($"download error:{error}");
        HotUpdater.Resume(RetryDelay);
    }

    void UpdateFrom(string link)
    {
        if (IsDestroyed)
            return;
        var address = UConfig.ContentServer(link);
        Logger.Log("launch", $"remote:{address}");
        var running = StrRes.GetText("000031");
        var done = StrRes.GetText("000032");
        StartLoad(address, [.. GlobalData.installedModules], running, done, OnABUpdateFinished, appendSizeDisplay: true);
    }

    IEnumerator UpdateProgress()
    {
        while (true)
        {
            if (_currProgress < _targetProgress)
            {
                _currProgress = float.Lerp(_currProgress, _targetProgress, BarEasing);
                ProgressBar.Width = _currProgress * FULL_LENGTH;
            }

            yield return null;
        }
    }
}
