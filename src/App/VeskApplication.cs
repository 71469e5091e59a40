using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Store;

namespace Vesk.App;

/// <summary>The root of the running app: it owns the managers that every screen reaches through it.</summary>
[Scriptable]
public sealed partial class VeskApplication : Component
{
    public CanvasManager canvasManager = null!;
    public UserManager userManager = null!;
    public ServerInterface server = null!;
    public ResourceManager resourceManager = null!;
    public PlaygroundManager playgroundManager = null!;
    public CampaignManager campaignManager = null!;
    public GuideManager guideManager = null!;
    public AudioManager audioManager = null!;
    public VideoManager videoManager = null!;
    public ShareSdk socialSdk = null!;

    public string channelType = "default";

    /// <summary>The server of test songs; empty unless the configuration names one.</summary>
    public string resServer = "";

    // Flags that screens set for each other; the root never reads them.
    public bool isLoadResServer;
    public bool isClickMatchPracticeBtn;
    public bool isChangeValueToMove = true;
    public bool isMoveMap;
    public bool isReturnFromStudyCourse;

    DateTime today;

    /// <summary>Null until start-up has created the root.</summary>
    public static VeskApplication instance => Stage.Current.Live<VeskApplication>()!;

    /// <summary>The configuration opens the entries for developers.</summary>
    public bool IsDevMode => UConfig.Config["DevMode"].AsBool;

    public static VeskApplication? getInstance() => Stage.Current.Live<VeskApplication>();

    protected override void OnCreate()
    {
        today = Clock.Now.Date;
        canvasManager = Node.GetBelow<CanvasManager>()!;
        audioManager = Node.GetBelow<AudioManager>()!;
        socialSdk = Node.Require<ShareSdk>();
        videoManager = PlaceVideoManager(audioManager.Node.Parent!);
        AddManagers();
        channelType = AppConst.channelType ?? channelType;
        AppLog.Info(AppConst.IsHuaWei ? "Push service: Huawei" : "Push service: Notiq");
        AppLog.Current.Enabled = UConfig.Config["EnableLog"].AsBool;
        resServer = UConfig.GetServerConfig()["Mp3Server"].Text;
        if (resServer != "")
            AppLog.Info(resServer);
    }

    protected override void Update()
    {
        if (Clock.Now.Date == today)
            return;
        today = Clock.Now.Date;
        _ = new NewDayMessage();
    }

    VideoManager PlaceVideoManager(Node parent)
    {
        var node = Stage.Root.SearchTag("VideoManager") ?? Resources.Load<Template>("VideoManager")!.Instantiate(parent);
        node.SetParent(parent);
        return node.Require<VideoManager>();
    }

    // In this order: each is created as it is added, and may use the ones before it.
    void AddManagers()
    {
        userManager = Node.GetBelow<UserManager>() ?? Node.Add<UserManager>();
        server = Node.Add<ServerInterface>();
        resourceManager = Node.Add<ResourceManager>();
        playgroundManager = Node.Add<PlaygroundManager>();
        campaignManager = Node.Add<CampaignManager>();
        guideManager = Node.Add<GuideManager>();
        Node.Add<PaymentDesk>();
    }
}
