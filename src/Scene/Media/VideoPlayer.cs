using System.Numerics;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>Plays a video file or address, with its sound, into a texture and into the raw image of its object.</summary>
public class VideoPlayer : Component
{
    // For a jump of up to this many seconds, reading on is faster than starting the decoder anew.
    const double LongestSkip = 2;

    // Seconds from which on a late picture holds the time and counts as buffering.
    const double Patience = 0.3;

    VideoInfo? video;
    Job<VideoInfo>? opening;
    VideoFrames? frames;
    VideoSound? sound;
    double? readingSince;
    bool isSeeking;
    bool wantsToPlay;
    double time;

    /// <summary>The length and size are known and the first picture is in the texture.</summary>
    public Signal Prepared { get; } = new();

    /// <summary>The end was reached; a looping video raises it each time round.</summary>
    public Signal Finished { get; } = new();

    /// <summary>The video cannot be read, for the reason given; it has been closed.</summary>
    public Signal<string> Failed { get; } = new();

    public Signal<bool> Buffering { get; } = new();

    /// <summary>A path, or a file, http or https address. Another one closes the video.</summary>
    public string Url
    {
        get;
        set
        {
            if (field != value)
                Close();
            field = value;
        }
    } = "";

    public bool Loop { get; set; }

    public float Volume { get; set; } = 1;

    public bool Mute { get; set; }

    public bool PlayOnPrepared { get; set; }

    /// <summary>Reads pictures no larger than the object's raw image shows them. Code that keeps a picture wants it whole.</summary>
    public bool FitsScreen { get; set; }

    /// <summary>While this is true, the address may have stopped working, and only what can't wait is read from it.</summary>
    [NotCopied]
    public Func<bool> AwaitsAddress { get; set; } = () => false;

    /// <summary>The same object for the player's life; transparent while no video is open.</summary>
    public Texture Texture { get; } = new(1, 1);

    public bool IsPrepared { get; private set; }

    public bool IsPlaying => wantsToPlay && IsPrepared;

    public bool IsBuffering { get; private set; }

    public double Duration => video?.Duration ?? 0;

    public int FrameCount => video?.FrameCount ?? 0;

    /// <summary>The number of the picture in the texture; -1 before the first.</summary>
    public int Frame { get; private set; } = -1;

    public Vector2 Size => new(video?.Width ?? 0, video?.Height ?? 0);

    /// <summary>In seconds. Setting it seeks, also while paused.</summary>
    [NotCopied]
    public double Time
    {
        get => time;
        set
        {
            time = ShownTime = double.IsNaN(value) ? 0 : Math.Clamp(value, 0, video?.Duration ?? double.MaxValue);
            isSeeking = true;
            DropSound();
        }
    }

    /// <summary>Where the picture is: it waits for the sound, which is heard later than it leaves the mixer.</summary>
    public double ShownTime { get; private set; }

    /// <summary>Opens the video without starting it.</summary>
    public void Prepare()
    {
        if (video is not null || opening is not null)
            return;
        var url = Url;
        opening = Stage.Background(() => VideoInfo.Read(url), Opened);
    }

    /// <summary>The open video has got another address, which is read from the next time that a decoder starts.</summary>
    public void ReadFrom(string address) => video = video is null ? null : video with { Url = address };

    /// <summary>Starts or goes on; at the end it starts again.</summary>
    public void Play()
    {
        if (video is not null && time >= video.Duration)
            Time = 0;
        wantsToPlay = true;
        Prepare();
    }

    public void Pause()
    {
        wantsToPlay = false;
        sound?.IsHeld = true;
    }

    /// <summary>Pauses and goes back to the start.</summary>
    public void Stop()
    {
        Pause();
        Time = 0;
    }

    /// <summary>Forgets the video and ends its decoders.</summary>
    public void Close()
    {
        DropDecoders();
        if (Frame >= 0)
            Texture.Replace(new Texture(1, 1).Image);
        video = null;
        opening = null;
        time = 0;
        ShownTime = 0;
        Frame = -1;
        wantsToPlay = IsPrepared = IsBuffering = false;
    }

    protected override void OnCreate() => Node.Get<RawImage>()?.Texture = Texture;

    protected override void OnDisable()
    {
        Pause();
        DropDecoders();
    }

