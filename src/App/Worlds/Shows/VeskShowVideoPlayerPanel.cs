/*
 * Plays the film of the show in GlobalData.json_VeskShowPractices, which has to be set before the
 * panel opens. OnOpen requests the address, OnLoadVideo prepares the player, and OnFirstFrame
 * opens the curtain and starts the film. The film's end, a slider released at its end and the
 * button all lead to GotoPlayEvent, which loads the song unless an invitation takes its place.
 * Whatever covers the film pauses it, and the routines at the end wait until IsCovered is false
 * before they go on.
 */
using System.Collections;

namespace Vesk.App.Worlds;

/// <summary>The film of a show, seen from the hall. At its end, or before, the learner goes on to play the song.</summary>
public sealed class VeskShowVideoPlayerPanel : Panel
{
    const float ControlsLinger = 5;
    const float FadeSeconds = 0.2f;
    const float CurtainSeconds = 0.5f;
    const string UnplayableText = "401801";
    const string Splash = "default";

    /// <summary>What the button and the slider keep from the film's edges.</summary>
    const float ButtonMargin = 40, SliderMargin = 140;

    public VideoPlayer mediaPlayer = null!;
    public VideoSeeker seeker = null!;
    public CanvasGroup controls = null!;
    public Slider playSlider = null!;
    public Node goToPlay = null!;
    public Text playingTime = null!;
    public Text durationTime = null!;

    /// <summary>The button's two symbols: one while the film plays, one while it rests.</summary>
    public Node playImage = null!;
    public Node pauseImage = null!;

    /// <summary>The left and the right half.</summary>
    public Node[] curtain = [];

    /// <summary>The room for button and times at the slider's ends, as the template has it.</summary>
    (float Left, float Right) timeRoom;

    /// <summary>The song has given way to the invitation to notifications.</summary>
    bool isSongDue;

    /// <summary>
    /// While true, Seek obeys the slider and Update leaves the slider alone; otherwise the film
    /// moves the slider.
    /// </summary>
    bool isDrag;
    bool showsControls = true;
    /// <summary>
    /// The moment from which ControlsLinger is counted.
    /// </summary>
    double controlsSince;

    /// <summary>A panel or a question lies over the film.</summary>
    bool IsCovered => isFrozen || MessageBox.Instance.IsShow || Stage.Live<SystemQuestion>() != null;

    public override void OnOpen()
    {
        if (GlobalData.json_VeskShowPractices is not { } show)
            return;
        Need(new Http_videoWithProtectedURL { staticFileId = show.veskShowVideoId }, OnLoadVideo);
    }

    public override void OnClose()
    {
        // Closing during loading or buffering would otherwise leave the splash on the screen.
        app.canvasManager.SetLoadingSplash(false, Splash);
        mediaPlayer.Close();
    }

    public override void OnFrozen()
    {
        base.OnFrozen();
        mediaPlayer.Pause();
    }

    public override void OnResume()
    {
        base.OnResume();
        // Without the test for a positive duration, a film of unknown length would count as over,
        // since 0 >= 0.
        var isOver = mediaPlayer.Duration > 0 && mediaPlayer.Time >= mediaPlayer.Duration;
        // An invitation that came in mid-film lets the film go on; only after its end does the
        // postponed song follow.
        if (!isOver)
            RestartRoutine(PlayOnceUncovered());
        else if (isSongDue)
            RestartRoutine(GoToPlayOnceUncovered());
    }

    public override void OnBoxOpened()
    {
        mediaPlayer.Pause();

        // From now on the film waits for a tap.
        StopRoutine(nameof(PlayOnceUncovered));
    }

    protected override void Leave() => BackEvent();

    protected override void OnCreate()
    {
        mediaPlayer.Prepared.Add(OnFirstFrame);
        mediaPlayer.Finished.Add(GotoPlayEvent);
        mediaPlayer.Failed.Add(OnFailed);
        mediaPlayer.Buffering.Add(waits => app.canvasManager.SetLoadingSplash(waits, Splash));
        playSlider.OnValueChanged.Add(Seek);
        var slider = playSlider.Node;
        // Turns the stretched slider's position and size into distances from both edges: X 10 and
        // SizeDelta.X -300 give 160 on the left and 140 on the right. Read once here, because
        // FitControls overwrites both values.
        timeRoom = (slider.X - slider.SizeDelta.X / 2, -slider.X - slider.SizeDelta.X / 2);
        Stage.Screen.Resized += FitControls;
        var touch = playSlider.Node.GetOrAdd<MySlider>();
        touch.downEvent = () =>
        {
            isDrag = true;
            mediaPlayer.Pause();
        };
        touch.upEvent = () =>
        {
            // The slider has taken the place of a click before it told of the press.
            Seek(playSlider.Value);
            // Cleared only after the last Seek, which does nothing without it.
            isDrag = false;
            if (playSlider.Value >= playSlider.MaxValue)
                GotoPlayEvent();
            else if (!IsCovered)
                mediaPlayer.Play();
        };
    }

    protected override void OnDestroy() => Stage.Screen.Resized -= FitControls;

