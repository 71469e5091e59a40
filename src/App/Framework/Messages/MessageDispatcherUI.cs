/*
 * Keeps a list of listeners for each event name and calls them synchronously, in the order they
 * were added.
 */
using System.Collections;

namespace Vesk.App.Framework;

public delegate void UIEvent(Hashtable? param);

/// <summary>Events by name. A listener must not add or remove listeners of the name that is being dispatched.</summary>
public sealed class MessageDispatcherUI : Singleton<MessageDispatcherUI>
{
    readonly Dictionary<string, List<UIEvent>> UIMessageEventList = [];

    public void AddEventListener(string message, UIEvent callback)
    {
        // The first listener of a name creates its list; later ones are appended, and one added
        // twice is called twice.
        if (!UIMessageEventList.TryAdd(message, [callback]))
            UIMessageEventList[message].Add(callback);
    }

    public void RemoveEventListener(string message, UIEvent callback)
    {
        if (UIMessageEventList.TryGetValue(message, out var listeners) && listeners.Remove(callback) && listeners.Count == 0)
            UIMessageEventList.Remove(message);
    }

    public void DispatchMessage(string message, Hashtable? param = null)
    {
        // A name without listeners yields null, hence the empty list.
        foreach (var listener in UIMessageEventList.GetValueOrDefault(message) ?? [])
            listener(param);
    }
}
