namespace Vesk.Server;

/// <summary>The learner's profile, the changes to it, and its end.</summary>
static class AccountOperations
{
    public const string ShareCampaign = "20180501SharePromotion";

    const int NicknameChangesPerDay = 3;
    const int MaxAvatarBytes = 5 << 20;
    const int MaxKeyLength = 200;
    const string Questionnaire = "questionnaire20211001KeyboardFirstCourseFirstTrainer";

    static readonly TimeSpan NewAccountAge = TimeSpan.FromDays(30);

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("user/profile", Profile) with { TokenField = "token" },
        Operation.Get("user/teachingAssistant", TeachingAssistant),
        Operation.Command("user/setUserNavigationProgressArray", call => Keep(call, Mark.NavigationStep, "navigationProgress")),
        Operation.Command("user/addFlagToUser", call => Keep(call, Mark.Flag, "flagType", call.Request["payload"])),
        Operation.Post("user/updateNicknameById", Rename),
        Operation.Post("user/uploadAvatarById", ChangeAvatar) with { MaxFileBytes = MaxAvatarBytes },
        Operation.Post("user/applyForDeletion", Delete),
        Operation.Post("push/register", RegisterForPush) with { TokenField = "userToken" },
        Operation.Command("deviceDelay/create", call =>
            call.Sql.Run($"insert into device_delays values ({call.Learner.Id}, {call.Request.Number("amount")}, {call.Now})")),
    ];

    public static bool IsOperator(Call call, Account account) => call.Backend.Settings.Operators.Contains(account.Number);

    static object Profile(Call call)
    {
        var learner = call.Learner;
        var account = learner.ReadAccount();
        var progress = learner.ReadProgress();
        var platforms = call.Sql.Rows<string>($"select platform from identities where learner = {learner.Id}");
        var flags = learner.Marks.All(Mark.Flag);
        var isNew = call.Now - account.Created < NewAccountAge;
        var settings = call.Backend.Settings;
        return new
        {
            _id = learner.Id,
            veskId = account.Number,
            nickname = account.Nickname,
            encodedNickname = account.Nickname,
            nicknameUpdatedTimesToday = account.NicknameChangesToday.Text(),
            avatar = call.Link(account.Avatar),
            avatarFrame = Order.FrameOf(call, learner, account.AvatarFrame).Text(),
            avatarPendant = "",
            country = account.Region,
            province = account.Province,
            city = "",
            sex = account.Sex,
            language = account.Region == "CN" ? "zh_CN" : $"zh_{account.Region}",
            wechatUnionId =
                call.Sql.First<string>($"select id from identities where learner = {learner.Id} and platform = 'wechat'") ?? "",
            socialAccounts = SocialAccountsOf(call),
            created = account.Created.Text(),
            navigationProgressArray = learner.Marks.All(Mark.NavigationStep),
            flags = new
            {
                is20180501Survey = flags.Contains("20180501Survey").Text(),
                is20180501SharePromote = flags.Contains(ShareCampaign).Text(),
            },
            userAssetsInfo = learner.Wallet.Describe(call.World),
            maxMusisCell = (100 * call.Worlds.ScoredLessonCount).Text(),
            levels = call.Worlds.Grades.Select(grade => call.Describe(grade, progress.LevelIn(grade))).ToList(),
            lodId = call.Request.Flag("requestLodId") ? call.Backend.Keys.SealedFileKey : "",
            roles = settings.RolesOf(account.Number),
            abTestingFlags = Array.Empty<string>(),
            questionnaire20211001KeyboardFirstCourseFirstTrainer =
                new { isOnline = isNew, isNewUser = isNew, isSubmitted = flags.Contains(Questionnaire) },
            hasPhone = platforms.Contains(Identity.Phone),
            hasWechat = platforms.Contains("wechat"),
            hasQQ = platforms.Contains("qq"),
            hasFacebook = platforms.Contains("facebook"),
            hasApple = platforms.Contains("apple"),
            hasGoogle = platforms.Contains("google"),
            showIntermediateDegree = call.World.Grades.Count > 1,
            inAppReview = false,
            enableTrack = settings.LogReaders.Contains(account.Number),
            showPromotions = true,
            showInstrumentPackage = true,
            showInstrumentPromotions = true,
        };
    }

    static List<string> SocialAccountsOf(Call call) => call.Sql.Rows<string>(
        $"select identities.id from identities join social_accounts using (platform, id) where learner = {call.Learner.Id}");

    static object TeachingAssistant(Call call)
    {
        var settings = call.Backend.Settings;
        return new { wechat = settings.AssistantWechat, line = settings.AssistantLine };
    }

    static void Keep(Call call, Mark kind, string keyField, string? value = null)
    {
        var key = call.Request.Required(keyField);
        call.Learner.Marks.Set(
            kind, key.Length <= MaxKeyLength ? key : throw Refusal.BadRequest($"'{keyField}' is too long."), value ?? "");
    }

    static object Rename(Call call)
    {
        var nickname = call.Request["nickname"];
        if (!Identity.IsNickname(nickname))
            throw Refusal.BadRequest($"A nickname has 1 to {Identity.MaxNicknameLength} visible characters.");

        var changes = call.Learner.ReadAccount().NicknameChangesToday + 1;
        if (changes > NicknameChangesPerDay)
            throw new Refusal(ErrorCodes.TooOften, $"A nickname can be changed {NicknameChangesPerDay} times a day.");

        call.Sql.Run(
            $"""
             update learners set nickname = {nickname}, nickname_day = {call.Today}, nickname_changes = {changes}
             where id = {call.Learner.Id}
             """);
        return new { nickname };
    }

    /// <summary>Each picture gets a new address, because apps cache by address.</summary>
    static object ChangeAvatar(Call call)
    {
        var kind = UploadStore.Check(call.Request, MaxAvatarBytes, FileKind.Png, FileKind.Jpeg, FileKind.Gif);
        var address = call.Backend.Uploads.Keep(call, $"avatar-{Ids.New()}{kind.Extension}");
        call.Backend.Uploads.Remove(call, call.Learner.ReadAccount().Avatar);
        call.Sql.Run($"update learners set avatar = {address} where id = {call.Learner.Id}");
        return new { avatar = call.Link(address) };
    }

    static object RegisterForPush(Call call)
    {
        Keep(call, Mark.PushTarget, "provider", call.Request["deviceToken"]);
        return new { ok = true };
    }

    /// <summary>Answers with the social accounts that led to this one, so that the device can forget them too.</summary>
    static object Delete(Call call)
    {
        var learner = call.Learner.Id;
        var socialAccounts = SocialAccountsOf(call);
        var numbers = call.Sql.Rows<string>(
            $"select id from identities where platform = {Identity.Phone} and learner = {learner}");
        var files = call.Sql.Rows<string>($"select key from uploads where learner = {learner}");
        call.Sql.Run($"delete from learners where id = {learner}");
        SmsCodes.Forget(call, numbers);

        // Queued, so that records which are still waiting to be written go too.
        call.Backend.LogQueue.Add($"delete from logs where learner = {learner}");
        call.Backend.LogQueue.Add($"delete from feedback where learner = {learner}");
        call.Backend.LogQueue.Add(_ => call.Backend.Database.CopyAfterwards());
        call.Backend.Database.RemoveCopies();
        call.ObsoleteFiles.AddRange(files.Select(call.Backend.Uploads.PathOf));
        return new { socialAccounts };
    }
}
