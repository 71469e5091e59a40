using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>The pictures of a video from one frame on, read in order on a worker thread.</summary>
sealed class VideoFrames(VideoInfo video, int first) : IDisposable
{
    readonly SKImageInfo format = new(video.Width, video.Height, SKColorType.Bgra8888, SKAlphaType.Opaque);
    readonly Lock gate = new();

    // Whoever still shows a picture keeps its memory.
    readonly ConcurrentBag<byte[]> unused = [];
    Ffmpeg? decoder;
    byte[]? pixels;
    bool disposed;

    public int Width => video.Width;

    /// <summary>The number of the frame that comes next.</summary>
    public int Next { get; private set; } = first;

    public bool HasEnded { get; private set; }

    /// <summary>Reads on up to a frame and gives its picture; at the end the last picture read, if any.</summary>
    public SKImage? ReadUpTo(int frame)
    {
        if (Start() is not { } running)
            return null;
        pixels ??= unused.TryTake(out var buffer) ? buffer : GC.AllocateUninitializedArray<byte>(format.BytesSize, pinned: true);
        var before = Next;
        while (Next <= frame && !HasEnded)
        {
            if (running.Output.ReadAtLeast(pixels, pixels.Length, throwOnEndOfStream: false) == pixels.Length)
                Next++;
            else
                End(running);
        }
        return Next > before ? TakePicture(pixels) : null;
    }

    public void Dispose()
    {
        lock (gate)
        {
            disposed = true;
            decoder?.Dispose();
        }
    }

    SKImage TakePicture(byte[] read)
    {
        pixels = null;
        using var map = new SKPixmap(format, Marshal.UnsafeAddrOfPinnedArrayElement(read, 0));
        return SKImage.FromPixels(map, (_, _) => unused.Add(read));
    }

    Ffmpeg? Start()
    {
        // Starting a quarter frame early and rounding down hits the wanted frame in every container.
        var from = Math.Max(0, (Next - 0.25) / video.FrameRate);
        lock (gate)
        {
            return disposed ? null : decoder ??= Ffmpeg.Decode(video.Url, from, "-an",
                "-f", "rawvideo", "-pix_fmt", "bgra", "-vf",
                FormattableString.Invariant($"fps={video.FrameRate}:round=down,scale={video.Width}:{video.Height}"));
        }
    }

    void End(Ffmpeg running)
    {
        HasEnded = true;
        running.CheckExit();

        // A download that breaks off leaves ffmpeg content with what it got.
        if (running.LastComplaint is { } complaint && Next < video.FrameCount - video.FrameRate)
            throw new IOException(complaint);
    }
}
