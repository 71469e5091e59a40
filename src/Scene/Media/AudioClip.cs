namespace Vesk.Scene;

/// <summary>A sound in memory.</summary>
public sealed class AudioClip
{
    readonly Lazy<AudioSamples> samples;

    public AudioClip(string name, float[] samples, int channels, int sampleRate)
        : this(name, new Lazy<AudioSamples>(new AudioSamples(samples, channels, sampleRate)))
    {
    }

    AudioClip(string name, Lazy<AudioSamples> samples) => (Name, this.samples) = (name, samples);

    public string Name { get; }

    /// <summary>Reading this on another thread first keeps the decoding of a long sound out of the frame.</summary>
    public AudioSamples Samples => samples.Value;

    public bool IsDecoded => samples.IsValueCreated;

    /// <summary>In seconds; 0 for a sound that cannot be read.</summary>
    public float Length => (float)Samples.Frames / Samples.SampleRate;

    /// <summary>A sound file that is decoded when first needed. One that cannot be read is reported and stays silent.</summary>
    public static AudioClip FromEncoded(string name, ArraySegment<byte> encoded) => new(name, new Lazy<AudioSamples>(() =>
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
    }));

    public override string ToString() => Name;
}
