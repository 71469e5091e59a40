using System.Collections;
using Vesk.App.Practice;

namespace Vesk.App.Social;

/// <summary>The tape on a card: the learner hears the performance, and decides whether friends do.</summary>
public sealed class SelectShareMusic : VeskElement
{
    const float LoadDelay = 1;
    const float LeftOutAlpha = 0.5f;

    public Toggle toggle = null!;
    public Button play = null!;
    public Slider playTimeSlider = null!;
    public Image playIcon = null!;
    public Sprite? playSprite;
    public Sprite? pauseSprite;

    bool wasPlaying;

    AudioSource audioSource => field ??= Node.Require<AudioSource>();

    /// <summary>The recording goes along: it is on the card, it is chosen, and there is one.</summary>
    public bool isUploadMp3 => Node.ActiveInHierarchy && toggle.IsOn && Length > 0;

    public string mp3Path => PracticeManager.GetInstance()?.recordPath ?? "";

    public long Length => UploadSignUtils.LengthOf(mp3Path);

    public void OnToggle(bool isOn)
    {
        Pause();
        play.Interactable = isOn;
        play.Node.Require<CanvasGroup>().Alpha = isOn ? 1 : LeftOutAlpha;
    }

    public void Pause() => audioSource.Pause();

    public void PlayAudioButtonClick()
    {
        if (audioSource.IsPlaying)
        {
            Pause();
        }
        else if (audioSource.Clip is not null)
        {
            AudioManager.Instance.StopMusic();
            audioSource.Play();
        }
    }

    public void PlayAudioTimeChanged(float value)
    {
        if (audioSource.Clip is { } clip)
            audioSource.Time = clip.Length * value;
    }

    protected override void OnCreate() => app.StartRoutine(LoadAudioClip());

    protected override void OnDestroy() => AudioManager.Instance?.PlayMusic();

    protected override void OnDisable() => ShowPlaying(false);

    protected override void Update()
    {
        if (audioSource.Clip is { } clip)
            playTimeSlider.SetSilently(audioSource.Time / clip.Length);
        ShowPlaying(audioSource.IsPlaying);
    }

    void ShowPlaying(bool isPlaying)
    {
        if (isPlaying == wasPlaying)
            return;
        wasPlaying = isPlaying;
        playIcon.Sprite = isPlaying ? pauseSprite : playSprite;
        if (!isPlaying)
            AudioManager.Instance?.PlayMusic();
    }

    IEnumerator LoadAudioClip()
    {
        // The recorder is still writing when the card opens by itself.
        yield return Wait.Seconds(LoadDelay);
        var path = mp3Path;
        var reading = Stage.Background(() => AtomicFile.TryReadBytes(path));
        yield return reading;
        if (!IsDestroyed && reading.Result is { Length: > 0 } bytes)
            audioSource.Clip = AudioClip.FromEncoded(path, bytes);
    }
}
