namespace Vesk.App.Framework;

/// <summary>Shows only the children that are named after the current instrument, such as "_guitar".</summary>
public sealed class CodeImageSelector : Component
{
    protected override void OnStart() => Node.ActiveOnly($"_{Module.Of(GlobalData.CurrentInstrument)}");
}
