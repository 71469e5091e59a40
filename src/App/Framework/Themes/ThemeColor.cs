namespace Vesk.App.Framework;

/// <summary>Gives its graphic a colour for one instrument.</summary>
public sealed class ThemeColor : Component
{
    public Instrument instrument;
    public Color color = Color.White;

    protected override void OnCreate()
    {
        if (instrument == GlobalData.CurrentInstrument && Node.Get<Graphic>() is { } graphic)
            graphic.Color = color;
    }
}
