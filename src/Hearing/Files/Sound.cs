/*
 * Holds decoded audio and converts its channel layout and sample rate. The conversions leave this
 * sound unchanged and return a new one, or this very instance when nothing has to change, so the
 * sample array may be shared. Those that work on single channels split them with Channel and
 * interleave them again with FromChannels.
 */
namespace Vesk.Hearing;

/// <summary>A whole sound in memory, its channels interleaved.</summary>
public sealed record Sound(float[] Samples, int Channels, int SampleRate)
{
    /// <summary>The rate at which the engine talks to its devices.</summary>
    public const int DeviceRate = 48000;

    /// <summary>
    /// An incomplete last frame is not counted.
    /// </summary>
    public int Frames => Samples.Length / Channels;

    public double Duration => (double)Frames / SampleRate;

    /// <summary>
    /// The first channel sets the length: longer ones are cut, a shorter one throws. In stereo,
    /// frame 3 of channel 1 lands at 3 * 2 + 1 = 7.
    /// </summary>
    public static Sound FromChannels(int sampleRate, params float[][] channels)
    {
        var samples = new float[channels[0].Length * channels.Length];
        for (var channel = 0; channel < channels.Length; channel++)
        {
            for (var frame = 0; frame < channels[0].Length; frame++)
                samples[frame * channels.Length + channel] = channels[channel][frame];
        }
        return new Sound(samples, channels.Length, sampleRate);
    }

    public float[] Channel(int channel)
    {
        var samples = new float[Frames];
        for (var frame = 0; frame < samples.Length; frame++)
            samples[frame] = Samples[frame * Channels + channel];
        return samples;
    }

    public Sound ToMono()
    {
        if (Channels == 1)
            return this;
        var mono = new float[Frames];
        for (var frame = 0; frame < mono.Length; frame++)
        {
            // Dividing by the channel count gives the average, so the mix is never louder than the
            // loudest channel.
            for (var channel = 0; channel < Channels; channel++)
                mono[frame] += Samples[frame * Channels + channel] / Channels;
        }
        return new Sound(mono, 1, SampleRate);
    }

    /// <summary>Mono at the devices' rate. A second channel that is wired the wrong way round cancels nothing.</summary>
    public Sound ToMicrophone()
    {
        if (Channels != 2)
            return ToMono().Resample(DeviceRate);
        var (left, right) = (Channel(0), Channel(1));
        // True when the normalized correlation is below -0.5. The right channel is then subtracted
        // instead of added. A silent channel gives 0 on both sides, which counts as not opposed.
        var isOpposed = Dsp.Dot(left, right) < -0.5f * MathF.Sqrt(Dsp.Dot(left, left) * Dsp.Dot(right, right));
        var mono = new float[Frames];
        Dsp.Add(left, mono, 0.5f);
        Dsp.Add(right, mono, isOpposed ? -0.5f : 0.5f);
        return new Sound(mono, 1, SampleRate).Resample(DeviceRate);
    }

    public Sound ToStereo()
    {
        if (Channels == 2)
            return this;
        // More than two channels are mixed down first, so both sides carry the same signal.
        var mono = ToMono().Samples;
        return FromChannels(SampleRate, mono, mono);
    }

    /// <summary>The same sound at another rate, without delay.</summary>
    public Sound Resample(int sampleRate)
    {
        if (sampleRate == SampleRate)
            return this;
        // The ratio is source frames per target frame: 44,100 to 48,000 gives 0.91875.
        var resampler = new Resampler((double)SampleRate / sampleRate);
        return FromChannels(sampleRate, [.. Enumerable.Range(0, Channels).Select(channel => resampler.Apply(Channel(channel)))]);
    }
}
