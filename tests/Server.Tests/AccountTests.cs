namespace Vesk.Server.Tests;

public class AccountTests : ServerTest
{
    [Fact]
    public void ANewProfileHasALevelForEveryGradeAndKeepsGuideSteps()
    {
        App.Post("user/setUserNavigationProgressArray", new { navigationProgress = "flow1" });
        App.Post("user/setUserNavigationProgressArray", new { navigationProgress = "flow1" });

        var profile = App.Profile();
        Assert.Equal(
            ["firstshare", "flow1", "studyMapGift"],
            profile.At("navigationProgressArray").AsArray().Select(key => $"{key}").Order());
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

    [Fact]
    public void ANicknameChangesThreeTimesADay()
    {
        string? Rename(string nickname) => App.TryPost("user/updateNicknameById", new { nickname }).Code;

        Assert.All(["", " ", "a\nb", new string('x', 31)], bad => Assert.Equal(ErrorCodes.BadRequest, Rename(bad)));
        Assert.All(["'; drop table learners; --", "<b>", string.Concat(Enumerable.Repeat("🎸", 30))], good =>
            Assert.Null(Rename(good)));
        Assert.Equal(ErrorCodes.TooOften, Rename("fourth"));

        // Midnight is the learner's, not that of UTC.
        Server.AdvanceClock(TimeSpan.FromHours(14));
        Assert.Null(Rename("小雨"));
        Assert.Equal(("小雨", "1"), (App.Profile().Text("nickname"), App.Profile().Text("nicknameUpdatedTimesToday")));
    }

    [Fact]
    public void DeletionTakesEverythingAndItsRetryGetsTheSameAnswer()
    {
        Assert.Equal(ErrorCodes.BadFile, App.Upload("user/uploadAvatarById", "<html>"u8.ToArray()).Code);
        var avatar = App.Upload("user/uploadAvatarById", Png).Payload.Text("avatar");
        Assert.Equal(avatar, App.Profile().Text("avatar"));
        Assert.Equal(Png, App.Fetch(avatar).Bytes);
        App.Report(App.Lessons(StudyMap, 0)[1], 0.9f);
        var deleted = App.UserId;

        Assert.Equal(200, App.TryPost("user/applyForDeletion", requestId: "once").Status);
        Assert.Equal(200, App.TryPost("user/applyForDeletion", requestId: "once").Status);

        Assert.Equal(ErrorCodes.NoSession, App.TryGet("map/list").Code);
        Assert.Equal(404, App.Fetch(avatar).Status);
        Assert.NotEqual(deleted, App.SignIn().UserId);
        Assert.Equal("0", App.Profile().Text("userAssetsInfo.musicCell"));
    }

    [Fact]
    public void CodesPayOnceAndMayBeLimited()
    {
        static Answer Enter(TestClient app, string code) => app.TryGet("coupon/validate", new { code, directRedeem = "true" });
        static bool IsAccepted(TestClient app, string code) => Enter(app, code).Payload.Bool("coupon.allowToRedeem");
        var other = Install().SignIn();

        Assert.Equal("""{"error":false,"payload":null}""", Enter(App, "unknown").Body);
        Assert.Equal(
            [true, false, false, true], new[] { "hello", "HELLO", "SPRING", "FIRST" }.Select(code => IsAccepted(App, code)));
        Assert.Equal([true, false], new[] { "HELLO", "FIRST" }.Select(code => IsAccepted(other, code)));
        Assert.Equal(("120", "20"), (Coins(App), Coins(other)));
    }

    [Fact]
    public void ALogRecordIsExtendedOnlyUnderItsOwnType()
    {
        string Log(string logType, string? logId) => App.Post("/log/logs/create", new { logType, logId }).Text("logId");

        var id = Log("practice", null);

        Assert.Equal(id, Log("practice", id));
        Assert.NotEqual(id, Log("tuner", id));
        Assert.NotEqual(id, Log("practice", null));
    }

    [Fact]
    public void AChangeOfTheSettingsCountsAtOnce()
    {
        const string VersionCheck = "/version/production/cn/version/getVersionInfo";
        Assert.False(App.Get(VersionCheck).Bool("forcedUpdate"));

        Write("data/settings.json", """{"version": {"forcedUpdate": true}}""");

        Assert.True(App.Get(VersionCheck).Bool("forcedUpdate"));
        Assert.True(App.Get("/log/experiments/getCurrent").Bool("experiments.giftbagVideo"));
        Assert.Equal(0, App.Get("deviceDelay/show").GetValue<int>());
    }
}
