using Vesk.App.Framework;

namespace Vesk.App.Tests.Framework;

public sealed class MessageTests : BareRun
{
    string heard = "";

    [Fact]
    public void A_message_walks_the_live_list_of_exactly_its_class()
    {
        void A(Message message)
        {
            heard += ((TestMsg)message).argument;
            MessageManager.RemoveMessage(typeof(TestMsg), A);
            MessageManager.RegisterMessage(typeof(TestMsg), _ => heard += "D");
        }

        MessageManager.RegisterMessage(typeof(Message), _ => heard += "base");
        MessageManager.RegisterMessage(typeof(TestMsg), A);
        MessageManager.RegisterMessage(typeof(TestMsg), _ => heard += "B");
        MessageManager.RegisterMessage(typeof(TestMsg), _ => heard += "C");
        _ = new TestMsg("A");
        Assert.Equal("ACD", heard);
    }

    [Fact]
    public void A_listening_component_hears_nothing_once_it_is_destroyed()
    {
        var listener = Stage.Root.AddChild("Listener").Add<Listener>();
        _ = new TestMsg("a");
        listener.Node.Destroy();
        _ = new TestMsg("b");
        Assert.Equal("a", listener.Heard);
    }

    [Fact]
    public void An_event_by_name_reaches_each_subscription()
    {
        var bus = MessageDispatcherUI.Instance;
        UIEvent listener = _ => heard += "x";
        bus.AddEventListener("coin", listener);
        bus.AddEventListener("coin", listener);
        bus.DispatchMessage("coin");
        bus.RemoveEventListener("coin", listener);
        bus.DispatchMessage("coin");
        bus.DispatchMessage("other");
        Assert.Equal("xxx", heard);
    }

    [Fact]
    public void Queued_actions_wait_for_the_component_survive_a_failure_and_never_join_the_running_batch()
    {
        var other = new Thread(() => EngoThread.executeInUpdate(() => heard += "a"));
        other.Start();
        other.Join();
        EngoThread.executeInUpdate(() => throw new InvalidOperationException());
        EngoThread.executeInUpdate(() => EngoThread.executeInUpdate(() => heard += "c"));
        EngoThread.executeInUpdate(() => heard += "b");
        Stage.Step(0.01);
        Assert.Equal("", heard);

        EngoThread.initEngoThread();
        Stage.Step(0.01);
        Assert.Equal("ab", heard);
        Assert.Single(Failures);
        Stage.Step(0.01);
        Assert.Equal("abc", heard);
    }

    sealed class Listener : VeskMono
    {
        public string Heard { get; private set; } = "";

        protected override void OnCreate() => Listen<TestMsg>(message => Heard += message.argument);
    }
}
