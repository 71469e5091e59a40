/*
 * Drives the app's requests over real sockets against a ScriptedServer and checks what arrives
 * there and which callbacks run. Begin points the configuration at that server and sets up a
 * session and a ServerInterface; a test that calls Restart has to call Begin again before it
 * sends. Time is the stage's own: Run moves it in steps of a sixtieth of a second and waits before
 * each step until the stage is idle, so long retries pass quickly. Tests that hold a reply back
 * step the stage by other means, since it can't become idle meanwhile.
 */
using System.Security.Cryptography;
using Vesk.App.Framework;
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.App.Tests.Framework;
using Vesk.Protocol;

namespace Vesk.App.Tests.Api;

public sealed class TransportTests : BareRun, IAsyncDisposable
{
    /// <summary>
    /// Field initializers run before the constructor body, so the server already has its address
    /// when Begin writes it into the configuration.
    /// </summary>
    readonly ScriptedServer server = new();
    UserManager session = null!;

    public TransportTests() => Begin();

    public ValueTask DisposeAsync()
    {
        // The app's run ends before the server it talks to.
        Dispose();
        server.Dispose();
        return ValueTask.CompletedTask;
    }

    [Fact]
    public void Plain_requests_carry_the_common_fields_and_then_their_own()
    {
        session.me!.id = "u1";
        new Http_PracticeSearch { userId = "u1", keyword = "a&b=c+" }.Send();
        new Http_CreateOneShareActivityofStudyPlan { userId = "u1", day = "3" }.Send();
        // A null value is sent as the text Http_Field.nullStr, and true as "True".
        new HttpRequest().setUrl("GameServer", "/map/list").setMethod("GET").set("a", null).set("on", true).send();
        new Http_ExchangeGiftProduct().Send();
        AppConst.Region = "HK";
        new Http_CheckVersion().Send();
        Run(1);

        // Common fields come first and a request's own follow without replacing them, so userId
        // can occur twice. The last line shows the two gaps in the VersionServer address filled
        // in.
        string[] expected =
        [
            "/game/practice/search instrumentName=Guitar&degree=Primary&userId=u1&keyword=a%26b%3Dc%2B",
            "/game/studyPlan/createOneShareActivity "
                + "userId=u1&instrumentName=Guitar&degree=Primary&userId=u1&studyPlanName=&day=3",
            $"/game/map/list instrumentName=Guitar&a={Http_Field.nullStr}&on=True",
            "/store/warehouse/product/listAll instrumentName=Guitar&degree=Primary&userId=&appName=guitar",
            "/version/production/tw/version/getVersionInfo instrumentName=Guitar&degree=Primary",
        ];
        // Requests travel on separate connections and may arrive in any order, so both sides are
        // sorted. Query and body are joined because a request fills one or the other.
        Assert.Equal(expected.Order(), server.Requests.Select(seen => $"{seen.Path} {seen.Query}{seen.Body}").Order());
        var common = Fields.ParseQuery(server.Requests.First().Headers["commonParameters"]);
        Assert.Equal("CN", common["region"]);
        Assert.Equal("u1", common["userId"]);
        Assert.Equal(24, common["installSerial"].Length);
    }

    [Fact]
    public void With_the_public_key_all_but_logs_and_uploads_are_encrypted()
    {
        // The app gets only the public half; the private half stays here to open what it sends.
        using var keys = RSA.Create();
        AppConst.PublicKey = keys.ToXmlString(includePrivateParameters: false);
        session.me!.quorvaneToken = "secret";
        new Http_PracticeSearch { keyword = "星&月" }.Send();
        // Running after each Send fixes the order of arrival, on which the indexes into seen rely.
        Run(1);
        new Http_updateNicknameById { nickname = "\"小满\"" }.Send();
        Run(1);
        new LogRequest("InitApp").send();
        Run(1);
        var picture = new BinaryData("image", "GIF89a"u8.ToArray(), "avatar", "multipart/form-data");
        new Http_UploadImage { binaryData = picture }.Send();
        Run(1);

        var seen = server.Requests.ToArray();
        // The key and IV of the first request also open the second, so both were encrypted with
        // the same pair.
        var cipher = new RequestCipher(KeyWrap.Unwrap(keys.ToXmlString(true), seen[0].Headers["K"]), seen[0].Headers["IV"]);
        Assert.Equal("星&月", cipher.OpenQuery(seen[0].Query)["keyword"]);
        Assert.Equal("\"小满\"", cipher.OpenBody(seen[1].Body)["nickname"]);
        Assert.Contains($"logType=InitApp&userId={Http_Field.nullStr}", seen[2].Body);
        Assert.Contains("GIF89a", seen[3].Body);
        // In order: search, nickname, log, upload. The upload goes unencrypted but still carries
        // the session's token, while the log carries neither key nor token.
        Assert.Equal([true, true, false, false], seen.Select(request => request.Headers.ContainsKey("K")));
        Assert.Equal([true, true, false, true], seen.Select(request => request.Headers.ContainsValue("Bearer secret")));
    }

