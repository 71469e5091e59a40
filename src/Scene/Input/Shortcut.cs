namespace Vesk.Scene;

/// <summary>Has keys of the keyboard click this object wherever the pointer could. No screen sees such a key then.</summary>
public sealed class Shortcut : Component
{
    public Key[] Keys { get; set; } = [];

    /// <summary>Shows that a key would do it, as long as the keyboard is in use.</summary>
    public Node? Ring { get; set; }

    protected internal override void Update() => Ring?.Active = Stage.Shared<Input>().IsByKeyboard;
}
