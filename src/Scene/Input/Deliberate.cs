namespace Vesk.Scene;

/// <summary>
/// Marks a button whose answer can't be taken back. It can be clicked once it has been in view and the hand has rested, wherever
/// that was, for half a second: a question may come up under a hand that means something else.
/// </summary>
public sealed class Deliberate : Component
{
    /// <summary>When it came up, in seconds of the clock.</summary>
    internal double Since { get; private set; }

    protected override void OnEnable() => Since = Clock.Time;
}
