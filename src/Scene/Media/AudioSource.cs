namespace Vesk.Scene;

/// <summary>Plays its clip, and any number of one-shot sounds over it. All of them end when its object is hidden.</summary>
public class AudioSource : Component
{
    readonly List<Voice> oneShots = [];
    Voice? voice;
    double startTime;

    /// <summary>Another clip stops the one that plays.</summary>
    public AudioClip? Clip
    {
        get;
        set
        {
            if (field != value)
                StopClip();
            field = value;
        }
    }

    public float Volume { get; set => field = Math.Clamp(value, 0, 1); } = 1;

    public bool Mute { get; set; }

    public bool Loop
    {
        get;
        set
        {
            field = value;
            Current?.Loop = value;
        }
    }

    public bool PlayOnEnable { get; set; }

    /// <summary>Whether the clip or a one-shot sounds.</summary>
    public bool IsPlaying => voice is { IsPlaying: true } || oneShots.Exists(shot => shot.IsPlaying);

    /// <summary>The place in the clip in seconds; it goes back to 0 when the clip ends or is stopped.</summary>
    [NotCopied]
    public float Time
    {
        get => (float)(Current?.Time ?? startTime);
        set
        {
            if (Current is { } current)
                current.Time = value;
            else
                startTime = value;
        }
    }

    internal float Gain => Mute ? 0 : Volume;

    Voice? Current => voice is { IsOver: false } ? voice : null;

    /// <summary>Goes on after a pause; otherwise starts the clip anew, at the time that was set while it stood.</summary>
    public void Play()
    {
        if (Current is { IsPlaying: false })
        {
            Resume();
            return;
        }
        if (Clip is null || !IsRunning)
            return;
        voice?.Stop();
        voice = new Voice(this, Clip, 1, Loop, startTime);
        startTime = 0;
    }

    /// <summary>Plays a sound once, over whatever else sounds; null when there is no clip or the source is off.</summary>
    public Voice? PlayOneShot(AudioClip? clip, float volume = 1)
    {
        if (clip is null || !IsRunning)
            return null;
        oneShots.RemoveAll(shot => shot.IsOver);
        oneShots.Add(new Voice(this, clip, volume, loop: false, start: 0));
        return oneShots[^1];
    }

    public void Pause()
    {
        voice?.Pause();
        oneShots.ForEach(shot => shot.Pause());
    }

    public void Resume()
    {
        voice?.Resume();
        oneShots.ForEach(shot => shot.Resume());
    }

    public void Stop()
    {
        StopClip();
        oneShots.ForEach(shot => shot.Stop());
        oneShots.Clear();
    }

    protected override void OnEnable()
    {
        if (PlayOnEnable)
            Play();
    }

    protected override void OnDisable() => Stop();

    void StopClip()
    {
        voice?.Stop();
        voice = null;
        startTime = 0;
    }
}
