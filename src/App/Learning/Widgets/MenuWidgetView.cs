using Vesk.App.Guidance;
using Vesk.App.Social;

namespace Vesk.App.Learning;

/// <summary>A menu bar on the lower edge of the screen, whose red points tell where something waits.</summary>
public abstract class MenuWidgetView : WidgetViewBase
{
    const float duration = 0.3f;

    /// <summary>The reports that bring a quest on.</summary>
    static readonly string[] QuestReports =
        ["progress/createOne", "activeTime/createOneActiveTime", "createOneShareActivity"];

    public Node bgTotalRect = null!;
    public Button button_tuner = null!;
    public Button button_setting = null!;
    public Button button_dailyAttendance = null!;
    public Button button_dailyQuest = null!;
    public Button button_announcement = null!;
    public Node attendanceRedDot = null!;
    public Node dailyQuestRedDot = null!;
    public Node mailRedDot = null!;
    public Node settingButtonRedPoint = null!;

    Tween? tweener;

    public static bool HasUnreadMail => Array.Exists(Mails, mail => !mail.isRead);

    protected abstract Vector2 HideAnchorPos { get; }

    /// <summary>Where the tuner was opened from, as the analytics name it.</summary>
    protected abstract string TunerSource { get; }

    static Announcement[] Mails => UserManager.Instance?.me?.allUnreadAnnouncements.announcements ?? [];

    public override void Init()
    {
        CheckHasNewHint();
        Listen<NewDayMessage>(_ => CheckHasNewHint());
        Listen<ReportAnsweredMessage>(answer =>
        {
            // Some maps stay open below their lessons.
            if (Array.Exists(QuestReports, answer.IsTo))
                CheckQuests();
        });
        rtf.AnchoredPosition = HideAnchorPos;
        RefreshSettingButtonRedPoint();
        if (app.userManager.IsUnboundVisitor)
            settingButtonRedPoint.Active = true;
        if (GlobalData.IsKeyboard)
            KeyboardSetting();
    }

    [Scriptable]
    public override void Show() => Slide(Vector2.Zero);

    [Scriptable]
    public override void Hide() => Slide(HideAnchorPos);

    public override void UpdateView()
    {
    }

    [Scriptable]
    public void CheckMail()
    {
        if (app.userManager.me is { } user)
            new Http_listAllUnreadAnnouncementsByUserId { userId = user.id }.Send(user.SetData);
    }

    [Scriptable]
    public void RefreshSettingButtonRedPoint() => settingButtonRedPoint.Active = GlobalData.isShowTopPanelSettingsButton;

    public virtual void OnCDClick()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        app.canvasManager.SwitchPanel(VeskPanel.TopPanel);
    }

    public virtual void OnTunerButtonClick()
    {
        Press("Tuner");
        TallyoSender.Send_Entry(TallyoEventID.Tuner, "底部导航条进入");
        GuideFunnel.LeadToTuner(TunerSource);
        app.canvasManager.SwitchPanel(VeskPanel.TunerPanel);
    }

    public void OnSettingButtonClick()
    {
        Press("Setting");
        app.canvasManager.SwitchPanel(VeskPanel.SettingPanel);
    }

    public void OnAttendanceButtonClick()
    {
        Panel.LogGlobalButton(TallyoEventID.DailyAttendance, "访问签到页");
        Press("Addendance");
        app.canvasManager.PushPanel(VeskPanel.DailyAttendancePanel);
        attendanceRedDot.Active = false;
    }

    public void OnDailyQuestButtonClick()
    {
        Panel.LogGlobalButton(TallyoEventID.DailyQuest, "访问任务板");
        Press("DailyQuest");
        app.canvasManager.PushPanel(VeskPanel.DailyQuestPanel);
        dailyQuestRedDot.Active = false;
    }

    public void OnMailButtonClick()
    {
        Panel.LogGlobalButton(TallyoEventID.Announcement, "访问邮件");
        Press("Mail");
        if (Mails.Length > 0)
            app.canvasManager.PushPanel(VeskPanel.AnnouncementPanel);
    }

    protected override void Update() => mailRedDot.Active = HasUnreadMail;

    protected virtual void KeyboardSetting()
    {
        button_tuner.Node.Active = false;
        bgTotalRect.Width -= button_tuner.Node.Width;
    }

    protected virtual void OnGetDailyQuests(Json_listCurrentDailyQuestsByUserId reply) =>
        dailyQuestRedDot.Active =
            reply.currentDailyQuests.Exists(AwaitsCollection) || GuideManager.IsPending(NavigationProgressDefine.task);

    static bool AwaitsCollection(Json_currentDailyQuest quest) =>
        quest.completed.Trim() == "false" && ServerText.Float(quest.currentProgress) >= ServerText.Float(quest.targetProgress);

    void CheckHasNewHint()
    {
        CheckMail();
        // A history that was read before midnight knows nothing of today.
        var isAttended = app.userManager.me?.weeklyHistory is { } week && week.date == Clock.Now.Date
            && week.dailyHistoryArray.ElementAtOrDefault(week.dayOfWeek - 1).isAttended;
        attendanceRedDot.Active = !isAttended || GuideManager.IsPending(NavigationProgressDefine.signIn);
        CheckQuests();
    }

    void CheckQuests()
    {
        var userId = ServerInterface.getUserId();
        new Http_listCurrentDailyQuestsByUserId { userId = userId, shouldAssignNewDailyQuest = "true" }.Send(reply =>
        {
            if (!Node.IsDestroyed)
                OnGetDailyQuests(reply);
        });
    }

    void Press(string buttonName)
    {
        Panel.LogGlobalButton(buttonName);
        app.audioManager.PlaySFXOnClickFunItem();
    }

    void Slide(Vector2 to)
    {
        tweener?.Kill();
        tweener = rtf.TweenAnchored(to, duration);
    }
}
