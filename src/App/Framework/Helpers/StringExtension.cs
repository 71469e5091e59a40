namespace Vesk.App.Framework;

/// <summary>Measures texts.</summary>
[Scriptable]
public static class StringExtension
{
    /// <summary>The width on one line, in the size and weight of a text control.</summary>
    public static int CalculateLengthOfText(this string message, Text tex) => (int)MathF.Ceiling(tex.Measure(message));
}
