namespace Vesk.App.Framework;

/// <summary>Hands the selection of its object to a callback.</summary>
public sealed class EventTriggerListener : Component, ISelectHandler
{
    public Action? OnSelectEvent;

    public static EventTriggerListener Get(Node obj) => obj.GetOrAdd<EventTriggerListener>();

    public void OnSelect() => OnSelectEvent?.Invoke();
}
