namespace Vesk.Hearing;

/// <summary>Which keys of a keyboard are sounding.</summary>
sealed class SoundingKeys
{
    public const int LowestKey = 36;

    const int KeyCount = 61;
    const float LeastOdds = 2;
    const float LeastNovelty = 0.03f;
    const int FramesBetweenChecks = 4;

    // Frames within which a key that seems to be struck again is the same stroke, heard more clearly. Later it may be another
    // key's, with which it shares partials, unless the log-odds are clear.
    const int FramesOfOne = 20;
    const float LeastOddsAgain = 5;

    readonly RingingNote[] keys =
        [.. Enumerable.Range(LowestKey, KeyCount).Select(midi => new RingingNote(midi, [midi]))];
    long frame = -1;
    long struckAgain;

    /// <summary>
    /// Bit i stands for the key that lies i above the lowest. One that is struck again while it still sounds is left out of one
    /// check, so that it begins anew.
    /// </summary>
    public long Sounding { get; private set; }

    public void Listen(Ear ear)
    {
        if (frame < 0)
            frame = ear.Listener.Count / Listener.Hop;
        for (; ear.Spectra.Cover(frame, careful: true); frame += 2)
        {
            var isNew = ear.Spectra.Brief.Novelty(frame) > LeastNovelty;
            for (var i = 0; i < keys.Length && isNew; i++)
            {
                var isAgain = frame - keys[i].StruckAt > FramesOfOne;
                if (ear.Struck(frame, keys[i].Target, careful: true) <= (isAgain ? LeastOddsAgain : LeastOdds))
                    continue;
                struckAgain |= isAgain ? 1L << i : 0;
                keys[i].Strike(frame);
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
        Sounding &= ~struckAgain;
        struckAgain = 0;
    }
}
