namespace Vesk.Scene;

/// <summary>Interleaved samples from -1 to 1.</summary>
public sealed record AudioSamples(float[] Samples, int Channels, int SampleRate)
{
    public int Frames => Samples.Length / Channels;
}

/// <summary>Turns the bytes of a sound file into samples; the host provides it.</summary>
public interface IAudioDecoder
{
    /// <exception cref="InvalidDataException">The bytes are no sound.</exception>
    AudioSamples Decode(byte[] encoded);
}
