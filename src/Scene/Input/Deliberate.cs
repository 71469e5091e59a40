namespace Vesk.Scene;

/// <summary>
/// Marks a button whose answer can't be taken back. It can be clicked once the hand has rested for half a second, wherever that
/// was: a question may come up under a hand that meant something else.
/// </summary>
public sealed class Deliberate : Component;
