using System.Globalization;

namespace Vesk.Songs;

/// <summary>Writes MP4 files with frequent key frames and the index in front, so that players seek quickly.</summary>
public static class VideoEncoder
{
    const int SecondsBetweenKeys = 4;
    const int CutsPerSecond = 10;

    // Two packets of sound: the last one is copied whole, and its window reaches into the next.
    const double SoundBeyondCut = 0.05;

    static readonly string[] IndexInFront = ["-movflags", "+faststart"];

    /// <summary>The next moment at which a part can begin: a frame whose time is a short number in any unit.</summary>
    public static double CutAfter(double time) => Math.Ceiling(Math.Round(time * CutsPerSecond, 6)) / CutsPerSecond;

    public static void Encode(Film film, Easel easel, string soundFile, string file, Action<double>? onProgress) =>
        Ffmpeg.Write(file,
            [
                .. $"-f rawvideo -pix_fmt yuv420p -s {Film.Width}x{Film.Height} -r {film.FrameRate} -i pipe:0".Split(' '),
                "-i", soundFile,
                .. $"-g {SecondsBetweenKeys * film.FrameRate} -sc_threshold 0".Split(' '),
                .. "-c:v libx264 -preset veryfast -crf 20 -bf 0 -threads 1".Split(' '),

                // Most of a picture stands still, so a short search finds what there is to find.
                .. "-x264-params subme=0:me=dia:weightp=0:rc-lookahead=5:8x8dct=0".Split(' '),
                "-force_key_frames", string.Join(',', film.Guides.Select(guide => Seconds(guide.From)).Prepend("0")),
                .. "-filter_threads 1 -colorspace smpte170m".Split(' '),
                .. "-c:a aac -aac_coder fast -b:a 128k".Split(' '),
                .. IndexInFront,
            ],
            input =>
            {
                var planes = new YuvFrame(Film.Width, Film.Height);
                var frames = film.Seconds * film.FrameRate;
                for (var frame = 0; frame < frames; frame++)
                {
                    onProgress?.Invoke(frame / frames);
                    film.Draw(easel, (double)frame / film.FrameRate);
                    input.Write(planes.Convert(easel.Frame.GetPixelSpan()));
                }
            });

    /// <summary>A marked sentence begins with a key frame, so it can be cut out without encoding it again.</summary>
    public static void Cut(string video, Guide guide, string file) => Ffmpeg.Write(file,
        [
            "-ss", Seconds(guide.From), "-i", video,
            "-t", Seconds(guide.To - guide.From - SoundBeyondCut), "-c", "copy", .. IndexInFront,
        ],
        _ => { });

    static string Seconds(double time) => time.ToString("0.###", CultureInfo.InvariantCulture);
}
