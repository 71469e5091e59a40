using Vesk.App.Framework;
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.App.Tests.Framework;

namespace Vesk.App.Tests.Api;

public sealed class UserTests : BareRun
{
    readonly VeskUser user;

    public UserTests()
    {
        user = Stage.Root.AddChild("Root").Add<UserManager>().me!;
        GlobalData.CurrentInstrument = Instrument.Ukulele;
    }

    [Fact]
    public void A_profile_fills_the_user_within_the_limits()
    {
        Assert.False(user.CheckNavigation("flow1"));
        StoredSettings.SetInt("UkuleleCourseGradeu1", (int)CourseGrade.Intermediate);
        var announced = 0;
        MessageManager.RegisterMessage(
            typeof(RefreshPickCoinMessage), sent => announced = ((RefreshPickCoinMessage)sent).currentPickCoinCount);

        user.SetData(JsonTree.Parse("""
            { "_id": "u1", "nickname": "一二三四五六七八九十百", "nicknameUpdatedTimesToday": "5", "hasQQ": true, "roles": ["AppOperator"],
              "userAssetsInfo": { "pickCoin": "-2", "musicCell": "40" }, "navigationProgressArray": ["toppanel"],
              "levels": [{ "instrumentName": "Guitar", "degree": "Primary" }, { "instrumentName": "Ukulele", "weight": 2 }] }
            """).To<Json_UserProfile>());

        Assert.Equal("一二三四五六七八九十...", user.NickName);
        Assert.Equal(3, user.NicknameUpdatedTimesToday);
        Assert.Equal(0, user.PickCoin);
        Assert.Equal(-2, announced);
        Assert.Equal(CourseGrade.Primary, CourseGradeUtility.GetUserLevel());
        Assert.Equal(2, user.MyLevel!.levelNum);
        Assert.Equal([true, false, false], new[] { "flow1", "toppanel", "" }.Select(user.CheckNavigation));
        Assert.True(user.isVisitorBind());
        Assert.True(GlobalData.hasTestSongBook);
        Assert.False(GlobalData.hasTestNoteColor);
    }

    [Fact]
    public void A_lesson_result_adds_its_cells_with_or_without_a_level()
    {
        var level = new Json_NewLevelInfo { weight = 1 };
        user.SetData(new Json_progress { musicCellChange = "5", newLevelInfo = level, isReachedNewLevel = "true" });
        user.levels.Add(new() { levelNum = 3 });
        user.SetData(new Json_progress { musicCellChange = "7", isReachedNewLevel = "false" });

        Assert.Equal(12, user.musicCell);
        Assert.Equal(12, user.musicCellChange);
        Assert.Equal(3, user.MyLevel!.levelNum);
        Assert.True(user.isReachedNewLevel);
    }

    [Fact]
    public void Launches_count_when_a_day_lies_between_them()
    {
        var first = new DateTime(2026, 3, 1, 22, 0, 30);
        var counts = new[] { 0, 23, 25, 26 }.Select(hours =>
        {
            LaunchDays.Count(first.AddHours(hours));
            return StoredSettings.GetInt("EnterAppDays", 0);
        });
        Assert.Equal([1, 1, 2, 2], counts.ToList());
    }

    [Theory]
    [InlineData("CN", "12.5")]
    [InlineData("TW", "60")]
    [InlineData("HK", "")]
    public void Prices_are_those_of_the_region(string region, string price)
    {
        AppConst.Region = region;
        var product = JsonTree.Parse("""{"prices":[{"currency":"twd","price":"60"},{"currency":"cny","price":12.5}]}""");
        Assert.Equal(price, product.To<Json_giftBagProduct>().Price);
    }

    [Fact]
    public void A_funnel_reports_its_steps_in_their_first_order()
    {
        var funnels = TallyoInfo.GetInstance();
        funnels.AddTallyoInfo(TallyoKey.Guide, "first", "second", "too early");
        funnels.SendTallyo(TallyoKey.Guide);
        foreach (var (step, value) in new[] { ("first", "a"), ("second", "x"), ("third", "c"), ("second", "b") })
            funnels.AddTallyoInfo(TallyoKey.Guide, "first", step, value);
        funnels.SendTallyo(TallyoKey.Guide);
        TallyoSender.Send(TallyoEventID.Tuner, "Click", "x", new() { ["Click"] = "mine" });

        Assert.Equal(
            ["""002 {"Guide":"/a/b/c_Ukulele"}""", """Tuner {"Click":"mine"}"""],
            File.ReadLines(Path.Combine(Folder, "reports", "analytics.jsonl")).Select(JsonTree.Parse)
                .Select(row => $"{row["event"].Text} {row["attributes"]}"));
    }
}
