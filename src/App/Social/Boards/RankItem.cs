using System.Globalization;
using Vesk.App.Learning;

namespace Vesk.App.Social;

/// <summary>A learner's line on the leaderboard of one song.</summary>
public sealed class RankItem : VeskElement
{
    /// <summary>Writes a score as a percentage with two decimals.</summary>
    public static string ScoreToText(string score) =>
        double.TryParse(score, CultureInfo.InvariantCulture, out var value)
            ? (value * 100).ToString("F2", CultureInfo.InvariantCulture)
            : "0";

    /// <summary>What a learner has reached on the current instrument.</summary>
    public static Json_ProfileUserLevels? LevelOf(List<Json_ProfileUserLevels> levels, string degree) =>
        levels.FindLast(level => IsCurrent(level.instrumentName) && level.degree == degree);

    public static string GradeName(string degree) => degree switch
    {
        nameof(CourseGrade.Primary) => StrRes.GetText("302502"),
        nameof(CourseGrade.Intermediate) => StrRes.GetText("302503"),
        _ => "",
    };

    /// <summary>The grade whose levels count on a lesson's board: outside the courses its own, else the learner's.</summary>
    public static string DegreeOf(VeskLesson? lesson) =>
        PlaygroundManager.Instance?.IsOutsideCourses == true && lesson is VeskSong { degree: not "" } song
            ? song.degree
            : GlobalData.CurrentCourseGrade.ToString();

    public void Init(Json_leaderboardInfo data, string degree)
    {
        Node.Require<AvatarLoader>("_avatar").Init(data.avatar);
        var frame = ServerText.Int(data.avatarFrame);
        Node["_avatarFrame"].Active = frame > 0;
        Node["_emptyFrame"].Active = data.avatarFrame == "0";
        Node.Require<Image>("_avatarFrame").Sprite = app.userManager.GetAvatarFrameByOrder(frame);
        var level = LevelOf(data.levels, degree);
        Show(data.rank, data.nickname, ScoreToText(data.score), $"{GradeName(degree)} {level?.chineseName}");
    }

    /// <summary>Fills the learner's own line, whose picture follows the profile.</summary>
    public void InitOwn(string rank, string score, string degree)
    {
        var me = app.userManager.me;
        var level = me?.levels.FindLast(level => IsCurrent(level.instrumentName) && level.degree == degree);
        Show(rank, me?.NickName ?? "", ScoreToText(score), $"{GradeName(degree)} {level?.chineseName}");
    }

    static bool IsCurrent(string instrument) => instrument == GlobalData.CurrentInstrument.ToString();

    void Show(string rank, string nickname, string score, string level)
    {
        Node.Require<Text>("_rank").Value = rank;
        Node.Require<Text>("_name").Value = nickname.Replace(' ', '\u00A0');
        Node.Require<Text>("_score").Value = score;
        Node.Require<Text>("_level").Value = level;
    }
}
