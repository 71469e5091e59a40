using QRCoder;

namespace Vesk.App.Store;

/// <summary>Draws QR codes.</summary>
[Scriptable]
public static class QRCodeTools
{
    // The encoder surrounds a code with four empty modules, of which one is kept.
    const int SpareMargin = 3;

    /// <summary>A code of that size, or larger if it needs more pixels, with the icon unscaled in its middle.</summary>
    public static Texture GenerateQRImageWithIcon(string content, int width, int height, Texture? centerIcon)
    {
        using var generator = new QRCodeGenerator();
        using var code = generator.CreateQrCode(content, QRCodeGenerator.ECCLevel.H, forceUtf8: true);
        var modules = code.ModuleMatrix.Count - 2 * SpareMargin;
        var texture = new Texture(Math.Max(width, modules), Math.Max(height, modules));
        var scale = Math.Min(texture.Width, texture.Height) / modules;
        var left = (texture.Width - modules * scale) / 2;
        var bottom = (texture.Height - modules * scale) / 2;

        var pixels = new Color[texture.Width * texture.Height];
        Array.Fill(pixels, Color.White);
        for (var y = 0; y < modules * scale; y++)
        {
            for (var x = 0; x < modules * scale; x++)
            {
                if (code.ModuleMatrix[x / scale + SpareMargin][y / scale + SpareMargin])
                    pixels[(bottom + y) * texture.Width + left + x] = Color.Black;
            }
        }
        texture.SetPixels(pixels);
        if (centerIcon != null)
            Stamp(texture, centerIcon);
        return texture;
    }

    static void Stamp(Texture texture, Texture icon)
    {
        var left = texture.Width / 2 - icon.Width / 2;
        var bottom = texture.Height / 2 - icon.Height / 2;
        for (var y = Math.Max(0, -bottom); y <= icon.Height / 2 * 2 && bottom + y < texture.Height; y++)
        {
            for (var x = Math.Max(0, -left); x <= icon.Width / 2 * 2 && left + x < texture.Width; x++)
                texture.SetPixel(left + x, bottom + y, icon.GetPixel(Math.Min(x, icon.Width - 1), Math.Min(y, icon.Height - 1)));
        }
    }
}
