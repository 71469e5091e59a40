/*
 * Checks the geometry of nodes, moving and searching in the tree, copying, and calls by name.
 * Rectangles are read without a step of the stage, so they have to be right as soon as a property
 * is set. Where hooks or signals matter, a Probe logs them, and Take clears what the setup has
 * written.
 */
using System.Numerics;

namespace Vesk.Scene.Tests.Core;

public sealed class NodeTests
{
    readonly Stage stage = new();

    [Fact]
    public void Rectangles_are_exact_at_once_also_when_hidden()
    {
        var outer = stage.Root.AddChild("outer");
        outer.Active = false;
        outer.Pivot = Vector2.Zero;
        outer.Size = new(400, 200);
        var inner = outer.AddChild("inner");
        inner.Stretch();
        inner.OffsetMin = new(10, 20);
        Assert.Equal(new Rect(10, 20, 390, 180), inner.WorldRect);

        outer.Width = 110;
        outer.Scale = new(2);
        outer.Rotation = 90;
        Assert.Equal(new Vector2(100, 180), inner.Size);
        // The middle of the inner node lies at (10 + 50, 20 + 90) = (60, 110) in the outer one.
        // Doubled that is (120, 220), and a quarter turn to the left makes it (-220, 120).
        AssertNear(new(-220, 120), inner.Position);
        AssertNear(new(5, 7), inner.ToLocal(inner.ToWorld(new(5, 7))));
    }

    [Theory]
    [InlineData(true, 30, 1)]
    [InlineData(false, 160, 2)]
    public void Moving_to_another_parent_keeps_the_place_on_screen_or_the_place_in_the_parent(
        bool keepPlace, float x, float scale)
    {
        var home = stage.Root.AddChild("home");
        home.X = 100;
        home.Scale = new(2);
        var node = stage.Root.AddChild("node");
        node.X = 30;
        // Keeping the place leaves the node at 30 with scale 1. Otherwise its 30 are read within
        // the new parent: 100 + 2 * 30 = 160, and it takes on the scale 2.
        node.SetParent(home, keepPlace);
        Assert.Equal(x, node.Position.X);
        Assert.Equal(scale, node.WorldScale.X);
    }

    [Theory]
    [InlineData("x", "x")]
    [InlineData("y", "a/b (1)/y")]
    [InlineData("b (1)/y", "a/b (1)/y")]
    [InlineData("X", null)]
    public void Search_takes_children_first_then_each_branch(string name, string? path)
    {
        var a = stage.Root.AddChild("a");
        // The search must find nodes in a hidden branch too. Of the two nodes named "y", the one
        // in this earlier branch wins, and "X" finds nothing because case counts.
        a.Active = false;
        a.AddChild("x");
        a.AddChild("b (1)").AddChild("y");
        stage.Root.AddChild("x").AddChild("y");
        Assert.Equal(path, stage.Root.Search(name)?.Path);
    }

    [Fact]
    public void A_copy_points_into_itself_and_leaves_code_listeners_behind()
    {
        var outside = stage.Root.AddChild("outside");
        var row = stage.Root.AddChild("row");
        var label = row.AddChild("label");
        var probe = row.Add<Probe>(probe =>
        {
            probe.Target = label;
            probe.Others = [label, outside];
        });
        probe.Fired.Bind(probe, "Hear");
        probe.Fired.Add(_ => Probe.Log.Add("code"));

        var copy = row.Clone().Require<Probe>();
        // The log uses the node's name, so the new one tells the copy's entry from one of the row.
        copy.Node.Name = "copy";
        Probe.Take();
        copy.Fired.Raise(copy, 3);

        // References to nodes within the row now point to their copies, while the one to the
        // outside stays. Of the listeners, the bound one was carried over and aimed at the copy;
        // the one added as code was not.
        Assert.Same(copy.Node[0], copy.Target);
        Assert.Equal([copy.Node[0], outside], copy.Others);
        Assert.Equal("copy.heard3", Probe.Take());
    }

    [Fact]
    public void Operations_are_called_by_name_and_may_be_missing()
    {
        stage.Root.AddChild("bridge").Add<FrameProbe>();
        Probe.Take();
        stage.Send("bridge", "Whisper", "hello");
        // An unknown operation and an unknown node are both passed over without an exception.
        stage.Send("bridge", "Shout", "hello");
        stage.Send("nobody", "Whisper", "hello");
        Assert.Equal("bridge.hello", Probe.Take());
    }

    static void AssertNear(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 0.01f, $"{actual}");
}
