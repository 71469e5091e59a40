/*
 * Drives the app and a server that can be stopped, restarted or have its data damaged, and checks
 * which notice or screen follows. Script lines passed to Do play the learner's part; App.Act and
 * App.WaitUntil reach into the app's own singletons where a step must fall at an exact moment.
 * Some tests act as a second client through Elsewhere, so that the running app learns of a change
 * it didn't make. Version notices come from a settings.json that WriteSettings puts into the
 * server's data folder, in most cases by way of StartWithVersion, after the app has been started.
 */
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.Protocol;

namespace Vesk.Journeys;

/// <summary>What can hold a launch or end a session, and how the learner gets past it.</summary>
public sealed class LaunchJourneys : Journey
{
    [Fact]
    public void A_launch_without_the_server_goes_on_when_it_is_back() => Do("include bad-network");

    [Fact]
    public void Chords_that_the_server_was_too_late_for_come_with_the_sign_in()
    {
        Do("""
            sign-in
            stop
            server stop
            start
            wait "再试一次"
            run 20
            tap "好的"
            server start
            tap "再试一次"
            signed-in
            run 1
            """);
        // One second after the sign-in the chords of both instruments must be there, although the
        // launch itself ran without a server and one retry had already been refused.
        Assert.NotEmpty(ResourceManager.Instance.fingerKinds_Guitar);
        Assert.NotEmpty(ResourceManager.Instance.fingerKinds_Ukulele);
    }

    [Fact]
    public void Losing_the_server_during_the_logo_leads_to_the_board_and_keeps_the_token()
    {
        // The server goes away after the first picture, so the launch ends on the board with code
        // 500099. The last start has no login step: reaching signed-in there proves that the
        // failed launch didn't throw the stored token away.
        Do("""
            sign-in
            stop
            start
            wait Strum
            server stop
            wait LoginBoard
            see "Code：500099"
            server start
            stop
            start
            signed-in
            """);
    }

    [Theory]
    [InlineData(Instrument.Guitar, "TopPanel")]
    [InlineData(Instrument.Musicality, "MusicalityMapPanel")]
    public void Losing_the_server_between_the_sign_in_and_the_maps_leads_to_the_board(Instrument instrument, string firstScreen)
    {
        App.SignIn(instrument);
        Do("stop", "start");
        // Until the app has set its callback there is nothing to put the stop in front of.
        App.WaitUntil(() => UserManager.Instance?.LoginCompleteCallback != null, "the automatic sign-in");
        // Combined delegates run from left to right, so the server is already down when the app's
        // own callback starts to load what comes after the sign-in. With the operands swapped, its
        // requests could still get through.
        UserManager.Instance!.LoginCompleteCallback = App.Server.Stop + UserManager.Instance.LoginCompleteCallback;

        // The visitor signs in by hand once the server is back, and the first screen depends on
        // the instrument chosen before: TopPanel for the guitar, MusicalityMapPanel for the
        // musicality course.
        Do($"""
            wait LoginBoard
            run 20
            server start
            tap "好的"
            tap Consent/Box
            tap visitor
            wait {firstScreen}
            """);
    }

    [Fact]
    public void A_damaged_data_file_is_repaired_and_the_learner_is_told_once()
    {
        Do("sign-in", "credit 77", "stop", "server stop");
        // OpenWrite doesn't shorten the file: 4096 zero bytes replace its beginning and the rest
        // stays. The server is stopped first, and the file is closed before it starts again.
        using (var data = File.OpenWrite(Path.Combine(App.Server.DataFolder, "vesk.db")))
            data.Write(new byte[4096]);

        // The balance of 77 shows that the learner's data came through the repair. The second
        // start must show it again without the notice, which is what "told once" means here.
        Do("""
            server start
            start
            wait "可能少了一些"
            tap "知道了"
            wait "77"
            stop
            start
            wait "77"
            gone "可能少了一些"
            """);
    }

    [Fact]
    public void Whoever_is_signed_out_with_a_lost_data_file_reads_why_and_gets_in_by_the_same_account()
    {
        Do("board", "tap wechat", "run 1", "tap Accept", "signed-in", "stop", "server stop");
        // The pattern also takes in files beside the database whose names begin with vesk.db, and
        // WriteAllText replaces their whole content. Unlike a damaged beginning, this leaves
        // nothing to repair from, hence the second notice after the one about the lost session.
        foreach (var file in Directory.GetFiles(App.Server.DataFolder, "vesk.db*"))
            File.WriteAllText(file, new string('x', 5000));

        Do("expect [NET]Error", "server start", "start");
        Do("wait \"登录状态已失效\"", "tap \"知道了\"", "wait \"没能修好\"", "tap \"知道了\"");
        Do("tap Consent/Box", "tap wechat", "run 1", "tap Accept", "signed-in");
    }

