namespace Vesk.App.Practice;

/// <summary>Colours a graphic for the dark ground of a performance or the light one of practice.</summary>
public sealed class ModeTint : Component
{
    public Color performance;
    public Color practice;

    Graphic graphic = null!;
    IRollSession? session;

    protected override void OnCreate()
    {
        graphic = Node.Require<Graphic>();
        session = Node.GetAbove<IRollSession>();
    }

    protected override void LateUpdate() => graphic.Color = session?.IsPerformance == false ? practice : performance;
}