    protected override void OnDestroy()
    {
        Close();
        Texture.Dispose();
    }

    protected internal override void Update()
    {
        if (video is null)
            return;
        var isLate = Clock.RealTime - readingSince > Patience;
        var advances = IsPlaying && !isSeeking && !isLate;
        if (advances)
        {
            time = Math.Min(time + Clock.DeltaTime, video.Duration);
            ShownTime = Math.Max(ShownTime, time - (sound is null ? 0 : Stage.Shared<AudioMixer>().Latency()));
        }
        FetchPicture(video);
        FollowWithSound(video, advances);

        if (isLate != IsBuffering)
            Buffering.Raise(this, IsBuffering = isLate);
        if (advances && IsPlaying && time >= Duration)
            Finish();
    }

    void Opened(Job<VideoInfo> job)
    {
        var failure = job.Error;
        if (job != opening)
            return;
        opening = null;
        if (failure is not null)
        {
            Fail(failure);
            return;
        }
        video = job.Result;
        Time = time;
    }

    void FetchPicture(VideoInfo info)
    {
        var wanted = info.FrameAt(ShownTime);
        if (readingSince is not null)
            return;
        var shown = FitsScreen ? Shrink(info) : info;
        var hasGrown = frames?.Width < shown.Width && !AwaitsAddress();
        if (!hasGrown
            && (wanted == Frame || (wanted > Frame && IsPrepared && frames is { HasEnded: true } && wanted >= frames.Next)))
        {
            isSeeking = false;
            return;
        }
        if (frames is null || hasGrown || wanted < frames.Next || wanted > frames.Next + LongestSkip * info.FrameRate)
        {
            // A window that is being pulled larger must not start the decoder at each step.
            frames?.Dispose();
            frames = new VideoFrames(hasGrown ? info : shown, wanted);
        }
        var reader = frames;
        readingSince = Clock.RealTime;
        Stage.Background(() => reader.ReadUpTo(wanted), job => Show(reader, wanted, job));
    }

    VideoInfo Shrink(VideoInfo info)
    {
        if (Node.Get<RawImage>() is not { } view)
            return info;
        var shares = Node.WorldRect.Size * Stage.Screen.PixelsPerUnit / Size;
        var share = view.Fit == PictureFit.Contain ? Math.Min(shares.X, shares.Y) : Math.Max(shares.X, shares.Y);
        return share is > 0 and < 1
            ? info with { Width = (int)MathF.Round(info.Width * share), Height = (int)MathF.Round(info.Height * share) }
            : info;
    }

    void Show(VideoFrames reader, int wanted, Job<SKImage?> job)
    {
        if (reader != frames)
        {
            (job.Error is null ? job.Result : null)?.Dispose();
            return;
        }
        readingSince = null;
        if (job.Error is { } failure)
        {
            Fail(failure);
            return;
        }

        // Where the sound outlasts the pictures, the last one stands for the missing frames.
        Frame = wanted;
        if (job.Result is { } picture)
            Texture.Replace(picture);
        isSeeking &= wanted != video!.FrameAt(ShownTime);
        if (IsPrepared)
            return;
        IsPrepared = true;
        wantsToPlay |= PlayOnPrepared;
        Prepared.Raise(this);
    }

    void FollowWithSound(VideoInfo info, bool advances)
    {
        if (sound is null && IsPlaying && !Mute && info.HasSound && !AwaitsAddress()
            && Stage.Shared<AudioMixer>() is { HasOutput: true } mixer)
        {
            mixer.Add(sound = new VideoSound(info.Url, time));
        }
        if (sound is not null)
        {
            sound.PictureTime = time;
            sound.Gain = Mute ? 0 : Volume;
            sound.IsHeld = !advances;
        }
    }

    void Finish()
    {
        if (Loop)
            Time = 0;
        else
            Pause();
        ShownTime = time;
        Finished.Raise(this);
    }

    void Fail(Exception failure)
    {
        Close();
        if (!Failed.HasListeners)
            Stage.Warn($"The video {Url} cannot be played: {failure.Message}");
        Failed.Raise(this, failure.Message);
    }

    void DropDecoders()
    {
        frames?.Dispose();
        frames = null;
        readingSince = null;
        DropSound();
    }

    void DropSound()
    {
        sound?.Dispose();
        sound = null;
    }
}
