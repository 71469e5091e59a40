namespace Vesk.Scene;

/// <summary>A component that takes part in every frame's layout while it is shown.</summary>
public abstract class LayoutController : Component
{
    protected override void OnEnable() => Stage.Shared<Layout>().Add(this);

    protected override void OnDisable() => Stage.Shared<Layout>().Remove(this);
}
