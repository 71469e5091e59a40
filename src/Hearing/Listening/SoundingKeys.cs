namespace Vesk.Hearing;

/// <summary>Which keys of a keyboard are sounding.</summary>
sealed class SoundingKeys
{
    public const int LowestKey = 36;

    const int KeyCount = 61;
    const float LeastOdds = 2;
    const float LeastNovelty = 0.03f;
    const int FramesBetweenChecks = 4;

    readonly RingingNote[] keys =
        [.. Enumerable.Range(LowestKey, KeyCount).Select(midi => new RingingNote(midi, [midi]))];
    long frame = -1;

    /// <summary>Bit i stands for the key that lies i above the lowest.</summary>
    public long Sounding { get; private set; }

    public void Listen(Ear ear)
    {
        if (frame < 0)
            frame = ear.Listener.Count / Listener.Hop;
        for (; ear.Spectra.Cover(frame, careful: true); frame += 2)
        {
            foreach (var key in ear.Spectra.Brief.Novelty(frame) > LeastNovelty ? keys : [])
            {
                if (ear.Struck(frame, key.Target, careful: true) > LeastOdds)
                    key.Strike(frame);
            }
            if (frame / 2 % FramesBetweenChecks == 0)
                Check(ear.Spectra);
        }
    }

    void Check(Spectra spectra)
    {
        Sounding = 0;
        for (var i = 0; i < keys.Length; i++)
        {
            keys[i].Listen(spectra, frame);
            Sounding |= keys[i].Sounds ? 1L << i : 0;
        }
    }
}
