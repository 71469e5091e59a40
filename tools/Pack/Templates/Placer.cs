/*
 * Turns the placing attributes of an element into a Placement, whose anchors and positions count y
 * upward, and a DrawnBox, which counts y downward. PlaceRoot starts from the canvas; Place takes
 * the box that came out for the parent, so parents must be placed before their children. Place
 * settles anchors and pivot first, then finds position and size from a given box or from at, size
 * and inset. The returned box leaves scale and rotation out.
 */
using System.Numerics;

namespace Vesk.Pack;

/// <summary>Where an object lies in the layout as it was drawn: from the root's upper left corner, y downward.</summary>
readonly record struct DrawnBox(Vector2 Corner, Vector2 Size);

/// <summary>Works out an object's anchors, position and size from the many ways to write them.</summary>
static class Placer
{
    /// <summary>
    /// ShortForms accepts these names beside its own, so an attribute that is read here but not
    /// listed is reported as unknown.
    /// </summary>
    public static readonly string[] Attributes =
    [
        "box", "abs", "at", "size", "width", "height", "anchor", "stretch", "inset", "pivot", "anchorMin", "anchorMax",
        "rotation", "scale", "canvas",
    ];

    static readonly Vector2 Canvas = new(1920, 1080);
    /// <summary>
    /// Must stand above Points, which reads it: static fields are set in the order they are
    /// written.
    /// </summary>
    static readonly Vector2 Middle = new(0.5f);
    static readonly Vector2 DefaultSize = new(100);

    /// <summary>
    /// Fractions of the parent from its lower left corner, so top is 1 here although a DrawnBox
    /// counts y downward.
    /// </summary>
    static readonly Dictionary<string, Vector2> Points = new()
    {
        ["top-left"] = new(0, 1), ["top"] = new(0.5f, 1), ["top-right"] = new(1, 1),
        ["left"] = new(0, 0.5f), ["center"] = Middle, ["right"] = new(1, 0.5f),
        ["bottom-left"] = new(0, 0), ["bottom"] = new(0.5f, 0), ["bottom-right"] = new(1, 0),
    };

    public static (Placement, DrawnBox) PlaceRoot(Element node, Vector2? pictureSize)
    {
        var (placement, box) = Place(node, new DrawnBox(Vector2.Zero, node["canvas"]?.Vector() ?? Canvas), pictureSize);
        // A root that is placed as in a drawing keeps the drawing's numbers for its children.
        return (placement, (node["abs"] ?? node["box"]) is null ? box with { Corner = Vector2.Zero } : box);
    }

    public static (Placement, DrawnBox) Place(Element node, DrawnBox parent, Vector2? pictureSize)
    {
        var anchor = Point(node["anchor"]) ?? Middle;
        var pivot = Point(node["pivot"]) ?? anchor;
        var stretch = Stretch(node, pictureSize);
        // A stretched axis runs from 0 to 1 whatever the anchor; on the other axis both ends lie
        // on the anchor. For anchor "top" and stretch "x", min is (0,1) and max is (1,1).
        var min = Point(node["anchorMin"]) ?? anchor * (Vector2.One - stretch);
        var max = Point(node["anchorMax"]) ?? anchor * (Vector2.One - stretch) + stretch;
        var span = (max - min) * parent.Size;
        var origin = min * parent.Size + span * pivot;

        Vector2 position, sizeDelta;
        if (Box(node, parent) is { } box)
        {
            sizeDelta = box.Size - span;
            // Turns the y axis over, then measures the pivot from the anchors. In a 1920 by 1080
            // parent, box "100,50,200,80" has its lower left at (100,950) and its middle at
            // (200,990), which is (-760,450) from the centre.
            position = new Vector2(box.Corner.X, parent.Size.Y - box.Corner.Y - box.Size.Y) + box.Size * pivot - origin;
        }
        else
        {
            // Taken from the final anchors, since anchorMin and anchorMax can overrule stretch. On
            // a stretched axis the insets replace the size: left 10 and right 30 with a middle
            // pivot give sizeDelta -40 and position -10.
            var stretched = new Vector2(max.X > min.X ? 1 : 0, max.Y > min.Y ? 1 : 0);
            var (lower, upper) = Insets(node["inset"]);
            sizeDelta = Size(node, pictureSize) * (Vector2.One - stretched) - (lower + upper) * stretched;
            position = (node["at"]?.Vector() ?? Vector2.Zero) + (lower - (lower + upper) * pivot) * stretched;
        }

        var size = span + sizeDelta;
        var lowerLeft = origin + position - size * pivot;
        var placement = new Placement(
            min, max, pivot, position, sizeDelta, node["scale"]?.Vector() ?? Vector2.One, node["rotation"]?.Number() ?? 0);
        return (placement, new DrawnBox(parent.Corner + new Vector2(lowerLeft.X, parent.Size.Y - lowerLeft.Y - size.Y), size));
    }

