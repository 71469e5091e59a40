namespace Vesk.App.Api;

// What the server says about the signed-in user and the ways to sign in. Field names are the JSON keys.

public sealed class Json_UserProfile
{
    public string _id = "";
    public string veskId = "";
    public string avatar = "";
    public string country = "";
    public string city = "";
    public string province = "";
    public string sex = "";
    public string language = "";
    public string wechatUnionId = "";
    public List<string> socialAccounts = [];
    public string nickname = "";
    public string encodedNickname = "";
    public string nicknameUpdatedTimesToday = "";
    public string created = "";
    public List<string> navigationProgressArray = [];
    public Json_Flag flags = new();
    public Json_UserAssetsInfo userAssetsInfo = new();
    public string maxMusisCell = "";
    public List<Json_NewLevelInfo> levels = [];
    public string avatarFrame = "";
    public string avatarPendant = "";
    public bool showIntermediateDegree;
    public string lodId = "";
    public bool hasPhone;
    public bool hasWechat;
    public bool hasQQ;
    public bool hasFacebook;
    public bool hasApple;
    public bool hasGoogle;
    public bool inAppReview;
    public bool showPromotions;
    public bool showInstrumentPackage;
    public bool showInstrumentPromotions;
    public bool enableTrack;
    public Json_Questionnaire questionnaire20211001KeyboardFirstCourseFirstTrainer = new();
    public List<string> abTestingFlags = [];
    public List<string> roles = [];
}

public sealed class Json_Flag
{
    public string is20180501Survey = "";
    public string is20180501SharePromote = "";
}

public sealed class Json_UserAssetsInfo
{
    public string musicCell = "";
    public string pickCoin = "";
    public int biscuit;
}

public sealed class Json_NewLevelInfo
{
    public string description = "";
    public int weight;
    public string chineseName = "";
    public string degree = "";
    public string instrumentName = "";
}

[Scriptable]
public sealed class Json_Questionnaire
{
    public bool isOnline;
    public bool isNewUser;
    public bool isSubmitted;
}

public sealed class Json_checkSMSCode
{
    public string token = "";
}

public sealed class Json_CreatePhoneUser
{
    public bool incorrectPhoneNumber;
}

public sealed class Json_updateNicknameById
{
    public string nickname = "";
}

public sealed class Json_UploadImage
{
    public string avatar = "";
}

public sealed class Json_TeachingAssistant
{
    public string wechat = "";
    public string line = "";
}

public sealed class Json_setUserNavigationProgressArray;

public sealed class Json_AddOneFlagToUser;

public sealed class Json_CheckVersion
{
    public bool isOffline;
    public string offlineWebpage = "";
    public string forcedUpdateWebpage = "";
    public string recommendedUpdateWebpage = "";
    public string offlineDescription = "";
    public string forcedUpdateDescription = "";
    public string recommendedUpdateDescription = "";
    public bool recommendedUpdate;
    public bool forcedUpdate;
    public string downloadLink = "";
}

public sealed class Json_myPerformance
{
    public Json_profileExtra practiceTime = new();
    public string pitchAvg = "";
    public string rhythmAvg = "";
    public string musicCellThisWeek = "";
    public string musicCellToNextLevel = "";
}

public sealed class Json_profileExtra
{
    public string thisWeek = "";
    public string thisWeekRank = "";
    public string lifetime = "";
    public string lifetimeRank = "";
    public string lifetimeLeadingRatio = "";
    public string thisWeekLeadingRatio = "";
}

public sealed class Json_qrCodeInfo
{
    public string qrCodeImageLink = "";
    public string identifier = "";
    public string category = "";
    public string stage = "";
    public string instrumentName = "";
    public string actualExposureTimes = "";
}

public sealed class Json_UploadProblem
{
    public string userId = "";
    public string issues = "";
    public string description = "";
    public string contact = "";
}
