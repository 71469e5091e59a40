using System.Security.Cryptography;

namespace Vesk.Scene;

/// <summary>Holds the sounds that were played last, so that they needn't be decoded again.</summary>
sealed class RecentSounds
{
    /// <summary>In samples, of four bytes each.</summary>
    const long Room = 16 << 20;

    readonly List<AudioSamples> sounds = [];
    readonly Dictionary<string, WeakReference<AudioSamples>> decoded = [];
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

    /// <summary>A screen that opens anew loads its sounds anew: they are known by their bytes.</summary>
    public AudioSamples Decode(byte[] encoded, IAudioDecoder decoder)
    {
        var content = Convert.ToHexString(SHA256.HashData(encoded));
        lock (decoded)
        {
            if (decoded.TryGetValue(content, out var known) && known.TryGetTarget(out var sound))
                return sound;
        }
        var samples = decoder.Decode(encoded);
        lock (decoded)
            decoded[content] = new(samples);
        return samples;
    }
}
