using System.Text.RegularExpressions;

namespace Vesk.Songs;

/// <summary>
/// The name by which a lesson asks for a song, which says how to make it: "guitar_jasmine_strum-s4_up2_speed90_barre".
/// </summary>
public sealed partial record SongName(string Text, string Instrument, string Tune, string Style, int Shift, int Speed,
    bool FullBarre)
{
    public const int FullSpeed = 100;

    public bool IsAccompaniment => StringPart.IsAccompaniment(Style);

    public static SongName Parse(string text)
    {
        if (Whole().Match(text) is not { Success: true, Groups: var groups })
            throw new ContentException($"\"{text}\" is not of the form instrument_tune_arrangement[_up5][_speed90][_barre]");
        return new SongName(text, groups[1].Value, groups[2].Value, groups[3].Value,
            groups[4].Success ? int.Parse(groups[4].Value) : 0,
            groups[5].Success ? int.Parse(groups[5].Value) : FullSpeed,
            groups[6].Success);
    }

    public override string ToString() => Text;

    [GeneratedRegex("^(guitar|ukulele|keyboard)_([A-Za-z0-9-]+)_([a-z0-9-]+)"
        + "(?:_up([0-9]{1,2}))?(?:_speed([1-9][0-9]{1,2}))?(_barre)?$")]
    private static partial Regex Whole();
}
