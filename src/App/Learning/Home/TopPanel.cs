/*
 * Opens by subscribing to messages, dressing the screen for the current course and starting a
 * routine that loads the widgets and plays the entry animation. When that animation ends,
 * OnAnimComplete turns input on and may offer the mailbox or go to a waiting notification. A
 * course change replays the animation with the widgets already loaded. A tap on a world goes
 * through Enter, which masks the screen while the map loads. The marks for new songs follow their
 * own path of a delay, a lookup or request, and a picture download.
 */
using System.Collections;
using Vesk.App.Guidance;
using Vesk.App.Social;

namespace Vesk.App.Learning;

/// <summary>The home screen: the entrance to the worlds of study, practice and play.</summary>
public sealed partial class TopPanel : LuaPanel
{
    const float animationDelay = 0.8f;
    const float AnimationSpeed = 2.2f;
    const float WidgetDelay = 0.02f;
    const float ShareOfStage = 740;
    const float WholeStage = 1720;
    const string practice_animNew = "Practice/_animNew";
    const string play_animNew = "Play/_animNew";

    public AudioClip? bgClip;

    /// <summary>A tap has been answered, and what it opens is on its way.</summary>
    bool isLeaving;

    /// <summary>
    /// ChangeCourse turns its Interactable off and OnAnimComplete turns it on again, so taps are
    /// refused while the entries are dressed anew.
    /// </summary>
    CanvasGroup Cg = null!;
    TopPanelAnim anim = null!;
    Node myPlanButton = null!;
    /// <summary>
    /// Set by Init for guitar and ukulele and null otherwise, hence the null-conditional call in
    /// OnAnimComplete.
    /// </summary>
    CourseWidgetView_Top? courseWidgetView_Top;
    /// <summary>
    /// This and the widgets below stay null until SetUpWidgets has waited WidgetDelay, so methods
    /// that can run earlier, such as UpdateView and OnResume, reach them with ?. calls.
    /// </summary>
    AvatarWidgetView? avatarWidget;
    GiftBagWidgetView? giftBagWidget;
    PickCoinWidgetView? pickCoinWidget;
    BiscuitsCoinWidgetView? biscuitsCoinWidget;
    MenuWidgetView_Top? menuWidget;

    /// <summary>Null while the home screen isn't open.</summary>
    public static TopPanel? GetInstance() => Stage.Current.Live<TopPanel>();

    public override void OnOpen()
    {
        VeskNotiq.Init();
        Tallyo.PageBegin(PageName);
        OnOpenTallyoLog();
        app.canvasManager.profileSwitchToTarget = app.canvasManager.wishOrCollectionLastPanel = VeskPanel.TopPanel;
        Listen<ChangeCourseMessage>(ChangeCourse);
        Listen<NewDayMessage>(_ => RenewMarks());
        // OnClose takes this handler off again; without that pair the manager would keep calling
        // into a closed panel. It lifts the mask that Enter put up when the load is given up.
        app.playgroundManager.Abandoned += Unmask;
        LogResetCommand();
        if (GlobalData.hasTestSongBook)
            LoadHelper.GetPrefab("TestSongBookWidget/TestSongBookWidget")?.Instantiate(Node);
        Init();
        RenewMarks();
        SendSellingPoint();
        base.OnOpen();
    }

    public override void OnFrozen()
    {
        base.OnFrozen();
        Tallyo.PageEnd(PageName);
    }

    public override void OnResume()
    {
        base.OnResume();
        Tallyo.PageBegin(PageName);
        giftBagWidget?.Show();
        biscuitsCoinWidget?.Show();
        pickCoinWidget?.Show();
    }

    public override void OnClose()
    {
        app.playgroundManager.Abandoned -= Unmask;
        Tallyo.PageEnd(PageName);
        base.OnClose();
    }

    /// <summary>
    /// Sets the flag and the mask together: the mask takes the taps, while the flag stops
    /// OnAnimComplete from opening something over a map that is loading.
    /// </summary>
    public void SetClickMaskActive(bool isActive)
    {
        isLeaving = isActive;
        ClickMask.Set(Node, isActive);
    }

    public void HideWidget()
    {
        pickCoinWidget?.Hide();
        biscuitsCoinWidget?.Hide();
        giftBagWidget?.HideGift();
    }

