/*
 * Serves the extras of the practice panel, most of which pause the song through the play toggle.
 * The teaching video is the longest path: PlayTeachingVideo locks the panel and asks for an
 * address, ShowVideo starts the film, and WaitForVideo frees the panel when it closes. The title
 * and the plectrum hint run as routines that are stopped by name before they are set anew. Gift
 * keys and favourite marks are simply set from the current data.
 */
using System.Collections;
using System.Globalization;

namespace Vesk.App.Practice;

// The small things around the roll: titles, teaching video, favourite, hints and the gift keys.
public sealed partial class PracticeManager
{
    const float TitlePause = 1;
    const float PlectrumHintWidth = 542.72f;
    const int GiftSortingOrder = 3;

    HandHintPanel? handHintPanel;

    /// <summary>
    /// No-break spaces keep a title of several words on one line. Without a practice the name is
    /// empty.
    /// </summary>
    string SongName => practice?.chineseName.Replace(' ', '\u00A0') ?? "";

    string MetreText => StrRes.Format("301121", Score?.beats, Score?.beatType);

    TextSizeByContent songNameText => Node.Require<TextSizeByContent>("_SongName");

    Node teachVideoButton_perform => Node["Left/Perform_SongName/teach_video_perform"];

    Node teachVideoButton_practice => Node["Left/teach_video_practice"];

    Node plectrumBG => Node["Right/_plectrumBG"];

    public void ChangeTeachVideoButtonState(ModelType mode)
    {
        // Without a video neither button shows; with one, only the button of the given mode does,
        // and for None neither.
        var hasVideo = !string.IsNullOrEmpty(practice?.video);
        teachVideoButton_perform.Active = hasVideo && mode == ModelType.Performance;
        teachVideoButton_practice.Active = hasVideo && mode == ModelType.Practice;
    }

    public void TeachVideoButtonEventFormVeskOther() => PlayTeachingVideo(practice?.video ?? "");

    /// <summary>The song stays paused after the video.</summary>
    public void PlayTeachingVideo(string staticFileId)
    {
        // The lock lasts through the request and the film. An HTTP error, a net error and the end
        // of the film each lead to UnlockAfterVideo; a new way out must do so too, or the panel
        // stays dead to taps.
        SetToggleOnClick(false);
        var request = new Http_videoWithProtectedURL { staticFileId = staticFileId };
        request.SetErrorHandleAndShowErrorMsgBox(true);
        request.SetHttpErrorHandle(_ => UnlockAfterVideo());
        request.SetOnNetError(() =>
        {
            UnlockAfterVideo();
            ServerInterface.notifyNetError("No address for the teaching video.");
        });
        request.Send(reply => ShowVideo(reply.protectedUrl));
    }

    /// <summary>Locks or frees the play toggle; while it is locked, the whole panel takes no taps.</summary>
    public void SetToggleOnClick(bool canClick)
    {
        playToggle.canvasGroup.Interactable = canClick;
        Node["raycastMask"].Active = !canClick;
    }

    public void SetPeluAU_SetAudioSession() => AppLog.Info("设置播放视频开始");

    public void StopPeluAU_SetAudioSession() => AppLog.Info("设置播放视频结束");

    public void SelectFavorite() => SongReports.ToggleFavorite(practice, this, SetToggleFavorites);

    public void UpdateFavoritesState() => SetToggleFavorites();

    public void PlayPlectrumAni() => RestartRoutine(PlayPlectrumAniCor());

    public void OnClickHandOnPerformModel()
    {
        var fingers = GlobalData.IsGuitar ? HandHintPanel.DirectionType.HandColor : HandHintPanel.DirectionType.UHandColor;
        // Kept in the field so that CloseAllPopups can destroy it.
        handHintPanel = HandHintPanel.getClone().Require<HandHintPanel>();
        handHintPanel.Open(false, fingers, this);
        SendActionLog("fingering", "Performace");
    }

    public void CloseAllPopups()
    {
        playToggle.SetValue(false);
        handHintPanel?.Node.Destroy();
        TeacherHelp.Close(Node);
    }

    public bool IsAndroidOverVolume() => AndroidAgent.AlertVolumeDialog();

    public void ShowHintOnAndriodOverVolume()
    {
        // The song waits while the message is up, and its right button plays on.
        playToggle.SetValue(false);
        MessageBox.Tell("301410", "301402").SetRightButtonAction(() => playToggle.SetValue(true));
    }

    public void CheckRefreshUserProfile() => CheckGiftBagShow();

