using System.Globalization;

namespace Vesk.App.Framework;

/// <summary>The texts of the current region by id, and the region's data for phone and address forms.</summary>
[Scriptable]
public static class StrRes
{
    const int IdLength = 6;

    /// <summary>Never fails: a missing id gives a marker that is easy to spot on the screen.</summary>
    public static string GetText(string? strId)
    {
        if (string.IsNullOrEmpty(strId))
            return "-- key is empty";
        var text = Stage.Current.Shared<Languages>().Of(AppConst.Region)[GetUniformId(strId)].Text;
        return text == "" ? $"{strId} Not Found!" : text;
    }

    public static string Format(string? strId, params object?[] strs) =>
        string.Format(CultureInfo.InvariantCulture, GetText(strId), strs);

    public static string GetLevelStr(string? level, string? degree) =>
        string.IsNullOrEmpty(level) || string.IsNullOrEmpty(degree)
            ? ""
            : GetText(degree == "Primary" ? "400134" : "400135") + level;

    public static string GetUniformId(string originalId) => originalId.PadLeft(IdLength, '0');

    /// <summary>An array of objects with "name" and "code".</summary>
    public static JsonTree GetAreaCodes() =>
        GlobalData.ReadData($"AreaCodes_{AppConst.Region}") is { IsArray: true } codes ? codes : JsonTree.Missing;

    /// <summary>Provinces with their cities, and those with their districts.</summary>
    public static JsonTree GetPCDS() => GlobalData.ReadData("pcas");

    /// <summary>Gives templates their texts.</summary>
    internal sealed class TextTable : ITextTable
    {
        public string GetText(string id) => StrRes.GetText(id);
    }

    sealed class Languages
    {
        readonly Dictionary<string, JsonTree> regionLanguage = [];

        public JsonTree Of(string region)
        {
            if (!regionLanguage.TryGetValue(region, out var table))
                regionLanguage[region] = table = GlobalData.ReadData($"Language_{region}");
            return table;
        }
    }
}
