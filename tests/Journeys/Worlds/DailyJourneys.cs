/*
 * Plays through sign-ins, quests and red points, moving the clock with "date" steps and comparing
 * what the screen shows with the balances of the signed-in user. Rewards arrive with a delay, so
 * the journeys look both before and after the coin lands and also leave the panel in between.
 * GiveQuests replaces the quests drawn by chance in the server's database, and it has to run
 * before the quest panel is opened. Cards and RedPoints then read the live screen, while ComeHome
 * restarts the app to let it fetch the new state.
 */
using Microsoft.Data.Sqlite;
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.App.Learning;

namespace Vesk.Journeys;

/// <summary>What a learner earns by coming every day: the sign-in week and the day's quests.</summary>
public sealed class DailyJourneys : Journey
{
    VeskUser Me => App.WaitSignedIn();

    [Fact]
    public void Today_and_a_missed_yesterday_are_signed_and_each_coin_counts_once()
    {
        // The clock moves while the app is stopped, so the next start falls on the second day:
        // Day0 is the missed yesterday and Day1 is today.
        Do("include home", "stop", "date +1", "start", "wait TopPanel", "run 2",
            "tap AttendanceButton", "wait DailyAttendancePanel", "run 1");
        Do("tap Day0/AttendanceButton", "run 0.2");
        // After 0.2 the coin is still on its way, so the balance must not have moved yet.
        Assert.Equal(0, Me.PickCoin);

        Do("run 2");
        Assert.Equal(5, Me.PickCoin);

        // Whoever leaves before the coin has arrived keeps it.
        Do("tap Day1/AttendanceButton", "run 0.2", "tap close", "gone DailyAttendancePanel");
        Assert.Equal(10, Me.PickCoin);
        // Opening the panel again must show the reward of a day already signed without paying it a
        // second time, so the balance stays at 10.
        Do("tap AttendanceButton", "wait DailyAttendancePanel", "run 2", "see \"+5\"");
        Assert.Equal(10, Me.PickCoin);
        Assert.DoesNotContain(App.Stage.Live<DailyAttendancePanel>()!.Node.GetAllBelow<Day>(),
            day => day.Node["AttendanceButton"].Active);
    }

    [Fact]
    public void Sunday_opens_its_gift()
    {
        // Six days after Day0 is the seventh and last day of the week, which holds the gift.
        Do("include home", "stop", "date +6", "start", "wait TopPanel", "run 2",
            "tap AttendanceButton", "wait DailyAttendancePanel", "run 1");
        // The gift itself takes the press too.
        Do("see \"过去了\"", "tap 1490,800", "run 3", "see \"+30\"");

        Assert.Equal(30, Me.PickCoin);
    }

    [Fact]
    public void A_finished_quest_pays_once_and_another_can_be_exchanged()
    {
        Do("include home");
        App.Act(() =>
        {
            // Quests are drawn by chance, so several kinds are fed at once: three times 300.5
            // makes 901.5 of practice, and there are three shares. The search for a finished card
            // below throws if none of the three came out complete.
            for (var song = 0; song < 3; song++)
            {
                new Http_createOneActiveTime { userId = Me.id, duration = "300.5", mode = "Practice" }.Send();
                new Http_createOneShareActivity { userId = Me.id, targetDestination = "qq" }.Send();
            }
        });
        Do("run 2", "tap DailyQuestButton", "wait DailyQuestPanel", "run 1");
        // A reward may be paid in either currency, so both balances are kept and their gains added
        // up later.
        var before = (Me.PickCoin, Me.BiscuitsCoin);
        var finished = Cards().First(card => card["complete"].Active);
        Assert.All(Cards(), card => Assert.Equal(card["complete"].Active, card.Require<Slider>("Progress").Value >= 1));
        var reward = int.Parse(finished.Require<Text>("complete/ReceiveButton/RewardText").Value);
        // Null means that no card offers an exchange, and the rest of the journey then takes its
        // other branch.
        var open = Cards().Find(card => card["RefreshButton"].Active)?.Require<Text>("TitleText").Value;

        // Whoever exchanges one before the coin has arrived has it all the same.
        Do("tap ReceiveButton", "run 0.3");
        // With nothing to exchange, the reward is simply given time to land. Otherwise the
        // exchange begins 0.3 after the press, while the reward is still under way.
        if (open is null)
            Do("run 2");
        else
            Do("tap RefreshButton", "run 1", $"gone \"{open}\"");
        Assert.Equal(reward, Me.PickCoin - before.PickCoin + Me.BiscuitsCoin - before.BiscuitsCoin);
        // Without an exchange the three cards are all still there. After one, the list is built
        // anew and two are left.
        Assert.Equal(open is null ? 3 : 2, Cards().Count);
    }

