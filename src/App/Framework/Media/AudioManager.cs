using System.Collections;

namespace Vesk.App.Framework;

/// <summary>The app's channel for background music and its channel for sound effects.</summary>
[Scriptable]
public sealed class AudioManager : Component
{
    public const string MusicToggleKey = "MusicToggle";
    public const string SfxToggleKey = "SfxToggle";

    public static readonly StoredSwitch MusicSwitch = new(MusicToggleKey, Default: true);
    public static readonly StoredSwitch SfxSwitch = new(SfxToggleKey, Default: true);

    public AudioSource musicSource = null!;
    public AudioSource sfxSource = null!;
    public AudioClip? fun_item_click;
    public AudioClip? course_item_click;
    public AudioClip? lesson_item_click;
    public AudioClip? map_item_click;
    public AudioClip? audioClip_loginGuitarClip;

    /// <summary>Null until start-up has created the application root.</summary>
    public static AudioManager Instance => Stage.Current.Live<AudioManager>()!;

    [NotCopied]
    public bool MusicMute { get => musicSource.Mute; set => musicSource.Mute = value; }

    [NotCopied]
    public bool SFXMute { get => sfxSource.Mute; set => sfxSource.Mute = value; }

    /// <summary>Starts the music that was last set, unless it is playing.</summary>
    public void PlayMusic()
    {
        if (!musicSource.IsPlaying)
            PlayMusic(musicSource.Clip);
    }

    /// <summary>Music that is new begins a moment later: decoding it would hold up the frame.</summary>
    public void PlayMusic(AudioClip? clip)
    {
        StopRoutine(nameof(PlayWhenDecoded));
        musicSource.Clip = clip;
        if (clip is { IsDecoded: false })
            StartRoutine(PlayWhenDecoded(clip));
        else
            musicSource.Play();
    }

    public void StopMusic()
    {
        StopRoutine(nameof(PlayWhenDecoded));
        musicSource.Stop();
    }

    /// <summary>Plays once, over whatever is sounding.</summary>
    public void PlaySFX(AudioClip? clip) => sfxSource.PlayOneShot(clip);

    public void SetSFXSourcevolume(float volume) => sfxSource.Volume = volume;

    public void PlaySFXOnClickFunItem() => PlaySFX(fun_item_click);

    public void PlaySFXOnClickCourseItem() => PlaySFX(course_item_click);

    public void PlaySFXOnClickLessonItem() => PlaySFX(lesson_item_click);

    public void PlaySFXOnClickMapItem() => PlaySFX(map_item_click);

    public void PlayLoginGuitarSound() => PlaySFX(audioClip_loginGuitarClip);

    protected override void OnCreate()
    {
        if (Stage.Root.GetAllBelow<AudioManager>().Exists(other => other != this && other.IsCreated))
        {
            Node.Destroy();
            return;
        }
        MusicMute = !MusicSwitch.IsOn;
        SFXMute = !SfxSwitch.IsOn;
    }

    IEnumerator PlayWhenDecoded(AudioClip clip)
    {
        musicSource.Stop();
        var decoding = Stage.Background(() => clip.Samples);
        yield return decoding;
        _ = decoding.Result; // One that fails isn't tried again.
        musicSource.Play();
    }
}
