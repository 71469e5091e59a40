using Vesk.App.Learning;
using Vesk.App.Social;
using static Vesk.App.Account.VeskPlatform;

namespace Vesk.App.Account;

/// <summary>What the app knows about the signed-in user. It sends nothing itself.</summary>
[Scriptable]
public sealed partial class VeskUser
{
    const int NameWeightLimit = 19;
    internal const int NicknameChangesPerDay = 3;

    [NotScriptable]
    public string quorvaneToken = "";

    public string id = "";

    /// <summary>The account number that the user gets to see.</summary>
    public string veskId = "";

    /// <summary>The server's record of how long this run lasts.</summary>
    public string logId = "";

    public string avatarUrl = "";

    /// <summary>The chat id of the user's teaching assistant.</summary>
    public string wechat = "";

    /// <summary>The ids of the social accounts that lead here.</summary>
    public List<string> socialAccounts = [];

    /// <summary>The guide steps that are done; null until the first profile.</summary>
    public List<string>? navigationProgressList;

    public bool is20180501Survey;
    public bool is20180501SharePromote;
    public bool showIntermediateDegree;
    public int musicCell;

    /// <summary>Music cells gained since a result screen last showed them.</summary>
    public int musicCellChange;

    public List<Level> levels = [];
    public bool isReachedNewLevel;
    public Location? location;
    public AllUnreadAnnouncements allUnreadAnnouncements = new([]);
    public AllEvents allEvents = new([]);
    public WeeklyHistory weeklyHistory = new();

    public int musicCellThisWeek;
    public int practiceTimeThisWeek;
    public int practiceTimeThisWeekRank;
    public int practiceTimeLifetime;
    public int practiceTimeLifetimeRank;
    public float practiceTimeBetterThanPercentageThisWeek;
    public float practiceTimeBetterThanPercentageLifeTime;
    public float pitchAvg;
    public float rhythmAvg;

    public Json_ListAllProducts? allProducts;
    public Json_ProfileUserAndRankAllData? profileUserAndRankData_PracticeTime;
    public Json_ProfileUserAndRankAllData? profileUserAndRankData_MusicCell;

    readonly HashSet<string> boundPlatforms = [];

    public string NickName { get => ParseHelper.ToLimitedString(field, NameWeightLimit); set; } = "";
    public string EncodeNickName { get => ParseHelper.ToLimitedString(field, NameWeightLimit); set; } = "";
    public int NicknameUpdatedTimesToday { get => Math.Clamp(field, 0, NicknameChangesPerDay); set; }
    public int AvatarFrameOrder { get; set; }

    /// <summary>The user's picture, or the default one until it has been loaded.</summary>
    public Texture? AvatarTex
    {
        get => field ?? UserManager.Instance?.defaultAvatar;
        set
        {
            if (value is null)
            {
                Logger.Error("avatarTex 为空");
                return;
            }

            field = value;
            _ = new RefreshAvatarMessage(value);
        }
    }

    public int PickCoin
    {
        get => Math.Max(field, 0);
        set
        {
            field = value;
            _ = new RefreshPickCoinMessage(value);
            MessageDispatcherUI.Instance.DispatchMessage(MessageDefine.DELTA_PLAYER_COIN);
        }
    }

    public int BiscuitsCoin
    {
        get => Math.Max(field, 0);
        set
        {
            field = value;
            _ = new RefreshBiscuitsCoinMessage(value);
            MessageDispatcherUI.Instance.DispatchMessage(MessageDefine.DELTA_PLAYER_BISCUITS_COIN);
        }
    }

    /// <summary>The level of the current instrument and grade, else the first one.</summary>
    public Level? MyLevel
    {
        get
        {
            if (levels.Count == 0)
                Logger.Error("等级获取错误");
            return LevelOf($"{GlobalData.CurrentInstrument}", $"{GlobalData.CurrentCourseGrade}") ?? levels.FirstOrDefault();
        }
    }

    public bool hasPhone { get => IsThirdPartyBinded(phone); set => SetThirdPartyBindState(phone, value); }
    public bool hasWechat
    {
        get => IsThirdPartyBinded(VeskPlatform.wechat);
        set => SetThirdPartyBindState(VeskPlatform.wechat, value);
    }

    public bool hasQQ { get => IsThirdPartyBinded(qq); set => SetThirdPartyBindState(qq, value); }
    public bool hasApple { get => IsThirdPartyBinded(apple); set => SetThirdPartyBindState(apple, value); }
    public bool hasGoogle { get => IsThirdPartyBinded(google); set => SetThirdPartyBindState(google, value); }
    public bool hasFacebook { get => IsThirdPartyBinded(facebook); set => SetThirdPartyBindState(facebook, value); }

    public bool IsThirdPartyBinded(string tp) => boundPlatforms.Contains(tp);

    public void SetThirdPartyBindState(string mThirdParty, bool bind) =>
        _ = bind ? boundPlatforms.Add(mThirdParty) : boundPlatforms.Remove(mThirdParty);

    public bool isVisitorBind() => boundPlatforms.Count > 0;

    public string? FirstBound => boundPlatforms.FirstOrDefault();

    public void SetLocation(float latitude, float longitude) => location ??= new Location(latitude, longitude);

    public void SetRunningLogId(string? appRunningLogId)
    {
        if (!Http_Field.IsNullOrEmpty(appRunningLogId))
            logId = appRunningLogId;
    }

    /// <summary>True while that guide step is still to be done.</summary>
    public bool CheckNavigation(string? nav) => !string.IsNullOrEmpty(nav) && DoneSteps()?.Contains(nav) == false;

    /// <summary>Changes memory only; the session manager also tells the server.</summary>
    public void AddNavigationProgressToList(string? nav)
    {
        if (string.IsNullOrEmpty(nav) || DoneSteps() is not { } steps)
            return;
        if (steps.Contains(nav))
            Logger.Warn("重复导航，请检查");
        else
            steps.Add(nav);
    }

    Level? LevelOf(string instrument, string degree) =>
        levels.Find(level => level.instrumentName == instrument && level.degree == degree);

    List<string>? DoneSteps()
    {
        if (navigationProgressList is null)
            Logger.Error("没有实例化list");
        return navigationProgressList;
    }
}
