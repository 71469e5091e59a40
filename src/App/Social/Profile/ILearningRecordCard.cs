namespace Vesk.App.Social;

/// <summary>The card with the learner's record, which the profile page opens and then fills.</summary>
public interface ILearningRecordCard
{
    /// <param name="practiceType">The id of the span's name.</param>
    void SetDataType(
        DataType dataType, TimeType statisticsTime, string practiceType, string tallyoLogSource, string tallyoLogTimePeriod);

    /// <summary>Shows the first lines of a board.</summary>
    /// <param name="infoType">"practice_time" or "music_cell".</param>
    void ShowRankList(List<Json_ProfileLeaderboard> infoList, Json_ProfileUserRanking userInfo, string infoType, int itemCount);

    /// <summary>Shows a written picture in place of a board.</summary>
    void ShowText(string textType);

    void SetData(string score, int rank, float leadingRatio);

    void SetMusicalityBottom(bool isShowRank);
}