    [Fact]
    public void Whoever_leaves_the_app_open_overnight_finds_the_quests_and_the_sign_in_of_the_new_day()
    {
        Do("include home", "tap AttendanceButton", "wait DailyAttendancePanel", "run 1");
        // Seven days on, the same weekday comes round in a new week, so the red dot has to return
        // although Day0 had been signed.
        Do("tap Day0/AttendanceButton", "run 3",
            "tap close", "run 1", "gone AttendanceButton/RedDot", "date +7", "wait AttendanceButton/RedDot");

        Do("tap DailyQuestButton", "wait DailyQuestPanel", "run 1");
        Assert.Equal(3, Cards().Count);
        // Here the day changes while the quest panel is open: the app announces it and brings the
        // panel back with three cards.
        Do("date +1", "wait \"新的一天开始了\"", "wait DailyQuestPanel", "run 1");
        Assert.Equal(3, Cards().Count);
        // The clock has now moved by 7 + 1 + 2 = 10 days, and 10 is one week and 3 days, hence
        // Day3. The 15 coins are the sum of both sign-ins.
        Do("tap close", "run 1", "tap AttendanceButton", "wait DailyAttendancePanel", "date +2", "run 2",
            "tap Day3/AttendanceButton", "run 3");
        Assert.Equal(15, Me.PickCoin);
    }

    [Fact]
    public void A_quest_paid_in_biscuits_fills_the_basket()
    {
        Do("include home");
        // A single quest is left, so the only ReceiveButton belongs to the one that pays in
        // biscuits.
        GiveQuests("cells-200");
        Do("pass GuitarStudyMap 4", "tap DailyQuestButton", "wait DailyQuestPanel", "run 1");
        var basket = App.Stage.Live<DailyQuestPanel>()!.Node.GetBelow<BiscuitsWidget>()!.Node;
        var count = basket.Require<Text>("biscuitsNum");
        var before = Me.BiscuitsCoin;
        Assert.Equal($"{before}", count.Value);

        // The moment matters: after 1.2 the number already shows the 3 new biscuits while the
        // basket's animation is still running. A longer run could miss the animation.
        Do("tap ReceiveButton", "run 1.2");
        Assert.Equal($"{before + 3}", count.Value);
        Assert.True(basket.Require<Animator>().IsPlaying);
    }

    /// <summary>
    /// The rows vary what depends on region and instrument: the panel that counts as home, the
    /// accounts offered for binding, and whether mail is left unread.
    /// </summary>
    [Theory]
    [InlineData("CN", Instrument.Guitar, "TopPanel", "wechat")]
    [InlineData("CN", Instrument.Keyboard, "TopPanel", "qq")]
    [InlineData("CN", Instrument.Musicality, "MusicalityMapPanel", "wechat")]
    [InlineData("TW", Instrument.Ukulele, "TopPanel", "facebook")]
    [InlineData("HK", Instrument.Guitar, "TopPanel", "google")]
    public void Every_red_point_leads_to_what_waits_and_then_goes_out(
        string region, Instrument instrument, string home, string account)
    {
        Do($"start --region {region}");
        App.SignIn(instrument, withGuides: true);
        Do("include tour-done", "done flowMusicality");
        ComeHome(region, home);
        // The quest is changed behind the app's back and the share is sent without its screens, so
        // the restart in ComeHome is what lets the home screen learn of both.
        GiveQuests("share-1");
        App.Act(() => new Http_createOneShareActivity { userId = Me.id, targetDestination = "qq" }.Send());
        ComeHome(region, home);
        // Elsewhere there are but two letters, which have opened by themselves.
        Assert.Equal(["Attendance", "DailyQuest", .. region == "CN" ? ["Mail"] : Array.Empty<string>(), "Setting"], RedPoints());

        Do("tap AttendanceButton", "wait DailyAttendancePanel", "run 1",
            "tap Day0/AttendanceButton", "run 3", "tap close", "run 1");
        Do("tap DailyQuestButton", "wait DailyQuestPanel", "run 1", "tap ReceiveButton", "run 3", "tap close", "run 1");
        Do("tap MailButton", "wait AnnouncementPanel", "run 1");
        // Letters are paged through until none follows, because the mail's red point goes out only
        // when they have been read.
        while (!App.Shows("NoNext"))
            Do("tap NextButton", "run 1");
        Do("tap Close", "run 1");
        // The settings keep their point until an account is bound, which the next steps do.
        Assert.Equal(["Setting"], RedPoints());

        Do("tap SettingButton", "wait SettingPanel", "wait _redDot");
        Do("tap Bind/_btn", $"tap _thirdParties/{account}", "tap Accept", "gone _redDot");
        ComeHome(region, home);
        Assert.Empty(RedPoints());
    }

