/*
 * Turns the board of figures into a ranking list and back. FindRanks connects a rank button on
 * both figure frames and the back button to ShowRanks, which swaps the panels, fills the list and
 * plays the turn. RefreshRankPanel reads the figures of the chosen period and writes one row per
 * entry, then the learner's own row, which takes name, level and picture from the user object.
 * Colours and backgrounds are picked by getInstrumentIdx.
 */
namespace Vesk.App.Social;

// Where the learner stands among all others, on the same board as the figures.
public sealed partial class ProfilePanel
{
    const float TurnSeconds = 0.3f;
    const int RowsInView = 5;
    const float SecondsBetweenRows = 0.04f;

    /// <summary>
    /// This and the two arrays below are indexed by getInstrumentIdx and need an entry for each
    /// instrument that can be current.
    /// </summary>
    public Color[] rank_TitleLabelColor = [];
    public Color[] rank_NickNameLabelColor = [];
    public Color[] rank_ItemBgColor = [];

    Node rankPanel = null!;
    Node rankUserItem = null!;
    Text rankTitleLabel = null!;
    Texture?[] rankGradeBg = [];

    /// <summary>
    /// A rank that counts as a number is shown large; otherwise the text tells the learner's share
    /// of the field.
    /// </summary>
    public static string RankText(int rank, float leadingRatio) =>
        Place.IsNumber(rank) ? $"<size=74>{rank}</size>" : Place.ShareText(leadingRatio);

    void FindRanks()
    {
        rankPanel = Node["rank"];
        rankUserItem = rankPanel["my_rank"];
        rankTitleLabel = Node.Require<Text>("content");
        rankPanel.Require<Button>("back").OnClick.Add(() => ShowRanks(false));
        // The two frames must have been found already, so OnCreate calls FindFigures before this
        // method.
        foreach (var frame in new[] { practiceTimeFrame, musicCellFrame })
        {
            var button = frame.Require<Button>("rank_button");
            button.Node.Active = AppConst.IsRegion_CN;
            button.OnClick.Add(() =>
            {
                ViewLearningRecordsTallyoLog(false);
                ShowRanks(true);
            });
        }
        if (!AppConst.IsRegion_CN)
            Node["mainPanel/share"].X = 0;
        var pictures = ResLoader.LoadABWithDependencies("base/profilepanel/imgs");
        // Same order as getInstrumentIdx. If the bundle is missing, the entries are null and the
        // list still has its four places.
        rankGradeBg = [.. new[] { "guitar", "ukll", "musicality", "keyboard" }
            .Select(name => pictures?.Load<Texture>($"bg_{name}"))];
    }

    void ShowRanks(bool areShown)
    {
        rankPanel.Active = areShown;
        practiceTimePanel.Active = Node["toggle_score_time"].Active = Node["mainPanel"].Active = !areShown;
        // Must follow the change of rankPanel.Active, because RefreshRankPanel returns at once
        // while the panel is hidden.
        RefreshRankPanel();

        // The board turns over and shows its other side.
        var board = Node.Require<Pose>("Board");
        // The contents have already been swapped; the board just widens from 0 to its full width.
        Node.TweenValue(0, 1, TurnSeconds, share => board.Stretch = new(share, 1)).Ease(Ease.OutSine);
    }

    void RefreshRankPanel()
    {
        if (!rankPanel.Active)
            return;
        rankTitleLabel.Value = StrRes.GetText(ShowsTime ? "300101" : "300109");
        // Without figures a new record is used, and the panel is drawn from its default values.
        var data = Figures is { } figures ? Of(figures, Period) : new();
        var rows = rankPanel["Scroll View/Viewport/Content"].CopyFirstChild(data.leaderboard.Count);
        foreach (var (index, (row, entry)) in rows.Zip(data.leaderboard).Index())
        {
            SetRankItemInfo(row, entry);
            var arrival = row.Require<Arrival>();
            // Rows arrive one after another, but the delay stops growing at the sixth: row 0 waits
            // 0, row 3 waits 0.12 and rows from 5 on wait 0.2 seconds.
            arrival.delay = Math.Min(index, RowsInView) * SecondsBetweenRows;
            arrival.Begin();
        }

        var own = data.userRanking;
        rankUserItem.Require<Text>("rank").Value = RankText(own.rank, own.leadingRatio);
        rankUserItem.Require<Text>("name").Value = Me?.NickName ?? "";
        rankUserItem.Require<Text>("level").Value = Me?.MyLevel?.chineseName ?? "";
        rankUserItem.Require<Text>("courseGrade/Text").Value = courseGradeText.Value;
        rankUserItem.Require<Text>("data").Value =
            ShowsTime ? timeParseHourMin(own.totalActiveTime) : CellText(own.totalMusicCell, own.practiceCount);
        rankUserItem.Require<RawImage>("_avatar").Texture = Me?.AvatarTex;
        ShowOwnFrame();
    }

    /// <summary>
    /// Apart from the rest of the row, so that a changed profile can renew the frame without
    /// rebuilding the list.
    /// </summary>
    void ShowOwnFrame() => ShowFrame(rankUserItem, Me?.AvatarFrameOrder ?? 0);

    void SetRankItemInfo(Node item, Json_ProfileLeaderboard info)
    {
        // Looks for the level that belongs to the current course grade; if there is none, level
        // and grade stay empty.
        var level = RankItem.LevelOf(info.levels, GlobalData.CurrentCourseGrade.ToString());
        item.Require<Text>("rank").Value = $"{info.rank}";
        item.Require<Text>("name").Value = info.nickname;
        item.Require<Text>("level").Value = level?.chineseName ?? "";
        item.Require<Text>("courseGrade/Text").Value = level is null ? "" : RankItem.GradeName(level.degree);
        item.Require<Text>("data").Value =
            ShowsTime ? timeParseHourMin_MinPad2(info.totalActiveTime) : CellText(info.totalMusicCell, info.practiceCount);
        item.Require<RawImage>("courseGrade").Texture = rankGradeBg[getInstrumentIdx];
        item.Require<Text>("name").Color = item.Require<Text>("data").Color = rank_NickNameLabelColor[getInstrumentIdx];
        item.Require<Image>("frame").Color = rank_ItemBgColor[getInstrumentIdx];
        item.Require<AvatarLoader>("_avatar").Init(info.avatar);
        ShowFrame(item, info.avatarFrame);
    }

    // The first frame is the plain one.
    void ShowFrame(Node item, int order)
    {
        // Orders 0 and 1 show the empty frame, 2 and above the picture. A missing user counts as
        // 0.
        item["_avatarFrame"].Active = order > 1;
        item["empty_frame"].Active = order <= 1;
        item.Require<Image>("_avatarFrame").Sprite = app.userManager.GetAvatarFrameByOrder(order);
    }
}
