/*
 * Holds fixed opaque colours, written as alpha, red, green and blue, and chooses or derives others
 * from them. Finger and Ground choose by number or instrument, while Darker and Faded return a new
 * value and leave the shared fields alone.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>The app's colours as the videos use them.</summary>
public static class Palette
{
    public static readonly SKColor Ink = 0xFF1E2452;
    public static readonly SKColor Night = 0xFF11152F;
    public static readonly SKColor White = SKColors.White;
    public static readonly SKColor Paper = 0xFFFFF6E6;
    public static readonly SKColor Wall = 0xFFFFF3DC;
    public static readonly SKColor WallDisc = 0xFFFFECCD;
    public static readonly SKColor FarHill = 0xFFFBE3B4;
    public static readonly SKColor NearHill = 0xFFF7D79B;
    public static readonly SKColor Edge = 0xFFE6D3B0;
    public static readonly SKColor Yellow = 0xFFF3C641;
    public static readonly SKColor YellowEdge = 0xFFCB9418;
    public static readonly SKColor Green = 0xFF0F8444;
    public static readonly SKColor Red = 0xFFC93B3B;
    public static readonly SKColor Sky = 0xFF82CDF7;

    static readonly SKColor OpenString = 0xFFAFAFAF;
    /// <summary>
    /// Index 0 belongs to finger 1, so Finger takes 0 to 5 and throws beyond that.
    /// </summary>
    static readonly SKColor[] Fingers = [0xFF57D5C8, 0xFF1874FF, 0xFFFFCC26, 0xFFFF5533, 0xFFBF75FF];

    /// <summary>Fingers count from 1; 0 is an open string.</summary>
    public static SKColor Finger(int finger) => finger == 0 ? OpenString : Fingers[finger - 1];

    public static SKColor Ground(StringInstrument? strings) =>
        strings == null ? 0xFFC3A8D6 : strings.IsUkulele ? 0xFF9AD6B8 : Sky;

    /// <summary>
    /// The result is always opaque, so Faded has to come after this, not before. Blue falls less
    /// than red and green.
    /// </summary>
    public static SKColor Darker(this SKColor color) =>
        new((byte)(color.Red * 0.85), (byte)(color.Green * 0.85), (byte)(color.Blue * 0.93));

    /// <summary>
    /// Replaces the alpha rather than multiplying it: 0.5 gives 127 whatever it was.
    /// </summary>
    public static SKColor Faded(this SKColor color, double opacity) => color.WithAlpha((byte)(255 * Math.Clamp(opacity, 0, 1)));
}