    protected override void Update()
    {
        if (Input.Current.KeyWentDown(Key.Space) && !IsCovered)
        {
            PlayBtnEvent();
            if (!showsControls)
                ToggleControls();
        }
        playImage.Active = mediaPlayer.IsPlaying;
        pauseImage.Active = !mediaPlayer.IsPlaying;
        playingTime.Value = ClockText(mediaPlayer.Time);
        if (!isDrag)
            playSlider.SetSilently(mediaPlayer.Duration > 0 ? (float)(mediaPlayer.Time / mediaPlayer.Duration) : 0);
        // While the film rests, the count starts over on each frame, so the controls stay and get
        // their full five seconds once it plays.
        if (!mediaPlayer.IsPlaying)
            controlsSince = Clock.Time;
        else if (showsControls && Clock.Time - controlsSince > ControlsLinger)
            ToggleControls();
    }

    /// <summary>
    /// Cuts off fractions and has no hours: 125.9 becomes 02:05, and 3600 becomes 60:00.
    /// </summary>
    static string ClockText(double seconds) => $"{(int)seconds / 60:00}:{(int)seconds % 60:00}";

    void OnLoadVideo(Json_videoWithProtectedURL reply)
    {
        app.canvasManager.SetLoadingSplash(true, Splash);
        mediaPlayer.Url = reply.protectedUrl;
        mediaPlayer.Prepare();
    }

    void OnFirstFrame()
    {
        app.canvasManager.SetLoadingSplash(false, Splash);
        durationTime.Value = ClockText(mediaPlayer.Duration);
        FitControls();
        // The first half moves left by its own width and the second one right, so the order in the
        // array matters.
        foreach (var (half, away) in curtain.Zip([-1, 1]))
            half.TweenX(away * half.Width, CurtainSeconds).OnComplete(() => half.Active = false);
        // If something covers the film now, it stays unstarted until OnResume or PlayBtnEvent.
        if (!IsCovered)
            mediaPlayer.Play();
    }

    // In a window wider than the film, they stay within it.
    void FitControls()
    {
        // A resize can come before the film's size is known; OnFirstFrame calls this again once it
        // is prepared.
        if (mediaPlayer.Size is not { Y: > 0 } film)
            return;
        var screen = app.canvasManager.canvasRtf.Size;
        // The empty strip on each side: a film of 1920 by 1080 on a screen of 2400 by 1080 leaves
        // (2400 - 1920) / 2 = 240. A screen narrower than the film gives 0.
        var bar = Math.Max(0, (screen.X - screen.Y * film.X / film.Y) / 2);
        var (left, right) = (Math.Max(timeRoom.Left, bar + SliderMargin), Math.Max(timeRoom.Right, bar + SliderMargin));
        goToPlay.X = -(bar + ButtonMargin);
        // The reverse of the sum in OnCreate: 380 on both sides gives X 0 and SizeDelta.X -760.
        playSlider.Node.X = (left - right) / 2;
        playSlider.Node.SizeDelta = playSlider.Node.SizeDelta with { X = -(left + right) };
    }

    void OnFailed(string reason)
    {
        AppLog.Error(reason);
        BackEvent();
        MessageBox.Tell(UnplayableText);
    }

    void Seek(float share)
    {
        if (isDrag)
            seeker.MoveTo(share * mediaPlayer.Duration);
    }

    void PlayBtnEvent()
    {
        // Before the player is prepared, neither branch applies and the tap has no effect.
        if (mediaPlayer.IsPlaying)
            mediaPlayer.Pause();
        else if (mediaPlayer.IsPrepared)
            mediaPlayer.Play();
    }

    void ToggleControls()
    {
        // Hidden controls also stop blocking the pointer, so they don't catch taps while
        // invisible.
        showsControls = controls.BlocksPointer = !showsControls;
        controls.TweenAlpha(showsControls ? 1 : 0, FadeSeconds);
        controlsSince = Clock.Time;
    }

    void BackEvent()
    {
        // With the show cleared, a later GotoPlayEvent pauses the film and returns without loading
        // a song.
        GlobalData.json_VeskShowPractices = null;
        app.canvasManager.SwitchPanel(VeskPanel.SongBookMapPanel);
    }

    void OnGoToPlayClick()
    {
        TallyoSender.Send_Click(TallyoEventID.PerformDemo, $"去弹奏/{GlobalData.json_VeskShowPractices?._id}");
        GotoPlayEvent();
    }

    // Whoever accepts the invitation to notifications is asked by the system next.
    IEnumerator PlayOnceUncovered()
    {
        yield return Wait.While(() => IsCovered);
        mediaPlayer.Play();
    }

    IEnumerator GoToPlayOnceUncovered()
    {
        yield return Wait.While(() => IsCovered);
        GotoPlayEvent();
    }

    void GotoPlayEvent()
    {
        mediaPlayer.Pause();
        if (GlobalData.json_VeskShowPractices is not { } show)
            return;
        TallyoSender.Send_Click(TallyoEventID.PerformMap, "\"Tavo秀\"区域");
        // Asked anew at each call, so the call after the invitation can load the song. OnResume
        // reads the flag to know that one is owed.
        isSongDue = NotificationOffer.TakesPlaceOfSong();
        if (isSongDue)
            return;
        var song = new SongInfo();
        song.SetData(show);
        app.playgroundManager.LoadSong(song);
    }
}
