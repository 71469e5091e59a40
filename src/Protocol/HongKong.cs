using System.Text.RegularExpressions;

namespace Vesk.Protocol;

/// <summary>Hong Kong reads what is written for Taiwan, but for a few words.</summary>
public static class HongKong
{
    static readonly (string Taiwan, string Own)[] Words =
    [
        ("烏克麗麗", "夏威夷小結他"), ("吉他", "結他"), ("刷(?!新)", "掃"), ("樂團", "樂隊"), ("移調夾", "變調夾"), ("裡", "裏"), ("什麼", "甚麼"), ("著(?!名|作)", "着"),
    ];

    public static string Wording(string traditional) =>
        Words.Aggregate(traditional, (text, word) => Regex.Replace(text, word.Taiwan, word.Own));

    /// <summary>Words that are sung change only where each character keeps its note.</summary>
    public static string Lyrics(string traditional) => Words.Aggregate(traditional, (text, word) =>
        Regex.Replace(text, word.Taiwan, match => match.Length == word.Own.Length ? word.Own : match.Value));
}
