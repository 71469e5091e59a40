/*
 * Sends the server malformed, repeated and unauthorised requests, and starts servers and launchers
 * under awkward conditions such as taken ports, shared or copied folders and a full disk. The
 * first half works through App: a test expects an exact status or code and then reads the
 * learner's state to see that nothing moved. The second half deals with the tie between a data
 * folder and its server, which rests on the noted port and on a proof made from the folder's
 * secret. ServerLauncher connects to that server and starts one if need be, so launchers are
 * disposed at the end of each test.
 */
using System.Net;
using System.Net.Sockets;

namespace Vesk.Server.Tests;

public class RobustnessTests : ServerTest
{
    /// <summary>
    /// Each entry spoils one thing in a request that is otherwise good. The theory below picks them
    /// by name, since attributes can't carry delegates.
    /// </summary>
    static readonly Dictionary<string, Action<HttpRequestMessage>> Damages = new()
    {
        ["body is no Base64"] = request => request.Content = new StringContent("%%% no"),
        ["body is cut"] = request => request.Content = new StringContent("QUJD"),
        ["body is noise"] = request => request.Content = new StringContent(Convert.ToBase64String(new byte[32])),
        ["key is noise"] = request => Replace(request, Headers.Key, Convert.ToBase64String(new byte[256])),
        ["IV is short"] = request => Replace(request, Headers.Iv, "123"),
        ["parts are cut"] = request => request.Content =
            new StringContent(
                "--x\r\nContent-", System.Net.Http.Headers.MediaTypeHeaderValue.Parse("multipart/form-data; boundary=x")),
        ["body is huge"] = request =>
        {
            request.Content = new ByteArrayContent(new byte[2 << 20]);
            // The client waits for the server's consent before it sends the body, so the refusal
            // arrives instead of a broken connection.
            request.Headers.ExpectContinue = true;
        },
        ["text beside a file is huge"] = request =>
        {
            request.RequestUri = new Uri("/game/upload/createOne", UriKind.Relative);
            request.Headers.Remove(Headers.Key);
            // The form has only a text field of 2 MiB and no file, so the size of the text alone
            // has to be refused.
            request.Content = new MultipartFormDataContent { { new StringContent(new string('x', 2 << 20)), "key" } };
        },
        ["file without a token"] = request =>
        {
            request.RequestUri = new Uri("/game/upload/createOne", UriKind.Relative);
            request.Headers.Remove(Headers.Authorization);
            // At 20 MiB it is much too big to be taken in first, but the answer has to name the
            // missing session and not the size.
            request.Content = new ByteArrayContent(new byte[20 << 20]);
            request.Headers.ExpectContinue = true;
        },
        ["no token"] = request => request.Headers.Remove(Headers.Authorization),
        ["made-up token"] = request => Replace(request, Headers.Authorization, "Bearer 1234"),
        ["foreign host"] = request => request.Headers.Host = "example.com",
        ["wrong method"] = request => request.Method = HttpMethod.Put,
    };

    [Theory]
    [InlineData("body is no Base64", 400, ErrorCodes.BadRequest)]
    [InlineData("body is cut", 400, ErrorCodes.BadRequest)]
    [InlineData("body is noise", 400, ErrorCodes.BadRequest)]
    [InlineData("key is noise", 400, ErrorCodes.BadRequest)]
    [InlineData("IV is short", 400, ErrorCodes.BadRequest)]
    [InlineData("parts are cut", 400, ErrorCodes.BadRequest)]
    [InlineData("body is huge", 413, ErrorCodes.BadFile)]
    [InlineData("text beside a file is huge", 413, ErrorCodes.BadFile)]
    [InlineData("file without a token", 401, ErrorCodes.NoSession)]
    [InlineData("no token", 401, ErrorCodes.NoSession)]
    [InlineData("made-up token", 401, ErrorCodes.NoSession)]
    [InlineData("foreign host", 403, ErrorCodes.Forbidden)]
    [InlineData("wrong method", 404, ErrorCodes.NotFound)]
    public void A_damaged_or_hostile_request_changes_nothing(string damage, int status, string code)
    {
        // A good request to begin with, so the refusal can only come from the one damage done to
        // it.
        var request = App.Build(HttpMethod.Post, "attendance/createOne", new { weekday = 2 });
        Damages[damage](request);

        var answer = App.Send(request);

        Assert.Equal(status, answer.Status);
        Assert.Equal(code, answer.Code);
        Assert.True(answer.Envelope.Bool("error"));
        Assert.Equal("0", Coins(App));
    }

