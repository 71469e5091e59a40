using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Vesk.Scene;

/// <summary>Streams the sound of a video into the mixer from one time on, and keeps it in step with the picture.</summary>
sealed class VideoSound : IMixerInput, IDisposable
{
    const int SamplesPerSecond = 2 * AudioMixer.SampleRate;
    const int BlockLength = SamplesPerSecond / 50;
    const int BlocksAhead = 50;

    // Beyond this many seconds between sound and picture, sound is skipped or held.
    const double Slack = 0.12;

    readonly BlockingCollection<float[]> blocks = new(BlocksAhead);
    readonly CancellationTokenSource ending = new();
    readonly double start;
    float[] block = [];
    int used;
    long played;

    public VideoSound(string url, double start)
    {
        this.start = PictureTime = start;
        new Thread(() => Decode(url)) { IsBackground = true, Name = "Video sound" }.Start();
    }

    public double PictureTime { get; set; }

    public float Gain { get; set; }

    public bool IsHeld { get; set; }

    double Lag => PictureTime - start - (double)played / SamplesPerSecond;

    public bool MixInto(Span<float> stereo)
    {
        if (!IsHeld && Lag > -Slack)
        {
            if (Lag > Slack)
                CatchUp();
            for (var i = 0; i < stereo.Length && TryTake(out var sample); i++)
                stereo[i] += sample * Gain;
        }
        return !ending.IsCancellationRequested;
    }

    public void Dispose() => ending.Cancel();

    void CatchUp()
    {
        while (Lag > 0 && TryTake(out _))
            TryTake(out _);
    }

    bool TryTake(out float sample)
    {
        sample = 0;
        if (used == block.Length)
        {
            if (!blocks.TryTake(out var next))
                return false;
            (block, used) = (next, 0);
        }
        sample = block[used++];
        played++;
        return true;
    }

    void Decode(string url)
    {
        try
        {
            using var decoder = Ffmpeg.Decode(url, start, "-vn", "-ac", "2", "-ar", $"{AudioMixer.SampleRate}", "-f", "f32le");
            using var killing = ending.Token.Register(decoder.Dispose);
            while (true)
            {
                var next = new float[BlockLength];
                var bytes = MemoryMarshal.AsBytes(next.AsSpan());
                if (decoder.Output.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false) == 0)
                    return;
                blocks.Add(next, ending.Token);
            }
        }
        catch (Exception failure) when (failure is IOException or OperationCanceledException or ObjectDisposedException)
        {
            // Either the sound is no longer wanted, or the pictures meet the same fault and report it.
        }
    }
}
