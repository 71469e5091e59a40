/*
 * Checks the server's handling of accounts: profiles, nicknames, avatars, deletion, codes, logs,
 * flags and settings. Tests send requests through App, a client that is signed in from the start,
 * and compare the answers. Where an answer cannot show the effect, they query the database or
 * write the server's files directly. Moving the clock and restarting the server bring on what
 * depends on time or happens at start.
 */
namespace Vesk.Server.Tests;

public class AccountTests : ServerTest
{
    /// <summary>
    /// The same step is sent twice and must be kept once. The levels are compared in order, so the
    /// order of the grades counts as well.
    /// </summary>
    [Fact]
    public void A_new_profile_has_a_level_for_every_grade_and_keeps_guide_steps()
    {
        App.Post("user/setUserNavigationProgressArray", new { navigationProgress = "flow1" });
        App.Post("user/setUserNavigationProgressArray", new { navigationProgress = "flow1" });

        var profile = App.Profile();
        Assert.Equal("flow1", Assert.Single(profile.At("navigationProgressArray").AsArray())!.GetValue<string>());
        Assert.Equal(
            [
                "Guitar Primary 0",
                "Guitar Intermediate 0",
                "Ukulele Primary 0",
                "Ukulele Intermediate 0",
                "Keyboard Primary 0",
                "Musicality Primary 0",
            ],
            profile.List("levels").Select(level =>
                $"{level.Text("instrumentName")} {level.Text("degree")} {level.Int("weight")}"));
    }

    /// <summary>
    /// The six refused names come first, which shows that they do not use up any of the three
    /// changes. Names that merely look blank are refused too. The limit of 30 counts whole
    /// characters: thirty guitars pass although they take 60 UTF-16 units.
    /// </summary>
    [Fact]
    public void A_nickname_changes_three_times_a_day()
    {
        string? Rename(string nickname) => App.TryPost("user/updateNicknameById", new { nickname }).Code;

        string[] refused = ["", " ", "\u200B\u200B", "\u3164", "a\nb", new string('x', 31)];
        Assert.All(refused, bad => Assert.Equal(ErrorCodes.BadRequest, Rename(bad)));
        Assert.All(["'; drop table learners; --", "<b>", string.Concat(Enumerable.Repeat("🎸", 30))], good =>
            Assert.Null(Rename(good)));
        Assert.Equal(ErrorCodes.TooOften, Rename("fourth"));

        // Midnight is the learner's, not that of UTC.
        Server.AdvanceClock(TimeSpan.FromHours(14));
        Assert.Null(Rename("小雨"));
        Assert.Equal("小雨", App.Profile().Text("nickname"));
        // The count has begun again, so today's first change gives 1 and not 4.
        Assert.Equal("1", App.Profile().Text("nicknameUpdatedTimesToday"));
    }

    /// <summary>
    /// Follows an avatar through replacement and deletion. A new upload removes the former file at
    /// once, and deleting the account ends the session, removes the file and leaves nothing for the
    /// next account.
    /// </summary>
    [Fact]
    public void Deletion_takes_everything_and_its_retry_gets_the_same_answer()
    {
        Assert.All(["<html>"u8.ToArray(), new byte[40 << 20]], file =>
            Assert.Equal(ErrorCodes.BadFile, App.Upload("user/uploadAvatarById", file).Code));
        var former = App.Upload("user/uploadAvatarById", Png).Payload.Text("avatar");
        var avatar = App.Upload("user/uploadAvatarById", Png).Payload.Text("avatar");
        Assert.Equal(404, App.Fetch(former).Status);
        Assert.Equal(avatar, App.Profile().Text("avatar"));
        KillBeforeDeletionOf(former);
        // The cleaning at the restart must spare the avatar that is still in use.
        Assert.Equal(Png, App.Fetch(avatar).Bytes);
        // A good result earns something, so the zero after the deletion means that it is gone.
        App.Report(App.Lessons(StudyMap, 0)[1], 0.9f);
        // Kept now, because signing in again gives the client another account.
        var deleted = App.UserId;

        Assert.Equal(200, App.TryPost("user/applyForDeletion", requestId: "once").Status);
        // By now the session is gone, and a new request would get NoSession as below. Only the
        // reply kept under the same request id can answer with 200.
        Assert.Equal(200, App.TryPost("user/applyForDeletion", requestId: "once").Status);

        Assert.Equal(ErrorCodes.NoSession, App.TryGet("map/list").Code);
        Assert.Equal(404, App.Fetch(avatar).Status);
        KillBeforeDeletionOf(avatar);
        Assert.NotEqual(deleted, App.SignIn().UserId);
        Assert.Equal("0", App.Profile().Text("userAssetsInfo.musicCell"));

        // Puts the file back as if the server had stopped before deleting it, then expects the
        // restart to finish the work.
        void KillBeforeDeletionOf(string address)
        {
            Write($"data/uploads/{Path.GetFileName(address)}", "still there");
            Restart();
            Assert.Equal(404, App.Fetch(address).Status);
        }
    }

