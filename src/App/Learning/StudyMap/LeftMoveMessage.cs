namespace Vesk.App.Learning;

/// <summary>A map was moved, by the learner or by an unlock.</summary>
public sealed class LeftMoveMessage : Message
{
    public LeftMoveMessage() => Publish();
}
