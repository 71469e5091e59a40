namespace Vesk.Hearing;

/// <summary>A note that sounds from when it is struck until it has died away or is damped.</summary>
sealed class RingingNote(int midi, int[] chord)
{
    const int FirstPartials = 4;
    const float Faded = 0.002f;
    const double LongestSeconds = 3;

    long? struckAt;
    float loudest;

    public Target Target { get; } = new(midi, chord);

    public bool Sounds => struckAt is not null;

    public void Strike(long frame) => (struckAt, loudest) = (frame, 0);

    public void Stop() => struckAt = null;

    public void Listen(Spectra spectra, long frame)
    {
        if (struckAt is null)
            return;
        var level = 0f;
        foreach (var hertz in Target.Places.AsSpan(0, FirstPartials))
            level += Contrast.Read(spectra.Long.Heard[frame].Power, hertz * spectra.Long.Heard.BinsPerHertz);
        loudest = Math.Max(loudest, level);
        if (level <= Faded * loudest || (frame - struckAt) * Listener.FrameSeconds > LongestSeconds)
            Stop();
    }
}
