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
    bool awaitsPicture;
    float gain;
    float left;
    float right;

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
        // What fades at a pause is ahead of the picture, which therefore goes on first.
        awaitsPicture = IsHeld || (awaitsPicture && Lag < 0);
        var isOver = ending.IsCancellationRequested;
        var sounds = !awaitsPicture && !isOver && Lag > -Slack;
        if (sounds && Lag > Slack)
            CatchUp();
        for (var i = 0; i < stereo.Length && (sounds || gain > 0); i += 2)
        {
            // Where it breaks off, its last samples fade.
            var goesOn = TryTake(ref left) && TryTake(ref right) && sounds;
            gain += Math.Clamp((goesOn ? Gain : 0) - gain, -Voice.GainStep, Voice.GainStep);
            stereo[i] += left * gain;
            stereo[i + 1] += right * gain;
        }
        return !isOver || gain > 0;
    }

    public void Dispose() => ending.Cancel();

    void CatchUp()
    {
        while (Lag > 0 && TryTake(ref left))
            TryTake(ref right);
    }

    bool TryTake(ref float sample)
    {
        if (used == block.Length)
        {
            if (!blocks.TryTake(out var next))
                return false;
            block = next;
            used = 0;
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
                var read = decoder.Output.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false);
                if (read < sizeof(float))
                    return;
                blocks.Add(next[..(read / sizeof(float))], ending.Token);
            }
        }
        catch (Exception failure) when (failure is IOException or OperationCanceledException or ObjectDisposedException)
        {
            // Either the sound is no longer wanted, or the pictures meet the same fault and report it.
        }
    }
}