    /// <summary>
    /// Typed requests are tried 4 times and untyped ones 5 times, each 3 seconds apart, so they
    /// give up after about 9 and 12 seconds.
    /// </summary>
    [Theory]
    [InlineData(true, 4)]
    [InlineData(false, 5)]
    public void A_lost_reply_is_asked_for_again_under_the_same_id_and_then_given_up(bool typed, int attempts)
    {
        server.Answer = _ => (0, "");
        var failedAt = new List<double>();
        if (typed)
        {
            var request = new Http_profile { token = "secret" };
            request.SetOnNetError(() => failedAt.Add(Stage.Clock.Time));
            request.Send();
        }
        else
        {
            new HttpRequest().setUrl(Server.GameServer, "user/profile").setMethod("GET").set("token", "secret")
                .setOnNetError(() => failedAt.Add(Stage.Clock.Time)).send();
        }

        // Long enough for the last attempt and for the batch of timings that is sent afterwards.
        Run(31);

        var tries = server.Requests.Where(seen => seen.Path == "/game/user/profile").ToList();
        Assert.Equal(attempts, tries.Count);
        // One Request-Id over all attempts lets a server recognise a repeat.
        Assert.Single(tries.DistinctBy(seen => seen.Headers["Request-Id"]));
        Assert.InRange(Assert.Single(failedAt), (attempts - 1) * 3, (attempts - 1) * 3 + 0.5);

        // All attempts together make one timing, with the duration 15 in both cases. Its address
        // has no query, where the untyped request carries its token.
        var report = Assert.Single(server.Requests, seen => seen.Path == "/monitor/apiLog/guitarEngoBatchReport");
        var timing = Assert.Single(JsonTree.Parse(Fields.ParseForm(report.Body)["logs"]));
        Assert.Equal(15, timing["duration"].AsInt);
        Assert.Equal($"{server.Address}/game/user/profile", timing["url"].Text);
    }

    /// <summary>
    /// A null payload still counts as data, with an empty hash. Error codes are padded to six
    /// digits, so 123 becomes 000123, and a body that is no JSON gives 500099 even with status 200.
    /// </summary>
    [Theory]
    [InlineData(200, """{"error":true,"payload":{"hash":7}}""", "data 7")]
    [InlineData(200, """{"payload":null}""", "data ")]
    [InlineData(409, """{"errorPayload":{"code":123,"token":"secret"}}""", "error 000123")]
    [InlineData(502, "<html>", "error 500099")]
    [InlineData(200, "<html>", "error 500099")]
    public void A_reply_ends_in_exactly_one_callback(int status, string body, string outcome)
    {
        server.Answer = _ => (status, body);
        var outcomes = new List<string>();
        var typed = new Http_getHashByInstrumentName { instrumentName = "secret" };
        typed.SetHttpErrorHandle(text => outcomes.Add($"error {ServerInterface.ParseErrorCode(text)}"));
        typed.Send(reply => outcomes.Add($"data {reply.hash}"));
        new HttpRequest().setUrl(Server.GameServer, "x").setMethod("POST").setOnError(id => outcomes.Add($"error {id}"))
            .setOnResponse(reply => outcomes.Add($"data {reply["payload"]["hash"].Text}")).send();
        Run(5);

        // One entry comes from the typed and one from the untyped request; a second callback of
        // either would make the list longer.
        Assert.Equal([outcome, outcome], outcomes);
        // The word stands in a request field and in one of the error replies, and must get into no
        // report file from either.
        Assert.All(Directory.GetFiles(Folder, "*.jsonl", SearchOption.AllDirectories),
            report => Assert.DoesNotContain("secret", File.ReadAllText(report)));
    }

