using System.Threading.Channels;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>Makes an MP4 file of pictures. They are painted and encoded on another thread, so adding one never waits.</summary>
public sealed class VideoWriter
{
    public const int FrameRate = 30;

    readonly Channel<(SKPicture Picture, int Frames)> queue = Channel.CreateUnbounded<(SKPicture, int)>();
    readonly SKImageInfo format;
    readonly string silentPath;
    readonly Ffmpeg encoder;
    readonly Task encoding;
    int encodedFrames;

    /// <param name="folder">Where the unfinished file lies.</param>
    /// <exception cref="IOException">There is no encoder.</exception>
    public VideoWriter(string folder, int width, int height)
    {
        // The codec halves the colours' resolution, and so needs even sides.
        format = new SKImageInfo(width & ~1, height & ~1, SKColorType.Bgra8888, SKAlphaType.Premul);
        silentPath = Path.Combine(folder, $"{Guid.NewGuid():N}.part");
        encoder = Ffmpeg.Encode(
            "-f", "rawvideo", "-pix_fmt", "bgra", "-s", $"{format.Width}x{format.Height}", "-r", $"{FrameRate}", "-i", "pipe:0",
            "-c:v", "libx264", "-preset", "veryfast", "-threads", "2", "-g", $"{FrameRate}", "-pix_fmt", "yuv420p",
            "-colorspace", "smpte170m", "-f", "mp4", "file:" + silentPath);
        encoding = Task.Run(Encode);
    }

    public int FrameCount { get; private set; }

    /// <summary>How much of what was added is in the file.</summary>
    public float Progress => FrameCount > 0 ? (float)Volatile.Read(ref encodedFrames) / FrameCount : 0;

    /// <summary>Takes the picture over and shows it for so many frames.</summary>
    public void Add(SKPicture picture, int frames)
    {
        FrameCount += frames;
        if (!queue.Writer.TryWrite((picture, frames)))
            picture.Dispose();
    }

    /// <summary>Joins the pictures with a sound file that begins when they do.</summary>
    /// <exception cref="IOException">The file cannot be made.</exception>
    public async Task<string> Finish(string soundPath, string path)
    {
        queue.Writer.TryComplete();
        var joinedPath = silentPath + "-joined";
        try
        {
            await encoding;
            using var joiner = Ffmpeg.Encode("-i", "file:" + silentPath, "-i", "file:" + soundPath, "-c:v", "copy", "-c:a", "aac",
                "-b:a", "192k", "-movflags", "+faststart", "-f", "mp4", "file:" + joinedPath);
            joiner.CheckExit();
            File.Move(joinedPath, path, overwrite: true);
            return path;
        }
        finally
        {
            File.Delete(silentPath);
            File.Delete(joinedPath);
        }
    }

    /// <summary>Ends when the unfinished file is gone.</summary>
    public Task Discard()
    {
        queue.Writer.TryComplete();
        encoder.Dispose();
        return encoding.ContinueWith(_ => File.Delete(silentPath), TaskScheduler.Default);
    }

    async Task Encode()
    {
        using var bitmap = new SKBitmap(format);
        using var canvas = new SKCanvas(bitmap);
        try
        {
            await foreach (var (picture, frames) in queue.Reader.ReadAllAsync())
            {
                Paint(canvas, picture);
                for (var frame = 0; frame < frames; frame++)
                    encoder.Feed.Write(bitmap.GetPixelSpan());
                Interlocked.Add(ref encodedFrames, frames);
            }
            encoder.Feed.Close();
            encoder.CheckExit();
        }
        finally
        {
            queue.Writer.TryComplete();
            while (queue.Reader.TryRead(out var left))
                left.Picture.Dispose();
            encoder.Dispose();
        }
    }

    /// <summary>A window that changed its shape meanwhile gets black bars.</summary>
    void Paint(SKCanvas canvas, SKPicture picture)
    {
        using (picture)
        {
            var place = SKRect.Create(format.Size).AspectFit(picture.CullRect.Size);
            var scale = place.Width / picture.CullRect.Width;
            canvas.Clear(SKColors.Black);
            canvas.Save();
            canvas.ClipRect(place);
            canvas.DrawPicture(picture, SKMatrix.CreateScaleTranslation(scale, scale, place.Left, place.Top));
            canvas.Restore();
        }
    }
}
