/*
 * Keeps channels as floats and doesn't clamp them in arithmetic, so results may leave 0 to 1 until
 * ToArgb or ToString packs them into bytes. Parsing splits the digits into byte channels and
 * divides by 255. Blending and multiplying go through Vector4, so alpha is treated like the other
 * channels.
 */
using System.Globalization;
using System.Numerics;

namespace Vesk.Scene;

/// <summary>An sRGB colour with straight alpha, each channel from 0 to 1.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static Color White => new(1, 1, 1);
    public static Color Black => new(0, 0, 0);
    public static Color Clear => new(0, 0, 0, 0);

    public static Color FromBytes(int r, int g, int b, int a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    /// <summary>From 0xRRGGBB.</summary>
    public static Color Rgb(int rgb, float alpha = 1) => FromBytes(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255).WithAlpha(alpha);

    public static Color Parse(string text) =>
        TryParse(text, out var color) ? color : throw new FormatException($"\"{text}\" is no colour; write #RRGGBB or #RRGGBBAA");

    /// <summary>Reads RRGGBB or RRGGBBAA, with or without a leading "#".</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        text = text.Trim().TrimStart('#');
        color = default;
        // The hex style admits no sign or inner space, so the length is the digit count.
        if (text.Length is not (6 or 8) || !int.TryParse(text, NumberStyles.AllowHexSpecifier, null, out var bits))
            return false;
        // Eight digits from 80000000 up parse as a negative int, which is harmless because each
        // channel is masked after the shift: FF000080 gives red 255, green 0, blue 0 and alpha
        // 128/255.
        color = text.Length == 6 ? Rgb(bits) : Rgb(bits >> 8, (bits & 255) / 255f);
        return true;
    }

    public static Color FromVector(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    public static Color Lerp(Color from, Color to, float t) => FromVector(Vector4.Lerp(from.ToVector(), to.ToVector(), t));

    public static Color operator *(Color a, Color b) => FromVector(a.ToVector() * b.ToVector());

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public Vector4 ToVector() => new(R, G, B, A);

    /// <summary>As 0xAARRGGBB.</summary>
    public uint ToArgb() => Byte(A) << 24 | Byte(R) << 16 | Byte(G) << 8 | Byte(B);

    public override string ToString() => $"#{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}{Byte(A):X2}";

    /// <summary>
    /// Adding a half before the cast rounds to nearest: 0.5 becomes 128.
    /// </summary>
    static uint Byte(float channel) => (uint)(Math.Clamp(channel, 0, 1) * 255 + 0.5f);
}
