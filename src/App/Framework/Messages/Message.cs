namespace Vesk.App.Framework;

/// <summary>
/// A notification that is routed by its class. Making one sends it: every constructor ends with <see cref="Publish"/>.
/// </summary>
public abstract class Message
{
    // Subclasses call it themselves, because this class's constructor runs before their fields are set.
    protected void Publish() => MessageManager.DispatchMessage(this);
}
