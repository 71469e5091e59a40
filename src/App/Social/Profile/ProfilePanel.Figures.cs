using System.Collections;

namespace Vesk.App.Social;

// How far the learner has come: practice time or music cells, of today, of the week or of all time.
public sealed partial class ProfilePanel
{
    /// <summary>What the names of the stored figures begin with.</summary>
    public const string SeenFigures = "ProfileData_";

    const int DegreesPerMinute = 6;
    const int DegreesPerHour = 30;

    Node practiceTimePanel = null!;
    Node practiceTimeFrame = null!;
    Node musicCellFrame = null!;
    Text practiceTimeHourLabel = null!;
    Text practiceTimeMinLabel = null!;
    Text musicCellScoreLabel = null!;
    Text musicCellCountLabel = null!;
    Toggle timeToggle_Day = null!;
    Toggle timeToggle_Week = null!;
    Toggle timeToggle_All = null!;
    Toggle togglePracticeTime = null!;
    Toggle toggleMusicCell = null!;

    bool ShowsTime => togglePracticeTime.IsOn;

    Json_ProfileUserAndRankAllData? Figures =>
        ShowsTime ? Me?.profileUserAndRankData_PracticeTime : Me?.profileUserAndRankData_MusicCell;

    /// <summary>The chosen span of time; all time while none is chosen.</summary>
    TimeType Period => timeToggle_Day.IsOn ? TimeType.Day : timeToggle_Week.IsOn ? TimeType.Week : TimeType.All;

    ProfileDataType Shown =>
        (ProfileDataType)((int)Period + (int)(ShowsTime ? ProfileDataType.PracticeTimeDay : ProfileDataType.MusicCellDay));

    public void LoadUserPerformance_PracticeTime() => LoadPracticeTime(ShowNewFigures);

    public void LoadUserPerformance_MusicCell() =>
        AskForFigures("musiccell", data =>
        {
            Me?.SetProfileUserAndRankData_MusicCell(data);
            if (!IsDestroyed && !ShowsTime)
                OnPeriodChosen(true);
        });

    public void OnMusicCellButtonClick() => MusicCellIntroPanel.getClone(Node);

    /// <summary>Minutes as in "2h5min".</summary>
    public static string timeParseHourMin(int time) => $"{time / 60}h{time % 60}min";

    /// <summary>Minutes as in "2h05min".</summary>
    public static string timeParseHourMin_MinPad2(int time) => $"{time / 60}h{time % 60:00}min";

    /// <summary>Minutes with large figures, for the card.</summary>
    public static string timeParseHourMinShareFont(int time) => $"<size=84>{time / 60}</size>h<size=84>{time % 60}</size>min";

    internal static string CellText(object cells, object runs) =>
        $"{cells} {StrRes.GetText("300112")} {runs} {StrRes.GetText("300113")}";

    static Json_ProfileUserAndRankData Of(Json_ProfileUserAndRankAllData data, TimeType period) => period switch
    {
        TimeType.Day => data.today,
        TimeType.Week => data.thisWeek,
        _ => data.lifetime,
    };

    static IEnumerator RollOver(Text label, string from, string to)
    {
        var roll = RollOf(label);
        roll.SetTextValue(from, to);
        label.Node.Active = false;
        roll.Node.Active = true;
        yield return Wait.Seconds(roll.GetAnimationTime());
        label.Value = to;
        label.Node.Active = true;
        roll.Node.Active = false;
    }

    static UIAnimation_TextScrollUp RollOf(Text label) => label.Node.Parent!.Require<UIAnimation_TextScrollUp>("animation");

    void FindFigures()
    {
        practiceTimePanel = Node["practice_time_or_music_cell"];
        practiceTimeFrame = practiceTimePanel["practicetimePanel"];
        musicCellFrame = practiceTimePanel["musicellPanel"];
        practiceTimeHourLabel = practiceTimeFrame.Require<Text>("hour_value");
        practiceTimeMinLabel = practiceTimeFrame.Require<Text>("min_value");
        musicCellScoreLabel = musicCellFrame.Require<Text>("score_value");
        musicCellCountLabel = musicCellFrame.Require<Text>("count_value");
        musicCellFrame.Require<Button>("music_cell_info_button").OnClick.Add(OnMusicCellButtonClick);

        timeToggle_Day = Node.Require<Toggle>("toggle_time/day");
        timeToggle_Week = Node.Require<Toggle>("toggle_time/week");
        timeToggle_All = Node.Require<Toggle>("toggle_time/all");
        togglePracticeTime = Node.Require<Toggle>("toggle_score_time/time");
        toggleMusicCell = Node.Require<Toggle>("toggle_score_time/score");
        foreach (var period in new[] { timeToggle_Day, timeToggle_Week, timeToggle_All })
            period.OnValueChanged.Add(OnPeriodChosen);
        togglePracticeTime.OnValueChanged.Add(OnFigureChosen);
        toggleMusicCell.OnValueChanged.Add(OnFigureChosen);
    }

    void LoadPracticeTime(Action show) => AskForFigures("activeTime", data =>
    {
        Me?.SetProfileUserAndRankData_PracticeTime(data);
        if (!IsDestroyed && ShowsTime)
            show();
    });

