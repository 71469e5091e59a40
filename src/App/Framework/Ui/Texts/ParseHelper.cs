namespace Vesk.App.Framework;

/// <summary>Reads flags from texts, and shortens names and prices.</summary>
public static class ParseHelper
{
    public static bool ToBool(string? text)
    {
        if (text is "true" or "True" or "on" or "yes")
            return true;
        if (text is not ("false" or "False" or "off" or "no"))
            Logger.Error("Invalid string when trying to convert to bool");
        return false;
    }

    /// <summary>Cuts a text with "..." at a weight: a Latin letter counts 1, a Chinese character 2.</summary>
    public static string ToLimitedString(string mString, int limitCount)
    {
        for (int i = 0, weight = 0; i < mString.Length; i++)
        {
            if (weight >= limitCount)
                return mString[..i] + TextCutter.Dots;
            weight += mString[i] switch { >= '\u4E00' and <= '\u9FA5' => 2, < '\u0100' => 1, _ => 0 };
        }
        return mString;
    }

    /// <summary>Drops the zeros at the end of a fraction, and the point when nothing follows it.</summary>
    public static string RemoveTrim(string str)
    {
        if (str.IndexOf('.') <= 0)
            return str;
        var trimmed = str.TrimEnd('0');
        return trimmed.EndsWith('.') ? trimmed[..^1] : trimmed;
    }
}
