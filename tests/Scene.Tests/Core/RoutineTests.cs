/*
 * Checks how long routines wait and what ends them. The constructor takes a probe past its start
 * and empties the log, so the tests see just what they cause themselves. Most of them use the
 * endless Probe.Count, whose numbers show how often a routine was resumed.
 */
using System.Collections;

namespace Vesk.Scene.Tests.Core;

public sealed class RoutineTests
{
    readonly Stage stage = new();
    readonly Probe probe;

    public RoutineTests()
    {
        probe = stage.Root.AddChild("a").Add<Probe>();
        stage.Step(0);
        Probe.Take();
    }

    [Theory]
    [InlineData("frame", 1)]
    [InlineData("frames", 7)]
    [InlineData("seconds", 30)]
    [InlineData("condition", 12)]
    [InlineData("routine", 15)]
    [InlineData("iterator", 6)]
    public void Waits_last_exactly(string kind, int frames)
    {
        var first = stage.Clock.Frame;
        // At 60 steps a second, 0.5 s are 30 frames, 0.25 s are 15 and 0.1 s are 6. Waiting for
        // another routine or iterator must not cost a frame on top of its own time.
        var routine = probe.StartRoutine(Once(kind switch
        {
            "frames" => Wait.Frames(7),
            "seconds" => Wait.Seconds(0.5),
            "condition" => Wait.Until(() => stage.Clock.Frame == first + 12),
            "routine" => probe.StartRoutine(Once(Wait.Seconds(0.25))),
            "iterator" => Once(Wait.Seconds(0.1)),
            _ => null,
        }));
        // The limit turns a wait that never ends into a failed check instead of a hanging test.
        while (!routine.IsDone && stage.Clock.Frame < 100)
            stage.Step(1 / 60.0);
        Assert.Equal(frames, stage.Clock.Frame - first);
    }

    [Fact]
    public void Starting_again_leaves_the_first_and_stopping_by_name_ends_both()
    {
        probe.StartRoutine(probe.Count("x", null));
        probe.StartRoutine(probe.Count("y", null));
        stage.Step(0.01);
        // Starting "y" left "x" running, but this call ends both, as both come from Count; neither
        // gets to 2.
        probe.RestartRoutine(probe.Count("z", null));
        stage.Step(0.01);
        probe.StopRoutine("Count");
        stage.Step(0.01);
        Assert.Equal("x0 y0 x1 y1 z0 z1", Probe.Take());
    }

    [Fact]
    public void Hiding_ends_routines_but_only_destroying_ends_delayed_calls()
    {
        probe.StartRoutine(probe.Count("x", null));
        probe.Every(1, () => Probe.Log.Add("tick"));
        probe.Node.Active = false;
        // Started on a hidden node, it does not even log "y0".
        probe.StartRoutine(probe.Count("y", null));
        // The ticks at 1 and 2 s arrive while the node is hidden. After it is shown again "x" does
        // not go on, and after the destruction no tick follows.
        stage.Run(2.5);
        probe.Node.Active = true;
        stage.Run(0.1);
        probe.Node.Destroy();
        stage.Run(2);
        Assert.Equal("x0 a.disable tick tick a.enable a.disable a.destroy", Probe.Take());
    }

    static IEnumerator Once(object? wait)
    {
        yield return wait;
    }
}
