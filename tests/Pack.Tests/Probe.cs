using System.Numerics;

namespace Vesk.Pack.Tests;

/// <summary>A component with a field of every kind.</summary>
public sealed class Probe : Component
{
    public int count;
    public Color[] colors = [];
    public List<Vector2> points = [];
    public Image? picture;
    public Node[] children = [];
    public Sprite? sprite;
    public Template? row;

    public List<Line> Lines { get; } = [];

    public List<string> Calls { get; } = [];

    protected override void OnCreate() => Calls.Add($"created with {count} and {picture?.Node.Name}");

    void Close() => Calls.Add("closed");

    void Select(int index) => Calls.Add($"selected {index}");

    void Switched(bool on) => Calls.Add($"switched {on}");

    public sealed class Line
    {
        public TextAnchor align;
        public Node? target;
    }
}
