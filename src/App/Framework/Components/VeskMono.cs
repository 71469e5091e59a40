namespace Vesk.App.Framework;

/// <summary>The base of the app's components.</summary>
public abstract class VeskMono : Component
{
    public static Tracker tracker => Tracker.Instance;

    /// <summary>Handles the messages of one class until this component's object is destroyed.</summary>
    protected void Listen<T>(Action<T> handler) where T : Message =>
        Node.GetOrAdd<MessageSubscriptions>().Add(typeof(T), message => handler((T)message));
}
