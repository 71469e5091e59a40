/*
 * Streams interleaved stereo floats through the native LAME library into the caller's stream as
 * MP3. TryOpen creates and configures the native handle, Encode may then be called again and
 * again, and Dispose flushes what the library still holds, so the MP3 is complete only after
 * disposal. Both write through one shared buffer, so calls must not overlap. The stream itself is
 * left open.
 */
using System.Runtime.InteropServices;
using SoundFlow.Interfaces;

namespace Vesk.Hearing;

/// <summary>The system's MP3 encoder, set to spend bits instead of time: four times as fast as the codec package's.</summary>
sealed partial class LameEncoder : SafeHandle, ISoundEncoder
{
    /// <summary>The encoder turns everything down by this factor.</summary>
    public const float Gain = 0.97f;

    const string Library = "libmp3lame.so.0";
    const int Kilobits = 192;
    const int FastQuality = 7;
    const int PlainStereo = 0;

    // The library asks for 7,200 bytes, and 1.25 more for each frame of a call.
    readonly byte[] encoded = new byte[7200 + 2 * Mp3Writer.FramesPerCall];
    readonly Stream stream;

    LameEncoder(Stream stream) : base(0, ownsHandle: true)
    {
        this.stream = stream;
        handle = lame_init();
    }

    public override bool IsInvalid => handle == 0;

    public bool IsDisposed => IsClosed;

    /// <summary>An encoder of stereo; null on a system without the library, which comes with ffmpeg.</summary>
    public static LameEncoder? TryOpen(Stream stream)
    {
        // Probing first turns a missing library into null, where lame_init would throw
        // DllNotFoundException.
        if (!NativeLibrary.TryLoad(Library, out _))
            return null;
        var encoder = new LameEncoder(stream);
        lame_set_in_samplerate(encoder, Mp3InfoFrame.SampleRate);
        lame_set_out_samplerate(encoder, Mp3InfoFrame.SampleRate);
        lame_set_brate(encoder, Kilobits);
        lame_set_quality(encoder, FastQuality);
        lame_set_mode(encoder, PlainStereo);
        // The output then begins with sound, and Mp3InfoFrame.Insert can put its own frame in
        // front.
        lame_set_bWriteVbrTag(encoder, 0);
        // The settings take effect here, so this follows the setters and precedes the first
        // Encode. Refused settings also give null.
        return lame_init_params(encoder) == 0 ? encoder : null;
    }

    public int Encode(Span<float> samples)
    {
        // The library counts frames, not floats: 9,216 floats are 4,608 frames. Longer input is
        // not split to suit the buffer. A result of 0 is normal while the library gathers a whole
        // frame.
        Write(lame_encode_buffer_interleaved_ieee_float(this, samples, samples.Length / 2, encoded, encoded.Length));
        return samples.Length;
    }

    protected override void Dispose(bool disposing)
    {
        // Flushing needs the open handle, so it precedes base.Dispose. The finalizer skips it, as
        // the stream may be gone by then.
        if (disposing && !IsClosed)
            Write(lame_encode_flush(this, encoded, encoded.Length));
        base.Dispose(disposing);
    }

    /// <summary>
    /// Takes the raw handle, because the SafeHandle is already closed here and could not be
    /// marshalled.
    /// </summary>
    protected override bool ReleaseHandle() => lame_close(handle) == 0;

    void Write(int count) =>
        stream.Write(encoded, 0, count >= 0 ? count : throw new IOException($"The MP3 encoder failed with code {count}."));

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
    private static partial int lame_set_bWriteVbrTag(SafeHandle lame, int isWritten);

    [LibraryImport(Library)]
    private static partial int lame_init_params(SafeHandle lame);

    [LibraryImport(Library)]
    private static partial int lame_encode_buffer_interleaved_ieee_float(
        SafeHandle lame, ReadOnlySpan<float> samples, int frames, Span<byte> mp3, int size);

    [LibraryImport(Library)]
    private static partial int lame_encode_flush(SafeHandle lame, Span<byte> mp3, int size);

    [LibraryImport(Library)]
    private static partial int lame_close(nint lame);
}
