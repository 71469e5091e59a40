using SoundFlow.Codecs.FFMpeg;
using SoundFlow.Interfaces;

namespace Vesk.Hearing;

/// <summary>Encodes an MP3 at 48 kHz piece by piece, so that finishing it takes no time.</summary>
sealed class Mp3Writer
{
    // The encoder turns everything down by this factor.
    const float EncoderGain = 0.95f;
    const int FramesPerCall = 4 * 1152;

    readonly MemoryStream stream = new();
    readonly ISoundEncoder encoder;
    readonly int channels;
    readonly float[] pending;
    int filled;
    long samples;

    public Mp3Writer(int channels)
    {
        this.channels = channels;
        pending = new float[FramesPerCall * channels];
        encoder = new FFmpegCodecFactory().CreateEncoder(stream, "mp3", SoundFile.Format(channels, Mp3InfoFrame.SampleRate))!;

        // The finalizer of an unfinished encoder writes through a callback that is collected by then, which ends the process.
        GC.SuppressFinalize(encoder);
    }

    /// <summary>Takes the next sample; the channels take turns.</summary>
    public void Add(float sample)
    {
        pending[filled++] = sample / EncoderGain;
        samples++;
        if (filled == pending.Length)
            Encode();
    }

    public byte[] Finish()
    {
        while (samples == 0 || samples % channels != 0)
            Add(0);
        if (filled > 0)
            Encode();
        encoder.Dispose();
        return Mp3InfoFrame.Insert(stream.ToArray(), channels, (int)(samples / channels));
    }

    void Encode()
    {
        encoder.Encode(pending.AsSpan(0, filled));
        filled = 0;
    }
}
