using Vesk.App.Learning;
using Vesk.App.Practice;
using Vesk.App.Social;

namespace Vesk.App.Account;

/// <summary>The session: it keeps the signed-in user and the study plan from sign-in to sign-out.</summary>
[Scriptable]
public sealed partial class UserManager : VeskElement
{
    public const float SendLogInterval = 120;

    const string RunningLog = "appRunningDuration";

    /// <summary>Empty before the first sign-in, null after a sign-out.</summary>
    public VeskUser? me = new();

    public VeskStudyPlan plan = new();

    public Sprite[] avatarFrameSprites = [];

    public SpriteAtlas? pendantsAtlas;
    public Texture? defaultAvatar;

    float logTimer;

    public event Action<Json_ListOneStudyPlanbyNameAndUserId>? OnLoadPlan;

    /// <summary>Null until start-up has created the application root.</summary>
    public static UserManager? Instance => Stage.Current.Live<UserManager>();

    /// <summary>Nothing but this device leads to the account.</summary>
    public bool IsUnboundVisitor => VeskPlatform.getLoginType() == VeskPlatform.visitor && me?.isVisitorBind() == false;

    public static Http_ListOneStudyPlanbyNameAndUserId PlanRequest =>
        new() { name = GlobalData.StudyPlanName, userId = ServerInterface.getUserId() };

    public void LoadPlan() => PlanRequest.SendQuietly(TellPlan);

    public void TellPlan(Json_ListOneStudyPlanbyNameAndUserId plan) => OnLoadPlan?.Invoke(plan);

    public void OnLessonResult(Json_progress result)
    {
        me?.SetData(result);
        plan.SetData(result);
    }

    /// <summary>Records a guide step as done, here and on the server.</summary>
    public void SetUserNavigationProgress(string? navigationProgress)
    {
        if (navigationProgress is null or "" or "unknown" || me is null)
            return;
        me.AddNavigationProgressToList(navigationProgress);
        new Http_setUserNavigationProgressArray { userId = me.id, navigationProgress = navigationProgress }.Send();
    }

    /// <summary>Ends the session, whatever ended it: the next start signs nobody in, and nothing of the learner is left.</summary>
    public void ClearLocalUser()
    {
        VeskPlatform.writeLoginType("");
        StoredToken = "";
        LoginCompleteCallback = null;
        ForgetLearner();
        _ = new SessionEndedMessage();
    }

    /// <summary>The next one begins with the usual settings.</summary>
    internal static void ForgetLearner()
    {
        StoredSettings.DeleteKeys(
            ProfilePanel.SeenFigures, StudyMapPanel.PlanPushDateKey, StudyCoursePanel.ReturnLessonKey, CollectionPanel.toggleKey);
        StoredSettings.DeleteKeys(SongSettings.Keys);
    }

    /// <summary>Ends the session and leads to the ways to sign in.</summary>
    public void LogOutReset()
    {
        LeaveVisitor();
        FullScreenVideo.Current?.Close();

        // What the closing screens report is still the learner's. What the launch panel asks for as it opens is not.
        app.canvasManager.SwitchPanel(VeskPanel.LoginPanel, whenClosed: DropUser);
        DropUser();

        // The screens that have just closed may have left something.
        ClearLocalUser();

        // A sign-in that was under way will hear nothing more, and would leave the user on the logo.
        var interrupted = LoginFailCallback;
        LoginFailCallback = null;
        interrupted?.Invoke();
    }

    public void ResetSendLogTimer() => logTimer = 0;

    public Sprite? getPendantSprite(string pendantName) => pendantsAtlas?.GetSprite(pendantName);

    /// <summary>An order that has no frame gives the first one.</summary>
    public Sprite? GetAvatarFrameByOrder(int order) =>
        avatarFrameSprites.ElementAtOrDefault(order) ?? avatarFrameSprites.FirstOrDefault();

    protected override void OnCreate()
    {
        // What the learner may do only a few times a day begins anew.
        Listen<NewDayMessage>(_ => RenewProfile());
        Listen<ServerBackMessage>(_ => RenewProfile());
        Listen<PurchaseMessage>(_ =>
        {
            plan.needRefresh = true;
            RenewProfile();
        });
    }

    protected override void Update()
    {
        logTimer += Clock.DeltaTime;
        if (logTimer < SendLogInterval)
            return;

        ResetSendLogTimer();
        if (me is not { logId: { Length: > 0 } logId })
            return;
        new LogRequest(RunningLog).set("logId", logId).send();
        TallyoSender.Send_Click($"{RunningLog}-{logId}");
    }

    void RenewProfile()
    {
        // Once the account is deleted there is no token, though its last board still stands.
        if (IsSignedIn && StoredToken != "" && me is { } user)
            Http_profile.Refresh(user.SetData);
    }

    void DropUser()
    {
        me = null;
        IsSignedIn = false;
    }

    /// <summary>Whoever has bound something comes back by that, so the next visitor on this device begins anew.</summary>
    void LeaveVisitor()
    {
        if (VeskPlatform.getLoginType() != VeskPlatform.visitor || me?.FirstBound is not { } bound)
            return;
        DeviceIdentity.RenewVisitor();
        VeskPlatform.LastWay = bound;
    }

    void BeginRunningLog(VeskUser user)
    {
        new LogRequest(RunningLog).BeginDuration(logId =>
        {
            user.SetRunningLogId(logId);
            ResetSendLogTimer();
        });
        TallyoSender.Send_Click($"{RunningLog}-{Http_Field.nullStr}");
    }
}
