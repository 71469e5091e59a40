using System.Collections;
using QRCoder;

namespace Vesk.Server;

/// <summary>Draws QR codes of any size as PNG.</summary>
static class QrPicture
{
    public const int MinSide = 100;
    public const int MaxSide = 1000;

    /// <summary>The encoder surrounds a code with four empty modules, of which two are kept.</summary>
    const int SpareMargin = 2;

    public static byte[] Draw(string text, int side)
    {
        using var code = new QRCodeGenerator().CreateQrCode(text, QRCodeGenerator.ECCLevel.M);
        var modules = code.ModuleMatrix.Count - 2 * SpareMargin;
        var scale = side / modules;
        var start = (side - modules * scale) / 2;
        var pixels = new List<BitArray>();
        for (var y = 0; y < side; y++)
        {
            pixels.Add(new BitArray(side));
            for (var x = 0; x < side; x++)
            {
                var row = (y - start) / scale;
                var column = (x - start) / scale;
                pixels[y][x] = y >= start && x >= start && row < modules && column < modules
                    && code.ModuleMatrix[row + SpareMargin][column + SpareMargin];
            }
        }

        // The encoder's PNG has one pixel for each module, so a finished picture is passed as if it were a code.
        code.ModuleMatrix.Clear();
        code.ModuleMatrix.AddRange(pixels);
        return new PngByteQRCode(code).GetGraphic(pixelsPerModule: 1);
    }
}