    [Fact]
    public void A_report_reaches_the_server_in_its_learner_s_name_however_long_that_takes()
    {
        server.Answer = _ => (0, "");
        session.me = new VeskUser { id = "u1", quorvaneToken = "first" };
        // Both reports fail and have to outlast the restart. They belong to the first learner,
        // although the second is signed in when they get through.
        new Http_createOneActiveTime { lessonId = "early" }.Send();
        new Http_createOne_progress { lessonId = "late" }.Send();
        Run(1);
        Restart();
        Begin();
        session.me = new VeskUser { id = "u2", quorvaneToken = "second" };
        Run(1);
        // Holds the attempts from before and after the restart, for the comparison of ids below.
        var failed = server.Requests.ToList();

        server.Answer = seen => (200, "{}");
        server.Requests.Clear();
        new Http_PracticeSearch().Send();
        Run(1);

        // Waiting reports go out before the new search, oldest first, and with the token they were
        // made under.
        Assert.Equal(
            ["/game/activeTime/createOneActiveTime", "/game/progress/createOne", "/game/practice/search"],
            server.Requests.Select(seen => seen.Path));
        Assert.Equal(
            ["Bearer first", "Bearer first", "Bearer second"], server.Requests.Select(seen => seen.Headers["Authorization"]));
        // Every failed attempt has the id of the oldest report, so the later one was held back
        // behind it and not tried.
        Assert.All(failed, seen => Assert.Equal(server.Requests.First().Headers["Request-Id"], seen.Headers["Request-Id"]));
        // After another restart only the search arrives, which shows that delivered reports are
        // gone from the store.
        Restart();
        Begin();
        server.Requests.Clear();
        new Http_PracticeSearch().Send();
        Run(1);
        Assert.Single(server.Requests);
    }

    [Fact]
    public void Reports_that_can_t_be_read_just_now_are_sent_later_and_never_replaced()
    {
        server.Answer = _ => (0, "");
        session.me = new VeskUser { id = "u1", quorvaneToken = "first" };
        new Http_createOne_progress { lessonId = "earlier" }.Send();
        Run(1);
        Restart();
        Begin();
        server.Answer = _ => (200, "{}");
        server.Requests.Clear();
        // The store and its copy, two files in all, as checked below.
        var copies = Directory.GetFiles(Folder, "reports.bin*");
        // Opened without sharing, so that the app can't read either file while the new report is
        // made.
        var locks = Array.ConvertAll(copies, copy => new FileStream(copy, FileMode.Open, FileAccess.Read, FileShare.None));
        new Http_createOne_progress { lessonId = "later" }.Send();
        Run(1);
        Array.ForEach(locks, held => held.Dispose());
        // Gives the app time to try the store again now that the files are free.
        Run(10);

        Assert.Equal(2, copies.Length);
        // The earlier report arrives after the later one, so saving the new one didn't wipe out
        // what couldn't be read.
        Assert.Equal(["later", "earlier"], server.Requests.Select(seen => Fields.ParseForm(seen.Body)["lessonId"]));
    }

    /// <summary>
    /// Code 26004 drops the report, while a server error keeps it. After 26002 it is also kept, and
    /// goes out again with the token of the next sign-in.
    /// </summary>
    [Theory]
    [InlineData(400, "26004", "", false)]
    [InlineData(500, "26013", "", true)]
    [InlineData(401, "26002", "other", true)]
    public void Only_a_report_that_is_refused_for_good_is_dropped(int status, string code, string laterToken, bool comesAgain)
    {
        // The path of the active time report ends in createOneActiveTime, so it doesn't match and
        // is accepted.
        static bool IsResult(ScriptedServer.Seen seen) => seen.Path.EndsWith("createOne");
        server.Answer = seen => IsResult(seen) ? (status, $$$"""{"errorPayload":{"code":"{{{code}}}"}}""") : (200, "{}");
        session.me = new VeskUser { id = "u1", quorvaneToken = "first" };
        new Http_createOne_progress().Send();
        new Http_createOneActiveTime().Send();
        // Signing out before the first step must not stop the two reports.
        session.me = null;
        Run(1);
        Assert.Equal(2, server.Requests.Count);

        Restart();
        Begin();
        session.me = new VeskUser { id = "u1", quorvaneToken = laterToken };
        new Http_PracticeSearch().Send();
        Run(1);

        var results = server.Requests.Where(IsResult).ToList();
        Assert.Equal(comesAgain, results.Count > 1);
        // The learner is the same, so the repeat takes the new token; without one, no bearer
        // header may appear.
        Assert.Equal(laterToken.Length > 0, results.Exists(seen => seen.Headers.ContainsValue($"Bearer {laterToken}")));
    }

