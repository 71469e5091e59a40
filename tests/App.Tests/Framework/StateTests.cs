using Vesk.App.Account;
using Vesk.App.Framework;

namespace Vesk.App.Tests.Framework;

public sealed class StateTests : BareRun
{
    [Fact]
    public void Instrument_modules_and_grade_outlive_the_run()
    {
        GlobalData.ReadPrefs();
        Assert.Equal(["null", "base"], GlobalData.installedModules);
        GlobalData.CurrentInstrument = Instrument.Ukulele;
        GlobalData.CurrentCourseGrade = CourseGrade.Intermediate;
        GlobalData.isCollectionPanel = true;
        GlobalData.WritePrefs();

        Restart();
        GlobalData.ReadPrefs();
        Assert.True(GlobalData.IsUkulele);
        Assert.False(GlobalData.isCollectionPanel);
        Assert.Equal(["ukulele", "null", "base", "ukulele"], GlobalData.installedModules);
        Assert.Equal(CourseGrade.Intermediate, CourseGradeUtility.GetUserLevel());
        Assert.Equal(CourseGrade.Primary, CourseGradeUtility.GetUserLevel(Instrument.Guitar));
    }

    [Fact]
    public void Damaged_settings_are_written_anew_and_come_back_from_their_copy()
    {
        File.WriteAllText(Path.Combine(Folder, "settings.json"), "{\"a\": ");
        Assert.Equal(7, StoredSettings.GetInt("a", 7));
        StoredSettings.SetString("a", "0.25");
        File.WriteAllText(Path.Combine(Folder, "settings.json"), "");
        Restart();
        Assert.Equal(0.25f, StoredSettings.GetFloat("a"));
    }

    [Theory]
    [InlineData("CN", "wechat qq visitor", "WeChat WeChatMoments QQ QZone")]
    [InlineData("HK", "facebook google visitor", "Instagram Line FacebookMessenger Facebook")]
    [InlineData("SG", "facebook google visitor", "Instagram Line FacebookMessenger Facebook")]
    public void The_devices_region_holds_until_one_is_chosen(string region, string logins, string shares)
    {
        Restart(region);
        Assert.Equal(logins, string.Join(' ', AppConst.LoginPlatforms));
        Assert.Equal(shares, string.Join(' ', AppConst.SharePlatforms));
        Assert.False(StoredSettings.HasKey(AppConst.Key_Region));
        AppConst.Region = "TW";
        Restart(region);
        Assert.True(AppConst.IsRegion_TW);
    }

    [Theory]
    [InlineData("TW", false, "TW")]
    [InlineData("TW", true, "CN")]
    public void The_systems_region_holds_from_the_first_start_on(string region, bool wasUsedBefore, string expected)
    {
        if (wasUsedBefore)
            LaunchDays.Count(new DateTime(2027, 3, 1));
        foreach (var system in new[] { region, "HK" })
        {
            Restart(system, isRegionOfSystem: true);
            Assert.Equal(expected, AppConst.Region);
        }
    }

    [Fact]
    public void An_unknown_stored_region_signs_in_like_the_mainland_and_shares_like_the_rest()
    {
        AppConst.Region = "SG";
        Assert.Equal("wechat", AppConst.LoginPlatforms[0]);
        Assert.Equal(PlatformType.Instagram, AppConst.SharePlatforms[0]);
    }

    [Fact]
    public void The_server_block_follows_the_region()
    {
        Restart("HK");
        UConfig.SetConfig("""
            {"Server": "x_$Region", "x_HK": {"GameServer": "https://a.example/game", "V": "http://a/{0}/{1}"}}
            """);
        Assert.Equal("""{"GameServer":"https://a.example/game","V":"http://a/{0}/{1}"}""", $"{UConfig.GetServerConfig()}");
        AppConst.Region = "CN";
        Assert.False(UConfig.GetServerConfig().Exists);
    }

    [Fact]
    public void The_log_writes_enabled_tags_only_and_nothing_when_it_is_off()
    {
        Stage.Root.Add<Logger>(logger =>
        {
            logger.tags = ["net", "mask", "net"];
            logger.enables = [true, false, false];
        });
        foreach (var tag in new[] { "net", "Net", "mask", "unknown" })
            Logger.Warn(tag, "text");
        AppLog.Current.Enabled = false;
        Logger.Error("net", "text");
        Assert.Collection(AppLog.Current.Recent(),
            line => Assert.Equal("[U] Ignore Duplicate Tag:net", line.Text),
            line => Assert.Matches(@"^\d{4}/\d\d/\d\d \d\d:\d\d:\d\d WARN \[NET\]text$", line.Text));
    }

    [Theory]
    [InlineData("music&courseOrder=3&lessonIdx=2&lessonName=Intro", """{"courseOrder":3,"lessonIdx":2,"lessonName":"Intro"}""")]
    [InlineData("music&courseOrder=x&lessonIdx=2&lessonName=Intro", "")]
    [InlineData("music&courseOrder=3&lessonIdx=2", "")]
    public void A_link_to_a_song_is_read_or_ignored(string link, string expected) =>
        Assert.Equal(expected, $"{VeskApplication.ParseMusicInfo(link)}");
}
