namespace Vesk.App.Framework;

/// <summary>
/// A notification that is routed by its class. Making one sends it: every constructor ends with <see cref="Publish"/>.
/// </summary>
public abstract class Message
{
    // Not done by this class's constructor, which runs before the fields of a subclass are set.
    protected void Publish() => MessageManager.DispatchMessage(this);
}
