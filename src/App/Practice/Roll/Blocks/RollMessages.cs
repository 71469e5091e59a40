namespace Vesk.App.Practice;

/// <summary>
/// A message that a block makes once and sends for each note that it serves, so that playing leaves no garbage.
/// </summary>
public abstract class RollMessage : Message
{
    internal void Send() => Publish();
}

/// <summary>A block is about to reach the time line.</summary>
public sealed class HitMsg(Roll roll) : RollMessage
{
    public Roll roll { get; } = roll;
}

/// <summary>A block has come within a measure and a quarter of the time line.</summary>
public sealed class RollNearTimeLineMessage(Roll roll) : RollMessage
{
    public Roll roll { get; } = roll;
}

/// <summary>A block was judged. The grade is not yet shown or recorded, so a listener can still veto it.</summary>
public sealed class RollHitMessage(Roll hitRoll) : RollMessage
{
    public Roll hitRoll { get; } = hitRoll;
}

/// <summary>A judgement is complete.</summary>
public sealed class RollHitGuideButtonMessage(Roll hitRoll) : RollMessage
{
    public Roll hitRoll { get; } = hitRoll;
}