    /// <summary>Asks for the figures anew. The chosen span of time stays.</summary>
    void RenewFigures()
    {
        LoadPracticeTime(() => OnPeriodChosen(true));
        LoadUserPerformance_MusicCell();
    }

    void AskForFigures(string leaderboardType, Action<Json_ProfileUserAndRankAllData> onReply) => Await(
        new Http_ProfileUserAndRankAllData { userId = ServerInterface.getUserId(), leaderboardType = leaderboardType }, onReply);

    void OnFigureChosen(bool isOn)
    {
        if (!isOn)
            return;
        ViewLearningRecordsTallyoLog(false);
        practiceTimeFrame.Active = ShowsTime;
        musicCellFrame.Active = !ShowsTime;
        if (ShowsTime)
            ShowNumberScrollUpAnimation();
        else
            ShowNewFigures();
    }

    void OnPeriodChosen(bool isOn)
    {
        if (!isOn)
            return;
        ViewLearningRecordsTallyoLog(false);
        RefreshRankPanel();
        ShowNumberScrollUpAnimation();
    }

    // Whoever hasn't played today is shown what they have reached so far.
    void ShowNewFigures()
    {
        if (Figures?.today.userRanking is not { } today)
            return;
        var hasPlayed = (ShowsTime ? today.totalActiveTime : today.practiceCount) > 0;
        var period = hasPlayed ? timeToggle_Day : timeToggle_All;
        if (period.IsOn)
            OnPeriodChosen(true);
        else
            period.IsOn = true;
    }

    /// <summary>Shows the chosen figure, which rolls up from what the learner last saw on this device.</summary>
    void ShowNumberScrollUpAnimation()
    {
        StopRoutine(nameof(Roll));
        if (Figures is not { } figures)
            return;
        var now = Of(figures, Period).userRanking;
        var key = $"{SeenFigures}{GlobalData.CurrentInstrument}_{Shown}";
        var seen = StoredSettings.GetString(key);
        var text = ShowsTime ? $"{now.totalActiveTime}" : $"{now.totalMusicCell}_{now.practiceCount}";
        var (large, small) = Parts(text) ?? default;
        if (ShowsTime)
            PointClock(now.totalActiveTime);
        Write(large, small);
        if (seen == text)
            return;
        StoredSettings.SetString(key, text);
        if (Parts(seen) is not { } old)
            return;
        // Today's figure may have been seen yesterday. It never rolls down.
        var (oldLarge, oldSmall) = old.CompareTo((large, small)) > 0 ? default : old;
        StartRoutine(Roll((oldLarge, large), (oldSmall, small)));
    }

    /// <summary>What the two labels show of a stored figure; null if it can't be read.</summary>
    (int Large, int Small)? Parts(string figure)
    {
        int[] numbers = [.. figure.Split('_').Select(part => int.TryParse(part, out var number) ? number : -1)];
        return numbers switch
        {
            [>= 0 and var minutes] when ShowsTime => (minutes / 60, minutes % 60),
            [>= 0 and var cells, >= 0 and var count] when !ShowsTime => (cells, count),
            _ => null,
        };
    }

    string SmallText(int value) => ShowsTime ? $"{value:00}" : $"{value}";

    (Text Large, Text Small) Labels() =>
        ShowsTime ? (practiceTimeHourLabel, practiceTimeMinLabel) : (musicCellScoreLabel, musicCellCountLabel);

    void Write(int large, int small)
    {
        var labels = Labels();
        foreach (var label in new[] { labels.Large, labels.Small })
        {
            label.Node.Active = true;
            RollOf(label).Node.Active = false;
        }
        labels.Large.Value = $"{large}";
        labels.Small.Value = SmallText(small);
    }

    // The minutes or runs roll first, then the hours or cells if they have changed.
    IEnumerator Roll((int From, int To) large, (int From, int To) small)
    {
        var labels = Labels();
        labels.Large.Value = $"{large.From}";
        yield return RollOver(labels.Small, SmallText(small.From), SmallText(small.To));
        if (large.From != large.To)
            yield return RollOver(labels.Large, $"{large.From}", $"{large.To}");
    }

    void PointClock(int minutes)
    {
        practiceTimeFrame.Require<ProfileClockHand>("MinuteHand").StartMove(-minutes % 60 * DegreesPerMinute);
        practiceTimeFrame.Require<ProfileClockHand>("HourHand").StartMove(-minutes / 60f % 12 * DegreesPerHour);
    }

    /// <summary>Reports which figures are looked at or shared.</summary>
    void ViewLearningRecordsTallyoLog(bool isShare)
    {
        var (funnel, name) = isShare ? (TallyoKey.StudyRecordSharePanel, "学习记录分享页") : (TallyoKey.ViewStudyRecord, "查看学习记录");
        var info = TallyoInfo.GetInstance();
        info.AddTallyoInfo(funnel, name, name, TallyoLogGetSource());
        info.AddTallyoInfo(funnel, name, $"{name}TimePeriod", TallyoLogGetTimePeriod());
        info.SendTallyo(funnel);
    }

    string TallyoLogGetSource() => (ShowsTime ? "练习时长" : "音乐细胞") + (rankPanel.Active ? "榜单" : "");

    string TallyoLogGetTimePeriod() => Period switch { TimeType.Day => "日", TimeType.Week => "周", _ => "总" };
}
