/*
 * Joins scripts to the device in one component on the stage. Calls go out through AndroidAgent,
 * ChannelLogin or the social SDK; a login's answer comes back as JSON to a public method here,
 * which hands it to the callback kept at the request. While the component lives, its update
 * dispatches the engine's events, and the end of a session deletes the recordings.
 */
using Vesk.App.Practice;

namespace Vesk.App.Device;

/// <summary>Receives what the device and the music engine report, and is the scripts' way to both.</summary>
[Scriptable]
public sealed partial class PlatformCommunication : Component
{
    public const string ObjName = "__PlatformCommunication";

    Action<string>? _apple_onUserInfo;
    Action<string>? _google_onUserInfo;

    /// <summary>
    /// Made on first use, under the node name that AndroidAgent is given for its answers, so the
    /// two must stay the same.
    /// </summary>
    public static PlatformCommunication GetInstance() =>
        Stage.Current.Live<PlatformCommunication>() ?? Stage.Current.Root.AddChild(ObjName).Add<PlatformCommunication>();

    /// <summary>
    /// Any code but the two named, an unknown one included, counts as VeskRegion.TW.
    /// </summary>
    public static string GetRegion() => AndroidAgent.GetRegionCode() switch
    {
        AndroidAgent.MainlandCode => VeskRegion.CN,
        AndroidAgent.HongKongCode => VeskRegion.HK,
        _ => VeskRegion.TW,
    };

    public string GetTimeZone() => "asia/shanghai??";

    public void LoginByApple(Action<string> callback)
    {
        // Kept before the request, so that even an immediate answer finds it. A second login
        // replaces the callback of the first.
        _apple_onUserInfo = callback;
        Logger.Log("login", "login by apple");
        ChannelLogin.RequestUserInfo(VeskPlatform.apple, OnUserInfo_apple);
    }

    public void OnUserInfo_apple(string json) => _apple_onUserInfo?.Invoke(json);

    public void LoginByGoogle(Action<string> callback)
    {
        _google_onUserInfo = callback;
        AndroidAgent.Login(ObjName);
    }

    public void OnChannelUserInfo(string json) => _google_onUserInfo?.Invoke(json);

    public void wxShareToOne(string data) => SharePage(PlatformType.WeChat, data);

    public void wxShareToFriendsZone(string data) => SharePage(PlatformType.WeChatMoments, data);

    public void Copy2ClipBoard(string txt2Copy) => AndroidAgent.CopyToClipboard(txt2Copy);

    /// <summary>Shows only the message, as a toast.</summary>
    public void alert(string title, string msg, string oneBtnTxt) => AndroidAgent.ShowToast(msg);

    public bool isOpenMessagePush() => AndroidAgent.IsOpenMessagePush() == 1;

    public void OpenMessagePush() => AndroidAgent.OpenMessagePush();

    public void PracticeErrorSend(string str)
    {
        // Without a practice manager nothing is posted; a manager without a practice posts an
        // empty id.
        if (PracticeManager.GetInstance() is { } manager)
            CrashReport.Post($"有问题practiceId：{manager.practice?.id}");
    }

    /// <summary>Scripts may call it; only another platform has such data.</summary>
    public void iosRequestAttributionData(string path) { }

    protected override void OnCreate()
    {
        Latency.ApplyStored();
        MessageManager.RegisterMessage(typeof(SessionEndedMessage), _ => DeleteRecordings());
    }

    protected override void Update()
    {
        PeluAU.Engine.Dispatch();
        ReportProgress();
    }

    static void DeleteRecordings()
    {
        // Must come before the deletion, since a running recording still writes to its file. With
        // none running it does nothing.
        MobileBridgeUtils.EndMp3Record();
        foreach (var recording in new[] { SongSound.RecordingPath, RecordingPath }.Where(File.Exists))
            AtomicFile.TryDelete(recording);
    }

    static void SharePage(PlatformType platform, string data)
    {
        var page = JsonTree.Parse(data);
        VeskApplication.instance.socialSdk
            .ShareWebPage(platform, page["pageUrl"].Text, page["title"].Text, page["msg"].Text, page["imgUrl"].Text);
    }
}