    [Fact]
    public void A_report_needs_a_real_lesson_and_score()
    {
        var lessonId = App.Lessons(StudyMap, 0)[1].Text("_id");

        // Below the range, not a number, too large for single precision, no number at all, and
        // empty. None of them may be taken as a score.
        Assert.All(["-0.1", "NaN", "1e99", "good", ""], score =>
            Assert.Equal(ErrorCodes.BadRequest, App.TryPost("progress/createOne", new { lessonId, score }).Code));
        // A fresh ID has the right form but belongs to no lesson, which is told apart from a bad
        // request.
        Assert.Equal(ErrorCodes.NotFound, App.TryPost("progress/createOne", new { lessonId = Ids.New(), score = 1 }).Code);
    }

    [Fact]
    public void One_learner_cannot_act_for_another()
    {
        var other = Install().SignIn();
        var lessonId = App.Lessons(StudyMap, 0)[1].Text("_id");
        App.TryPost("progress/createOne", new { lessonId, score = 0.9 }, requestId: "seen");

        Assert.Equal(ErrorCodes.Forbidden, other.TryPost("user/applyForDeletion", new { userId = App.UserId }).Code);
        Assert.Equal(ErrorCodes.Forbidden, other.TryGet("user/profile", new { token = App.Token }).Code);
        Assert.Equal("0", other.Lessons(StudyMap, 0)[1].Text("highestScore"));
        // The request ID was used by the other account before. The reply must be this learner's
        // own 10 cells and not the remembered reply with 90.
        Assert.Equal(
            "10",
            other.TryPost("progress/createOne", new { lessonId, score = 0.1 }, requestId: "seen")
                .Payload.Text("musicCellChange"));
    }

    [Fact]
    public void A_repeated_request_acts_once_also_across_a_restart()
    {
        var lessonId = App.Lessons(StudyMap, 0)[1].Text("_id");
        // Request IDs are fixed, so each further call repeats the same three requests.
        string[] SendAll() =>
        [
            App.TryPost("progress/createOne", new { lessonId, score = 0.9 }, "report").Payload.ToJsonString(),
            App.TryPost("practice/toggleFavorite", new { practiceId = lessonId }, "toggle").Payload.ToJsonString(),
            App.TryGet("coupon/validate", new { code = "HELLO", directRedeem = true }, "code").Payload.ToJsonString(),
        ];

        // Four rounds overlap, so a repetition may arrive while the first request is still being
        // handled.
        var atOnce = Enumerable.Range(0, 4).AsParallel().Select(_ => SendAll()).ToList();
        Server.AdvanceClock(30 * Day);
        Restart();

        // Sends all of it again after 30 days and a restart, and must get the very same replies as
        // at first.
        Assert.All(atOnce, replies => Assert.Equal(SendAll(), replies));
        Assert.Equal(1, App.Lessons(StudyMap, 0)[1].Int("playTimes"));
        Assert.Equal("20", Coins(App));
        // Without a request ID this counts as a new request. It switches the favourite off, so the
        // eight earlier sendings have switched it on just once. Had each of them acted, it would
        // be off and now go on.
        Assert.False(App.Post("practice/toggleFavorite", new { practiceId = lessonId }).Bool("isFavorited"));
    }

    [Fact]
    public void A_mistake_in_the_settings_is_named_and_leaves_the_last_good_ones()
    {
        Write("data/settings.json", """{"assistantWechat": "new_teacher"}""");
        Assert.Equal("new_teacher", Assistant());

        // The comma after the second line is absent, which a parser notices only at the start of
        // the third.
        Write("data/settings.json", "{\n\"assistantWechat\": \"newer_teacher\"\n\"operators\": []}");
        Assert.Equal("new_teacher", Assistant());
        Assert.Contains("Line 3 of settings.json", File.ReadAllText(Path.Combine(Server.DataFolder, "server.log")));

        Restart();
        // The broken file is still there, and no earlier settings are in memory now, but the
        // server has to start and name an assistant all the same.
        Assert.NotEmpty(Assistant());

        string Assistant() => App.Get("user/teachingAssistant").Text("wechat");
    }

    [Fact]
    public void A_restart_needs_no_room_for_files_that_it_has()
    {
        Dictionary<string, DateTime> Written() => new[] { "keys.json", Provisioning.FileName, "settings.json", "reserve" }
            .ToDictionary(name => name, name => File.GetLastWriteTimeUtc(Path.Combine(Server.DataFolder, name)));
        var before = Written();

        Restart();

        // Equal times show that the restart has written none of these files again, so it can't
        // fail on them for lack of room.
        Assert.Equal(before, Written());
    }

