using System.Runtime.InteropServices;

namespace Vesk.Hearing;

/// <summary>
/// Encodes stereo as an MP3 at 48 kHz piece by piece, so that finishing it takes no time. It spends bits instead of time.
/// </summary>
sealed partial class Mp3Writer : SafeHandle
{
    const string Library = "libmp3lame.so.0";
    const int Kilobits = 192;
    const int FastQuality = 7;
    const int PlainStereo = 0;
    const int FramesPerCall = 4 * 1152;

    /// <summary>At this rate the library turns everything down by this factor.</summary>
    const float Gain = 0.97f;

    readonly MemoryStream stream = new();
    readonly float[] pending = new float[2 * FramesPerCall];

    // The library asks for 7,200 bytes, and 1.25 more for each frame of a call.
    readonly byte[] encoded = new byte[7200 + 2 * FramesPerCall];
    int filled;

    /// <exception cref="IOException">The library, which comes with ffmpeg, is missing.</exception>
    public Mp3Writer() : base(0, ownsHandle: true)
    {
        try
        {
            handle = lame_init();
        }
        catch (DllNotFoundException error)
        {
            throw new IOException("MP3 files need the package libmp3lame0.", error);
        }
        lame_set_in_samplerate(this, Sound.DeviceRate);
        lame_set_out_samplerate(this, Sound.DeviceRate);
        lame_set_brate(this, Kilobits);
        lame_set_quality(this, FastQuality);
        lame_set_mode(this, PlainStereo);
        lame_set_scale(this, 1 / Gain);
        Check(lame_init_params(this));
    }

    public override bool IsInvalid => handle == 0;

    /// <summary>Takes the next samples, left and right in turn.</summary>
    public void Add(ReadOnlySpan<float> samples)
    {
        while (!samples.IsEmpty)
        {
            var count = Math.Min(samples.Length, pending.Length - filled);
            samples[..count].CopyTo(pending.AsSpan(filled));
            samples = samples[count..];
            filled += count;
            if (filled == pending.Length)
                Encode();
        }
    }

    public byte[] Finish()
    {
        Encode();
        Write(lame_encode_flush(this, encoded, encoded.Length));

        // The first frame is silent and tells decoders the delay and the length, which are known only now.
        stream.Position = 0;
        Write((int)lame_get_lametag_frame(this, encoded, (nuint)encoded.Length));
        Dispose();
        return stream.ToArray();
    }

    protected override bool ReleaseHandle() => lame_close(handle) == 0;

    void Encode()
    {
        Write(lame_encode_buffer_interleaved_ieee_float(this, pending, filled / 2, encoded, encoded.Length));
        filled = 0;
    }

    void Write(int count) => stream.Write(encoded, 0, Check(count));

    static int Check(int result) =>
        result >= 0 ? result : throw new IOException($"The MP3 encoder failed with code {result}.");

    [LibraryImport(Library)]
    private static partial nint lame_init();

    [LibraryImport(Library)]
    private static partial int lame_set_in_samplerate(SafeHandle lame, int hertz);

    [LibraryImport(Library)]
    private static partial int lame_set_out_samplerate(SafeHandle lame, int hertz);

    [LibraryImport(Library)]
    private static partial int lame_set_brate(SafeHandle lame, int kilobits);

    [LibraryImport(Library)]
    private static partial int lame_set_quality(SafeHandle lame, int quality);

    [LibraryImport(Library)]
    private static partial int lame_set_mode(SafeHandle lame, int mode);

    [LibraryImport(Library)]
    private static partial int lame_set_scale(SafeHandle lame, float gain);

    [LibraryImport(Library)]
    private static partial int lame_init_params(SafeHandle lame);

    [LibraryImport(Library)]
    private static partial int lame_encode_buffer_interleaved_ieee_float(
        SafeHandle lame, ReadOnlySpan<float> samples, int frames, Span<byte> mp3, int size);

    [LibraryImport(Library)]
    private static partial int lame_encode_flush(SafeHandle lame, Span<byte> mp3, int size);

    [LibraryImport(Library)]
    private static partial nuint lame_get_lametag_frame(SafeHandle lame, Span<byte> mp3, nuint size);

    [LibraryImport(Library)]
    private static partial int lame_close(nint lame);
}
