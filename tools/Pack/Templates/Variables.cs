/*
 * Replaces the gaps in attribute values. With makes a new set and leaves the old one unchanged, so
 * an inner scope cannot disturb an outer one. Fill puts in a known name's text as it is, and hands
 * anything else to Arithmetic, with NumberOf to look up the names in it.
 */
using System.Collections.Immutable;
using System.Globalization;
using System.Text.RegularExpressions;

namespace Vesk.Pack;

/// <summary>The values of parameters and loops, which <c>$name</c> and <c>${…}</c> put into attributes.</summary>
sealed partial class Variables(ImmutableDictionary<string, string> values)
{
    public static readonly Variables None = new(ImmutableDictionary<string, string>.Empty);

    public Variables With(string name, string value) => new(values.SetItem(name, value));

    public Setting Fill(Setting setting) =>
        setting.Value.Contains('$')
            ? setting with { Value = Gap().Replace(setting.Value, gap => Fill(gap, setting.Place)) }
            : setting;

    string Fill(Match gap, Place place)
    {
        if (gap.Value == "$$")
            return "$";
        var text = gap.Groups["text"].Value.Trim();
        if (values.TryGetValue(text, out var value))
            return value;
        var result = new Arithmetic(text, name => NumberOf(name, place), place).Evaluate();
        // Adding 0 turns a negative zero into 0: -0.00001 rounds to -0, which could be written as
        // "-0".
        return (Math.Round(result, 4) + 0).ToString(CultureInfo.InvariantCulture);
    }

    double NumberOf(string name, Place place)
    {
        if (!values.TryGetValue(name, out var value))
            throw ContentException.Unknown(place, "parameter", name, values.Keys);
        return double.TryParse(value, CultureInfo.InvariantCulture, out var number)
            ? number
            : throw new ContentException(place, $"the parameter '{name}' is '{value}', not a number");
    }

    /// <summary>
    /// A doubled sign stands for one, so "$$name" gives the text "$name" and not a value.
    /// </summary>
    [GeneratedRegex(@"\$\$|\$(?<text>[A-Za-z][A-Za-z0-9]*)|\$\{(?<text>[^}]*)\}")]
    private static partial Regex Gap();
}
