namespace Vesk.Hearing;

/// <summary>A note that sounds from when it is struck until it has died away or is damped.</summary>
sealed class RingingNote(int midi, int[] chord)
{
    const int FirstPartials = 4;
    const float Faded = 0.002f;
    const double LongestSeconds = 3;

    float loudest;

    public Target Target { get; } = new(midi, chord);

    /// <summary>The frame of the last stroke; null once the note has ended.</summary>
    public long? StruckAt { get; private set; }

    public bool Sounds => StruckAt is not null;

    public void Strike(long frame)
    {
        StruckAt = frame;
        loudest = 0;
    }

    public void Stop() => StruckAt = null;

    public void Listen(Spectra spectra, long frame)
    {
        if (StruckAt is null)
            return;
        var level = 0f;
        foreach (var hertz in Target.Places.AsSpan(0, FirstPartials))
            level += Contrast.Read(spectra.Long.Heard[frame].Power, hertz * spectra.Long.Heard.BinsPerHertz);
        loudest = Math.Max(loudest, level);
        if (level <= Faded * loudest || (frame - StruckAt) * Listener.FrameSeconds > LongestSeconds)
            Stop();
    }
}
