using System.Collections;

namespace Vesk.App.Learning;

/// <summary>
/// A map of which each grade has its own, below the widgets. When the learner switches the grade, the other map takes its place
/// behind a cover, and the widgets stay.
/// </summary>
public abstract class GradeMapPanel : Panel
{
    const string MusicArchive = "base/audioclip/mapclips";
    const float MusicDelay = 0.1f;
    const float FadeTime = 0.3f;

    public Image cover = null!;

    protected AvatarWidgetView avatarWidget = null!;
    protected MenuWidgetView_Map menuWidget = null!;
    protected BiscuitsCoinWidgetView biscuitsCoinWidget = null!;
    protected LevelSelectWidget? levelSelectWidget;

    PickCoinWidgetView pickCoinWidget = null!;
    GiftBagWidgetView giftBagWidget = null!;
    bool isLoading;
    double coveredAt;

    /// <summary>Whose map is on show.</summary>
    protected CourseGrade ShownGrade { get; private set; }

    /// <summary>The map's name, as <see cref="MapName"/> has it.</summary>
    protected abstract string World { get; }

    protected abstract string PageName { get; }

    /// <summary>The clip of the primary grade. In the other one each instrument has its own, whatever the world.</summary>
    protected abstract string PrimaryMusic { get; }

    protected virtual Node PlaceOfLevelSelect => Node;

    public override void OnClose()
    {
        Tallyo.PageEnd(PageName);
        CancelDelayed();
        app.audioManager.StopMusic();
    }

    public override void OnFrozen()
    {
        base.OnFrozen();
        avatarWidget.Hide();
        menuWidget.Hide();
        levelSelectWidget?.Hide();
    }

    public override void OnResume()
    {
        base.OnResume();
        ShowWidgets();
    }

    /// <summary>The store opens over the map.</summary>
    public void HideWidget()
    {
        pickCoinWidget.Hide();
        biscuitsCoinWidget.Hide();
        giftBagWidget.HideGift();
    }

    public void UpdateView()
    {
        avatarWidget.UpdateView();
        giftBagWidget.UpdateView();
        pickCoinWidget.UpdateView();
        menuWidget.UpdateView();
    }

    public void SetClickMaskActive(bool isActive) => ClickMask.Set(Node, isActive);

    protected override void OnCreate()
    {
        ShownGrade = GlobalData.CurrentCourseGrade;
        Listen<ChangeCourseMessage>(_ => ReloadMap());
        app.playgroundManager.Abandoned += OnRequestAbandoned;
    }

    protected override void OnDestroy() => Stage.Live<PlaygroundManager>()?.Abandoned -= OnRequestAbandoned;

    /// <summary>Puts the map of the current grade in the place of the one that is shown.</summary>
    protected abstract void ReplaceMap();

    protected virtual void OnRequestAbandoned()
    {
        if (!isLoading)
            return;
        isLoading = false;
        GlobalData.CurrentCourseGrade = ShownGrade;
        GlobalData.WriteCourseGradePrefs();
        levelSelectWidget?.RightMove();
        LiftCover();
    }

    protected void ReloadMap()
    {
        cover.Node.KillTweens();
        cover.Node.Active = true;
        cover.TweenAlpha(1, FadeTime);
        isLoading = true;
        coveredAt = Clock.Time + FadeTime;
        app.playgroundManager.ChangeCourseLoadMap(World, () =>
        {
            isLoading = false;
            if (!IsDestroyed)
                RestartRoutine(ShowNewMap());
        });
    }

    // The archive is read with the map's, as a later frame would stall for it while the map already moves.
    protected void PlayMusic()
    {
        var name = GlobalData.IsPrimary ? PrimaryMusic : $"{GlobalData.CurrentInstrument}IntermediateStudyMapBg";
        if (ResLoader.LoadABWithDependencies(MusicArchive)?.Load<AudioClip>(name) is { } music)
            After(MusicDelay, () => app.audioManager.PlayMusic(music));
    }

    protected void CreateWidgets()
    {
        avatarWidget = LoadWidget<AvatarWidgetView>("AvatarWidget", Node);
        pickCoinWidget = LoadWidget<PickCoinWidgetView>("PickCoinWidget", Node);
        giftBagWidget = LoadWidget<GiftBagWidgetView>("GiftBagWidget", Node);
        menuWidget = LoadWidget<MenuWidgetView_Map>("MenuWidget_Map", Node);
        biscuitsCoinWidget = LoadWidget<BiscuitsCoinWidgetView>("BiscuitsCoinWidget", Node);
        if (app.userManager.me is { showIntermediateDegree: true } && (GlobalData.IsGuitar || GlobalData.IsUkulele))
            levelSelectWidget = LoadWidget<LevelSelectWidget>("LevelSelectWidget", PlaceOfLevelSelect);
        ShowWidgets();
    }

    static T LoadWidget<T>(string name, Node parent) where T : WidgetViewBase =>
        LoadHelper.LoadGameObjectAndGetScript<T>($"Widget/{name}", parent);

    void ShowWidgets()
    {
        avatarWidget.Show();
        pickCoinWidget.Show();
        giftBagWidget.Show();
        menuWidget.Show();
        biscuitsCoinWidget.Show();
        levelSelectWidget?.Show();
    }

    IEnumerator ShowNewMap()
    {
        if (Clock.Time < coveredAt)
            yield return Wait.Seconds(coveredAt - Clock.Time);
        ShownGrade = GlobalData.CurrentCourseGrade;
        ReplaceMap();
        levelSelectWidget?.ResetBtnPos();
        UpdateView();
        LiftCover();
    }

    void LiftCover() => cover.TweenAlpha(0, FadeTime).OnComplete(() => cover.Node.Active = false);
}
