/*
 * Swells a button to 1.1 times its size and lets Update bring it back. Play ties the swelling to
 * the clip and sets isPlaying, while ZoomScale makes no sound and sets a deadline in zoomTime.
 * Both scale from the size stored in OnCreate, so repeated calls don't add up.
 */
namespace Vesk.App.Framework;

/// <summary>Makes a button of a mini-game play its clip and swell while the sound begins.</summary>
public sealed class AudioPlay : Component
{
    const float Swell = 1.1f;
    const float SoundingPulse = 0.3f;
    const float SilentPulse = 0.5f;

    AudioSource audioSource = null!;
    AudioClip? originClip;
    Vector2 originScale;
    bool isPlaying;
    double? zoomTime;

    public void Play()
    {
        if (audioSource.Clip == null)
            return;
        audioSource.Play();
        Node.Scale = originScale * Swell;
        isPlaying = true;
    }

    /// <summary>A pulse without sound.</summary>
    public void ZoomScale()
    {
        Node.Scale = originScale * Swell;
        zoomTime = Clock.Time + SilentPulse;
    }

    public bool GetIsPlaying() => audioSource.IsPlaying;

    public AudioClip? GetAudioClip() => audioSource.Clip;

    public void SetAudioClip(AudioClip? clip) => audioSource.Clip = clip;

    public void ResetAudioClip() => SetAudioClip(originClip);

    protected override void OnCreate()
    {
        audioSource = Node.Require<AudioSource>();
        originClip = audioSource.Clip;
        originScale = Node.Scale;
    }

    protected override void Update()
    {
        // A pending zoomTime holds this branch back, so a silent pulse begun during a sound lasts
        // its full 0.5 seconds.
        if (isPlaying && zoomTime == null && (!audioSource.IsPlaying || audioSource.Time >= SoundingPulse))
        {
            isPlaying = false;
            Shrink();
        }
        // Comparing with a null zoomTime gives false, so nothing happens without a silent pulse.
        if (Clock.Time > zoomTime)
        {
            zoomTime = null;
            Shrink();
        }
    }

    void Shrink()
    {
        if (Node.Scale.X > originScale.X)
            Node.Scale = originScale;
    }
}
