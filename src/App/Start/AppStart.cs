using System.Collections;
using System.Reflection;

namespace Vesk.App.Start;

/// <summary>
/// The first scene: shows the logo, prepares content, configuration and the server's key, and hands over to the root.
/// </summary>
public sealed class AppStart : Component
{
    public const float SplashTime = 1.8f;
    public const string key_buildId = "_BuildId_minimalCopied";

    const float FollowScreenTime = 5;

    /// <summary>Says, without any archive, that the installation is damaged.</summary>
    public Text damagedNotice = null!;

    /// <summary>What the notice says in Taiwan and Hong Kong.</summary>
    public string traditionalNotice = "";

    CanvasScaler canvasScaler = null!;
    float time;

    /// <summary>Differs for every build of the program, also at the same version.</summary>
    public static string BuildId
    {
        get
        {
            var assembly = Assembly.GetExecutingAssembly();
            return $"{assembly.GetName().Version?.ToString(3)}-{assembly.ManifestModule.ModuleVersionId:N}";
        }
    }

    public void LoadPublicKey()
    {
        if (ServerKey.Restore())
            return;
        ServerKey.Request()
            .setOnResponse(reply =>
            {
                if (!ServerKey.Take(reply["payload"]["publicKey"].Text))
                    OfferRetry(ServerInterface.UnknownErrorId, MessageBox.GotItText);
            })
            .setOnError(_ => OfferRetry(ServerInterface.UnknownErrorId, MessageBox.GotItText))
            .setOnNetError(() => OfferRetry(ServerInterface.NetworkErrorId, MessageBox.FineText))
            .send();
    }

    public void LoadAndEndter()
    {
        AppLog.Info($"当前Region：{AppConst.Region}");
        VeskNotiq.Init();
        AndroidAgent.InitTallyoSDK();
        CreateRoot();
    }

    public void IDFAPermissionCallback(string state)
    {
        GlobalData.CanGetIDFA = state == PermissionUtils.SUCCESS;
        CreateRoot();
    }

    public void CheckPhonePermissionCallback(string state) => CheckFileStorePermissionCallback(state);

    public void CheckFileStorePermissionCallback(string state)
    {
        AppLog.Info(state);
        CreateRoot();
    }

    public void PhonePermissionCallback(string state)
    {
        AppLog.Info(state);
        if (state == PermissionUtils.SUCCESS)
            PermissionUtils.AskPermission(Node.Name, nameof(FileStorePermissionCallback), PermissionUtils.Storage);
    }

    public void FileStorePermissionCallback(string state)
    {
        AppLog.Info(state);
        if (state == PermissionUtils.SUCCESS)
            CreateRoot();
    }

    protected override void OnCreate()
    {
        AppLog.Info("AppStart");
        GlobalData.ReadPrefs();
        canvasScaler = Node.Require<CanvasScaler>("Canvas");
        FitCanvas();
        PlatformCommunication.GetInstance();
        AppConst.channelType = AndroidAgent.GetChannel();
    }

    protected override void OnStart() => StartRoutine(StartUp());

    protected override void Update()
    {
        if (time >= FollowScreenTime)
            return;
        time += Clock.DeltaTime;
        FitCanvas();
    }

    void FitCanvas() => canvasScaler.Match = Stage.Screen.Ratio <= AppConst.PadAspect ? 0 : 1;

    IEnumerator StartUp()
    {
        yield return Wait.Frames(3);
        yield return ReadContentList();
        ShowLogo();
        var config = WebRequest.Get($"{UConfig.GetStreamingAssetsUrl()}/Config.json");
        yield return config;
        UConfig.SetConfig(config.Text);
        if (!UConfig.Config.IsObject)
        {
            AppLog.Error($"The configuration can't be read: {config.Error ?? "it is no JSON object"}");
            if (AppConst.IsTraditional)
                damagedNotice.Value = traditionalNotice;
            damagedNotice.Node.Active = true;
            yield break;
        }
        var rate = UConfig.Config["TargetFPS"].AsInt;
        if (rate > 0)
            Stage.TargetFrameRate = rate;
        yield return Wait.Seconds(SplashTime);
        ResLoader.GetInstance();
        LoadPublicKey();
        while (!AppConst.PublicKeyExists)
        {
            if (Disk.HasRoomAgain && MessageBox.Instance.IsShow)
            {
                MessageBox.Instance.Hide();
                LoadPublicKey();
            }
            yield return null;
        }
        LoadAndEndter();
    }

    // After an update of the app, what it ships replaces what was downloaded for the older build.
    static IEnumerator ReadContentList()
    {
        WebRequest? shipped = null;
        ResLoader.DeleteLeftOvers();
        if (StoredSettings.GetString(key_buildId) != BuildId)
        {
            yield return shipped = ReadShippedList();
            if (IsContentList(shipped.Text))
            {
                ResLoader.ClearAll(shipped.Text);
                StoredSettings.SetString(key_buildId, BuildId);
            }
        }
        var list = AtomicFile.TryRead(UConfig.FileList_PersistentPath);
        if (!IsContentList(list))
        {
            if (list is not null)
                AtomicFile.TryDelete(UConfig.FileList_PersistentPath);
            yield return shipped ??= ReadShippedList();
            list = shipped.Text;
        }
        ResLoader.ParseAtlas(IOTools.ParseDescriptions(list));
    }

    static WebRequest ReadShippedList() => WebRequest.Get($"{UConfig.GetStreamingAssetsPlatformUrl()}/{UConfig.FileList}");

    static bool IsContentList(string? text) => JsonTree.Parse(text)["files"].IsArray;

    void ShowLogo()
    {
        var logo = Node.Require<RawImage>("Canvas/Logo/_logo");
        var logoIcon = AppConst.IsTraditional ? "tavoLogo_TaiWan" : "tavoLogo";
        logo.Texture = Resources.Load<Texture>($"Logo/{logoIcon}");
        logo.Enabled = true;
        logo.Node.SetScale(0.8f);
        logo.Node.TweenScale(0.9f, SplashTime);
    }

    void OfferRetry(string messageId, string buttonId) =>
        MessageBox.Tell(messageId, buttonId).SetRightButtonAction(LoadPublicKey);

    void CreateRoot()
    {
        if (IsDestroyed || !AppConst.PublicKeyExists)
            return;
        Node.Destroy();
        VeskResLoader.LoadAndInstantiate_Base("prefabs/veskapplication", Stage.Root);
    }
}
