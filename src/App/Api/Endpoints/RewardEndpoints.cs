namespace Vesk.App.Api;

/// <summary>Signs in for a day of the weekly sign-in.</summary>
public sealed class Http_createOne_attendance : HttpOperate<Json_createOne_attendance>
{
    public string userId = "";
    public string targetTimestamp = "";
    public string weekday = "";

    public override string URL => "attendance/createOne";
    public override bool isPost => true;
}

/// <summary>The week's sign-in days and rewards.</summary>
public sealed class Http_listWeeklyHistoryByUserId : HttpOperate<Json_listWeeklyHistoryByUserId>
{
    public string userId = "";

    // Without a value they mean the current week.
    public string week = Http_Field.nullStr;
    public string year = Http_Field.nullStr;

    public override string URL => "attendance/listWeeklyHistoryByUserId";
}

/// <summary>Today's quests, assigning new ones on request.</summary>
public sealed class Http_listCurrentDailyQuestsByUserId : HttpOperate<Json_listCurrentDailyQuestsByUserId>
{
    public string userId = "";
    public string shouldAssignNewDailyQuest = "";

    public override string URL => "dailyQuest/listCurrentDailyQuestsByUserId";
    public override bool isPost => true;
    public override bool needToWaitReturnData => !(bool.TryParse(shouldAssignNewDailyQuest, out var assigns) && assigns);
}

/// <summary>Collects a finished quest's reward.</summary>
public sealed class Http_redeemOneDailyQuestAssign : HttpOperate<Json_redeemOneDailyQuestAssign>
{
    public string userId = "";
    public string dailyQuestAssignId = "";

    public override string URL => "dailyQuest/redeemOneDailyQuestAssign";
    public override bool isPost => true;
}

/// <summary>Replaces one quest of today.</summary>
public sealed class Http_replaceOneDailyQuest : HttpOperate<Json_listCurrentDailyQuestsByUserId>
{
    public string userId = "";
    public string dailyQuestAssignId = "";

    public override string URL => "dailyQuest/replaceOneDailyQuest";
    public override bool isPost => true;
}

/// <summary>Unread mails and events.</summary>
public sealed class Http_listAllUnreadAnnouncementsByUserId : HttpOperate<Json_listAllUnreadAnnouncementsByUserId>
{
    public string userId = "";

    public override string URL => "mail/listMailsByUserId";
}

/// <summary>Marks a mail as read.</summary>
public sealed class Http_readOneMail : HttpOperate<Json_readOneMail>
{
    public string userId = "";
    public string mailId = "";

    public override string URL => "mail/readOneMail";
    public override bool isPost => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Collects the coins attached to a mail.</summary>
public sealed class Http_ReceiveCoinInAnnouncement : HttpOperate<Json_ReceiveCoinInAnnouncement>
{
    public string userId = "";
    public string mailId = "";

    public override string URL => "mail/redeemOneMail";
    public override bool isPost => true;
}
