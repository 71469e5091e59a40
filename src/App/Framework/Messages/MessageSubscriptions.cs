namespace Vesk.App.Framework;

/// <summary>Holds the message handlers of an object's components and removes them when the object is destroyed.</summary>
sealed class MessageSubscriptions : Component
{
    readonly List<(Type Type, Action<Message> Handler)> subscriptions = [];

    public void Add(Type type, Action<Message> handler)
    {
        subscriptions.Add((type, handler));
        MessageManager.RegisterMessage(type, handler);
    }

    protected override void OnDestroy() =>
        subscriptions.ForEach(entry => MessageManager.RemoveMessage(entry.Type, entry.Handler));
}
