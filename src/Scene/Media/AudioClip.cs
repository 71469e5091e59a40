namespace Vesk.Scene;

/// <summary>A sound in memory.</summary>
public sealed class AudioClip
{
    // A screen's music takes some 20 MB, so it is kept only while it plays.
    const float LongestKept = 10;

    readonly Func<AudioSamples> decode;
    readonly WeakReference<AudioSamples?> latest = new(null);
    AudioSamples? kept;

    public AudioClip(string name, float[] samples, int channels, int sampleRate)
    {
        var given = new AudioSamples(samples, channels, sampleRate);
        (Name, decode, kept) = (name, () => given, given);
    }

    AudioClip(string name, Func<AudioSamples> decode) => (Name, this.decode) = (name, decode);

    public string Name { get; }

    /// <summary>Reading this on another thread first keeps the decoding of a long sound out of the frame.</summary>
    public AudioSamples Samples
    {
        get
        {
            lock (latest)
            {
                if (Decoded is { } decoded)
                    return decoded;
                var samples = decode();
                latest.SetTarget(samples);
                if (samples.Frames <= LongestKept * samples.SampleRate)
                    kept = samples;
                return samples;
            }
        }
    }

    public bool IsDecoded => Decoded is not null;

    /// <summary>In seconds; 0 for a sound that cannot be read.</summary>
    public float Length => (float)Samples.Frames / Samples.SampleRate;

    AudioSamples? Decoded => kept ?? (latest.TryGetTarget(out var samples) ? samples : null);

    /// <summary>A sound file that is decoded when needed. One that cannot be read is reported and stays silent.</summary>
    public static AudioClip FromEncoded(string name, ArraySegment<byte> encoded) => new(name, () =>
    {
        try
        {
            return Stage.Current.Get<IAudioDecoder>().Decode(encoded.ToArray());
        }
        catch (InvalidDataException failure)
        {
            Stage.Current.Warn($"The sound {name} cannot be read: {failure.Message}");
            return new AudioSamples([], 1, AudioMixer.SampleRate);
        }
    });

    public override string ToString() => Name;
}