    public void UpdateView()
    {
        giftBagWidget?.UpdateView();
        avatarWidget?.UpdateView();
        pickCoinWidget?.UpdateView();
        menuWidget?.UpdateView();
    }

    public void ChangeCourse(Message message)
    {
        // Input goes off before the entries jump back to their starting pose, and returns in
        // OnAnimComplete. The widths from ShowWorlds must be in place before anim.Init, which
        // reads the width of the study entry.
        Cg.Interactable = false;
        ShowWorlds();
        anim.Init();
        SendSellingPoint();
        RenewMarks();
        ShowPlanArtwork();
        app.audioManager.PlaySFX(bgClip);
        // No callback for the widgets is passed, because they have been shown since the panel
        // opened; UpdateView below only refreshes their contents.
        anim.StartAnim(0, AnimationSpeed, null, OnAnimComplete);
        UpdateView();
    }

    void OnStudyButtonClick() => Enter("学习", MapName.StudyMap);

    void OnPracticeButtonClick() => Enter("练习", MapName.PracticeMap);

    void OnPlayButtonClick() => Enter("演奏", MapName.PlayMap);

    void OnMyPlanButtonClick()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        app.canvasManager.PushPanel(VeskPanel.StudyPlanPanel);
        OnMyPlanClickTallyoLog();
    }

    void Enter(string world, string mapName)
    {
        ClickButtonTallyoLog(world);
        // Its map belongs to the scripts.
        if (GlobalData.IsMusicality)
        {
            LuaUtils.CallGlobal("LoadMusicalityMapData");
            return;
        }
        // The mask goes up before the load starts, so a second tap can't start another map. The
        // musicality branch above returns earlier and leaves the screen unmasked.
        SetClickMaskActive(true);
        app.playgroundManager.LoadMap(mapName);
    }

    void Unmask() => SetClickMaskActive(false);

    void Init()
    {
        Cg = Node.Require<CanvasGroup>();
        anim = Node.Require<TopPanelAnim>();
        myPlanButton = Node["MyPlanButton"];
        if (GlobalData.IsGuitar || GlobalData.IsUkulele)
        {
            courseWidgetView_Top = Node.Require<CourseWidgetView_Top>(GlobalData.IsGuitar ? "CourseBtn" : "CourseBtnUkulele");
            // A missing user compares as not true, so the course button stays hidden then.
            courseWidgetView_Top.Node.Active = app.userManager.me?.showIntermediateDegree == true;
            courseWidgetView_Top.Init();
        }
        Node["Logo"].Active = GlobalData.IsKeyboard;
        ShowPlanArtwork();
        ShowWorlds();
        anim.Init();
        // Comes last, since the routine uses anim and myPlanButton, which are set above, and later
        // starts the animation from the pose that anim.Init took.
        RestartRoutine(SetUpWidgets());
    }

    // The musicality course is one world, which has the whole stage.
    void ShowWorlds()
    {
        Node["Practice"].Active = Node["Play"].Active = !GlobalData.IsMusicality;
        Node["Study"].Width = GlobalData.IsMusicality ? WholeStage : ShareOfStage;
    }

    void ShowPlanArtwork()
    {
        // An intermediate grade on another instrument, such as the keyboard, keeps the first
        // picture.
        var isIntermediate = GlobalData.IsIntermediate && (GlobalData.IsGuitar || GlobalData.IsUkulele);
        myPlanButton["Image"].Active = !isIntermediate;
        myPlanButton["Image1"].Active = isIntermediate;
    }

    IEnumerator SetUpWidgets()
    {
        yield return Wait.Seconds(WidgetDelay);
        avatarWidget = LoadHelper.LoadGameObjectAndGetScript<AvatarWidgetView>("Widget/AvatarWidget", Node);
        if (!GlobalData.IsMusicality)
            avatarWidget.Attach(myPlanButton);
        giftBagWidget = LoadHelper.LoadGameObjectAndGetScript<GiftBagWidgetView>("Widget/GiftBagWidget", Node);
        pickCoinWidget = LoadHelper.LoadGameObjectAndGetScript<PickCoinWidgetView>("Widget/PickCoinWidget", Node);
        biscuitsCoinWidget = LoadHelper.LoadGameObjectAndGetScript<BiscuitsCoinWidgetView>("Widget/BiscuitsCoinWidget", Node);
        menuWidget = Node.Require<MenuWidgetView_Top>("Menu");
        // The coin and gift widgets are hidden as soon as they are loaded, so that they don't
        // stand on the screen before ShowWidgets brings them in towards the end of the animation.
        HideWidget();
        // With no delay and a speed of 2.2, ShowWidgets runs at 1.6 / 2.2, about 0.73 seconds, and
        // OnAnimComplete once the last tween ends at 2.6 / 2.2, about 1.18 seconds.
        anim.StartAnim(0, AnimationSpeed, ShowWidgets, OnAnimComplete);
        if (!GlobalData.isTopPanelWidgetDontPlaySfx)
            app.audioManager.PlaySFX(bgClip);
        // The request for silence holds for one opening; whoever wants the next one silent must
        // set it again.
        GlobalData.isTopPanelWidgetDontPlaySfx = false;
    }

    void ShowWidgets()
    {
        WidgetViewBase?[] widgets = [avatarWidget, menuWidget, pickCoinWidget, giftBagWidget, biscuitsCoinWidget];
        foreach (var widget in widgets)
            widget?.Show();
    }

    void OnAnimComplete()
    {
        courseWidgetView_Top?.OfferOtherGrade();
        Cg.Interactable = true;
        var canvas = app.canvasManager;
        // The entries can be tapped as they come in.
        if (isLeaving || !canvas.CheckTopPanel(panelTag))
            return;
        // The mailbox is offered at most once per setting of this flag. With no unread mail the
        // flag is cleared too, unless the home screen's tour is still pending; then it stays set,
        // and a later run of the animation can still offer the mailbox.
        if (canvas.isFirstTimeEnteringTopPanel && MenuWidgetView.HasUnreadMail)
        {
            canvas.isFirstTimeEnteringTopPanel = false;
            AnnouncementPanel.isAutoEnteringAnnouncementPanel = canvas.OfferPanel(VeskPanel.AnnouncementPanel);
        }
        else if (!GuideManager.IsPending(NavigationProgressDefine.toppanel))
        {
            canvas.isFirstTimeEnteringTopPanel = false;
        }
        // The mailbox hands a waiting notification on itself, when it is closed.
        if (!canvas.CheckTopPanel(VeskPanel.AnnouncementPanel))
            app.CheckWhetherLocateTo();
    }

    /// <summary>
    /// Hides both marks at once, so nothing from the previous course remains, and fills them in
    /// after the delay. OnOpen, a course change and a new day all come through here.
    /// </summary>
    void RenewMarks()
    {
        Node[practice_animNew].Active = Node[play_animNew].Active = false;
        After(animationDelay, InitNewNotification_Practice);
        After(animationDelay, InitNewTodays_Play);
    }

    void InitNewNotification_Practice()
    {
        var mark = Node[practice_animNew];
        mark.Active = true;
        // Map data that isn't there yet gives null, which is not true, so the mark reads as having
        // nothing new.
        mark.ActiveOnly(app.playgroundManager.GetMapData(MapName.PracticeMap)?.hasNewSong == true ? "_new" : "_noNew");
    }

    void InitNewTodays_Play() =>
        new Http_TagGetTodaysPlayList { userId = ServerInterface.getUserId(), date = GlobalData.SongBookDate }.Send(SetTodayPlay);

    void SetTodayPlay(Json_GetTodayPlayList reply)
    {
        // The reply can arrive after the panel has gone, so the node is checked before it is
        // touched.
        if (Node.IsDestroyed)
            return;
        Node[play_animNew].Active = false;
        // Only the first item of the list decides. An empty list, or a first item of another type,
        // gives no address, and the mark stays hidden.
        var address = reply.todaysPlaylist switch
        {
            [{ playItemType: "practice" } first, ..] => first.practice.circleImage,
            [{ playItemType: "tag" } first, ..] => first.tag.circleImage,
            _ => "",
        };
        if (address != "")
            WebPictures.Load(address, ShowCover);
    }

    void ShowCover(Texture? cover)
    {
        // The download takes time as well, so the panel is checked once more. Without a picture
        // the mark stays hidden.
        if (IsDestroyed || cover is null)
            return;
        Node[play_animNew].Require<RawImage>("_new/Mask/albumImg").Texture = cover;
        // Shown only after the texture is set, so that the mark doesn't appear with an empty or
        // outdated cover.
        Node[play_animNew].Active = true;
    }
}
