namespace Vesk.App.Framework;

/// <summary>Shows an archive's textures where a sprite is wanted.</summary>
public static class ExtendAssetBundle
{
    /// <summary>The whole texture; a marked stand-in when the archive lacks it.</summary>
    public static Sprite LoadAssetAsSprite(this Archive archive, string name) =>
        archive.Load<Sprite>(name) ?? Sprite.Missing($"{name} of {archive.Name}");
}
