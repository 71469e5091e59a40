namespace Vesk.Scene;

/// <summary>What archives share: the way to each other, and the textures that are still in use from an earlier load.</summary>
/// <param name="open">Gives the archive of a name, or null.</param>
public sealed class AssetLibrary(Func<string, Archive?> open)
{
    readonly Dictionary<string, WeakReference<Texture>> textures = [];
    readonly Dictionary<string, Type?> types = [];

    /// <summary>An asset that a template names. A missing picture is replaced by a marked one.</summary>
    internal object? Find(string archive, string name, Type type)
    {
        // Where any object will do, a picture is wanted as a sprite: that also holds its texture.
        var source = open(archive);
        if ((type == typeof(object) ? source?.Load<Sprite>(name) ?? source?.Load(name) : source?.Load(name, type)) is { } asset)
            return asset;
        if (type == typeof(Sprite))
            return Sprite.Missing($"{name} of {archive}");
        Stage.Current.Warn($"The archive {archive} lacks {name}.");
        return type == typeof(Texture) ? Texture.Placeholder() : null;
    }

    internal Type? FindType(string name)
    {
        if (!types.TryGetValue(name, out var type))
            types[name] = type = Type.GetType(name, throwOnError: false);
        return type;
    }

    internal Texture TextureOf(string name, PackedPicture picture)
    {
        var key = picture.Key + name;
        if (textures.TryGetValue(key, out var known) && known.TryGetTarget(out var texture) && !texture.IsDisposed)
            return texture;
        texture = Texture.Deferred(name, picture.Width, picture.Height, picture.Image.ToArray);
        foreach (var reduction in picture.Reductions)
            texture.AddReduction(reduction.ToArray);
        texture.PixelsPerUnit = picture.Density;
        textures[key] = new WeakReference<Texture>(texture);
        return texture;
    }
}
