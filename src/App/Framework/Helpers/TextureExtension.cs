/*
 * Lets scripts call the texture's own JPEG and PNG encoders as extension methods.
 */
namespace Vesk.App.Framework;

/// <summary>Encodes pictures.</summary>
[Scriptable]
public static class TextureExtension
{
    public static byte[] ToJPG(this Texture t, int quality) => t.ToJpeg(quality);

    public static byte[] ToPNG(this Texture t) => t.ToPng();
}
