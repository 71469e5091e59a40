using Vesk.App.Net;

namespace Vesk.Journeys;

/// <summary>What can hold a launch or end a session, and how the learner gets past it.</summary>
public sealed class LaunchJourneys : Journey
{
    [Fact]
    public void A_launch_without_the_server_goes_on_when_it_is_back() => Do("include bad-network");

    [Fact]
    public void Losing_the_server_during_the_logo_leads_to_the_board_and_keeps_the_token()
    {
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

    [Fact]
    public void A_request_outlives_a_short_absence_of_the_server()
    {
        Do("sign-in\nrun 1\nserver stop");
        App.Act(() => UserManager.Instance!.SetUserNavigationProgress("bubbleTuning"));
        Do("run 4\nserver start\nrun 3");
        Assert.False(App.Shows("\"500099\""));

        Do("stop\nstart");
        Assert.False(App.WaitSignedIn().CheckNavigation("bubbleTuning"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_sign_in_elsewhere_ends_the_session_with_one_notice(bool whileRunning)
    {
        Do("expect [NET]Error\nsign-in\nrun 1");
        var id = App.WaitSignedIn().id;
        using var elsewhere = new HttpClient(new SocketsHttpHandler { UseProxy = false });
        elsewhere.DefaultRequestHeaders.Add("commonParameters", "region=CN&installSerial=another");
        var signIn = new Uri(App.Server.Address, $"game/user/login/visitor?visitorId={DeviceIdentity.VisitorId}");
        await elsewhere.GetStringAsync(signIn, TestContext.Current.CancellationToken);

        if (whileRunning)
            App.Act(() => UserManager.Instance!.RefreshUserProfile());
        else
            Do("stop\nstart");
        App.Wait("\"Code：26011\"");
        App.See("登录状态已于 2027-03-01 10:00 失效");
        Assert.Equal(("", "", null), (UserManager.StoredToken, VeskPlatform.getLoginType(), UserManager.Instance!.me));

        Do("tap \"知道了\"\ntap Consent/Box\ntap visitor");
        Assert.Equal(id, App.WaitSignedIn().id);
    }

    [Theory]
    [InlineData("isOffline forcedUpdate", "维护中", "Quit")]
    [InlineData("forcedUpdate recommendedUpdate", "必须更新", "Update")]
    [InlineData("recommendedUpdate", "建议更新", "Later Update")]
    public void The_gravest_version_notice_holds_the_launch(string flags, string message, string keys)
    {
        StartWithVersion(flags.Split(' '), downloadLink: "");
        App.Wait($"\"{message}\"");
        var shown = App.Wait("CheckVersion").GetAllBelow<Button>().Where(key => key.Node.ActiveInHierarchy);
        Assert.Equal(keys, string.Join(' ', shown.Select(key => key.Node.Name)));

        App.Tap(keys.Split(' ')[0]);
        Assert.Equal(keys != "Quit", App.IsRunning && App.Shows("_instruments"));
    }

    [Fact]
    public void Only_a_whole_package_is_kept_for_the_installer()
    {
        App.Start();
        var source = Path.Combine(App.Server.DataFolder, "new-version");
        var package = UConfig.DataFolder + "/tavoApp.apk";
        StartWithVersion(["forcedUpdate"], new Uri(source).AbsoluteUri);

        Do("tap Update\nwait \"下载没有成功\"");
        Assert.False(File.Exists(package));

        File.WriteAllText(source, "package");
        Do("tap Update\nwait \"正在打开安装程序\"");
        Assert.Equal("package", File.ReadAllText(package));
    }

    void StartWithVersion(string[] flags, string downloadLink)
    {
        App.Start();
        var version = new JsonTree
        {
            ["offlineDescription"] = "维护中",
            ["forcedUpdateDescription"] = "必须更新",
            ["recommendedUpdateDescription"] = "建议更新",
            ["downloadLink"] = downloadLink,
        };
        foreach (var flag in flags)
            version[flag] = true;
        File.WriteAllText(Path.Combine(App.Server.DataFolder, "settings.json"), new JsonTree { ["version"] = version }.ToString());
    }
}
