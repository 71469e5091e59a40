using Vesk.App.Store;

namespace Vesk.App.Device;

/// <summary>The services of the device. Those that answer later call a named operation of a named object with one text.</summary>
[Scriptable]
public static class AndroidAgent
{
    public const int MainlandCode = 10;
    public const int TaiwanCode = 20;
    public const int HongKongCode = 30;
    internal const string NoSpeakerText = "994013";
    const string NoStoreText = "994012";
    const string NoFileDialogText = "994017";
    const int AudioBufferFrames = 256;
    const string FirstRegion = "firstRegion";

    static Stage Stage => Stage.Current;

    static LatencyMeasureUtils latencyMeasureUtils => Stage.Shared<LatencyMeasureUtils>();

    static string Region
    {
        get
        {
            var options = LaunchOptions.Current;
            if (!options.IsRegionOfSystem)
                return options.Region;

            // Before there was this setting, everybody began in the mainland's.
            if (!StoredSettings.HasKey(FirstRegion))
                StoredSettings.SetString(FirstRegion, LaunchDays.HasCounted ? VeskRegion.CN : options.Region);
            return StoredSettings.GetString(FirstRegion);
        }
    }

    static IVideoRecorder? videoRecordUtils => Stage.TryGet<IVideoRecorder>();

    // On a phone these bind the system's classes. Scripts may call them.
    public static void Init() { }

    public static void InitVideoRecordUtils() { }

    public static string GetChannel() => LaunchOptions.Current.Channel;

    public static int GetRegionCode() => Region switch
    {
        VeskRegion.CN => MainlandCode,
        VeskRegion.HK => HongKongCode,
        _ => TaiwanCode,
    };

    public static string GetComParam() => CommonHeader.GetHeader();

    public static int GetAudioBufferSize() => AudioBufferFrames;

    /// <summary>The notification that opened the app.</summary>
    public static string GetPushMessage() => LaunchOptions.Current.PushMessage;

    public static void SetPushMessage(string content) => Stage.Provide(LaunchOptions.Current with { PushMessage = content });

    public static bool IsNotificationEnabled() => DevicePermissions.Has(DevicePermissions.Notifications);

    public static int IsOpenMessagePush() => IsNotificationEnabled() ? 1 : 0;

    public static void OpenMessagePush() => DevicePermissions.Ask(DevicePermissions.Notifications, _ => { });

    /// <summary>Notifications are the one system setting that the app has here.</summary>
    public static void NavigateToSystemSettings() => OpenMessagePush();

    public static void HasPermission(string receiver, string method, int permissionCode) =>
        Answer(receiver, method, PermissionUtils.StateOf(DevicePermissions.Has(permissionCode)));

    public static void GetPermission(string receiver, string method, int permissionCode) =>
        DevicePermissions.Request(permissionCode, granted => Answer(receiver, method, PermissionUtils.StateOf(granted)));

    public static void PlayVideo(string url) => FullScreenVideo.Open(url);

    public static void CopyToClipboard(string txt2Copy) => IClipboard.Current.Text = txt2Copy;

    public static void ShowToast(string msg, Action? onTap = null) => Toast.Show(msg, onTap);

    /// <summary>The test till stands in for every payment app that the configuration doesn't list as missing.</summary>
    public static bool CheckApkExist(string packageName) => !UConfig.Config["MissingApps"].Text.Contains(packageName);

    public static void Pay(string orderNumber, string paymentInfo, string receiver) => TestTill.PayOrder(paymentInfo, receiver);

    public static void WxPay(string paymentInfo, string receiver) =>
        TestTill.PayOrder(JsonTree.Parse(paymentInfo)["prepayid"].Text, receiver);

    /// <summary>Shows the downloaded package in its folder: a desktop installs nothing by itself.</summary>
    public static void Install(string apkPath) => OpenFolder(Path.GetDirectoryName(Path.GetFullPath(apkPath))!);

    public static void OpenFolder(string path) => Stage.Get<IUrlOpener>().Open(IOTools.AddressOf(path));

    /// <summary>There is no store to rate the app in: this says so, and thanks.</summary>
    public static void ToMark() => ShowToast(StrRes.GetText(NoStoreText));

    /// <summary>Whether it is too loud to hear the instrument. Also warns of a missing speaker.</summary>
    public static bool AlertVolumeDialog()
    {
        if (!PeluAU.Engine.HasSpeaker)
            ShowToast(StrRes.GetText(NoSpeakerText));
        return PeluAU.Engine.IsTooLoud;
    }

    /// <summary>
    /// Asks for a file. Whoever wanted to take a photo reads that this can't be done here. When the dialog is cancelled there is no
    /// answer.
    /// </summary>
    public static void GetPhoto(string name, int isAlbum)
    {
        var title = StrRes.GetText(isAlbum == 0 ? "994018" : "994016");
        if (isAlbum == 0)
            ShowToast(title);
        Stage.Get<IFilePicker>().Pick(
            title,
            ["png", "jpg", "jpeg", "webp", "gif", "bmp", "heic", "heif"],
            path => Answer(name, "PhotoPickerCallback", path),
            () => ShowToast(StrRes.GetText(NoFileDialogText)));
    }

    public static void SetLatency(int latency) => latencyMeasureUtils.Store(latency);

    public static bool CheckIfNeedToMeasureLatency() => latencyMeasureUtils.IsNeeded;

    /// <summary>False where the server knows the latency, or the microphone has just measured it.</summary>
    public static bool MayLatencyBeWrong() => GlobalData.deviceDelays == 0 && !latencyMeasureUtils.IsMeasured;

    /// <summary>Has the next song ask for a measurement before it begins.</summary>
    public static void WantLatencyMeasurement() => latencyMeasureUtils.AskAgain();

    public static void LatencyMeasureStart(bool isStart)
    {
        if (isStart)
            PeluAU.Engine.MeasureLatency();
        else
            LatencyMeasureQuit();
    }

    public static void LatencyMeasureQuit() => PeluAU.Engine.CancelLatencyMeasurement();

    public static void RegisterAudioOutPutReceiver() => latencyMeasureUtils.WatchesOutput = true;

    public static void UnregisterAudioOutPutReceiver()
    {
        latencyMeasureUtils.WatchesOutput = false;
        latencyMeasureUtils.ApplyStored();
    }

    public static void StartPreview(string mp3Path) => videoRecordUtils?.StartPreview(mp3Path);

    public static void StartRecord() => videoRecordUtils?.StartRecord();

    public static void PauseRecord() => videoRecordUtils?.PauseRecord();

    public static void ResumeRecord() => videoRecordUtils?.ResumeRecord();

    public static void RestartRecord() => videoRecordUtils?.RestartRecord();

    public static void StopRecorder(bool isOutPath) => videoRecordUtils?.StopRecorder(isOutPath);

    public static void Login(string ObjName) => ChannelLogin.Login(ObjName);

    public static void Logout()
    {
        foreach (var platform in Enum.GetValues<PlatformType>())
            SocialSdk.Instance.CancelAuthorize(platform);
    }

    public static void InitTallyoSDK() => AppLog.Info($"Analytics start on channel {GetChannel()}");

    /// <summary>Delivers in a later frame; an object that is gone by then gets nothing.</summary>
    internal static void Answer(string receiver, string method, string text)
    {
        var stage = Stage;
        stage.Post(() => stage.Send(receiver, method, text));
    }
}
