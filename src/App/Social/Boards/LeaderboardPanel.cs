using System.Globalization;
using Vesk.App.Learning;

namespace Vesk.App.Social;

/// <summary>The board of the lesson just played, over its result.</summary>
public sealed class LeaderboardPanel : Panel
{
    const float CountSeconds = 0.5f;
    const float RowHeight = 100;
    const float RoomBelowRows = 30;
    const int FewestRows = 3;

    VeskLesson? Lesson => app.playgroundManager.GetLessonData();

    public override void OnOpen()
    {
        Node["Leaderboard"].Active = Node["OwnRank"].Active = false;
        Need(new Http_leaderboardOfOnePractice
        {
            userId = ServerInterface.getUserId(), practiceId = Lesson?.id ?? "", latitude = "32", longitude = "31",
        }, OnGetLeaderboard);
    }

    public override void OnClose()
    {
    }

    void OnGetLeaderboard(Json_leaderboardOfOnePractice data)
    {
        Node["Leaderboard"].Active = Node["OwnRank"].Active = true;
        Node.Require<Text>("DescribeMessage").Value =
            $"《{Lesson?.chineseName.Replace(' ', '\u00A0')}》{StrRes.GetText("100101")}";
        var degree = RankItem.DegreeOf(Lesson);
        foreach (var (row, entry) in Node["Content"].CopyFirstChild(data.leaderboard.Count).Zip(data.leaderboard))
            row.Require<RankItem>().Init(entry, degree);
        FitBoard(data.leaderboard.Count);

        var rank = data.userRanking.rank;
        var own = Node.Require<RankItem>("OwnRank");
        // The run just played, which need not be the best one.
        var score = (app.playgroundManager.GetLessonState() as ScoredState)?.score ?? 0;
        Node.TweenValue(0, score, CountSeconds, value => own.InitOwn(
            ServerText.Int(rank) > 0 ? rank : StrRes.GetText("100102"), value.ToString(CultureInfo.InvariantCulture), degree));
    }

    /// <summary>A board with few names is only as high as they need, and the bird cheers where the second would stand.</summary>
    void FitBoard(int rows)
    {
        var list = Node["List"];
        Node["Leaderboard"].Height -= Math.Max(0, list.Height - RowHeight * Math.Max(rows, FewestRows) - RoomBelowRows);
        list["Teacher"].Active = rows < 2;
    }
}
