namespace Vesk.App.Framework;

/// <summary>Makes sprites of whole textures.</summary>
public static class UTools
{
    public static Sprite TexToSprite(Texture texture) => new(texture);

    public static Sprite ObjectToSprite(object texture) => TexToSprite((Texture)texture);
}
