namespace Vesk.App.Framework;

/// <summary>Delivers a message, at once and in order, to the handlers of exactly its class.</summary>
public static class MessageManager
{
    public static void RegisterMessage(Type msgType, Action<Message> handler) => GetHandlers(msgType).Add(handler);

    public static void RemoveMessage(Type msgType, Action<Message> handler) => GetHandlers(msgType).Remove(handler);

    /// <summary>Walks the live list: a handler added meanwhile runs too, and one that removes itself skips the next.</summary>
    public static void DispatchMessage(Message msg)
    {
        var handlers = GetHandlers(msg.GetType());
        if (Logger.IsEnabled("bind"))
            Logger.Log("bind", $"dispatch msg:{msg.GetType().Name} handlersCount:{handlers.Count}");
        for (var index = 0; index < handlers.Count; index++)
            handlers[index](msg);
    }

    public static List<Action<Message>> GetHandlers(Type msgType)
    {
        var msgsHandlers = Stage.Current.Shared<Table>();
        if (!msgsHandlers.TryGetValue(msgType, out var handlers))
            msgsHandlers[msgType] = handlers = [];
        return handlers;
    }

    sealed class Table : Dictionary<Type, List<Action<Message>>>;
}