    /// <summary>The box that was given, measured from the parent's corner.</summary>
    static DrawnBox? Box(Element node, DrawnBox parent)
    {
        if ((node["abs"] ?? node["box"]) is not { } box)
            return null;
        if ((node["at"] ?? node["size"] ?? node["inset"]) is { } rival)
            throw new ContentException(rival.Place, $"{box.Name} already gives position and size: leave out {rival.Name}");
        var numbers = box.Numbers("x,y,width,height", 4);
        var corner = new Vector2(numbers[0], numbers[1]);
        // With the parent's corner at (300,200), an abs that starts "310,220" and a box that
        // starts "10,20" mean the same place.
        return new DrawnBox(box.Name == "abs" ? corner - parent.Corner : corner, new Vector2(numbers[2], numbers[3]));
    }

    static Vector2 Stretch(Element node, Vector2? pictureSize)
    {
        if (node["stretch"] is { } stretch)
        {
            return stretch.Value switch
            {
                "all" or "" => Vector2.One,
                "x" => Vector2.UnitX,
                "y" => Vector2.UnitY,
                _ => throw ContentException.Unknown(stretch.Place, "stretch", stretch.Value, ["all", "x", "y"]),
            };
        }
        // Without a stretch attribute, an object that says nothing of its place fills the parent.
        // A picture does so only if it has an inset; otherwise it keeps its own size.
        var isPlaced = (node["box"] ?? node["abs"] ?? node["at"] ?? node["size"] ?? node["width"] ?? node["height"]
            ?? node["anchor"] ?? node["anchorMin"]) is not null;
        return isPlaced || pictureSize is not null && node["inset"] is null ? Vector2.Zero : Vector2.One;
    }

    static Vector2 Size(Element node, Vector2? pictureSize)
    {
        var size = node["size"]?.Vector() ?? pictureSize ?? DefaultSize;
        // Only a picture's own size fixes a shape: 200 by 100 with width 50 becomes 50 by 25, but
        // a written size of "200,100" becomes 50 by 100.
        var keepsShape = node["size"] is null && pictureSize is not null;
        return (node["width"]?.Number(), node["height"]?.Number()) switch
        {
            ({ } width, { } height) => new Vector2(width, height),
            ({ } width, null) => new Vector2(width, keepsShape ? size.Y * width / size.X : size.Y),
            (null, { } height) => new Vector2(keepsShape ? size.X * height / size.Y : size.X, height),
            _ => size,
        };
    }

    static (Vector2 LowerLeft, Vector2 UpperRight) Insets(Setting? inset) =>
        inset?.Numbers("all, x,y or left,top,right,bottom", 1, 2, 4) switch
        {
            [var left, var top, var right, var bottom] => (new Vector2(left, bottom), new Vector2(right, top)),
            null => default,
            _ => (inset.Vector(), inset.Vector()),
        };

    static Vector2? Point(Setting? setting)
    {
        if (setting is null)
            return null;
        if (!setting.Value.Any(char.IsLetter))
            return setting.Vector();
        return Points.TryGetValue(setting.Value, out var point)
            ? point
            : throw ContentException.Unknown(setting.Place, setting.Name, setting.Value, Points.Keys);
    }
}
