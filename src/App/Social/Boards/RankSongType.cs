using Vesk.App.Learning;

namespace Vesk.App.Social;

/// <summary>What a board of songs counts.</summary>
public enum RankSongType
{
    Play,
    MusicCell,
    Time,
}

public static class RankSongTypes
{
    /// <param name="board">The board's name on the server.</param>
    public static RankSongType Of(string board) => board switch
    {
        "MusicCellLifetime" or "MusicCellWeekly" => RankSongType.MusicCell,
        "ActiveTimeLifetime" or "ActiveTimeWeekly" => RankSongType.Time,
        _ => RankSongType.Play,
    };

    /// <summary>A count as it is shown; that of a time board is in seconds.</summary>
    public static string GetSongTypeStr(this RankSongType type, string sum) => type switch
    {
        RankSongType.MusicCell => $"{sum} {StrRes.GetText("300112")}",
        RankSongType.Time => $"{ServerText.Int(sum) / 3600}h{ServerText.Int(sum) / 60 % 60}min",
        _ => sum,
    };
}
