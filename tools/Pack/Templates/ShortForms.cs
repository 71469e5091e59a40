/*
 * Expands the short attributes of an element into component elements and caption children.
 * Components gathers the first kind in one list, in the order picture, text, behaviour,
 * written-out, and later steps look at what earlier ones put there. The list lives as long as the
 * object, so one ShortForms serves one element and one call of Components. Caption needs the size
 * that Placer found, and returns nodes that are then compiled like written ones.
 */
using System.Globalization;
using System.Numerics;
using Vesk.App.Framework;

namespace Vesk.Pack;

/// <summary>Turns the short attributes of one object into the components and children that they stand for.</summary>
sealed class ShortForms(Element node, Look look, Func<string, Setting, bool> hasPicture)
{
    /// <summary>
    /// Height at the bottom of a button image that the caption keeps clear of: the label is inset
    /// by 10 and the icon raised by 5, so both are centred in the rest.
    /// </summary>
    const float ButtonEdge = 10;
    const float IconBesideLabel = 45;

    /// <summary>
    /// Caption hands these on to the label's text, so a name added here reaches captions too.
    /// </summary>
    static readonly string[] TextAttributes =
        ["type", "fontSize", "weight", "align", "wrap", "fit", "ellipsis", "lineHeight", "color"];
    static readonly string[] DarkGrounds = ["button-blue", "button-green", "button-red", "card-ink"];

    /// <summary>
    /// Names with a dot are not checked against this set, since they mean a component and its
    /// field.
    /// </summary>
    static readonly HashSet<string> Attributes =
    [
        "name", "tag", "off", "image", "fill", "raw", "radius", "text", "hit", "button", "label", "icon", "iconSize", "mask",
        "alpha", "sound", "effect", "idle", "arrive", "with", .. TextAttributes, .. Placer.Attributes,
    ];

    static readonly Dictionary<string, TextAnchor> Alignments = new()
    {
        ["top-left"] = TextAnchor.UpperLeft, ["top"] = TextAnchor.UpperCenter, ["top-right"] = TextAnchor.UpperRight,
        ["left"] = TextAnchor.MiddleLeft, ["center"] = TextAnchor.MiddleCenter, ["right"] = TextAnchor.MiddleRight,
        ["bottom-left"] = TextAnchor.LowerLeft, ["bottom"] = TextAnchor.LowerCenter, ["bottom-right"] = TextAnchor.LowerRight,
    };

    readonly List<Element> components = [];

    /// <summary>
    /// The last part of the image's path, such as button-blue for kit/button-blue; empty without an
    /// image.
    /// </summary>
    string Ground => node["image"]?.Value.Split('/')[^1] ?? "";

    bool HasButtonImage => Ground.StartsWith("button-", StringComparison.Ordinal);

    bool HasCaption => (node["label"] ?? node["icon"]) is not null;

    /// <summary>The components of the short forms, then the ones that were written out.</summary>
    public List<Element> Components()
    {
        if (node.Settings.Find(setting => !setting.Name.Contains('.') && !Attributes.Contains(setting.Name)) is { } unknown)
            throw ContentException.Unknown(unknown.Place, "attribute", unknown.Name, Attributes);
        AddPicture();
        AddText();
        AddBehaviour();
        AddWrittenOut();
        // Comes last because a written-out Image or RawImage counts too. Text does not, so a
        // button with only text also gets a clear Image.
        if (node["button"] is { } button && !components.Exists(component => component.Name is nameof(Image) or nameof(RawImage)))
            Set(nameof(Image), nameof(Image.Color), button, "clear");
        return components;
    }

    /// <summary>The children that <c>icon</c> and <c>label</c> make.</summary>
    public IEnumerable<Element> Caption(Vector2 size)
    {
        var edge = HasButtonImage ? ButtonEdge : 0;
        var color = node["color"]?.Value ?? (DarkGrounds.Contains(Ground) ? "white" : "ink");
        // An icon alone takes half the shorter side: 40 in a box of 200 by 80.
        var iconSize = node["iconSize"]?.Number() ?? (node["label"] is null ? MathF.Min(size.X, size.Y) / 2 : IconBesideLabel);
        if (node["icon"] is { } icon)
        {
            var picture = Child(icon, ("name", "Icon"), ("image", icon.Value), ("size", Numbers(iconSize)), ("hit", "false"),
                ("color", icon.Value.Contains("icon-") ? color : "white"), ("at", Numbers(0, edge / 2)));
            // The value is the name of the label's child below with # before it; change both
            // together.
            if (node["label"] is not null)
                picture.Set(new Setting($"{nameof(IconBesideText)}.{nameof(IconBesideText.Label)}", "#Text", icon.Place));
            yield return picture;
        }
        if (node["label"] is { } label)
        {
            var left = node["icon"] is null ? 0 : iconSize + IconBesideText.Gap;
            var text = Child(label, ("name", "Text"), ("text", label.Value), ("type", "button"), ("color", color),
                ("inset", Numbers(left, 0, 0, edge)));
            // Set after the defaults above, so that a type on the node wins over "button".
            node.Settings.FindAll(setting => TextAttributes.Contains(setting.Name)).ForEach(text.Set);
            yield return text;
        }
    }