    public void GiftClick()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        app.canvasManager.PushPanel(VeskPanel.GiftBagPanel);
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "initiativeClick", "练习演奏界面");
        // The canvas is touched only if the gift panel really came out on top, since
        // ReturnTopPanel would otherwise give another panel. In practice the play button is sorted
        // at 2, so the gift panel needs 3 to cover it.
        if (ModelType == ModelType.Practice && app.canvasManager.CheckTopPanel(VeskPanel.GiftBagPanel))
        {
            var canvas = app.canvasManager.ReturnTopPanel()!.Node.GetOrAdd<Canvas>();
            (canvas.OverrideSorting, canvas.SortingOrder) = (true, GiftSortingOrder);
        }
        playToggle.SetValue(false);
    }

    void CheckGiftBagShow() => Node["GiftBtn"].Active = Node["PracticeGiftBtn"].Active = GlobalData.CheckShowGift;

    void InitTeachVideoButton() => ChangeTeachVideoButtonState(ModelType.Performance);

    void ShowVideo(string url)
    {
        // The reply can come after the panel is gone, and then no film may start.
        if (IsDestroyed)
            return;
        playToggle.SetValue(false);
        SetPeluAU_SetAudioSession();
        app.PlayVideo(url);
        Logger.Log("video", $"videoUrl:{url}");
        // Has to follow PlayVideo: the wait ends at the first check that finds no current film, so
        // an earlier start could unlock the panel at once.
        RestartRoutine(WaitForVideo());
    }

    IEnumerator WaitForVideo()
    {
        yield return Wait.While(() => FullScreenVideo.Current != null);
        StopPeluAU_SetAudioSession();
        UnlockAfterVideo();
    }

    void UnlockAfterVideo()
    {
        // Also reached from network callbacks, which may outlive the panel.
        if (!IsDestroyed)
            SetToggleOnClick(true);
    }

    void SetToggleFavorites() =>
        Node["favoritePerformTrueImg"].Active = Node["favoritePracticeTrueImg"].Active = practice is { isFavorited: true };

    void SetPerformanceName()
    {
        // The title is typed out only while the label is empty. If a mode change cuts the typing
        // short, the label holds part of the name, and the next call puts in the whole name at
        // once.
        StopRoutine(nameof(SetName));
        if (songNameText.thisText.Value == "")
            StartRoutine(SetName());
        else
            songNameText.SetText(SongName);
    }

    void SetPracticeName()
    {
        Node.Require<TextSizeByContentSub>("_PracticeSongName").SetText(SongName);
        Node.Require<Text>("_clefAndBeatType").Value = MetreText;
    }

    /// <summary>
    /// Types the name, then the metre, then the name again, so that the name is what stays. Each
    /// part waits for the one before.
    /// </summary>
    IEnumerator SetName()
    {
        yield return TypeTitle(SongName);
        yield return Wait.Seconds(TitlePause);
        yield return TypeTitle(MetreText);
        yield return Wait.Seconds(TitlePause);
        yield return TypeTitle(SongName);
    }

    IEnumerator TypeTitle(string text)
    {
        var label = songNameText;
        for (var length = 0; length < text.Length;)
        {
            // Steps by whole text elements, because a cut inside one would show a broken sign. For
            // "A" and an emoji of two chars, the length goes from 0 to 1 and then to 3, never 2.
            // An empty text leaves the label as it was.
            length += StringInfo.GetNextTextElementLength(text, length);
            label.SetText(text[..length]);
            yield return null;
        }
    }

    void HidePlectrumHint()
    {
        // Both are needed: the routine may still be in its first second, or the tweens may already
        // be moving the strip.
        StopRoutine(nameof(PlayPlectrumAniCor));
        plectrumBG.KillTweens(deep: true);
        plectrumBG.Active = false;
    }

    IEnumerator PlayPlectrumAniCor()
    {
        var hint = plectrumBG;
        var (icon, words) = (hint.Require<Image>("_plectrumIcon"), hint.Require<Text>("_plectrumDescribe"));
        (icon.Color, words.Color) = (icon.Color.WithAlpha(0), words.Color.WithAlpha(0));
        // Starts at no width and keeps the height, so that the strip unrolls sideways.
        hint.SizeDelta = hint.SizeDelta with { X = 0 };
        yield return Wait.Seconds(1);
        hint.Active = true;
        // The routine waits for the whole sequence, 3.5 seconds, before it hides the strip; with
        // the pause ahead of it the hint takes 4.5.
        yield return hint.Sequence()
            .Insert(0, hint.TweenSize(new Vector2(PlectrumHintWidth), 0.5, Axes.X))
            .Insert(0.3, icon.TweenAlpha(1, 0.1))
            .Insert(0.5, words.TweenAlpha(1, 0.2))
            .Insert(2.75, words.TweenAlpha(0, 0.4))
            .Insert(3.15, hint.TweenSize(Vector2.Zero, 0.35, Axes.X))
            .Insert(3.25, icon.TweenAlpha(0, 0.1));
        hint.Active = false;
    }
}