    [Fact]
    public void A_request_without_a_reply_stops_no_other_and_is_given_up()
    {
        using var release = new ManualResetEventSlim();
        // The search gets no reply until release is set, the other two get theirs at once.
        server.Answer = seen => (seen.Path.EndsWith("search") && release.Wait(TimeSpan.FromMinutes(1)) ? 0 : 200, "{}");
        // Shortens the patience to 4 seconds, so that the search is given up within the minute
        // allowed below.
        Stage.Provide(LaunchOptions.Current with { TransferPatience = TimeSpan.FromSeconds(4) });
        var ended = new List<string>();
        var hung = new Http_PracticeSearch();
        hung.SetOnNetError(() => ended.Add("search"));
        hung.Send();
        new Http_updateNicknameById().Send(_ => ended.Add("rename"));
        new Http_TeachingAssistant().Send(_ => ended.Add("ask"));

        // Run would wait for an idle stage, which the hanging search prevents. Steps of a
        // millisecond, each after a real one, keep the stage's clock from running ahead of the
        // transfers.
        Assert.True(SpinWait.SpinUntil(
            () =>
            {
                Thread.Sleep(1);
                Stage.Step(0.001);
                return ended.Count == 3;
            },
            TimeSpan.FromMinutes(1)));

        release.Set();
        // Coming last shows that the other two didn't wait for the search to be given up.
        Assert.Equal("search", ended[^1]);
    }

    [Fact]
    public void A_server_with_new_keys_is_asked_for_them()
    {
        using var oldKeys = RSA.Create();
        using var newKeys = RSA.Create();
        AppConst.PublicKey = oldKeys.ToXmlString(includePrivateParameters: false);
        // The request for the key is answered first and without a look at its K header. Anything
        // else succeeds only if its K opens with the new keys, and otherwise gets code 26001.
        server.Answer = seen =>
        {
            if (seen.Path.EndsWith("getRSAPublicKey"))
                return (200, $$$"""{"payload":{"publicKey":"{{{newKeys.ToXmlString(false)}}}"}}""");
            return CanRead(newKeys, seen.Headers["K"])
                ? (200, """{"payload":{"hash":"7"}}""") : (400, """{"errorPayload":{"code":"26001"}}""");
        };
        var hashes = new List<string>();
        // Sent once here: fetching the new key and repeating the request are left to the app, and
        // the caller sees only the final reply.
        new Http_getHashByInstrumentName().Send(reply => hashes.Add(reply.hash));
        Run(2);

        Assert.Equal("7", Assert.Single(hashes));
        Assert.Equal(newKeys.ToXmlString(false), AppConst.PublicKey);
    }

    [Fact]
    public void A_script_waits_for_a_transfer_to_any_address()
    {
        var scripts = LuaUtils.GetLuaEnv();
        scripts.Global["address"] = server.Address;
        scripts.Global["node"] = scripts.ToLua(Stage.Root);
        // Sends the body back, so the script's answer shows both the status and how the form was
        // encoded.
        server.Answer = seen => (201, seen.Body);
        // The variable answer is left global so that the test can read it once the coroutine has
        // gone on.
        scripts.DoString("""
            node:StartCoroutine(function()
              local web = Web.Post(address, { song = '月' })
              coroutine.yield(web)
              answer = web.Status .. ' ' .. web.Text
            end)
            """);
        Run(1);
        Assert.Equal("201 song=%E6%9C%88", scripts.Global["answer"].ToString());
    }

    [Fact]
    public void A_slow_log_request_is_dropped_without_a_word()
    {
        using var release = new ManualResetEventSlim();
        server.Answer = _ => (release.Wait(TimeSpan.FromMinutes(1)) ? 200 : 0, """{"payload":{"logId":"late"}}""");
        string? logId = null;
        new LogRequest("appRunningDuration").BeginDuration(id => logId = id);
        // Steps the stage without waiting for it to be idle, as the reply is still held back. When
        // it comes after release.Set, its logId must no longer reach the callback, and Run finds
        // no failure recorded.
        Stage.Run(0.9);
        release.Set();
        Run(1);

        Assert.Null(logId);
    }

