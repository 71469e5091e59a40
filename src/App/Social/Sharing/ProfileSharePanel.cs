using System.Globalization;
using Vesk.Protocol;

namespace Vesk.App.Social;

/// <summary>
/// The learner's practice record as a card. It opens with what the profile knows; the profile page then fills it.
/// </summary>
[Scriptable]
public sealed class ProfileSharePanel : SharingPanel
{
    const string PageName = "账户分享页";
    const int FirstHeadline = 995631;
    const float LeastShare = 0.01f;

    public Text practiceTypeText = null!;
    public Text practiceTimeText = null!;
    public Text beyondText = null!;
    public Node card = null!;
    public ProfileSharePanelRankList rank = null!;

    string targetHead = "";
    string targetTail = "";
    string _tallyoLogSource = "";
    string _tallyoLogTimePeriod = "";

    /// <summary>Null while no card is open.</summary>
    public static ProfileSharePanel? instance => Stage.Current.Live<ProfileSharePanel>();

    static string PlayersWord => StrRes.GetText(GlobalData.IsGuitar ? "000463" : GlobalData.IsUkulele ? "000464" : "995637");

    public override void OnOpen()
    {
        base.OnOpen();
        LuaInterfaces.GetInstance().PageBegin_Lua(PageName);
        // The floor below it may be a light green.
        if (GlobalData.IsMusicality)
            beyondText.Color = Color.White;
        if (app.userManager.me is not { } me)
            return;
        var isWeek = app.canvasManager.profileShareType == ProfileShareType.ThisWeek;
        var (minutes, place, share) = isWeek
            ? (me.practiceTimeThisWeek, me.practiceTimeThisWeekRank, me.practiceTimeBetterThanPercentageThisWeek)
            : (me.practiceTimeLifetime, me.practiceTimeLifetimeRank, me.practiceTimeBetterThanPercentageLifeTime);
        Node.Require<Text>("nickNameText").Value = me.EncodeNickName;
        var isAmongFirst = place is > 0 and <= 100;
        Node.Require<Text>("isRank100Text").Value = isAmongFirst ? StrRes.GetText("000453")
            : GlobalData.IsGuitar ? StrRes.GetText("000450")
            : GlobalData.IsUkulele ? StrRes.GetText("000451")
            : StrRes.Format("995638", GlobalData.CurrentInstrumentName);
        SetDataType(DataType.PracticeTime, isWeek ? TimeType.Week : TimeType.All, isWeek ? "000458" : "000457", "", "");
        SetData($"<size=84>{minutes / 60}</size>h<size=84>{minutes % 60:D2}</size>min", place, share);
        beyondText.Value = isAmongFirst && share >= LeastShare ? StrRes.Format("000454", Percent(share)) : StrRes.GetText("000452");
        ShowText($"text_practice_time_{(isWeek ? "week" : "all")}");
    }

    public override void OnClose()
    {
        base.OnClose();
        LuaInterfaces.GetInstance().PageEnd_Lua(PageName);
    }

    /// <param name="practiceType">The id of the span's name.</param>
    public void SetDataType(
        DataType dataType, TimeType statisticsTime, string practiceType, string tallyoLogSource, string tallyoLogTimePeriod)
    {
        _tallyoLogSource = tallyoLogSource;
        _tallyoLogTimePeriod = tallyoLogTimePeriod;
        var isTime = dataType == DataType.PracticeTime;
        targetHead = isTime ? "PlayTime" : "MusicCell";
        targetTail = statisticsTime switch { TimeType.Day => "Today", TimeType.Week => "Weekly", _ => "SoFar" };
        Node.Require<Text>("data_type").Value = StrRes.GetText(isTime ? "300101" : "300109");
        practiceTypeText.Value = StrRes.GetText(practiceType);
        var sight = $"{(isTime ? "time" : "cell")}-{statisticsTime}".ToLowerInvariant();
        card["Sight"].ActiveOnly(sight);
        card["Floor/_musicality"].ActiveOnly(sight);
    }

    /// <param name="score">Its figures are marked with a size, which this card replaces by its own.</param>
    public void SetData(string score, int rank, float leadingRatio)
    {
        practiceTimeText.Value = score.Replace("<size=84>", " <size=184>").Replace("</size>", "</size> ").Trim();
        beyondText.Value = Place.IsNumber(rank) ? StrRes.Format("000461", rank)
            : leadingRatio < LeastShare ? StrRes.GetText("000452")
            : StrRes.Format("000462", Percent(leadingRatio)) + PlayersWord;
    }

    /// <summary>Shows the first lines of a board.</summary>
    /// <param name="infoType">"practice_time" or "music_cell".</param>
    public void ShowRankList(List<Json_ProfileLeaderboard> infoList, Json_ProfileUserRanking userInfo,
        string infoType, int itemCount)
    {
        Node["content"].Active = false;
        rank.Node.Active = true;
        rank.InitItemList(infoList, userInfo, infoType, itemCount);
    }

    /// <summary>Shows a headline in place of a board.</summary>
    public void ShowText(string textType)
    {
        var headline = FirstHeadline + (textType.Contains("music_cell") ? 3 : 0)
            + (textType.EndsWith("day", StringComparison.Ordinal) ? 0
                : textType.EndsWith("week", StringComparison.Ordinal) ? 1 : 2);
        Node.Require<Text>("content").Value = StrRes.GetText(headline.ToString(CultureInfo.InvariantCulture));
    }

    public void OnShareButtonClick()
    {
        const string first = "点击学习记录分享按钮";
        var funnels = TallyoInfo.GetInstance();
        funnels.AddTallyoInfo(TallyoKey.ClickStudyRecordShareBotton, first, first, _tallyoLogSource);
        funnels.AddTallyoInfo(TallyoKey.ClickStudyRecordShareBotton, first, $"{first}TimePeriod", _tallyoLogTimePeriod);
        funnels.SendTallyo(TallyoKey.ClickStudyRecordShareBotton);
        TallyoSender.Send_Click("ClickShareBtn");
        StartRoutine(Photograph(card, Share));
    }

    protected override void OnShared(PlatformType platform)
    {
        var target = targetHead + targetTail;
        new Http_createOneShareActivity
        {
            userId = ServerInterface.getUserId(), lessonId = Fields.NullText, targetDestination = target,
        }.Send();
        new LogRequest("finishOneShare").set("target", target).set("action", platform.ToString()).send();
    }

    static int Percent(float share) => (int)MathF.Round(share * 100, 2);

    void Share()
    {
        TallyoSender.Send_Share(nameof(SharePanel));
        Offer(new ShareContent(PicturePath));
    }
}
