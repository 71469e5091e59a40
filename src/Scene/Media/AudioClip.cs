namespace Vesk.Scene;

/// <summary>A sound in memory.</summary>
public sealed class AudioClip
{
    // Seconds up to which a sound is held when it doesn't play. A screen's music would take some 20 MB.
    const float LongestHeld = 10;

    readonly Func<AudioSamples> decode;
    readonly WeakReference<AudioSamples?> latest = new(null);

    public AudioClip(string name, float[] samples, int channels, int sampleRate)
    {
        var given = new AudioSamples(samples, channels, sampleRate);
        Name = name;
        decode = () => given;
        latest.SetTarget(given);
    }

    AudioClip(string name, Func<AudioSamples> decode)
    {
        Name = name;
        this.decode = decode;
    }

    public string Name { get; }

    /// <summary>Reading this on another thread first keeps the decoding of a long sound out of the frame.</summary>
    public AudioSamples Samples
    {
        get
        {
            lock (latest)
            {
                if (!latest.TryGetTarget(out var samples))
                    latest.SetTarget(samples = decode());
                if (samples.Frames <= LongestHeld * samples.SampleRate)
                    Stage.Current.Shared<RecentSounds>().Hold(samples);
                return samples;
            }
        }
    }

    public bool IsDecoded => latest.TryGetTarget(out _);

    /// <summary>In seconds; 0 for a sound that cannot be read.</summary>
    public float Length => (float)Samples.Frames / Samples.SampleRate;

    /// <summary>A sound file that is decoded when needed. One that cannot be read is reported and stays silent.</summary>
    public static AudioClip FromEncoded(string name, ArraySegment<byte> encoded) => new(name, () =>
    {
        try
        {
            return Stage.Current.Shared<RecentSounds>().Decode(encoded.ToArray(), Stage.Current.Get<IAudioDecoder>());
        }
        catch (InvalidDataException failure)
        {
            Stage.Current.Warn($"The sound {name} cannot be read: {failure.Message}");
            return new AudioSamples([], 1, AudioMixer.SampleRate);
        }
    });

    public override string ToString() => Name;
}
