/*
 * Checks the values that tweens, sequences and clips give to a node at chosen times, and which
 * completion calls they make. A test starts the movement, runs the stage for some seconds and
 * compares the position with a number worked out by hand. Completions go into Probe.Log, though no
 * probe is attached, and Take returns them.
 */
using System.Numerics;

namespace Vesk.Scene.Tests.Core;

public sealed class TweenTests
{
    readonly Stage stage = new();
    readonly Node node;

    public TweenTests() => node = stage.Root.AddChild("a");

    [Theory]
    [InlineData(1, false, 0.5, 75)]
    [InlineData(1, false, 3, 100)]
    [InlineData(Tween.Forever, false, 7.5, 75)]
    [InlineData(2, true, 1.9, 19)]
    [InlineData(2, true, 3, 0)]
    public void Moves_with_the_default_ease_also_while_hidden(int loops, bool yoyo, double seconds, float x)
    {
        node.Active = false;
        // The default ease slows down towards the end: halfway it has reached 1 - 0.5 * 0.5 =
        // 0.75. A yoyo runs the same curve backwards, so at 1.9 s it stands where it was at 0.1 s,
        // 1 - 0.9 * 0.9 = 0.19.
        node.TweenX(100, 1).Loop(loops, yoyo);
        stage.Run(seconds);
        Assert.Equal(x, node.X, 0.01f);
    }

    [Fact]
    public void Every_ease_runs_from_start_to_end_without_a_jump()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            for (var i = 0; i < 1000; i++)
                Assert.True(Math.Abs(ease.At((i + 1) / 1000f) - ease.At(i / 1000f)) < 0.05f, $"{ease} at {i}");
        }
    }

    [Fact]
    public void A_later_tween_takes_over_its_axis_and_the_older_still_completes()
    {
        node.TweenAnchored(new(100, 100), 2).OnComplete(() => Probe.Log.Add("older"));
        // From 0.5 s on this tween owns X and ends at 1 s. The older one runs until 2 s, moving Y
        // alone, and must not pull X back to 100.
        node.TweenX(-5, 0.5).Delay(0.5);
        stage.Run(3);
        Assert.Equal(new Vector2(-5, 100), node.AnchoredPosition);
        Assert.Equal("older", Probe.Take());
    }

    [Fact]
    public void A_looping_sequence_repeats_its_steps_and_calls()
    {
        var sequence = node.Sequence()
            .Append(node.TweenX(10, 1).Linear())
            .Append(node.TweenX(30, 1).Linear())
            .Insert(1.5, () => Probe.Log.Add($"{MathF.Round(node.X)}"))
            .Loop();
        // A pass takes 2 s, and the call at 1.5 s sees X halfway between 10 and 30. By 4.5 s it
        // came twice, at 1.5 and 3.5 s, and the third pass has got to 5.
        stage.Run(4.5);
        sequence.Pause();
        stage.Run(1);
        Assert.Equal(5, node.X, 0.01f);
        Assert.Equal("20 20", Probe.Take());
        sequence.Rewind();
        Assert.Equal(0, node.X);
    }

    [Fact]
    public void Killing_or_destroying_one_screen_leaves_the_others_and_completes_nothing()
    {
        var child = node.AddChild("child");
        var doomed = stage.Root.AddChild("doomed");
        var other = stage.Root.AddChild("other");
        foreach (var moved in new[] { child, doomed, other })
            moved.TweenX(100, 1).OnComplete(() => Probe.Log.Add(moved.Name));
        stage.Run(0.5);
        // Goes down to the child, which stays at the 75 it had reached.
        node.KillTweens(deep: true);
        doomed.Destroy();
        stage.Run(1);
        Assert.Equal(75, child.X, 0.01f);
        Assert.Equal("other", Probe.Take());
    }

    [Fact]
    public void A_clip_moves_named_children_and_hands_over_to_the_next()
    {
        var wing = node.AddChild("wing");
        wing.Rotation = 10;
        var flap =
            new Track { Path = "wing", Property = TrackProperty.Rotation, Relative = true, Keys = "0: 0; 1: 40 linear; 2: 0" };
        var animator = node.Add<Animator>(animator => animator.Clips =
        [
            new Clip { Name = "wave", Trigger = "Play", Next = "idle", Tracks = [flap] },
            new Clip { Name = "idle", Length = 1, Loop = true },
        ]);
        animator.OnFinished.Add(Probe.Log.Add);

        animator.SetTrigger("Play");
        stage.Run(0.5);
        // The relative track adds to the 10 that the wing had: half of 40 makes 30. Later the last
        // key, 0, brings it back to exactly 10.
        Assert.Equal(30, wing.Rotation, 0.01f);
        stage.Run(5);
        // Without a length of its own, the clip lasts until its last key. The looping "idle" after
        // it never finishes, so just "wave" is logged.
        Assert.Equal(2, animator.LengthOf("wave"));
        Assert.Equal(10, wing.Rotation);
        Assert.Equal("idle", animator.Current?.Name);
        Assert.Equal("wave", Probe.Take());
    }
}
