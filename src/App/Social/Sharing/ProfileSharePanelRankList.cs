namespace Vesk.App.Social;

/// <summary>The first lines of a board, and the learner's own line, on the card of the practice record.</summary>
public sealed class ProfileSharePanelRankList : VeskElement
{
    static readonly Color keyboardFace = Color.Rgb(0xF17A24);
    static readonly Color keyboardEdge = Color.Rgb(0xBF5A12);

    public Node rankUserItem = null!;

    public static string timeParseHourMin(int time) => ProfilePanel.timeParseHourMin_MinPad2(time);

    public void InitItemList(
        List<Json_ProfileLeaderboard> infoList, Json_ProfileUserRanking userInfo, string infoType, int itemCount)
    {
        var lines = infoList.Take(itemCount).ToList();
        foreach (var (item, info) in Node["Content"].CopyFirstChild(lines.Count).Zip(lines))
            InitRankItemInfo(item, info, infoType);

        if (app.userManager.me is not { } me)
            return;
        Fill(
            rankUserItem, PlaceOf(userInfo), me.NickName, LevelText($"{me.MyLevel?.levelNum}"),
            FigureOf(infoType, userInfo.totalActiveTime, userInfo.totalMusicCell, userInfo.practiceCount));
        ShowFrame(rankUserItem, me.AvatarFrameOrder);
        if (GlobalData.IsKeyboard)
        {
            var line = rankUserItem.Require<Image>();
            line.Color = keyboardFace;
            line.EdgeColor = keyboardEdge;
        }
    }

    public void InitRankItemInfo(Node item, Json_ProfileLeaderboard info, string dataType)
    {
        Fill(
            item, $"{info.rank}", info.nickname, LevelText(info.level),
            FigureOf(dataType, info.totalActiveTime, info.totalMusicCell, info.practiceCount));
        item.Require<AvatarLoader>("_avatar").Init(info.avatar);
        ShowFrame(item, info.avatarFrame);
    }

    static string LevelText(string number) =>
        $"{RankItem.GradeName(GlobalData.CurrentCourseGrade.ToString())} Level {number}";

    static string PlaceOf(Json_ProfileUserRanking own) =>
        Place.IsNumber(own.rank) ? $"{own.rank}" : Place.ShareText(own.leadingRatio);

    static string FigureOf(string type, int minutes, int cells, int runs) => type == "practice_time"
        ? timeParseHourMin(minutes)
        : ProfilePanel.CellText(cells, runs);

    static void Fill(Node item, string rank, string name, string level, string data)
    {
        item.Require<Text>("_rank").Value = rank;
        item.Require<Text>("name").Value = name;
        item.Require<Text>("level").Value = level;
        item.Require<Text>("data").Value = data;
    }

    void ShowFrame(Node item, int frame)
    {
        item["_avatarFrame"].Active = frame > 1;
        item.Require<Image>("_avatarFrame").Sprite = app.userManager.GetAvatarFrameByOrder(frame);
    }
}
