using SoundFlow.Codecs.FFMpeg;
using SoundFlow.Interfaces;

namespace Vesk.Hearing;

/// <summary>Encodes an MP3 at 48 kHz piece by piece, so that finishing it takes no time.</summary>
sealed class Mp3Writer
{
    public const int FramesPerCall = 4 * 1152;

    // The codec package's encoder turns everything down by this factor.
    const float PackagedGain = 0.95f;

    readonly MemoryStream stream = new();
    readonly ISoundEncoder encoder;
    readonly float gain;
    readonly int channels;
    readonly float[] pending;
    int filled;
    long samples;

    public Mp3Writer(int channels)
    {
        this.channels = channels;
        pending = new float[FramesPerCall * channels];
        var quick = channels == 2 ? LameEncoder.TryOpen(stream) : null;
        (encoder, gain) = quick is null ? (OpenPackaged(), PackagedGain) : (quick, LameEncoder.Gain);
    }

    /// <summary>Takes the next samples; the channels take turns.</summary>
    public void Add(ReadOnlySpan<float> more)
    {
        samples += more.Length;
        foreach (var sample in more)
        {
            pending[filled++] = sample / gain;
            if (filled == pending.Length)
                Encode();
        }
    }

    public byte[] Finish()
    {
        while (samples == 0 || samples % channels != 0)
            Add([0]);
        if (filled > 0)
            Encode();
        encoder.Dispose();
        return Mp3InfoFrame.Insert(stream.ToArray(), channels, (int)(samples / channels));
    }

    ISoundEncoder OpenPackaged()
    {
        var packaged = new FFmpegCodecFactory().CreateEncoder(stream, "mp3", SoundFile.Format(channels, Mp3InfoFrame.SampleRate));

        // The finalizer of an unfinished encoder writes through a callback that is collected by then, which ends the process.
        GC.SuppressFinalize(packaged!);
        return packaged!;
    }

    void Encode()
    {
        encoder.Encode(pending.AsSpan(0, filled));
        filled = 0;
    }
}
