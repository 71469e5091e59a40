using System.Numerics;

namespace Vesk.Scene;

/// <summary>One object of a packed template. Objects are listed parents first; the root's parent is -1.</summary>
public sealed record NodeData(string Name, string Tag, bool Active, int Parent, Placement Placement, ComponentData[] Components);

/// <summary>The rectangle of a template's object.</summary>
public readonly record struct Placement(
    Vector2 AnchorMin, Vector2 AnchorMax, Vector2 Pivot, Vector2 AnchoredPosition, Vector2 SizeDelta, Vector2 Scale,
        float Rotation);

/// <summary>A component of a packed template, with its type's full name and assembly.</summary>
public sealed record ComponentData(string Type, FieldData[] Fields);

/// <summary>A field that a template sets.</summary>
public sealed record FieldData(string Name, FieldValue Value);

/// <summary>What a template puts into a field, with all names resolved by the content build.</summary>
public abstract record FieldValue
{
    public sealed record Nothing : FieldValue;

    public sealed record Literal(string Text) : FieldValue;

    public sealed record TextId(string Id) : FieldValue;

    /// <summary>An object of the same template or, unless the index is -1, one of its components.</summary>
    public sealed record Reference(int Node, int Component = -1) : FieldValue;

    public sealed record Asset(string Archive, string Name) : FieldValue;

    public sealed record Items(FieldValue[] Values) : FieldValue;

    public sealed record Record(FieldData[] Fields) : FieldValue;

    /// <summary>An operation that listens to an event.</summary>
    public sealed record Listener(Reference Target, string Operation, string? Argument) : FieldValue;
}
