namespace Vesk.App.Store;

/// <summary>The colour in which the store marks and writes for the current instrument.</summary>
static class StoreColors
{
    public static Color Accent => GlobalData.CurrentInstrument switch
    {
        Instrument.Ukulele => Color.Rgb(0x0F8444),
        Instrument.Keyboard => Color.Rgb(0xF95C2B),
        _ => Color.Rgb(0x314D95),
    };

    public static Color Ink => GlobalData.CurrentInstrument switch
    {
        Instrument.Guitar => Color.Rgb(0x314D95),
        Instrument.Ukulele => Color.Rgb(0x0F8444),
        Instrument.Musicality => Color.Rgb(0x405080),
        _ => Color.Rgb(0x3E3A39),
    };
}
