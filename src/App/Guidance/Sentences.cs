/*
 * Inserts a line break after Chinese punctuation marks, the first or all of them, using generated
 * regular expressions.
 */
using System.Text.RegularExpressions;

namespace Vesk.App.Guidance;

/// <summary>Breaks the guides' texts where a speaker would pause.</summary>
static partial class Sentences
{
    public static string BreakOnce(string text) => Pause().Replace(text, "$0\n", 1);

    public static string BreakAll(string text) => Pause().Replace(text, "$0\n");

    public static string BreakAtFullStops(string text) => FullStop().Replace(text, "$0\n");

    /// <summary>
    /// The lookahead needs a character after the mark, so a closing mark adds no empty line.
    /// </summary>
    [GeneratedRegex("[，。？！](?=.)")]
    private static partial Regex Pause();

    [GeneratedRegex("[。？！](?=.)")]
    private static partial Regex FullStop();
}
