using Vesk.App.Learning;
using Vesk.App.Social;

namespace Vesk.App.Account;

public sealed partial class VeskUser
{
    Json_UserProfile? rawProfile;

    public Json_UserProfile? getRawData() => rawProfile;

    public void SetData(Json_UserProfile data)
    {
        rawProfile = data;
        id = data._id;
        veskId = data.veskId;
        GlobalData.CurrentCourseGrade = CourseGradeUtility.GetUserLevel(GlobalData.CurrentInstrument);

        AvatarFrameOrder = Read(data.avatarFrame).AsInt;
        NicknameUpdatedTimesToday = Read(data.nicknameUpdatedTimesToday).AsInt;
        NickName = data.nickname;
        EncodeNickName = data.encodedNickname;
        avatarUrl = data.avatar;
        socialAccounts = [.. data.socialAccounts];
        navigationProgressList = [.. data.navigationProgressArray];

        PickCoin = Read(data.userAssetsInfo.pickCoin).AsInt;
        musicCell = Read(data.userAssetsInfo.musicCell).AsInt;
        BiscuitsCoin = data.userAssetsInfo.biscuit;

        showIntermediateDegree = data.showIntermediateDegree;
        if (!showIntermediateDegree && GlobalData.IsIntermediate)
        {
            GlobalData.CurrentCourseGrade = CourseGrade.Primary;
            GlobalData.WriteCourseGradePrefs();
        }

        levels = data.levels.ConvertAll(NewLevel);
        hasPhone = data.hasPhone;
        hasWechat = data.hasWechat;
        hasQQ = data.hasQQ;
        hasApple = data.hasApple;
        hasGoogle = data.hasGoogle;
        hasFacebook = data.hasFacebook;
        ApplySwitches(data);
        _ = new RefreshUserProfileMessage(data);
    }

    public void SetData(Json_listAllUnreadAnnouncementsByUserId data)
    {
        allUnreadAnnouncements = new([.. data.announcements.Select(mail => new Announcement(
            mail._id, mail.payload, mail.title, Read(mail.isRead).AsBool, mail.mailType, mail.rewardType, mail.senderAvatar,
            mail.mailCategory, mail.textToCopy, mail.practiceId, mail.created, mail.isRedeemed))]);
        allEvents = new([.. data.events.Select(item => new Events(
            item._id, item.payload, item.title, item.mailType, item.rewardType, item.image, Read(item.isRead).AsBool,
            item.isRedeemed))]);
    }

    public void SetData(Json_listWeeklyHistoryByUserId data)
    {
        var week = data.weeklyHistory;
        Json_daily[] days = [week.monday, week.tuesday, week.wednesday, week.thursday, week.friday, week.saturday, week.sunday];
        weeklyHistory.dayOfWeek = Read(data.dayOfWeek).AsInt;
        weeklyHistory.date = Stage.Current.Clock.Now.Date;
        foreach (var (index, day) in days.Index())
        {
            weeklyHistory.dailyHistoryArray[index] = new DailyHistory(
                Read(day.isAttended).AsBool, Read(day.rewardAmount).AsInt, day.rewardType == "biscuit", day.canAttend);
        }
    }

    public void SetData(Json_progress data)
    {
        var level = data.newLevelInfo;
        if (level is not { weight: 0, chineseName: "" })
            (LevelOf(level.instrumentName, level.degree) ?? MyLevel)?.SetData(level);
        isReachedNewLevel |= Read(data.isReachedNewLevel).AsBool;

        var gained = Read(data.musicCellChange).AsInt;
        musicCellChange += gained;
        musicCell += gained;
    }

    public void SetData(Json_TeachingAssistant data) =>
        wechat = AppConst.IsRegion_CN ? data.wechat : UConfig.Config["AssistantAccount"].Text;

    public void SetData(Json_myPerformance data)
    {
        var time = data.practiceTime;
        musicCellThisWeek = Read(data.musicCellThisWeek).AsInt;
        practiceTimeThisWeek = Read(time.thisWeek).AsInt;
        practiceTimeThisWeekRank = Read(time.thisWeekRank).AsInt;
        practiceTimeLifetime = Read(time.lifetime).AsInt;
        practiceTimeLifetimeRank = Read(time.lifetimeRank).AsInt;
        practiceTimeBetterThanPercentageThisWeek = Read(time.thisWeekLeadingRatio).AsFloat;
        practiceTimeBetterThanPercentageLifeTime = Read(time.lifetimeLeadingRatio).AsFloat;
        pitchAvg = data.pitchAvg.Length > 0 ? Read(data.pitchAvg).AsFloat : pitchAvg;
        rhythmAvg = data.rhythmAvg.Length > 0 ? Read(data.rhythmAvg).AsFloat : rhythmAvg;
    }

    public void SetData(Json_ListAllProducts data) => allProducts = data;

    public void SetProfileUserAndRankData_PracticeTime(Json_ProfileUserAndRankAllData data) =>
        profileUserAndRankData_PracticeTime = data;

    public void SetProfileUserAndRankData_MusicCell(Json_ProfileUserAndRankAllData data) =>
        profileUserAndRankData_MusicCell = data;

    /// <summary>The server sends most numbers and flags as texts.</summary>
    static JsonTree Read(string text) => text;

    static Level NewLevel(Json_NewLevelInfo info)
    {
        var level = new Level();
        level.SetData(info);
        return level;
    }

    static void ApplySwitches(Json_UserProfile data)
    {
        GlobalData.InAppReview = data.inAppReview;
        GlobalData.showPromotions = data.showPromotions;
        GlobalData.showInstrumentPromotions = data.showInstrumentPromotions;
        GlobalData.showInstrumentPackage = false;
        GlobalData.questionnaire = data.questionnaire20211001KeyboardFirstCourseFirstTrainer;
        GlobalData.hasTestSongBook = data.roles.Contains("AppOperator");
        GlobalData.hasTestNoteColor = data.roles.Contains("ChordDebuger");
    }
}
