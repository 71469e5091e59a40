namespace Vesk.App.Framework;

/// <summary>Makes a tap on a backdrop run another button, usually the one that closes the panel.</summary>
public sealed class PanelBg : Component
{
    public Node? triggerTarget;

    protected override void OnCreate() => Node.GetOrAdd<Button>().OnClick.Add(() => triggerTarget?.Get<Button>()?.Click());
}