    // Unread mail opens by itself.
    void ComeHome(string region, string home)
    {
        // The region has to be given again at each start. Three seconds pass before the look at
        // AnnouncementPanel, so that mail opening by itself has come up and can be closed;
        // otherwise it would cover the buttons.
        Do("run 1", "stop", $"start --region {region}", $"wait {home}", "run 3");
        if (App.Shows("AnnouncementPanel"))
            Do("tap Close", "run 1");
    }

    /// <summary>
    /// The names are tested in this fixed order, so expected lists must be written in the same
    /// order.
    /// </summary>
    IEnumerable<string> RedPoints() =>
        new[] { "Attendance", "DailyQuest", "Mail", "Setting" }.Where(name => App.Shows($"{name}Button/RedDot"));

    /// <summary>
    /// Each row is a script for one instrument, long enough to finish two songs or exercises and to
    /// gather at least one full minute.
    /// </summary>
    [Theory]
    [InlineData(Instrument.Guitar,
        "lesson 0 1", "play", "run 6", "lesson 1 1", "run 1", "play", "run 6", "lesson 13 1", "run 70", "lesson 13 3", "run 70")]
    [InlineData(Instrument.Ukulele,
        "lesson 0 1", "play", "run 6", "lesson 1 1", "run 1", "play", "run 6", "lesson 3 1", "run 70", "lesson 5 1", "run 70")]
    [InlineData(Instrument.Keyboard,
        "lesson 0 1", "play", "run 9", "tap \"开始表演\"", "play", "run 6",
        "start", "lesson 1 3", "play", "run 9", "tap \"开始表演\"", "play", "run 6",
        "lesson 0 2", "tap Main", "run 70", "start", "lesson 1 1", "tap Main", "run 70")]
    [InlineData(Instrument.Musicality,
        "exercise 0 1", "solve", "run 6", "exercise 0 3", "solve", "run 6", "exercise 0 5", "solve",
        "exercise 1 1", "tap Go", "run 10")]
    public void An_evening_counts_the_same_in_quests_profile_and_board_on_every_instrument(
        Instrument instrument, params string[] evening)
    {
        App.SignIn(instrument);
        Do("include learner", "include tour-done", "run 3");
        Do(evening);
        Do("start", "run 5");
        // The server's own records give the expected figure, and the quest, the profile and the
        // board are all measured against it.
        var times = App.Server.Backstage.ActiveTimes(Me.id);
        // The cast applies to the sum before the division, so fractions of a second go first and
        // then the incomplete minute: 299.9 becomes 299, which makes 4 minutes.
        var minutes = (int)times.Sum(time => time.Seconds) / 60;
        // These two guard the comparisons below, which would prove little if nothing had been
        // recorded and zeros met zeros.
        Assert.True(minutes > 0);
        Assert.True(times.Count >= 4);

        GiveQuests("time-15", "songs-2");
        Do("tap DailyQuestButton", "wait DailyQuestPanel", "run 1");
        // The cards follow the slots: slot 0 holds the quest for minutes, slot 1 the one for
        // songs.
        Assert.Equal([$"{minutes}", "2"], Cards().Select(card => card.Require<Text>("Progress/current").Value));

        Do("tap close", "run 1", "open ProfilePanel", "run 5");
        // The profile pads to two digits, so 7 minutes read "07", while the board shows a plain 7.
        Assert.Equal($"{minutes:00}", App.Wait("min_value").Require<Text>().Value);
        Do("tap \"排行榜\"", "run 2");
        // The hour is fixed at 0, so an evening's script must stay below sixty minutes.
        Assert.Equal($"0h{minutes}min", App.Wait("my_rank/rank-line/data").Require<Text>().Value);
    }

    // Which quests a day brings is up to chance.
    void GiveQuests(params string[] templates)
    {
        // The database is opened beside the running server. Without pooling, the file is let go as
        // soon as the connection is disposed.
        using var database = new SqliteConnection($"Data Source={Path.Combine(App.Server.DataFolder, "vesk.db")};Pooling=False");
        database.Open();
        using var change = database.CreateCommand();
        // Templates fill the slots from 0 upwards and the slots beyond them are deleted: two
        // templates update slots 0 and 1 and remove slot 2. The statements name no user, so they
        // reach the quests of all users.
        change.CommandText = $"delete from quests where slot >= {templates.Length};" + string.Concat(
            templates.Select((template, slot) => $"update quests set template = '{template}' where slot = {slot};"));
        // Deleted and updated rows add up to three whether one, two or three templates are given:
        // 2 + 1, 1 + 2 or 0 + 3. Any other sum means that the table did not hold exactly one set
        // of three quests.
        Assert.Equal(3, change.ExecuteNonQuery());
    }

    /// <summary>
    /// A new list is read from the live panel at each call, so call it again after a step that
    /// changes the cards. The panel must be open.
    /// </summary>
    List<Node> Cards() => [.. App.Stage.Live<DailyQuestPanel>()!.Node.GetAllBelow<DailyQuest>().Select(card => card.Node)];
}
