namespace Vesk.Scene;

/// <summary>Holds the sounds that were played last, so that they needn't be decoded again.</summary>
sealed class RecentSounds
{
    /// <summary>In samples, of four bytes each.</summary>
    const long Room = 16 << 20;

    readonly List<AudioSamples> sounds = [];
    long size;

    public void Hold(AudioSamples sound)
    {
        lock (sounds)
        {
            if (!sounds.Remove(sound))
                size += sound.Samples.Length;
            sounds.Add(sound);
            for (; size > Room; sounds.RemoveAt(0))
                size -= sounds[0].Samples.Length;
        }
    }
}
