/*
 * Checks the order of a component's hooks and of the phases in a frame, and how the stage deals
 * with failures and with work on other threads. Probes write their hooks into the log of the
 * current stage, and Probe.Take returns and empties it, so an expected text covers what happened
 * since the previous call. The stage moves on just when a test calls Step or Run.
 */
using System.Collections;

namespace Vesk.Scene.Tests.Core;

public sealed class LifeTests
{
    readonly Stage stage = new();

    [Fact]
    public void Hooks_come_in_order_and_hidden_objects_wait()
    {
        var a = new Node("a");
        a.Add<Probe>();
        a.AddChild("b").Add<Probe>();
        var hidden = a.AddChild("c");
        hidden.Active = false;
        hidden.Add<Probe>();

        // Nothing is logged before the tree joins the stage. Then create reaches the whole visible
        // tree before the first enable, so that a component can rely on the others when it is
        // enabled. The hidden branch gets neither until it is shown.
        a.SetParent(stage.Root);
        Assert.Equal("a.create b.create a.enable b.enable", Probe.Take());
        stage.Run(1);
        Assert.Equal("a.start b.start", Probe.Take());
        hidden.Active = true;
        Assert.Equal("c.create c.enable", Probe.Take());
        a.Destroy();
        Assert.Equal("a.disable b.disable c.disable a.destroy b.destroy c.destroy", Probe.Take());
        Assert.Null(stage.Root.Search("b"));
    }

    [Fact]
    public void A_frame_runs_its_phases_in_order_and_none_while_paused()
    {
        var probe = stage.Root.AddChild("a").Add<FrameProbe>();
        probe.StartRoutine(probe.Count("routine", null));
        probe.StartRoutine(probe.Count("drawn", Wait.EndOfFrame));
        probe.Node.TweenValue(0, 1, 9, _ => Probe.Log.Add("tween"));
        stage.DrawPhase += () => Probe.Log.Add("draw");
        stage.LayoutPhase += () => Probe.Log.Add("layout");
        stage.Post(() => Probe.Log.Add("posted"));
        // Drops the hooks so far and the "routine0" and "drawn0" that the routines logged at once
        // when they were started.
        Probe.Take();

        stage.Step(0.04);
        Assert.Equal("posted a.start a.fixed a.fixed a.update routine1 tween a.late layout draw drawn1", Probe.Take());
        stage.IsPaused = true;
        stage.Step(0.04);
        stage.IsPaused = false;
        Assert.Equal("a.pauseTrue a.pauseFalse", Probe.Take());
        // A long step is cut to 0.1 s and the paused one adds nothing: 0.04 + 0.1 = 0.14.
        stage.Step(60);
        Assert.Equal(0.14, stage.Clock.Time, 6);
    }

    [Fact]
    public void Switching_off_and_on_within_a_frame_updates_once()
    {
        var probe = stage.Root.AddChild("a").Add<FrameProbe>();
        probe.Enabled = false;
        // Being switched on again before the frame must not enter the probe twice among those to
        // update.
        probe.Enabled = true;
        stage.Step(0.01);
        Assert.Single(Probe.Log, "a.update");
    }

    [Fact]
    public void An_old_screen_never_wipes_its_successor()
    {
        var old = stage.Root.AddChild("old").Add<Probe>();
        var successor = stage.Root.AddChild("new").Add<FrameProbe>();
        old.Node.Destroy();
        // The later probe is found by its base type, and the end of the older one must not clear
        // that entry.
        Assert.Same(successor, stage.Live<Probe>());
        successor.Remove();
        Assert.Null(stage.Live<Probe>());
    }

    [Theory]
    [InlineData("create")]
    [InlineData("start")]
    [InlineData("update")]
    [InlineData("heard1")]
    public void A_failure_is_reported_with_its_path_and_the_others_go_on(string hook)
    {
        var reports = new List<string>();
        stage.Failed += (path, failure) => reports.Add($"{path} {failure.Message}");
        // Fails is set in the callback, because on a node of the stage the create hook already
        // runs within Add.
        var broken = stage.Root.AddChild("a").AddChild("b").Add<FrameProbe>(probe => probe.Fails = hook);
        var sound = stage.Root.AddChild("c").Add<FrameProbe>();
        broken.Fired.Bind(broken, "Hear");
        // Bound second, so this probe hears the signal after the broken one has thrown.
        broken.Fired.Bind(sound, "Hear");

        stage.Step(0.01);
        broken.Fired.Raise(broken, 1);

        Assert.Equal([$"a/b {hook}"], reports);
        Assert.Contains($"c.{hook}", Probe.Log);
    }

    [Fact]
    public void Work_on_another_thread_arrives_at_the_start_of_a_later_frame()
    {
        var job = stage.Background(() => 42, done => Probe.Log.Add($"{done.Result}"));
        // The work is over here, but the job counts as done only when a step delivers it. That
        // keeps the callback in step with the frames.
        Assert.True(stage.WaitUntilIdle(TimeSpan.FromMinutes(1)));
        Assert.False(job.IsDone);
        stage.Step(0.01);
        Assert.Equal("42", Probe.Take());
    }

    [Fact]
    public void A_failure_on_another_thread_is_reported_once_unless_somebody_asks_for_it()
    {
        var reports = new List<string>();
        stage.Failed += (_, failure) => reports.Add(failure.Message);
        var probe = stage.Root.AddChild("a").Add<FrameProbe>();
        Exception? seen = null;

        // A callback that does not look at the job leaves the failure to be reported, and reading
        // Result throws it on to the same end. Reading Error, in a callback or after a yield,
        // counts as asking and keeps it out of the reports.
        Fail("alone");
        Fail("ignored", _ => { });
        Fail("thrown on", job => Probe.Log.Add($"{job.Result}"));
        Fail("asked", job => seen = job.Error);
        probe.StartRoutine(AskLater());
        Assert.True(stage.WaitUntilIdle(TimeSpan.FromMinutes(1)));
        stage.Run(1);

        Assert.Equal("asked", seen?.Message);
        // Sorted, because the order in which the jobs end is not fixed.
        Assert.Equal(["alone", "ignored", "thrown on"], reports.Order());

        Job<int> Fail(string message, Action<Job<int>>? done = null) =>
            stage.Background(() => Task.FromException<int>(new IOException(message)), done);

        IEnumerator AskLater()
        {
            var job = Fail("awaited");
            yield return job;
            Assert.NotNull(job.Error);
        }
    }
}
