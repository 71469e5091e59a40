namespace Vesk.App.Store;

/// <summary>Something of the catalogue has become the learner's, perhaps long after it was paid.</summary>
public sealed class PurchaseMessage : Message
{
    public PurchaseMessage() => Publish();
}