    /// <summary>
    /// Case does not matter, so "HELLO" is the code that "hello" has already used up for this
    /// account, while another account may still enter it. FIRST is spent for everyone once one
    /// account has it. The other account's 20 come from HELLO, so FIRST brought the remaining 100.
    /// </summary>
    [Fact]
    public void Codes_pay_once_and_may_be_limited()
    {
        static Answer Enter(TestClient app, string code) => app.TryGet("coupon/validate", new { code, directRedeem = "true" });
        static bool IsAccepted(TestClient app, string code) => Enter(app, code).Payload.Bool("coupon.allowToRedeem");
        var other = Install().SignIn();

        // An unknown code is not an error but an empty payload.
        Assert.Equal("""{"error":false,"payload":null}""", Enter(App, "unknown").Body);
        Assert.Equal(
            [true, false, false, true], new[] { "hello", "HELLO", "SPRING", "FIRST" }.Select(code => IsAccepted(App, code)));
        Assert.Equal([true, false], new[] { "HELLO", "FIRST" }.Select(code => IsAccepted(other, code)));
        Assert.Equal("120", Coins(App));
        Assert.Equal("20", Coins(other));
    }

    /// <summary>
    /// The server hands back the given id when it extends that record; another type, or no id,
    /// starts a new one.
    /// </summary>
    [Fact]
    public void A_log_record_is_extended_only_under_its_own_type()
    {
        string Log(string logType, string? logId) => App.Post("/log/logs/create", new { logType, logId }).Text("logId");

        var id = Log("practice", null);

        Assert.Equal(id, Log("practice", id));
        Assert.NotEqual(id, Log("tuner", id));
        Assert.NotEqual(id, Log("practice", null));
    }

    [Fact]
    public void Chosen_accounts_get_the_developers_tools()
    {
        (string, bool) Tools() => (App.Profile()["roles"]!.ToJsonString(), App.Profile().Bool("enableTrack"));
        var number = App.Profile().Text("veskId");
        Assert.Equal(("[]", false), Tools());

        // The settings name accounts by this number, not by the user id. The doubled braces insert
        // it, while single ones remain part of the JSON.
        Write("data/settings.json", $$"""{"chordDebuggers": ["{{number}}"], "logReaders": ["{{number}}"]}""");

        // The role is compared letter by letter, so its spelling here has to stay the same as the
        // server's.
        Assert.Equal(("""["ChordDebuger"]""", true), Tools());
    }

    [Fact]
    public void Flags_show_in_the_profile_and_the_questionnaire_is_for_new_accounts()
    {
        const string Questionnaire = "questionnaire20211001KeyboardFirstCourseFirstTrainer";
        (bool, bool, string) State() => (
            App.Profile().Bool($"{Questionnaire}.isOnline"),
            App.Profile().Bool($"{Questionnaire}.isSubmitted"),
            App.Profile().Text("flags.is20180501Survey"));
        Assert.Equal((true, false, "false"), State());

        // One flag is sent twice to show that repeating it does no harm. The two kinds show in
        // different places: the questionnaire as submitted, the survey among the flags.
        Array.ForEach([Questionnaire, "20180501Survey", "20180501Survey"], flagType =>
            App.Post("user/addFlagToUser", new { flagType, payload = "true" }));
        Server.AdvanceClock(31 * Day);

        Assert.Equal((false, true, "true"), State());
    }

