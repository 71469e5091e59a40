/*
 * Shows one video at a time above the panels and mutes music and effects for as long as it lives.
 * Open replaces any current view, then sets the address and prepares the player. OnCreate stores
 * the mute settings and connects slider and player events; OnDestroy puts the settings back, so
 * every way out goes through Close. Each frame, Update reads the input first and then derives the
 * controls' visibility from lastActivity and the playing state.
 */
namespace Vesk.App.Framework;

/// <summary>Plays a video over all panels, with the app's own sounds silenced, until it ends or the learner leaves.</summary>
public sealed class FullScreenVideo : Component, IDrawScope
{
    const string UnplayableText = "998191";
    const float ControlsLinger = 3;
    const float FadeTime = 0.15f;
    const double SkipSeconds = 5;

    public VideoPlayer player = null!;
    public VideoSeeker seeker = null!;
    public CanvasGroup controls = null!;
    public Slider position = null!;
    public Text clock = null!;
    public Node playIcon = null!;
    public Node pauseIcon = null!;
    public Node spinner = null!;

    (bool Music, bool Effects) mutedBefore;
    Vector2 lastPointer;
    double lastActivity;
    bool pressFoundNoControls;

    public static FullScreenVideo? Current => Stage.Current.Live<FullScreenVideo>();

    /// <param name="fit">Whether the whole picture is seen, or the whole screen is filled.</param>
    public static void Open(string url, PictureFit fit = PictureFit.Contain)
    {
        Current?.Close();
        var view = VeskResLoader.LoadAndInstantiate_Base("prefabs/ui/popuppanels/fullscreenvideo", CanvasManager.instance.Node);
        var player = view.Require<FullScreenVideo>().player;
        player.Node.Require<RawImage>().Fit = fit;
        player.Url = url;
        player.Prepare();

        // While the video was being fetched, Escape may have asked whether to quit.
        if (MessageBox.Instance.Panel is { } box)
            box.Node.MoveToFront();
        else
            player.Play();
    }

    public void Close() => Node.Destroy();

    public void TogglePlay()
    {
        lastActivity = Clock.Time;
        if (player.IsPlaying)
            player.Pause();
        else
            player.Play();
    }

    /// <summary>Whoever has only fingers finds the controls by a tap, which must not do anything else.</summary>
    public void OnTapPicture()
    {
        // A tap on the bare picture only brings the controls up; playback toggles only if they
        // were already there when the press began.
        if (!pressFoundNoControls)
            TogglePlay();
    }

    protected override void OnCreate()
    {
        var audio = AudioManager.Instance;
        mutedBefore = (audio.MusicMute, audio.SFXMute);
        audio.MusicMute = audio.SFXMute = true;
        lastActivity = Clock.Time;
        position.OnValueChanged.Add(share => seeker.MoveTo(share * player.Duration));
        player.Finished.Add(Close);
        // Closes the view before telling the learner, so the message isn't left over a dead video.
        player.Failed.Add(reason =>
        {
            AppLog.Error(reason);
            Close();
            MessageBox.Tell(UnplayableText);
        });
    }

    protected override void OnPause(bool paused)
    {
        if (paused)
            player.Pause();
    }

    protected override void OnDestroy()
    {
        // The audio manager may already be gone when the whole stage is torn down.
        if (Stage.Live<AudioManager>() is not { } audio)
            return;
        audio.MusicMute = mutedBefore.Music;
        audio.SFXMute = mutedBefore.Effects;
    }

    protected override void Update()
    {
        ReadInput(Input.Current);
        // A paused video keeps its controls; a playing one loses them 3 seconds after the last
        // activity.
        var wanted = !player.IsPlaying || Clock.Time - lastActivity < ControlsLinger;
        // A full fade takes 0.15 seconds: a frame of 0.03 seconds changes Alpha by 0.2.
        controls.Alpha += (wanted ? 1 : -1) * Clock.DeltaTime / FadeTime;
        controls.BlocksPointer = wanted;
        playIcon.Active = !player.IsPlaying;
        pauseIcon.Active = player.IsPlaying;
        spinner.Active = !player.IsPrepared || player.IsBuffering;
        // Set silently because the slider's change handler seeks, and playback would otherwise
        // keep seeking to its own position. An unknown duration of 0 gives 0 instead of a division
        // by zero.
        position.SetSilently(player.Duration > 0 ? (float)(player.Time / player.Duration) : 0);
        clock.Value = $"{TimeSpan.FromSeconds(player.Time):m\\:ss} / {TimeSpan.FromSeconds(player.Duration):m\\:ss}";
    }

    void ReadInput(Input input)
    {
        // While a message box is up, its keys and taps must not steer the video behind it.
        if (MessageBox.Instance.IsShow)
            return;
        // BlocksPointer still holds the previous frame's value here, since Update sets it only
        // after reading input. That tells whether the controls were there before this press woke
        // them.
        if (input.WentDown)
            pressFoundNoControls = !controls.BlocksPointer;
        var skip = input.KeyWentDown(Key.Right) ? SkipSeconds : input.KeyWentDown(Key.Left) ? -SkipSeconds : 0;
        if (skip != 0)
            seeker.MoveTo(player.Time + skip);
        if (input.KeyWentDown(Key.Space))
            TogglePlay();
        if (skip != 0 || input.IsDown || input.PointerPosition != lastPointer)
        {
            lastPointer = input.PointerPosition;
            lastActivity = Clock.Time;
        }
    }
}
