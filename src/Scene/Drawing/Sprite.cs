using System.Numerics;

namespace Vesk.Scene;

/// <summary>A named picture with its size in units and, for nine-slice drawing, its border.</summary>
public sealed class Sprite(string name, Texture texture, float pixelsPerUnit = 1, Insets border = default)
{
    const int PlaceholderSize = 96;

    public Sprite(Texture texture) : this(texture.Name, texture, texture.PixelsPerUnit)
    {
    }

    public string Name => name;

    public Texture Texture => texture;

    public float PixelsPerUnit => pixelsPerUnit;

    /// <summary>In units.</summary>
    public Insets Border => border;

    public Vector2 Size => new Vector2(texture.Width, texture.Height) / pixelsPerUnit;

    /// <summary>A marked stand-in for a sprite that doesn't exist; each name is logged once a run.</summary>
    public static Sprite Missing(string name)
    {
        Stage.Current.Warn($"The sprite {name} is missing.");
        var chequer = Texture.Placeholder();
        return new Sprite(name, chequer, (float)chequer.Width / PlaceholderSize);
    }

    public override string ToString() => name;
}