    [Fact]
    public void A_second_server_on_the_port_never_touches_its_data()
    {
        // May not move to another port and has a data folder of its own, so the taken port is the
        // only thing that can stop it.
        var second = Options with { Port = Server.Port, MayMove = false, DataFolder = Options.DataFolder + "2" };

        Assert.Throws<IOException>(() => LocalServer.Start(second));
        // The port has to be secured before the database is made, or a failed start would leave
        // one behind.
        Assert.False(File.Exists(Path.Combine(second.DataFolder, "vesk.db")));
    }

    [Fact]
    public void Two_servers_never_share_a_data_folder()
    {
        Assert.Throws<IOException>(() => LocalServer.Start(Options));
        // The refused start must not have disturbed the files of the first server, which has to
        // come up again on them.
        Restart();

        Assert.Equal("0", Coins(App));
    }

    [Fact]
    public void The_server_proves_that_the_data_folder_is_its_own()
    {
        var secret = Provisioning.Read(Server.DataFolder)!;
        var proof = secret.Proof(Server.DataFolder, Server.Port, "abc");

        Assert.Equal(proof, App.Fetch("/proof/abc").Body);
        // The proof includes the port, so one obtained from a server on another port doesn't fit.
        Assert.NotEqual(proof, secret.Proof(Server.DataFolder, Server.Port + 1, "abc"));
    }

    [Fact]
    public async Task Operations_answer_only_to_those_who_can_read_the_data_folder()
    {
        // A plain client, without what App adds to its requests. The proxy is off so that nothing
        // stands between it and the local port.
        using var stranger = new HttpClient(new SocketsHttpHandler { UseProxy = false }) { BaseAddress = Server.Address };
        foreach (var path in new[] { "version/a/b/version/getVersionInfo", "game/user/login/visitor?visitorId=1", "proof/app/1" })
            Assert.Equal(HttpStatusCode.Forbidden, await Ask(HttpMethod.Get, path));
        Assert.Equal(HttpStatusCode.Forbidden, await Ask(HttpMethod.Post, "log/logs/create"));

        Write("media/a.png", "a picture on a page");
        // Media need no such proof, as the server's pages show them through a browser's ordinary
        // requests.
        Assert.Equal(HttpStatusCode.OK, await Ask(HttpMethod.Get, "media/a.png"));

        async Task<HttpStatusCode> Ask(HttpMethod method, string path)
        {
            using var reply = await stranger.SendAsync(new HttpRequestMessage(method, path), TestContext.Current.CancellationToken);
            return reply.StatusCode;
        }
    }

    [Fact]
    public void A_hundred_ports_that_are_taken_keep_no_server_from_starting()
    {
        const int First = 62000;
        // Holds 62000 to 62100, the wanted port and the hundred after it. ToList keeps the same
        // listeners for the release below.
        var taken = Enumerable.Range(First, 101).Select(port => new TcpListener(IPAddress.Loopback, port)).ToList();
        taken.ForEach(Take);

        using var server = LocalServer.Start(Options with { Port = First, DataFolder = Options.DataFolder + "2" });
        taken.ForEach(port => port.Dispose());

        // The server ended up on another port than was asked for, so the folder must note the
        // actual one, or nobody would find it.
        Assert.Equal(server.Port, ServerDoor.PortOf(server.DataFolder));

        static void Take(TcpListener port)
        {
            try
            {
                port.Start();
            }
            catch (SocketException)
            {
                // Somebody else has it.
            }
        }
    }

    [Fact]
    public async Task The_launcher_trusts_only_the_folders_own_server_and_starts_it_whenever_it_is_missing()
    {
        using var launcher = new ServerLauncher(Server.DataFolder);
        await Connect();
        // The server was running already, so connecting has started no process.
        Assert.Null(launcher.Process);

        Server.Stop();
        using var stranger = new TcpListener(IPAddress.Loopback, 0);
        stranger.Start();
        var strangersPort = ((IPEndPoint)stranger.LocalEndpoint).Port;
        // The folder now points to a port where something else listens, as may happen when a port
        // is reused.
        ServerDoor.NotePort(Server.DataFolder, strangersPort);
        // Accepts one connection and drops it without a proof. Awaiting this task shows that the
        // launcher did try the noted port before it started a server.
        var hangsUp = Task.Run(() => stranger.AcceptTcpClient().Dispose(), TestContext.Current.CancellationToken);
        await Connect();
        await hangsUp;
        Assert.NotEqual(strangersPort, NotedPort());

        // Ends the process without an orderly stop. The next connection has to notice that and
        // start another.
        launcher.Process!.Kill();
        await Connect();
        using var app = new TestClient(Server.DataFolder) { VisitorId = App.VisitorId, Device = App.Device };
        Assert.Equal(App.UserId, app.SignIn().UserId);

        int NotedPort() => ServerDoor.PortOf(Server.DataFolder)!.Value;

        // Closes each connection at once, as these steps only ask whether one can be had.
        async Task Connect() => await (await launcher.ConnectAsync(TestContext.Current.CancellationToken)).DisposeAsync();
    }

