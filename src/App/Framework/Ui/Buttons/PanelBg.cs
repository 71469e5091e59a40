namespace Vesk.App.Framework;

/// <summary>Makes a tap on a backdrop run another button, usually the one that closes the panel, as long as that is there.</summary>
public sealed class PanelBg : Component
{
    public Node? triggerTarget;

    protected override void OnCreate() => Node.GetOrAdd<Button>().OnClick.Add(() =>
    {
        if (triggerTarget is { ActiveInHierarchy: true })
            triggerTarget.Get<Button>()?.Click();
    });
}