    void AddPicture()
    {
        Copy("fill", nameof(Image), nameof(Image.Color));
        Copy("image", nameof(Image), nameof(Image.Sprite));
        Copy("raw", nameof(RawImage), nameof(RawImage.Texture));
        // AddPicture runs first, so the list holds only pictures here. The names of the radius,
        // hit and color fields are taken from Image but are used for a RawImage too, so they must
        // match in both.
        if (components is not [var picture, ..])
            return;
        Copy("radius", picture.Name, nameof(Image.Radius));
        Copy("hit", picture.Name, nameof(Image.CatchesPointer));
        // With text or a caption, color and fit are left to those.
        if (node["text"] is not null || HasCaption)
            return;
        Copy("color", picture.Name, nameof(Image.Color));
        if (node["fit"] is { } fit && picture.Name == nameof(RawImage))
            Set(picture.Name, nameof(RawImage.Fit), fit, fit.Value == "" ? nameof(PictureFit.Contain) : fit.Value);
        else
            Copy("fit", picture.Name, nameof(Image.KeepAspect));
    }

    void AddText()
    {
        if (node["text"] is not { } text)
            return;
        var style = look.Style(node["type"]?.Value ?? "body", (node["type"] ?? text).Place);
        var weight = node["weight"]?.Value ?? style.Weight;
        if (weight is not ("heavy" or "medium"))
            throw ContentException.Unknown(node["weight"]!.Place, "weight", weight, ["heavy", "medium"]);
        var align = node["align"]?.Value ?? "center";
        // The default is in the table, so a failed lookup means that align was written and its
        // place is there to report.
        if (!Alignments.TryGetValue(align, out var anchor))
            throw ContentException.Unknown(node["align"]!.Place, "alignment", align, Alignments.Keys);
        // A picture has already taken hit; text takes it only when there is none.
        if (components.Count == 0)
            Copy("hit", nameof(Text), nameof(Text.CatchesPointer));
        Set(nameof(Text), nameof(Text.Value), text, text.Value);
        Set(nameof(Text), nameof(Text.FontSize), node["fontSize"] ?? text, node["fontSize"]?.Value ?? style.Size);
        Set(nameof(Text), nameof(Text.Bold), text, $"{weight == "heavy"}");
        Set(nameof(Text), nameof(Text.Align), text, $"{anchor}");
        Set(nameof(Text), nameof(Text.Wrap), text, $"{node["wrap"] is { IsOn: true }}");
        Copy("fit", nameof(Text), nameof(Text.BestFit));
        Copy("lineHeight", nameof(Text), nameof(Text.LineHeight));
        Copy("color", nameof(Text), nameof(Text.Color));
        if (node["ellipsis"] is { IsOn: true } ellipsis)
            Set(nameof(Text), nameof(Text.Overflow), ellipsis, nameof(TextOverflow.Ellipsis));
    }

    void AddBehaviour()
    {
        if (node["mask"] is { } mask)
            Set(nameof(Mask), nameof(Mask.Radius), mask, mask.Value == "" ? "0" : mask.Value);
        Copy("alpha", nameof(CanvasGroup), nameof(CanvasGroup.Alpha));
        Copy("sound", nameof(AudioSource), nameof(AudioSource.Clip));
        Copy("effect", nameof(EffectSource), nameof(EffectSource.Clip));
        Copy("idle", nameof(Idle), nameof(Idle.motion));
        Copy("arrive", nameof(Arrival), nameof(Arrival.from));
        Copy("button", nameof(Button), nameof(Button.OnClick));
        // The sprites for a button's states go with its image, so both attributes are needed. For
        // kit/button-blue the pressed one is kit/button-blue-pressed, if there is such a picture.
        if (node["button"] is null || node["image"] is not { } image)
            return;
        if (hasPicture(image.Value + "-pressed", image))
            Set(nameof(Button), nameof(Button.PressedSprite), image, image.Value + "-pressed");
        if (HasButtonImage)
            Set(nameof(Button), nameof(Button.DisabledSprite), image, "kit/button-disabled");
    }

    void AddWrittenOut()
    {
        // Each short-form component can absorb one written element of its name, and then leaves
        // this copy. With fill and two written Image elements, the first is merged and the second
        // becomes another component.
        var implied = components.ToList();
        foreach (var written in node.Children.Where(child => child.IsComponent))
        {
            if (implied.Find(component => component.Name == written.Name) is { } same && implied.Remove(same))
                same.Absorb(written);
            else
                components.Add(written);
        }
        foreach (var name in node["with"]?.Value.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries) ?? [])
            Component(name, node["with"]!.Place);
        // Dotted settings come last and so win over short forms and written elements. The split
        // stops at the first dot: "A.B.C" is field "B.C" of "A". Where a name occurs twice, the
        // first component gets the setting.
        foreach (var setting in node.Settings)
        {
            if (setting.Name.Split('.', 2) is [var component, var field])
                Set(component, field, setting, setting.Value);
        }
    }

    /// <summary>
    /// Does nothing when the attribute is missing, so that no empty component is made.
    /// </summary>
    void Copy(string attribute, string component, string field)
    {
        if (node[attribute] is { } setting)
            Set(component, field, setting, setting.Value);
    }

    void Set(string component, string field, Setting origin, string value) =>
        Component(component, origin.Place).Set(new Setting(field, value, origin.Place));

    Element Component(string name, Place place)
    {
        var component = components.Find(other => other.Name == name);
        if (component is null)
            components.Add(component = new Element(name, place));
        return component;
    }

    static Element Child(Setting origin, params (string Name, string Value)[] settings)
    {
        var child = new Element("node", origin.Place);
        child.Settings.AddRange(settings.Select(setting => new Setting(setting.Name, setting.Value, origin.Place)));
        return child;
    }

    /// <summary>
    /// Under a culture with decimal commas, 22.5 would otherwise be written as if it were two
    /// numbers.
    /// </summary>
    static string Numbers(params float[] numbers) =>
        string.Join(',', numbers.Select(n => n.ToString(CultureInfo.InvariantCulture)));
}
