/*
 * Opens, closes and builds the profile page and holds what its other parts share. OnCreate looks
 * up the nodes and loads the music, OnOpen loads the figures, subscribes to messages and fills the
 * texts, and OnClose reports the visit and clears up. Notes for the coming visit live in
 * VisitNotes on the stage, so they can be set while no page exists.
 */
namespace Vesk.App.Social;

/// <summary>The learner's room: who they are, how far they have come, what they play and what is theirs.</summary>
[Scriptable]
public sealed partial class ProfilePanel : LuaPanel
{
    const string PageName = "个人中心界面";
    const string InstrumentFunnel = "账户页乐器点击事件";

    /// <summary>
    /// Empty until the server has answered the begin of the visit; without an id OnClose reports no
    /// duration.
    /// </summary>
    string logId = "";
    /// <summary>
    /// Four clips in the order of getInstrumentIdx: an instrument with the value 30 gives 30 / 10 -
    /// 1 = 2, the third clip, and values below 20 give the first.
    /// </summary>
    AudioClip?[] bgm = [];

    /// <summary>Null while the page isn't open.</summary>
    public static ProfilePanel? instance => Stage.Current.Live<ProfilePanel>();

    /// <summary>A mail about inviting friends led here.</summary>
    public static bool isEnterFormAnnouncement { get => Visit.IsFromMail; set => Visit.IsFromMail = value; }

    /// <summary>The next visit begins with a hint at the instruments.</summary>
    public static bool hasGuide { get => Visit.HasGuide; set => Visit.HasGuide = value; }

    static VisitNotes Visit => Stage.Current.Shared<VisitNotes>();

    /// <summary>The place of the current instrument in lists that begin with guitar, ukulele, musicality and keyboard.</summary>
    static int getInstrumentIdx => Math.Max(0, (int)GlobalData.CurrentInstrument / 10 - 1);

    VeskUser? Me => app.userManager.me;

    public override void OnOpen()
    {
        TallyoInfo.GetInstance().AddTallyoInfo(TallyoKey.SelectInstrument, InstrumentFunnel, InstrumentFunnel, "账户页");
        Tallyo.PageBegin(PageName);
        if (app.canvasManager.Contains(VeskPanel.TopPanel))
            TallyoSender.Send_Click("首页-账户-打开");
        // Taken before the learner can switch, as SelectInstrument compares with it.
        instrumentOnEnter = GlobalData.CurrentInstrument;
        PlayMusic();
        LoadUserPerformance_PracticeTime();
        LoadUserPerformance_MusicCell();
        Listen<NewDayMessage>(_ => RenewFigures());
        Listen<ServerBackMessage>(_ =>
        {
            RenewFigures();
            SetPurchasedBtnState();
        });
        Listen<RefreshAvatarMessage>(_ => RenewFigures());
        Listen<PurchaseMessage>(_ => RenewFigures());
        Listen<RefreshUserProfileMessage>(_ =>
        {
            ShowRenamesLeft();
            ShowOwnFrame();
        });
        ShowName();
        SetPurchasedBtnState();
        Node.Require<Idle>("Invite/Thing").Enabled = isEnterFormAnnouncement;
        // Stays until a switch of instrument loads the profile and puts the level's name here.
        txt_userLevel.Value = $"Level {Me?.MyLevel?.levelNum}";
        UpdateCouraeGradeText();
        new LogRequest("profilePageDuration").BeginDuration(id => logId = id);
        TallyoSender.Send_Click($"profilePageDuration-{Http_Field.nullStr}-");
        base.OnOpen();
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(PageName);
        app.audioManager.StopMusic();
        if (logId != "")
        {
            new LogRequest("profilePageDuration").set("logId", logId).send();
            TallyoSender.Send_Click($"profilePageDuration-{logId}-");
        }
        try
        {
            base.OnClose();
        }
        finally
        {
            // Runs even if the base class throws. A stopped WaitLoadingCor can no longer lift its
            // splash, so the next line does it.
            StopAllRoutines();
            app.canvasManager.SetLoadingSplash(false, SwitchSplash);
            isEnterFormAnnouncement = false;
        }
    }

    protected override void OnCreate()
    {
        FindHeader();
        FindFigures();
        // Uses the frames that FindFigures has found. InitInstrumentsUI comes later still, because
        // showing the current button can repaint labels found here.
        FindRanks();
        BindEntries();
        var music = ResLoader.LoadABWithDependencies("base/audioclip/mapclips");
        bgm = [.. new[] { "guitar", "ukll", "musicality", "keyboard" }
            .Select(name => music?.Load<AudioClip>($"bgm_profile_{name}"))];
        base.OnCreate();
        InitInstrumentsUI();
        InitAwake_Guide();
    }

    void PlayMusic() => app.audioManager.PlayMusic(bgm[getInstrumentIdx]);

    sealed class VisitNotes
    {
        public bool IsFromMail;
        public bool HasGuide;
    }
}
