using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;

namespace Vesk.Drive;

/// <summary>What a person could see and reach on a stage as it is now.</summary>
sealed partial class Sight(Stage stage)
{
    const float FaintestSeen = 0.01f;
    const int TextsInSummary = 40;

    /// <summary>Shares of a target's rectangle to aim at, the middle first.</summary>
    static readonly Vector2[] Aims =
    [
        .. from y in new[] { 0.5f, 0.3f, 0.7f, 0.1f, 0.9f }
           from x in new[] { 0.5f, 0.3f, 0.7f, 0.1f, 0.9f }
           select new Vector2(x, y),
    ];

    /// <summary>A label's text without its marks.</summary>
    public static string Reading(Text label) =>
        (label.RichText ? Marks().Replace(label.Value, "") : label.Value).Replace('\u00A0', ' ');

    /// <summary>The objects in view that a target names. Whole texts come before those that only contain it.</summary>
    public IEnumerable<Node> Find(string target)
    {
        if (target is ['"', .. var text, '"'])
        {
            return Labels().Where(label => Reading(label).Contains(text)).OrderBy(label => Reading(label) != text)
                .Select(label => label.Node);
        }
        var name = target[(target.LastIndexOf('/') + 1)..];
        return Shown().Where(node => node.Name == name && $"/{node.Path}".EndsWith($"/{target}") && ViewOf(node) is not null);
    }

    public bool IsOnTopIfPanel(string target) =>
        stage.Live<CanvasManager>()?.ReturnTopPanel() is not { } top
        || Find(target).Any(node => node == top.Node || node.Parent != top.Node.Parent
            || node.Get<Panel>() is null or { panelTag: VeskPanel.NullPanel });

    public bool IsBehindPanel(Node node) =>
        HitAt(ViewOf(node)!.Value.Center)?.GetAbove<Panel>() is { } front && !node.IsWithin(front.Node);

    /// <summary>A point of the picture at which a tap reaches the target.</summary>
    public Vector2? Aim(string target)
    {
        foreach (var node in Find(target))
        {
            var view = ViewOf(node)!.Value;
            foreach (var point in Aims.Select(share => view.Min + view.Size * share))
            {
                if (HitAt(point) is { } hit && Reaches(hit, node))
                    return Flip(stage.Screen.ToPixels(point));
            }
        }
        return null;
    }

    public string WhyOutOfReach(string target)
    {
        if (Find(target).FirstOrDefault() is not { } node)
            return stage.Root.Search(target) is null ? "there is no such thing" : "it is hidden, masked or off the screen";
        return HitAt(ViewOf(node)!.Value.Center) is { } hit
            ? $"the pointer meets {hit.Path}"
            : "nothing there catches the pointer";
    }

    /// <summary>
    /// Between the pixels of a picture, counted from the top, and those of the pointer, counted from the bottom.
    /// </summary>
    public Vector2 Flip(Vector2 pixel) => pixel with { Y = stage.Screen.Height - pixel.Y };

    public string Summary()
    {
        var panels = stage.Root.GetAllBelow<Panel>().Where(panel => panel.Node.ActiveInHierarchy)
            .Select(panel => panel.Node.Name);
        var texts = Labels().Select(Reading).Where(text => text != "").Distinct().TakeLast(TextsInSummary);
        return $"Panels: {string.Join(", ", panels)}\nTexts: {string.Join(" | ", texts.Select(text => Shortened(text)))}";
    }

    public string Outline(Node root)
    {
        var lines = new StringBuilder();
        Outline(root, 0, lines);
        return lines.ToString();
    }

    void Outline(Node node, int depth, StringBuilder lines)
    {
        var box = stage.Screen.ToPixels(node.WorldRect);
        lines.Append(' ', depth * 2).Append(node.Name).Append(node.Active ? "" : " (off)");
        lines.Append($" {box.Left + 0:0},{stage.Screen.Height - box.Top:0},{box.Width:0},{box.Height:0}");
        lines.AppendJoin("", node.Components.Select(component => component switch
        {
            Text label => $" \"{Shortened(label.Value)}\"",
            Image { Sprite: { } sprite } => $" [{sprite.Name}]",
            _ => $" @{component.GetType().Name}",
        }));
        lines.AppendLine();
        // A hidden branch is opened only when it was asked for.
        foreach (var child in node.Active || depth == 0 ? node.Children : [])
            Outline(child, depth + 1, lines);
    }

    static string Shortened(string text, int length = 60) =>
        (text.Length > length ? text[..length] + "…" : text).ReplaceLineEndings("\\n");

    /// <summary>
    /// A label catches no pointer: it is reached through what it lies on, or through the control it belongs to.
    /// </summary>
    static bool Reaches(Node hit, Node target) =>
        hit.IsWithin(target) || target.IsWithin(hit) && target.Get<IPointerClickHandler>() is null
        || target.GetAbove<IPointerClickHandler>() is { } control && control == hit.GetAbove<IPointerClickHandler>();

    Node? HitAt(Vector2 world) => stage.Shared<Renderer>().HitTest(world)?.Node;

    List<Node> Shown()
    {
        List<Node> shown = [stage.Root];
        for (var i = 0; i < shown.Count; i++)
        {
            shown.AddRange(
                shown[i].Children.Where(child => child.Active && child.Get<CanvasGroup>() is not { Alpha: < FaintestSeen }));
        }
        return shown;
    }

    public IEnumerable<Text> Labels() => Shown().Select(node => node.Get<Text>()).OfType<Text>()
        .Where(label => label is { Enabled: true, Color.A: >= FaintestSeen } && ViewOf(label.Node) is not null);

    /// <summary>The part of an object that neither a mask nor the screen's edge cuts off.</summary>
    public Rect? ViewOf(Node node)
    {
        if (node.WorldScale is { X: 0 } or { Y: 0 })
            return null;
        var view = node.WorldRect.Grow(node.WorldRect.IsEmpty ? 1 : 0).Intersect(stage.Root.Rect);
        for (var outer = node; outer is not null; outer = outer.Parent)
        {
            if (outer.Get<Mask>() is { Enabled: true })
                view = view.Intersect(outer.WorldRect);
        }
        return view.IsEmpty ? null : view;
    }

    [GeneratedRegex("</?(b|size|color)(=[^>]*)?>")]
    private static partial Regex Marks();
}
