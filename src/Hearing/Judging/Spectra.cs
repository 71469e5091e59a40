namespace Vesk.Hearing;

/// <summary>The ways in which the judge looks at the microphone.</summary>
sealed class Spectra
{
    /// <summary>How many frames later a careful look takes its last long window.</summary>
    public const int LaterFrames = 8;

    /// <summary>The length of a window of <see cref="Steady"/>.</summary>
    public const int SteadyFrames = 32;

    const int BriefLength = 1376;

    public Spectra(Listener listener)
    {
        Listener = listener;
        Moments = new Spectrogram(listener.Clean, length: 512, size: 512, lead: 256, bins: 224);
        Brief = new Contrast(listener, BriefLength, size: 2048);
        Sharp = new Contrast(listener, BriefLength, size: 4096, taper: 0.5);
        BeforeStrum = [Sharp.FurtherBack(10), Sharp.FurtherBack(22)];
        Long = new Contrast(listener, length: 2048, size: 4096);
        Steady = new Spectrogram(listener.Clean, SteadyFrames * Listener.Hop, size: 8192, lead: 0, bins: 2048);
        Course = new Spectrogram(listener.Clean, BriefLength, size: 2048, lead: BriefLength / 2, bins: 528);
    }

    public Listener Listener { get; }

    public Spectrogram Moments { get; }

    public Contrast Brief { get; }

    public Contrast Sharp { get; }

    /// <summary>Contrasts with the sound before a quick strum that ends at the frame, and before a slow one.</summary>
    public Contrast[] BeforeStrum { get; }

    public Contrast Long { get; }

    /// <summary>What rings on from a frame, for long enough to tell near tones apart.</summary>
    public Spectrogram Steady { get; }

    /// <summary>What sounds around a frame.</summary>
    public Spectrogram Course { get; }

    /// <summary>The factor by which the instrument is out of tune.</summary>
    public float Tuning { get; set; } = 1;

    /// <summary>A quick look needs 53 ms of sound after the frame, a careful one 124 ms.</summary>
    public bool Cover(long frame, bool careful) =>
        (careful ? Long.Heard.End(frame + LaterFrames) : Brief.Heard.End(frame)) <= Listener.Count;
}
