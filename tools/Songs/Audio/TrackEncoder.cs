using System.Runtime.InteropServices;
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Writes long sounds as MP3 through ffmpeg, which takes a third of the time of the app's own encoder.</summary>
public static class TrackEncoder
{
    /// <summary>The encoder turns everything down by this factor.</summary>
    const string EncoderGain = "0.95";

    public static void Write(string file, Sound sound) => Ffmpeg.Write(file,
        [
            .. $"-f f32le -ar {sound.SampleRate} -ac {sound.Channels} -i pipe:0".Split(' '),
            .. $"-af volume=1/{EncoderGain} -filter_threads 1 -c:a libmp3lame -b:a 128k".Split(' '),
        ],
        input => input.Write(MemoryMarshal.AsBytes(sound.Samples.AsSpan())));
}
