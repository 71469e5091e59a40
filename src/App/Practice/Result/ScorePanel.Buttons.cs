/*
 * Handles the taps on the result panel and chooses what its left and right buttons offer.
 * FindButtons has to run before anything touches the buttons, and ShowReason before InitButton,
 * which reads the remedy found there. With a keyboard, replay, practice and favourite changes go
 * to the callbacks given through the setters; otherwise they go to the game, the play toggle or
 * the exercise.
 */
using Vesk.App.Learning;
using Vesk.App.Social;

namespace Vesk.App.Practice;

public sealed partial class ScorePanel
{
    const string ReplayText = "301206";
    const string ContinueText = "301207";
    const string PractiseText = "301208";
    const string DoneText = "301209";
    const string LeaveText = "301210";

    public Sprite? replayIcon;
    public Sprite? practiseIcon;
    public Sprite? exitIcon;

    Button backButton = null!;
    Button leftButton = null!;
    Button rightButton = null!;
    Button shareButton = null!;
    Button rankButton = null!;
    Node favoriteToggle = null!;
    Node favoriteMark = null!;
    Action? replayCallBack;
    Action? repracticeCallBack;
    Action<bool>? favoritesCallBack;

    /// <summary>The song exercise below this panel, if there is one.</summary>
    static PracticeManager? Exercise => PracticeManager.GetInstance();

    static bool IsFilmed => Exercise is { isScreenRecording: true };

    /// <summary>
    /// Null when there is neither an exercise with a song nor a keyboard lesson that is one; the
    /// favourite toggle is hidden then.
    /// </summary>
    VeskSong? Song => Exercise?.practice ?? (GlobalData.IsKeyboard && IsSong ? Lesson as VeskSong : null);

    public void SetReplayCallBack(Action? callback) => replayCallBack = callback;

    public void SetRePracticeCallBack(Action? callback) => repracticeCallBack = callback;

    public void SetFavoritesCallBack(Action<bool>? callback) => favoritesCallBack = callback;

    /// <summary>
    /// Without a keyboard, a lesson that is neither game nor song just has its panel closed.
    /// </summary>
    public void Replay()
    {
        PopMe();
        if (GlobalData.IsKeyboard)
            replayCallBack?.Invoke();
        else if (IsGame)
            GamePanel.GetInstance()?.Again();
        else if (IsSong)
            PlayToggle.GetInstance()?.Again();
    }

    /// <summary>A song goes on in Practice mode. A game has no such mode, and begins again.</summary>
    public void RePractice()
    {
        PopMe();
        if (GlobalData.IsKeyboard)
            repracticeCallBack?.Invoke();
        else if (IsGame)
            GamePanel.GetInstance()?.Again();
        else
            PlayToggle.GetInstance()?.OnClickModel();
    }

    public void Exit()
    {
        LogClick("forward", "完成");
        app.playgroundManager.LeaveLesson();
    }

    public void OnShareButtonClick()
    {
        Logger.Log("share", _mapName);
        if (IsFilmed)
            OpenScreenRecordingSharePanel();
        else
            app.canvasManager.PushPanel(VeskPanel.SharePanel);
        // Comes after the push because it works on SharePanel.Instance, and does nothing if there
        // is none.
        PrepareShare();
        LogKeyboardClick("炫耀一下");
    }

    public void OnRankButtonClick()
    {
        LogClick("clickRankButton", "查看排行");
        app.canvasManager.PushPanel(VeskPanel.LeaderboardPanel);
    }

    public void OpenScreenRecordingSharePanel()
    {
        app.canvasManager.PushPanel(VeskPanel.ScreenRecordingSharePanel);
        // The object is thrown away, so what counts is what its constructor does. An empty film
        // stands in when there is no exercise or it has none.
        _ = new PlayRecordMessage(Exercise?.film ?? new(), isScreenRecording: true);
    }

    /// <summary>
    /// The mark isn't changed here; it follows the song's state once OnFavoriteChanged is called.
    /// </summary>
    public void SelectFavorite() => SongReports.ToggleFavorite(Song, OnFavoriteChanged);

    void PrepareShare()
    {
        if (!IsGame)
            return;
        SharePanel.Instance?.ShowShareMusic(false);
        SharePanel.Instance?.SetGuitarGameShareText(Lesson?.chineseName ?? "");
    }

    static void LogKeyboardClick(string entry)
    {
        if (GlobalData.IsKeyboard)
            TallyoSender.Send_Entry(TallyoEventID.PianoScore, entry);
    }

    static void LogClick(string action, string keyboardEntry)
    {
        Exercise?.Logs.LogAction(action);
        LogKeyboardClick(keyboardEntry);
    }

    static void Assign(Button button, Choice choice)
    {
        // The label is looked up by the button's own name, so "_LeftButton" needs a text called
        // "_LeftButtonText". Renaming one without the other breaks the lookup.
        button.Node.Require<Text>($"{button.Node.Name}Text").Value = StrRes.GetText(choice.TextId);
        button.Node.Require<Image>("Symbol").Sprite = choice.Icon;
        button.OnClick.SafeAddListener(choice.Action);
    }

    void FindButtons()
    {
        backButton = Node.Require<Button>("_BackButton");
        leftButton = Node.Require<Button>("_LeftButton");
        rightButton = Node.Require<Button>("_RightButton");
        shareButton = Node.Require<Button>("_ShareButton");
        rankButton = Node.Require<Button>("_RankButton");
        favoriteToggle = Node["FavoriteToggle"];
        favoriteMark = favoriteToggle["imageTrue"];
    }

    void InitButton()
    {
        var replay = new Choice(ReplayText, replayIcon, Replay);
        var isInStudy = _courseType is CourseType.Performance or CourseType.Theory or CourseType.Seminar;
        // Other lessons of a course keep both buttons as they are, with no action added here.
        if (isInStudy && !IsSong && !IsGame)
            return;
        // A passed run offers replay on the left and the way out on the right. A failed game in a
        // course has the way out on the left, and the remedy or a replay on the right. Any other
        // failed run has replay on the left, and the remedy or Practice mode on the right; a song
        // played too late, for instance, can offer the delay check there.
        var (left, right) = (IsPassed, isInStudy && IsGame) switch
        {
            (true, _) => (replay, new Choice(isInStudy ? ContinueText : DoneText, exitIcon, Exit)),
            (false, true) => (new Choice(LeaveText, exitIcon, Exit), remedy ?? replay),
            (false, _) => (replay, remedy ?? new Choice(PractiseText, practiseIcon, RePractice)),
        };
        Assign(leftButton, left);
        Assign(rightButton, right);
    }

    void EnableButtons()
    {
        // The share button is left out, since StartShow enables it at its very end. In a game the
        // back button stays disabled.
        leftButton.Interactable = rightButton.Interactable = rankButton.Interactable = true;
        backButton.Interactable = !IsGame;
        foreach (var button in new[] { leftButton, rightButton })
            button.Node.Require<VeskRotate>("Record").SetRotate(true);
    }

    void InitFavorite()
    {
        favoriteToggle.Active = Song is not null;
        favoriteMark.Active = Song is { isFavorited: true };
    }

    void OnFavoriteChanged()
    {
        // The mark is set first because the keyboard callback is given its new state.
        favoriteMark.Active = Song is { isFavorited: true };
        if (GlobalData.IsKeyboard)
            favoritesCallBack?.Invoke(favoriteMark.Active);
        else
            Exercise?.Buttons.UpdateFavoritesState();
    }

    sealed record Choice(string TextId, Sprite? Icon, Action Action);
}
