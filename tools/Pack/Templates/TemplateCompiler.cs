/*
 * Compiles in two passes. Add walks the expanded tree, parents before children, and lists each
 * node with its placement and components; Finish then compiles the fields, when the whole tree is
 * in the list. Steps of the walk that can fail run in Problems.Try, so a mistake is noted and the
 * walk goes on. Dependencies is handed to the field compilers in the second pass, so read it after
 * Compile.
 */
using System.Numerics;

namespace Vesk.Pack;

/// <summary>Compiles one template file, and reports every mistake in it rather than only the first.</summary>
sealed class TemplateCompiler(Workshop shop, SourceAsset asset)
{
    static readonly string[] Elements = ["node", "use", "repeat", "define", "param"];

    readonly List<(DraftNode Draft, Element Element, Placement Placement)> nodes = [];

    /// <summary>The archives that hold what the template names.</summary>
    public HashSet<string> Dependencies { get; } = [];

    public NodeData[] Compile()
    {
        var source = shop.Load(asset.File);
        var root = new Expander(shop.Sources, shop.Load).Expand(asset.File);
        // Asks the file's own root, not the expanded one, so a name that only the expansion
        // brought in gives way to the asset's.
        if (source["name"] is null)
            root.Set(new Setting("name", asset.Name, root.Place));
        Add(root, null, default);
        return [.. nodes.Select(node => Finish(node.Draft, node.Element, node.Placement))];
    }

    NodeData Finish(DraftNode node, Element element, Placement placement) => new(node.Name, element["tag"]?.Value ?? "",
        Active: element["off"] is not { IsOn: true }, node.Parent?.Index ?? -1, placement, ComponentsOf(node));

    void Add(Element element, DraftNode? parent, DrawnBox parentBox)
    {
        // The index must equal the node's place in the list, so nothing may join the list before
        // this node is added below.
        var draft = new DraftNode(nodes.Count, element["name"]?.Value ?? "", parent);
        parent?.Children.Add(draft);
        var forms = new ShortForms(element, shop.Look, (name, near) => shop.Sources.Has(name, near.Place, asset.File));
        var placement = default(Placement);
        // Stays in use if placing fails, so that the children can still be checked.
        var box = parentBox;
        shop.Problems.Try(() => (placement, box) = parent is null
            ? Placer.PlaceRoot(element, PictureSize(element))
            : Placer.Place(element, parentBox, PictureSize(element)));
        nodes.Add((draft, element, placement));
        shop.Problems.Try(() => forms.Components().ForEach(component => AddComponent(draft, component)));
        // Caption children go before the written ones, and the loop below compiles them like any
        // other node.
        shop.Problems.Try(() => element.Children.InsertRange(0, forms.Caption(box.Size).ToList()));
        foreach (var child in element.Children.Where(child => !child.IsComponent))
        {
            if (child.Name == "node")
                Add(child, draft, box);
            else
                shop.Problems.Add(ContentException.Unknown(child.Place, "element", child.Name, Elements));
        }
    }

    void AddComponent(DraftNode node, Element component) =>
        shop.Problems.Try(() => node.Components.Add((shop.Types.Find(component), component)));

    Vector2? PictureSize(Element element) =>
        (element["image"] ?? element["raw"]) is { Value: not ("" or "null") } picture
            ? shop.Pictures.Of(shop.Sources.Find(picture.Value, AssetKind.Picture, picture.Place, asset.File)!).Size
            : null;

    ComponentData[] ComponentsOf(DraftNode node)
    {
        var fields = new FieldCompiler(shop, asset, node, Dependencies);
        return
        [
            .. node.Components.Select(component =>
                new ComponentData(ComponentTypes.PackedName(component.Type), fields.Compile(component.Type, component.Element))),
        ];
    }
}
