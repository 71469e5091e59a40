namespace Vesk.Scene;

/// <summary>A set of sprites that code picks from by name.</summary>
public sealed class SpriteAtlas(Archive pictures)
{
    public string Name => pictures.Name;

    public Sprite? GetSprite(string name) => pictures.Load<Sprite>(name);

    public override string ToString() => Name;
}
