using SoundFlow.Codecs.FFMpeg;
using SoundFlow.Codecs.FFMpeg.Exceptions;
using SoundFlow.Enums;
using SoundFlow.Interfaces;
using SoundFlow.Structs;

namespace Vesk.Hearing;

/// <summary>Reads MP3, WAV, OGG and FLAC, told apart by their content, and writes MP3 and WAV.</summary>
public static class SoundFile
{
    const int FramesPerCall = 16384;

    // Any other rate comes from a broken header, and converting from it would take all memory and hours.
    const int LowestRate = 4000;
    const int HighestRate = 768_000;

    /// <exception cref="SoundFileException"/>
    public static Sound Read(string path)
    {
        try
        {
            return Read(File.ReadAllBytes(path));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
        {
            throw new SoundFileException($"{path}: {error.Message}", error);
        }
    }

    /// <exception cref="SoundFileException"/>
    public static Sound Read(byte[] bytes)
    {
        var sound = bytes.Length == 0 ? null : Decode(bytes);
        if (sound is not { Frames: > 0 })
            throw new SoundFileException("This is no sound file, or an empty one.");
        foreach (ref var sample in sound.Samples.AsSpan())
            sample = float.IsFinite(sample) ? sample : 0;
        return sound;
    }

    /// <summary>Writes WAV when the path ends in ".wav", else MP3.</summary>
    public static void Write(string path, Sound sound) =>
        File.WriteAllBytes(path, path.EndsWith(".wav", StringComparison.OrdinalIgnoreCase) ? ToWav(sound) : ToMp3(sound));

    /// <summary>A stereo MP3 at 48 kHz that decodes to exactly the sound's length, without delay.</summary>
    public static byte[] ToMp3(Sound sound)
    {
        var writer = new Mp3Writer();
        writer.Add(sound.Resample(Sound.DeviceRate).ToStereo().Samples);
        return writer.Finish();
    }

    /// <summary>A WAV with 16 bits a sample.</summary>
    public static byte[] ToWav(Sound sound)
    {
        var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        var size = sound.Samples.Length * sizeof(short);
        writer.Write("RIFF"u8);
        writer.Write(36 + size);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)sound.Channels);
        writer.Write(sound.SampleRate);
        writer.Write(sound.SampleRate * sound.Channels * sizeof(short));
        writer.Write((short)(sound.Channels * sizeof(short)));
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(size);
        foreach (var sample in sound.Samples)
            writer.Write((short)MathF.Round(Math.Clamp(sample, -1, 1) * short.MaxValue));
        return stream.ToArray();
    }

    static Sound? Decode(byte[] bytes)
    {
        try
        {
            // The decoder keeps the file's own rate and channels, whatever is asked of it.
            var wanted = Format(2, Sound.DeviceRate);
            var file = new MemoryStream(bytes);
            using var decoder = new FFmpegCodecFactory().TryCreateDecoder(file, out _, wanted);
            if (decoder is not { Channels: > 0, SampleRate: >= LowestRate and <= HighestRate })
                return null;
            var samples = new List<float>();
            var buffer = new float[FramesPerCall * decoder.Channels];
            for (int count; (count = DecodeNext(decoder, file, buffer)) > 0;)
                samples.AddRange(buffer.AsSpan(0, count));
            return new Sound([.. samples], decoder.Channels, decoder.SampleRate);
        }
        catch (Exception error) when (error is not (OutOfMemoryException or DllNotFoundException))
        {
            throw new SoundFileException($"The sound cannot be decoded: {error.Message}", error);
        }
    }

    static int DecodeNext(ISoundDecoder decoder, Stream file, float[] buffer)
    {
        try
        {
            return decoder.Decode(buffer);
        }
        catch (FFmpegException) when (file.Position == file.Length)
        {
            // The file was cut off inside a sample.
            return 0;
        }
    }

    static AudioFormat Format(int channels, int sampleRate) => new()
    {
        Format = SampleFormat.F32,
        Channels = channels,
        SampleRate = sampleRate,
        Layout = AudioFormat.GetLayoutFromChannels(channels),
    };
}
