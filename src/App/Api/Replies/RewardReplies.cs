namespace Vesk.App.Api;

// What the server says about mail, daily quests and the weekly sign-in. Field names are the JSON keys.

public sealed class Json_listAllUnreadAnnouncementsByUserId
{
    public List<Json_announcement> announcements = [];
    public List<Json_events> events = [];
}

public sealed class Json_announcement
{
    public string _id = "";
    public string payload = "";
    public string title = "";
    public string isRead = "";
    public string mailType = "";
    public string rewardType = "";
    public string senderAvatar = "";
    public string mailCategory = "";
    public string textToCopy = "";
    public string practiceId = "";
    public string created = "";
    public string senderAvatarStyle = "";
    public bool isRedeemed;
}

public sealed class Json_events
{
    public string _id = "";
    public string payload = "";
    public string title = "";
    public string mailType = "";
    public string rewardType = "";
    public string image = "";
    public string isRead = "";
    public bool isRedeemed;
}

public sealed class Json_readOneMail
{
    public string mailId = "";
}

public sealed class Json_ReceiveCoinInAnnouncement
{
    public Json_UserAssetsInfo userAssetsInfo = new();
    public string amount = "";
    public string transactionType = "";
}

public sealed class Json_listCurrentDailyQuestsByUserId
{
    public List<Json_currentDailyQuest> currentDailyQuests = [];
}

public sealed class Json_currentDailyQuest
{
    public string _id = "";
    public Json_dailyQuest dailyQuest = new();
    public string replaceability = "";
    public string completed = "";
    public string currentProgress = "";
    public string targetProgress = "";
}

public sealed class Json_dailyQuest
{
    public string title = "";
    public string description = "";
    public string rewardAmount = "";
    public string dailyQuestCategory = "";
    public string rewardType = "";
}

public sealed class Json_redeemOneDailyQuestAssign
{
    public Json_UserAssetsInfo userAssetsInfo = new();
}

public sealed class Json_listWeeklyHistoryByUserId
{
    public Json_weeklyHistory weeklyHistory = new();
    public string dayOfWeek = "";
}

public sealed class Json_weeklyHistory
{
    public Json_daily monday = new();
    public Json_daily tuesday = new();
    public Json_daily wednesday = new();
    public Json_daily thursday = new();
    public Json_daily friday = new();
    public Json_daily saturday = new();
    public Json_daily sunday = new();
}

public sealed class Json_daily
{
    public string isAttended = "";
    public string rewardAmount = "";
    public string rewardType = "";
    public bool canAttend;
}

public sealed class Json_createOne_attendance
{
    public string reward = "";
    public Json_UserAssetsInfo userAssetsInfo = new();
}