    [Fact]
    public async Task A_copy_of_the_data_folder_has_a_server_of_its_own()
    {
        var copy = Directory.CreateDirectory(Options.DataFolder + "-copy").FullName;

        // The server is still copying the data itself, and what it writes there first may be gone at any moment.
        var names = Directory.GetFiles(Server.DataFolder).Select(file => Path.GetFileName(file))
            .Where(name => name != "server.lock" && !name.StartsWith("vesk.db.copy.new", StringComparison.Ordinal));
        foreach (var name in names)
            File.Copy(Path.Combine(Server.DataFolder, name), Path.Combine(copy, name));
        using var launcher = new ServerLauncher(copy);

        await using var connection = (NetworkStream)await launcher.ConnectAsync(TestContext.Current.CancellationToken);

        // The copied folder brings along the port noted for the first server, which must not be
        // taken for its own.
        Assert.NotEqual(Server.Port, ((IPEndPoint)connection.Socket.RemoteEndPoint!).Port);
        Assert.Equal("0", Coins(App));
    }

    [Fact]
    public async Task A_link_leads_to_the_server_of_the_folder_itself()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "There, not everybody may make links.");
        var parent = Path.GetDirectoryName(Server.DataFolder)!;
        var name = Path.GetFileName(Server.DataFolder);
        // The link stands for the parent folder, so the same data folder gets a second path that
        // differs in the middle. The test passes if connecting by that path doesn't throw.
        var link = Directory.CreateSymbolicLink(Path.Combine(parent, "link"), parent).FullName;

        await using var connection = await new ServerDoor(Path.Combine(link, name)).ConnectAsync(TestContext.Current.CancellationToken);
    }

    [Fact]
    public async Task The_launcher_tells_a_folder_of_a_newer_release_from_a_server_that_is_away()
    {
        Server.Stop();
        // Marks the data with a higher version than this server knows, so the process that the
        // launcher starts can't stay up.
        Query("vesk.db", "pragma user_version = 999");
        using var launcher = new ServerLauncher(Server.DataFolder);

        await Assert.ThrowsAsync<IOException>(() => launcher.ConnectAsync(TestContext.Current.CancellationToken));

        // Both cases end in an IOException, so this property is what tells unusable data from a
        // server that can't be reached.
        Assert.True(launcher.HasUnusableData);
    }

    [Fact]
    public async Task The_launcher_tells_a_full_disk_and_goes_on_when_there_is_room_again()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only there is a file that is always full.");
        Server.Stop();
        var secret = Path.Combine(Server.DataFolder, Provisioning.FileName);
        File.Delete(secret);
        // With the secret gone, the server has to write a new one, and does so by way of this
        // name. The link leads to a device on which each write fails for lack of space.
        File.CreateSymbolicLink(secret + ".new", "/dev/full");
        using var launcher = new ServerLauncher(Server.DataFolder);
        await Assert.ThrowsAsync<IOException>(() => launcher.ConnectAsync(TestContext.Current.CancellationToken));
        Assert.True(launcher.HasFullDisk);
        // Asks about a path whose folders don't exist yet, and still needs the room of the disk on
        // which they would be.
        Assert.True(DiskRoom.For(Path.Combine(Server.DataFolder, "not", "made yet")) > 0);

        File.Delete(secret + ".new");
        // A server that ended at once isn't started again so soon.
        await Task.Delay(TimeSpan.FromSeconds(0.5), TestContext.Current.CancellationToken);
        await (await launcher.ConnectAsync(TestContext.Current.CancellationToken)).DisposeAsync();
        // A successful connection has to clear the earlier trouble, or the launcher would go on
        // asking for help.
        Assert.False(launcher.NeedsHelp);
    }

    static void Replace(HttpRequestMessage request, string header, string value)
    {
        // Add alone would put a second value beside the first instead of replacing it.
        request.Headers.Remove(header);
        request.Headers.Add(header, value);
    }
}