    /// <summary>
    /// Four tables are read with one query. The empty batch report leaves no row in logs, so three
    /// rows come back at first. A log is added before the deletion, as the last part would
    /// otherwise be empty anyway.
    /// </summary>
    [Fact]
    public void What_no_reply_gives_back_is_stored_and_goes_with_the_account()
    {
        const string Stored = """
            select value from marks where kind = 'PushTarget'
            union all select amount from device_delays
            union all select fields ->> 'description' from feedback
            union all select fields from logs
            """;
        Assert.True(App.Post("push/register", new { userToken = App.Token, provider = "huawei", deviceToken = "t" }).Bool("ok"));
        App.Post("deviceDelay/create", new { amount = 120.5 });
        App.Post("/log/feedback/createOne", new { userId = App.UserId, description = "没有声音" });
        App.Post("/monitor/apiLog/guitarEngoBatchReport", new { logs = "[]" });
        Restart();
        Assert.Equal([["t"], ["120.5"], ["没有声音"]], Query("vesk.db", Stored));
        // The stored delay of 120.5 is not what the server tells the device.
        Assert.Equal(0, App.Get("deviceDelay/show").GetValue<int>());

        App.Post("/log/logs/create", new { userId = App.UserId, logType = "InitApp" });
        App.Post("user/applyForDeletion");
        Restart();
        Assert.Empty(Query("vesk.db", Stored));
    }

    /// <summary>
    /// The days add up: the log is still there after 29 and gone after 31, while the kept reply to
    /// the request outlives it.
    /// </summary>
    [Fact]
    public void Logs_go_after_thirty_days_and_of_the_kept_replies_only_the_oldest()
    {
        App.Post("/log/logs/create", new { logType = "InitApp" });
        // Restarts before counting, since the clearing is expected at the start. The columns are
        // the logs, the kept replies, and whether the oldest reply has a time below 99.
        string[] CountsAfter(int days)
        {
            Server.AdvanceClock(days * Day);
            Restart();
            return Query("vesk.db", "select (select count(*) from logs), count(*), min(time) < 99 from handled_requests")[0];
        }

        Assert.Equal([["1", "1", "0"], ["0", "1", "0"]], new[] { 29, 2 }.Select(CountsAfter));
        // Adds 10,011 replies with the times 0 to 10,010, which makes 10,012 with the real one.
        // Without the twelve oldest 10,000 remain, and the lowest time is 12, so the last column
        // gives 1.
        Query(
            "vesk.db",
            """
            with many (n) as (select 0 union all select n + 1 from many where n < 10010)
            insert into handled_requests select 'request' || n, 200, '', n from many
            """);
        Assert.Equal(["0", "10000", "1"], CountsAfter(0));
    }

    /// <summary>
    /// Nothing is restarted between the writing and the reading. What the file leaves out keeps its
    /// default, as the experiment shows.
    /// </summary>
    [Fact]
    public void A_change_of_the_settings_counts_at_once()
    {
        const string VersionCheck = "/version/production/cn/version/getVersionInfo";
        Assert.False(App.Get(VersionCheck).Bool("forcedUpdate"));

        Write(
            "data/settings.json",
            """{"version": {"forcedUpdate": true}, "assistantLine": "@new", "deviceDelays": {"Desk": 80}}""");

        Assert.True(App.Get(VersionCheck).Bool("forcedUpdate"));
        Assert.True(App.Get("/log/experiments/getCurrent").Bool("experiments.giftbagVideo"));
        Assert.Equal("@new", App.Get("user/teachingAssistant").Text("line"));
        Assert.Equal(80, App.Get("deviceDelay/show").GetValue<int>());
    }
}