    [Fact]
    public void A_session_that_ends_while_it_is_loading_leads_to_the_board()
    {
        Do("sign-in", "stop", "start");
        // The comparison is false while the manager, the profile or its id is still missing, so
        // the next step falls after the profile has come but before a finished sign-in has been
        // waited for.
        App.WaitUntil(() => UserManager.Instance?.me?.id.Length > 0, "the profile");
        // Hands the app a reply with code 26011 directly, as the real server has no reason to end
        // this session at just this moment.
        App.Act(() => ServerInterface.Instance.CheckTheDisconnect("""{"errorPayload":{"code":"26011"}}"""));

        App.Wait("LoginBoard");
        Assert.False(UserManager.Instance!.IsSignedIn);
    }

    [Fact]
    public void New_content_is_downloaded_in_view_and_a_failed_write_can_be_retried()
    {
        var store = Directory.CreateTempSubdirectory("vesk-store-");
        var files = store.CreateSubdirectory("android").FullName;
        File.WriteAllBytes(Path.Combine(files, "news"), new byte[1_500_000]);
        // The size must agree with the file written above: 1,500,000 bytes are what the screen
        // later shows as 1.5 Mb.
        File.WriteAllText(
            Path.Combine(files, "__files.json"), """{"files":[{"path":"/news","hash":"1","size":1500000,"modules":["base"]}]}""");
        // Uses a driver of its own, because the content store has to be set before the start.
        using var app = new Driver { ContentStore = store.FullName };
        app.Start();
        // A folder bearing the name of the file to be saved makes the write fail. It has to be
        // there before the tap on the guitar that leads to the download.
        var obstacle = Directory.CreateDirectory(Path.Combine(UConfig.BundlesFolder, "news"));

        app.Tap("_guitar");
        app.Wait("\"文件没有保存成功\"");
        app.See("/1.5)Mb");
        // Delete without recursion throws if the folder isn't empty, so this also shows that
        // nothing was left inside it. With the obstacle gone, the retry can save under that name.
        obstacle.Delete();
        app.Tap("\"再试一次\"");
        app.Wait("\"下载完成\"");
        Assert.Equal(1442, app.Wait("_download/progress").Width);
        app.Wait("Strum", 1.1);
        store.Delete(recursive: true);
    }

