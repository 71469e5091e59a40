namespace Vesk.App.Framework;

/// <summary>Carries out the entries of one theme. Whatever an entry names in vain is passed over.</summary>
sealed class ThemeDresser(Archive? archive)
{
    readonly SpriteAtlas? atlas = archive?.LoadAll<SpriteAtlas>().FirstOrDefault();

    public void Apply(JsonTree entries, Node parent)
    {
        foreach (var entry in entries)
        {
            var source = entry["source"].Text;
            if ((source == "self" ? parent : parent.Find(source)) is not { } node)
                continue;
            Place(node, entry);
            if (node.Get<Graphic>() is { } graphic)
                Dress(graphic, entry);
            else if (entry.Has("target"))
                AddTemplate(node, entry);
        }
    }

    static void Place(Node node, JsonTree entry)
    {
        float Coordinate(string axis, float old) =>
            entry[$"localPosition.{axis}"] is { Exists: true } value ? value.AsFloat : old;

        node.LocalPosition = new Vector2(Coordinate("x", node.LocalPosition.X), Coordinate("y", node.LocalPosition.Y));
        if (entry.Has("siblingIndex"))
            node.SiblingIndex = entry["siblingIndex"].AsInt;
        if (entry.Has("active"))
            node.Active = entry["active"].AsBool;
    }

    void Dress(Graphic graphic, JsonTree entry)
    {
        if (entry.Has("target"))
            Show(graphic, entry["target"].Text);
        var size = entry["size"];
        if (size.IsObject)
            graphic.Node.SizeDelta = new Vector2(size["x"].AsFloat, size["y"].AsFloat);
        else if (size.Text == "native")
            SetNativeSize(graphic);
        if (ColorUtility.TryParseHtmlString(entry["color"].Text, out var color))
            graphic.Color = color;
    }

    void Show(Graphic graphic, string target)
    {
        var clears = target is "empty" or "null";
        switch (graphic)
        {
            case Image image:
                image.Sprite = clears ? null : atlas?.GetSprite(target) ?? archive?.Load<Sprite>(target) ?? image.Sprite;
                break;
            case RawImage raw:
                raw.Texture = clears ? null : archive?.Load<Texture>(target);
                break;
            case Text text when !clears:
                text.Value = target;
                break;
        }
    }

    static void SetNativeSize(Graphic graphic)
    {
        (graphic as Image)?.SetNativeSize();
        (graphic as RawImage)?.SetNativeSize();
    }

    void AddTemplate(Node node, JsonTree entry)
    {
        if (archive?.Load<Template>(entry["target"].Text)?.Instantiate(node) is not { } child)
            return;
        child.SizeDelta = Vector2.Zero;
        child.Scale = Vector2.One;
        child.Rotation = 0;
        child.LocalPosition = Vector2.Zero;
        if (entry.Has("siblingIndex"))
            child.SiblingIndex = entry["siblingIndex"].AsInt;
    }
}
