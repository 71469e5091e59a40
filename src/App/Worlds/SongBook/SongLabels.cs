namespace Vesk.App.Worlds;

/// <summary>What is written on the cards of songs.</summary>
static class SongLabels
{
    const string BoldEnd = "</b>";

    /// <summary>The title in bold and who it is by, cut to the line.</summary>
    public static void ShowSong(this TextLengthControl line, Json_AnySong song)
    {
        line.SetTextWithEllipsis($"<b>{song.chineseName}{BoldEnd}{(song.artist == "" ? "" : $" - {song.artist}")}");
        if (!line.thisText.Value.Contains(BoldEnd))
            line.thisText.Value += BoldEnd;
    }

    /// <summary>One of the themes, by chance; empty without any.</summary>
    /// <param name="sparesLast">The last one then only comes up if there is no other.</param>
    public static string AnyTheme(this IEnumerable<Json_TagInfo> tags, bool sparesLast = false) =>
        tags.Where(tag => tag.category == "theme").ToArray() is { Length: > 0 } themes
            ? themes[Stage.Current.Random.Next(sparesLast ? Math.Max(1, themes.Length - 1) : themes.Length)].displayName
            : "";
}