    [Fact]
    public void A_request_outlives_a_short_absence_of_the_server()
    {
        Do("sign-in", "run 1", "server stop");
        // The request is made while the server is down. It comes back after 4 seconds, and 3
        // seconds later no error 500099 may be on the screen.
        App.Act(() => UserManager.Instance!.SetUserNavigationProgress("bubbleTuning"));
        Do("run 4", "server start", "run 3");
        Assert.False(App.Shows("\"500099\""));

        // Checked after a restart and a new sign-in, so the answer isn't merely what the running
        // app still held in memory.
        Do("stop", "start");
        Assert.False(App.WaitSignedIn().CheckNavigation("bubbleTuning"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_sign_in_elsewhere_ends_the_session_with_one_notice(bool whileRunning)
    {
        // Plays for about 20 seconds before the session is ended, so that the last check can ask
        // for at least 15 counted seconds. The expected error is announced ahead of the steps that
        // cause it.
        Do("expect [NET]Error", "sign-in", "include learner", "lesson 0 1", "wait PracticePanel", "run 1.5",
            "play-along", "run 20");
        var id = App.WaitSignedIn().id;
        using var elsewhere = Elsewhere();
        // The visitor id below is this device's own while the installation serial differs, so the
        // server sees the same account signing in from another installation.
        elsewhere.DefaultRequestHeaders.Add("commonParameters", "region=CN&installSerial=another");
        var signIn = new Uri(App.Server.Address, $"game/user/login/visitor?visitorId={DeviceIdentity.VisitorId}");
        await elsewhere.GetStringAsync(signIn, TestContext.Current.CancellationToken);

        // The app learns of the ended session from its next request, either a profile refresh in
        // the running app or the automatic sign-in of a new start. Both must lead to the same
        // notice.
        if (whileRunning)
            App.Act(() => UserManager.Instance!.RefreshUserProfile());
        else
            Do("stop", "start");
        App.Wait("\"Code：26011\"");
        App.See("登录状态已于 2027-03-01 10:00 失效");
        // Token, login type and profile must all be cleared; a token left behind would be tried
        // again at the next start.
        Assert.Equal("", UserManager.StoredToken);
        Assert.Equal("", VeskPlatform.getLoginType());
        Assert.Null(UserManager.Instance!.me);

        App.Tap("\"知道了\"");
        App.AcceptTerms();
        App.Tap("visitor");
        Assert.Equal(id, App.WaitSignedIn().id);

        // What was played until then is still theirs.
        App.WaitUntil(() => App.Server.Backstage.ActiveTimes(id).Sum(time => time.Seconds) >= 15, "the time to be counted");
    }

    [Fact]
    public async Task Whoever_has_deleted_the_account_elsewhere_is_led_to_the_board()
    {
        Do("expect [NET]Error", "sign-in", "run 1");
        using var elsewhere = Elsewhere();
        // Takes the token of the running session, so the deletion counts as the learner's own. It
        // must be read while the learner is still signed in.
        elsewhere.DefaultRequestHeaders.Authorization = new("Bearer", UserManager.Instance!.me!.quorvaneToken);
        using var noFields = new FormUrlEncodedContent([]);
        var deletion = new Uri(App.Server.Address, "game/user/applyForDeletion");
        var reply = await elsewhere.PostAsync(deletion, noFields, TestContext.Current.CancellationToken);
        // Throws if the deletion was refused, so a failure shows here and not as a missing notice
        // later.
        reply.EnsureSuccessStatusCode();

        Do("tap Practice", "wait \"登录状态已失效\"", "tap \"知道了\"", "wait LoginBoard");
    }

    /// <summary>
    /// Of several flags the gravest wins: offline goes before a forced update, and that before a
    /// recommended one. With "isOffline forcedUpdate" the learner reads "维护中" and gets just the
    /// Quit button.
    /// </summary>
    [Theory]
    [InlineData("isOffline forcedUpdate", "维护中", "Quit")]
    [InlineData("forcedUpdate recommendedUpdate", "必须更新", "Update")]
    [InlineData("recommendedUpdate", "建议更新", "Later Update")]
    public void The_gravest_version_notice_holds_the_launch(string flags, string message, string buttons)
    {
        StartWithVersion(flags.Split(' '), downloadLink: "");
        App.Wait($"\"{message}\"");
        var shown = App.Wait("CheckVersion").GetAllBelow<Button>().Where(button => button.Node.ActiveInHierarchy);
        Assert.Equal(buttons, string.Join(' ', shown.Select(button => button.Node.Name)));

        App.Tap(buttons.Split(' ')[0]);
        // Quit must end the app, while Update and Later must leave it running on the choice of
        // instruments. IsRunning is asked first, so an app that has ended isn't searched for a
        // screen.
        Assert.Equal(buttons != "Quit", App.IsRunning && App.Shows("_instruments"));
    }

    [Fact]
    public void Only_a_whole_package_is_kept_for_the_installer()
    {
        App.Start();
        var source = Path.Combine(App.Server.DataFolder, "new-version");
        var package = UConfig.DataFolder + "/tavoApp.apk";
        // The link points to a local file that doesn't exist yet. The first download therefore
        // fails and must leave no package behind; once the file is written, the same button
        // succeeds.
        StartWithVersion(["forcedUpdate"], new Uri(source).AbsoluteUri);

        Do("tap Update", "wait \"下载没有成功\"");
        Assert.False(File.Exists(package));

        File.WriteAllText(source, "package");
        Do("tap Update", "wait \"请打开 tavoApp.apk 安装\"", "run 10", "tap Quit");
        Assert.Equal("package", File.ReadAllText(package));
        Assert.False(App.IsRunning);
    }

    [Fact]
    public void A_notice_leads_to_its_page_and_a_known_machine_needs_no_latency_test()
    {
        App.Start();
        // Keyed by the machine name "Driver", the delay of 80 must be taken over as it is, without
        // a test having been run.
        WriteSettings(new JsonTree
        {
            ["version"] = new JsonTree { ["forcedUpdate"] = true, ["forcedUpdateWebpage"] = "https://example.com/news" },
            ["deviceDelays"] = new JsonTree { ["Driver"] = 80 },
        });

        Do("tap \"了解详情\"", "run 1");

        Assert.Equal("https://example.com/news", Assert.Single(App.Devices.OpenedUrls));
        Assert.Equal(80, GlobalData.deviceDelays);
    }

    /// <summary>Another app on the same server.</summary>
    HttpClient Elsewhere()
    {
        // The callback ignores the host and port of the request and connects through the door
        // found by the server's data folder, so the address in a Uri doesn't decide where the
        // connection goes. The caller disposes the client.
        var door = new ServerDoor(App.Server.DataFolder);
        return new(new SocketsHttpHandler { UseProxy = false, ConnectCallback = async (_, cancel) => await door.ConnectAsync(cancel) });
    }

    void StartWithVersion(string[] flags, string downloadLink)
    {
        App.Start();
        // The texts of all three notices are always present, so the one on the screen tells which
        // flag was obeyed.
        var version = new JsonTree
        {
            ["offlineDescription"] = "维护中",
            ["forcedUpdateDescription"] = "必须更新",
            ["recommendedUpdateDescription"] = "建议更新",
            ["downloadLink"] = downloadLink,
        };
        foreach (var flag in flags)
            version[flag] = true;
        WriteSettings(new JsonTree { ["version"] = version });
    }

    /// <summary>
    /// Replaces the whole file, so nothing from an earlier call remains.
    /// </summary>
    void WriteSettings(JsonTree settings) =>
        File.WriteAllText(Path.Combine(App.Server.DataFolder, "settings.json"), settings.ToString());
}
