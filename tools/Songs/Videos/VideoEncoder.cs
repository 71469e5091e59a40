using System.ComponentModel;
using System.Diagnostics;

namespace Vesk.Songs;

/// <summary>
/// Has ffmpeg write MP4 files with a key frame each second and the index in front, so that players seek quickly.
/// </summary>
public static class VideoEncoder
{
    public static void Encode(Film film, Easel easel, string soundFile, string file) => Run(
        [
            .. $"-f rawvideo -pix_fmt bgra -s {Film.Width}x{Film.Height} -r {Film.FrameRate} -i pipe:0".Split(' '), "-i",
                soundFile,
            .. $"-c:v libx264 -preset superfast -crf 23 -bf 0 -threads 1 -g {Film.FrameRate} -sc_threshold 0".Split(' '),
            .. "-filter_threads 1 -pix_fmt yuv420p -colorspace smpte170m -c:a aac -aac_coder fast -b:a 128k".Split(' '),
        ],
        file,
        input =>
        {
            for (var frame = 0; frame < film.Seconds * Film.FrameRate; frame++)
            {
                film.Draw(easel, (double)frame / Film.FrameRate);
                input.Write(easel.Frame.GetPixelSpan());
            }
        });

    /// <summary>Whole seconds can be cut out without encoding them again.</summary>
    public static void Cut(string video, int from, int seconds, string file) =>
        Run(["-ss", $"{from}", "-i", video, "-t", $"{seconds}", "-c", "copy"], file, _ => { });

    static void Run(string[] arguments, string file, Action<Stream> feed)
    {
        using var ffmpeg = Start(["-loglevel", "error", "-y", .. arguments, "-movflags", "+faststart", file]);
        var complaints = ffmpeg.StandardError.ReadToEndAsync();
        try
        {
            using var input = ffmpeg.StandardInput.BaseStream;
            feed(input);
        }
        catch (IOException) when (ffmpeg.WaitForExit(TimeSpan.FromSeconds(10)) && ffmpeg.ExitCode != 0)
        {
            // The pipe broke because ffmpeg gave up; its own words say why.
        }
        ffmpeg.WaitForExit();
        if (ffmpeg.ExitCode != 0)
            throw new ContentException($"ffmpeg could not write {Path.GetFileName(file)}: {complaints.Result.Trim()}");
    }

    static Process Start(string[] arguments)
    {
        try
        {
            return Process.Start(new ProcessStartInfo("ffmpeg", arguments) { RedirectStandardInput = true,
                RedirectStandardError = true })!;
        }
        catch (Win32Exception)
        {
            throw new ContentException("videos need the program ffmpeg: install the package ffmpeg");
        }
    }
}
