namespace Vesk.App.Framework;

/// <summary>Chooses the instrument in a scene that is tried without the launch screen.</summary>
public sealed class ConfigSettings : Component
{
    public Instrument startInstrument = Instrument.Guitar;

    protected override void OnCreate() => GlobalData.CurrentInstrument = startInstrument;
}
