namespace Vesk.App.Learning;

/// <summary>The colours of the course board and its cards for one instrument and grade.</summary>
sealed record BoardColors(
    int Ground, int Card, int Strip, int Finished, int Wave = BoardColors.Paper, int? Bar = null, int? Inner = null,
    int Title = 0xFFFFFF)
{
    const int Paper = 0xFFF6E6;
    const int Ink = 0x1E2452;

    /// <summary>A lighter shade of what the gears stand before.</summary>
    public Color Gear => Color.Lerp(Color.Rgb(Inner ?? Ground), Color.Rgb(0xFFDDBF), 0.18f);

    public Color Roller => Color.Lerp(Color.Rgb(Inner ?? Ground), Color.Rgb(Ink), 0.16f);

    public static BoardColors Current => (GlobalData.CurrentInstrument, GlobalData.IsIntermediate) switch
    {
        (Instrument.Guitar, true) => new(0xFF9A50, 0x86ABFF, 0xF3C641, 0x86ABFF, Title: Ink),
        (Instrument.Ukulele, false) => new(0x2FA39A, 0xFFDDBF, 0x2F4A96, 0x80CDF8),
        (Instrument.Ukulele, true) =>
            new(0xF9B04E, 0xFFEBB7, 0xF57722, 0xC2E486, Wave: 0xC2E486, Bar: 0x0C9463, Inner: Ink, Title: Ink),
        (Instrument.Keyboard, _) => new(0xF17A24, 0xD3E3EA, 0xC3A8D6, 0xF17A24, Title: Ink),
        _ => new(0xE05454, 0x80CDF8, 0x80CDF8, 0x80CDF8),
    };
}
