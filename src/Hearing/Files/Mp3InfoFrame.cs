/*
 * Puts a frame with an Info tag before the first audio frame, behind any ID3 tag, so that decoders
 * can trim delay and padding. Insert counts the frames by stepping from header to header with
 * FrameSize, reuses the first header, fills in the numbers and seals them with Crc16. It expects
 * MPEG-1 Layer III at 48 kHz.
 */
using System.Buffers.Binary;

namespace Vesk.Hearing;

/// <summary>The silent first frame that tells decoders an MP3's delay and padding; our encoder leaves it out.</summary>
static class Mp3InfoFrame
{
    public const int SampleRate = 48000;

    const int SamplesPerFrame = 1152;
    const int EncoderDelay = 576;
    const int HeaderSize = 4;
    const int PaddingBit = 2;

    static ReadOnlySpan<int> Kilobits => [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];

    public static byte[] Insert(byte[] mp3, int channels, int sourceFrames)
    {
        // An ID3 size has seven bits a byte and excludes its own 10-byte header: 0, 0, 2, 1 means
        // 257, so frames start at 267.
        var start = mp3.AsSpan().StartsWith("ID3"u8) ? 10 + (mp3[6] << 21 | mp3[7] << 14 | mp3[8] << 7 | mp3[9]) : 0;
        var frames = 0;
        for (var at = start; at + HeaderSize < mp3.Length && mp3[at] == 0xFF; at += FrameSize(mp3[at + 2]))
            frames++;

        var info = new byte[FrameSize(mp3[start + 2] & ~PaddingBit)];
        mp3.AsSpan(start, HeaderSize).CopyTo(info);
        info[2] &= unchecked((byte)~PaddingBit);

        var counts = HeaderSize + (channels == 1 ? 17 : 32);
        "Info\0\0\0\u0003"u8.CopyTo(info.AsSpan(counts));
        BinaryPrimitives.WriteInt32BigEndian(info.AsSpan(counts + 8), frames);
        BinaryPrimitives.WriteInt32BigEndian(info.AsSpan(counts + 12), mp3.Length - start + info.Length);

        var tag = counts + 16;
        // For 43 frames and 48,000 source frames: 49,536 - 576 - 48,000 = 960. It has to fit 12
        // bits, below the delay's.
        var padding = frames * SamplesPerFrame - EncoderDelay - sourceFrames;
        "LAME3.100"u8.CopyTo(info.AsSpan(tag));
        BinaryPrimitives.WriteInt32BigEndian(info.AsSpan(tag + 20), EncoderDelay << 12 | padding);
        BinaryPrimitives.WriteUInt16BigEndian(info.AsSpan(tag + 34), Crc16(info.AsSpan(0, tag + 34)));
        return [.. mp3.AsSpan(0, start), .. info, .. mp3.AsSpan(start)];
    }

    /// <summary>
    /// At 192 kbit/s this is 144,000 * 192 / 48,000 = 576 bytes, or 577 with padding.
    /// </summary>
    static int FrameSize(int rateByte) => 144_000 * Kilobits[rateByte >> 4] / SampleRate + ((rateByte & PaddingBit) >> 1);

    static ushort Crc16(ReadOnlySpan<byte> bytes)
    {
        var crc = 0;
        foreach (var value in bytes)
        {
            crc ^= value;
            for (var bit = 0; bit < 8; bit++)
                crc = (crc & 1) != 0 ? crc >> 1 ^ 0xA001 : crc >> 1;
        }
        return (ushort)crc;
    }
}
