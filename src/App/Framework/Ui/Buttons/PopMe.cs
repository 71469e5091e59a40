namespace Vesk.App.Framework;

/// <summary>Makes the button on its object close the panel that it lies in.</summary>
public sealed class PopMe : Component
{
    protected override void OnCreate() => Node.GetOrAdd<Button>().OnClick.Add(() => Node.GetAbove<Panel>()?.PopMe());
}