    [Fact]
    public void A_second_sign_in_gets_nothing_from_the_first()
    {
        // Returns the Authorization header as the learner's id, so the session shows which sign-in
        // filled it.
        server.Answer = seen =>
            (200, $$$"""{"payload":{"_id":"{{{seen.Headers.GetValueOrDefault("Authorization")}}}","logId":"run"}}""");
        var completed = new List<string>();
        session.Login("first", () => completed.Add("first"), null);
        // Starts before the first sign-in can have had a reply, as no step lies between them.
        session.Login("second", () => completed.Add("second"), null);
        // Two minutes and a second, in which exactly one running duration must be logged under the
        // id "run".
        Run(121);

        Assert.Equal(["second"], completed);
        Assert.Equal("Bearer second", session.me!.id);
        Assert.Single(server.Requests, seen => seen.Path == "/game/mail/listMailsByUserId");
        Assert.Single(server.Requests, seen => seen.Body.Contains("appRunningDuration") && seen.Body.EndsWith("logId=run"));
    }

    [Fact]
    public void A_download_never_reports_itself_complete_and_can_be_stopped()
    {
        server.Answer = _ => (200, "bytes");
        var progress = 0f;
        var files = new List<byte[]>();
        // The first round runs to its end, the second is stopped before any step, so only one file
        // may arrive.
        foreach (var stop in new[] { false, true })
        {
            var request = new Http_downloadEncoded();
            request.SetProgressHandle(share => progress = Math.Max(progress, share));
            request.SetRecieveHandle(file => files.Add(file.contents));
            ServerInterface.Instance.GetAudioDataBytes(request);
            if (stop)
            {
                // A song's track is not its last download: the words come after it.
                ServerInterface.Instance.GetAudioDataBytes(new Http_downloadEncoded());
                ServerInterface.Instance.StopXmlAndMp3Coooutine();
            }
            Run(5);
        }

        Assert.Equal("bytes"u8.ToArray(), Assert.Single(files));
        // The highest share seen stays just below 1; that the file is there is told by the receive
        // handler alone.
        Assert.Equal(0.999f, progress);
    }

    /// <summary>
    /// A wrapped key counts as readable only if it opens and has the cipher's length; a failure to
    /// open it means no, not an error.
    /// </summary>
    static bool CanRead(RSA keys, string wrappedKey)
    {
        try
        {
            return KeyWrap.Unwrap(keys.ToXmlString(includePrivateParameters: true), wrappedKey).Length == RequestCipher.Length;
        }
        catch (CryptographicException)
        {
            return false;
        }
    }

    void Begin()
    {
        // Each server gets its own first path segment, so a recorded path tells which one was
        // asked. GameServer alone ends in a slash, and the expected paths still have single ones.
        UConfig.SetConfig($$"""
            { "Server": "Test", "Test": {
              "GameServer": "{{server.Address}}/game/", "LogServer": "{{server.Address}}/log",
              "WarehouseServer": "{{server.Address}}/store",
              "VersionServer": "{{server.Address}}/version/{0}/{1}", "MonitorServer": "{{server.Address}}/monitor" } }
            """);
        var root = Stage.Root.AddChild("Root");
        session = root.Add<UserManager>();
        root.Add<ServerInterface>();
        // These values are static and are set anew for each run; the first two appear in requests
        // as instrumentName=Guitar and degree=Primary.
        GlobalData.CurrentInstrument = Instrument.Guitar;
        GlobalData.CurrentCourseGrade = CourseGrade.Primary;
        GlobalData.experiment = JsonTree.Missing;
    }

    void Run(double seconds)
    {
        // Waiting before each step lets real transfers finish while the stage's clock stands
        // still, so results don't depend on the machine's speed.
        for (var end = Stage.Clock.Time + seconds; Stage.Clock.Time < end; Stage.Step(1 / 60.0))
            Assert.True(Stage.WaitUntilIdle(TimeSpan.FromMinutes(1)));
        // Makes a failure recorded along the way fail the test, even if its own checks would pass.
        Assert.Empty(Failures);
    }
}
