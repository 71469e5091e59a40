/*
 * Gets a video's facts by running ffprobe and parsing its JSON answer, then maps times to frame
 * numbers from them; Read blocks until the program ends, so VideoPlayer calls it in the
 * background.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Vesk.Scene;

/// <summary>What is known of a video before it is decoded.</summary>
sealed record VideoInfo(string Url, int Width, int Height, double FrameRate, double Duration, bool HasSound)
{
    const double UsualFrameRate = 30;
    const double HighestFrameRate = 60;

    /// <summary>
    /// At least 1, so the last frame's number, which limits FrameAt, is never below 0.
    /// </summary>
    public int FrameCount => Math.Max(1, (int)Math.Round(Duration * FrameRate));

    // The small step keeps a time that was computed from a frame's number in that frame.
    public int FrameAt(double time) => Math.Min((int)(time * FrameRate + 1e-3), FrameCount - 1);

    public static VideoInfo Read(string url)
    {
        const string Entries = "stream=codec_type,width,height,avg_frame_rate:format=duration";
        using var probe = Ffmpeg.Probe(url, "-of", "json", "-show_entries", Entries);
        // Reading to the end comes before the wait for the exit: a program stuck on a full pipe
        // would never end.
        var answer = new StreamReader(probe.Output).ReadToEnd();
        probe.CheckExit();

        var facts = JsonNode.Parse(answer)!;
        var streams = facts["streams"]!.AsArray().ToLookup(stream => (string?)stream!["codec_type"]);
        var duration = Number((string?)facts["format"]?["duration"]);
        if (streams["video"].FirstOrDefault() is not { } video || (int?)video["width"] is not > 0 || duration <= 0)
            throw new IOException($"{url} holds no video.");

        var fraction = ((string?)video["avg_frame_rate"])?.Split('/');
        // "30000/1001" gives about 29.97; "0/0" gives NaN, which fails the test below and so
        // becomes 30.
        var rate = fraction is [var frames, var seconds] ? Number(frames) / Number(seconds) : 0;
        rate = rate > 0 ? Math.Min(rate, HighestFrameRate) : UsualFrameRate;
        return new VideoInfo(url, (int)video["width"]!, (int)video["height"]!, rate, duration, streams.Contains("audio"));
    }

    /// <summary>
    /// Missing or unreadable text counts as 0, so Read refuses a video without a duration.
    /// </summary>
    static double Number(string? text) => double.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : 0;
}
