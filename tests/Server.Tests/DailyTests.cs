/*
 * Checks what a learner can do or receive from day to day: signing in for attendance, quests, mail
 * and the playlist. Quests are drawn by lot, so tests read category, target and reward from the
 * quest they got and do not assume them. DoEverything produces the events that quests count,
 * Collect asks for a reward, and moving the clock brings the next day.
 */
namespace Vesk.Server.Tests;

public class DailyTests : ServerTest
{
    /// <summary>
    /// Weekday 1 is Monday and the clock starts on a Wednesday. Monday is too long ago and Thursday
    /// has not come, so only 2 and 3 can be signed, and 2 only once.
    /// </summary>
    [Fact]
    public void Today_and_a_missed_yesterday_can_be_signed_once()
    {
        IEnumerable<string> Days(Func<JsonNode, bool> holds) => App.Get("attendance/listWeeklyHistoryByUserId")
            .At("weeklyHistory").AsObject().Where(day => holds(day.Value!)).Select(day => day.Key);
        string? Sign(int weekday) => App.TryPost("attendance/createOne", new { weekday }).Code;
        Assert.Equal(["tuesday", "wednesday"], Days(day => day.Bool("canAttend")));

        Assert.Equal(
            [ErrorCodes.BadRequest, null, ErrorCodes.AlreadyDone, null, ErrorCodes.BadRequest],
            new[] { 1, 2, 2, 3, 4 }.Select(Sign));
        Assert.Equal(["tuesday", "wednesday"], Days(day => day.Text("isAttended") == "true"));
        Assert.Equal("5", Coins(App));
        Assert.Equal(3, App.Profile().Int("userAssetsInfo.biscuit"));

        // Five days later it is Monday. The missed Sunday belongs to the week before, so only
        // today is offered.
        Server.AdvanceClock(5 * Day);
        Assert.Equal(["monday"], Days(day => day.Bool("canAttend")));
        Assert.Empty(Days(day => day.Text("isAttended") == "true"));
    }

    [Fact]
    public void Quests_are_handed_out_once_counted_from_real_events_and_paid_once()
    {
        // Without the wish to assign, the list stays empty; the next call draws three quests, and
        // later calls return the same ones.
        Assert.Empty(Quests(assign: false));
        var quests = Quests();
        Assert.Equal(3, quests.Texts("dailyQuest.dailyQuestCategory").Distinct().Count());
        Assert.Equal(quests.Texts("_id"), Quests().Texts("_id"));

        // None of these three may count: active time without a mode, a share to this target, and
        // this lesson's result.
        App.Post("activeTime/createOneActiveTime", new { duration = 3600, mode = "None" });
        App.Post("shareActivity/createOneShareActivity", new { targetDestination = "noCashReferral" });
        App.Report(App.Lessons(StudyMap, 0)[0], 1);
        Assert.Equal(["0", "0", "0"], Quests().Texts("currentProgress"));
        Assert.Equal(ErrorCodes.BadRequest, Collect(App, quests[0]).Code);

        DoEverything(firstSong: 0);
        // Progress is equal to the target, so counting on beyond it would fail here.
        Assert.Equal(quests.Texts("targetProgress"), Quests().Texts("currentProgress"));
        Assert.Equal(ErrorCodes.Forbidden, Collect(Install().SignIn(), quests[0]).Code);

        // The reward's kind is part of the path, so the right balance is compared whichever quest
        // was drawn.
        var balance = $"userAssetsInfo.{quests[0].Text("dailyQuest.rewardType")}";
        var before = int.Parse(App.Profile().At(balance).ToString());
        var after = int.Parse(Collect(App, quests[0]).Payload.At(balance).ToString());
        Assert.Equal(quests[0].Text("dailyQuest.rewardAmount"), $"{after - before}");
        Assert.Equal(ErrorCodes.AlreadyDone, Collect(App, quests[0]).Code);
        Assert.Equal(["true", "false", "false"], Quests().Texts("completed"));

        // A finished quest that was not collected is lost with its day, and the new ones start
        // from zero.
        Server.AdvanceClock(Day);
        Assert.Equal(ErrorCodes.NotFound, Collect(App, quests[1]).Code);
        Assert.Equal(["0", "0", "0"], Quests().Texts("currentProgress"));
    }

    [Theory]
    [InlineData("Ukulele", "UkuleleStudyMap")]
    [InlineData("Keyboard", "KeyboardStudyMapPrimaryDegree")]
    public void Whatever_shows_points_counts_for_a_quest(string instrument, string map)
    {
        // Quests are drawn by lot.
        var app = Enumerable.Range(0, 50).Select(_ => Install().SignIn()).First(app => OfPoints(app).Count > 0);
        // The instrument is changed after the draw, and the quest already handed out has to count
        // the other instrument's lessons too.
        app.Instrument = instrument;
        var lessons = Enumerable.Range(0, 8).SelectMany(course => app.Lessons(map, course)).ToList();
        // Takes the first lesson of the type from the eight courses; a type that is missing there
        // would throw.
        void Finish(string type) => app.Report(lessons.First(lesson => lesson.Text("lessonType") == type), 1);

        Finish("video");
        Assert.Equal("0", OfPoints(app)[0].Text("currentProgress"));
        Finish("game");
        Assert.Equal("1", OfPoints(app)[0].Text("currentProgress"));

        static List<JsonNode> OfPoints(TestClient app) =>
            Quests(app).FindAll(quest => quest.Text("dailyQuest.dailyQuestCategory") == QuestTemplate.Songs);
    }

    /// <summary>
    /// Three different quests out of four kinds include at least one about minutes or shares, so a
    /// slot is found. All the others are finished before the replacement, which must still begin at
    /// zero even if it is of a kind already done that day.
    /// </summary>
    [Fact]
    public void A_replacement_counts_from_its_own_start_and_cannot_be_replaced()
    {
        // Results bring cells, so neither of the other two kinds can be left undone alone.
        var slot = Quests().FindIndex(each =>
            each.Text("dailyQuest.dailyQuestCategory") is QuestTemplate.Minutes or QuestTemplate.Shares);
        var quest = Quests()[slot];
        DoEverything(firstSong: 0, except: quest.Text("dailyQuest.dailyQuestCategory"));
        Answer Replace(JsonNode each) =>
            App.TryPost("dailyQuest/replaceOneDailyQuest", new { dailyQuestAssignId = each.Text("_id") });

        var replacement = Replace(quest).Payload.List("currentDailyQuests")[slot];

        Assert.NotEqual(quest.Text("dailyQuest.title"), replacement.Text("dailyQuest.title"));
        Assert.Equal("0", replacement.Text("currentProgress"));
        Assert.Equal("false", replacement.Text("replaceability"));
        // The text has to start with 再 and must not go on with 今天, because a replacement asks for
        // more from now on and not for the whole day.
        Assert.Matches("^再(?!今天)", replacement.Text("dailyQuest.description"));
        Assert.Equal(ErrorCodes.AlreadyDone, Replace(replacement).Code);
        // Starts at the fourth song, so the results are new and do not repeat those of the first
        // round.
        DoEverything(firstSong: 3);
        Assert.Equal(200, Collect(App, replacement).Status);
    }

    /// <summary>
    /// Collects all lessons that the instrument offers here and reports each with 0.8, after which
    /// no cells may be left to win.
    /// </summary>
    [Fact]
    public void Cells_are_asked_for_only_while_there_are_any_to_win()
    {
        App.Instrument = "Keyboard";
        List<JsonNode> lessons =
        [
            .. App.Get("practice/search").List("practices"),
            .. Enumerable.Range(0, 8).SelectMany(course => App.Lessons("KeyboardStudyMapPrimaryDegree", course)),
        ];
        Assert.Contains(QuestTemplate.Cells, CategoriesOfTwoWeeks());

        lessons.ForEach(lesson => App.Report(lesson, 0.8f));

        Assert.DoesNotContain(QuestTemplate.Cells, CategoriesOfTwoWeeks());

        // One day's draw could miss a category by chance, so fourteen are gathered. Each call
        // moves the clock on, and the second therefore covers the two weeks after the first.
        List<string> CategoriesOfTwoWeeks() => [.. Enumerable.Range(0, 14).SelectMany(_ =>
        {
            Server.AdvanceClock(Day);
            return Quests().Texts("dailyQuest.dailyQuestCategory");
        })];
    }

    /// <summary>
    /// Redeeming marks a letter as read, as does reading it, so two of the four are read in the
    /// end. Letters are sent to many accounts, but whether they are read belongs to each one.
    /// </summary>
    [Fact]
    public void A_mails_reward_is_paid_once()
    {
        List<JsonNode> Mails(TestClient app) => app.Get("mail/listMailsByUserId").List("announcements");
        var mailId = Mails(App).Single(mail => mail.Text("mailType") == "reward").Text("_id");
        var plain = Mails(App).First(mail => mail.Text("mailType") != "reward").Text("_id");

        Assert.Equal("20", App.Post("mail/redeemOneMail", new { mailId }).Text("userAssetsInfo.pickCoin"));

        Assert.Equal(ErrorCodes.AlreadyDone, App.TryPost("mail/redeemOneMail", new { mailId }).Code);
        // A letter without a reward refuses with another code than one already paid.
        Assert.Equal(ErrorCodes.BadRequest, App.TryPost("mail/redeemOneMail", new { mailId = plain }).Code);
        App.Post("mail/readOneMail", new { mailId = plain });
        Assert.Equal(["true", "true", "false", "false"], Mails(App).Texts("isRead"));
        Assert.Equal(Mails(App).Texts("created").OrderDescending(), Mails(App).Texts("created"));
        Assert.DoesNotContain("true", Mails(Install().SignIn()).Texts("isRead"));

        // The settings take codes on the mainland only, so no letter speaks of them elsewhere.
        App.Region = "TW";
        Assert.Equal(["plainText", "toPlayWorldWithVeskShow"], Mails(App).Texts("mailCategory"));
    }

    /// <summary>
    /// An event is not among the letters but is redeemed by the same request, which pays biscuits
    /// and marks it as read.
    /// </summary>
    [Fact]
    public void An_event_has_its_own_list()
    {
        JsonNode Event() => Assert.Single(App.Get("mail/listMailsByUserId").List("events"));
        var mail = new { mailId = Event().Text("_id") };
        Assert.EndsWith(".png", Event().Text("image"));

        Assert.Equal(5, App.Post("mail/redeemOneMail", mail).Int("userAssetsInfo.biscuit"));
        Assert.Equal("true", Event().Text("isRead"));
    }

    /// <summary>
    /// An ordinary learner who asks for another date still gets today's list. An operator sees the
    /// next day's, and a day later the learner's list is the same, so it depends on the date and
    /// not on when it is asked for.
    /// </summary>
    [Fact]
    public void The_playlist_stays_for_a_day_and_only_an_operator_sees_another()
    {
        List<JsonNode> Playlist(string? date = null) => App.Get("tag/getTodaysPlaylist", new { date }).List("todaysPlaylist");
        var today = Playlist();

        // Distinct keeps the order of first appearance, so a practice has to come before the first
        // tag.
        Assert.Equal(["practice", "tag"], today.Texts("playItemType").Distinct());
        Assert.Equal(today.Texts("playItemId"), Playlist("2027-03-04").Texts("playItemId"));
        Write("data/settings.json", $$"""{"operators": ["{{App.Profile().Text("veskId")}}"]}""");
        var previewed = Playlist("2027-03-04").Texts("playItemId");

        Server.AdvanceClock(Day);
        Assert.NotEqual(today.Texts("playItemId"), previewed);
        Assert.Equal(previewed, Playlist().Texts("playItemId"));
    }

    /// <summary>
    /// Returns the whole answer, because many calls expect a refusal and check its code.
    /// </summary>
    static Answer Collect(TestClient app, JsonNode quest) =>
        app.TryPost("dailyQuest/redeemOneDailyQuestAssign", new { dailyQuestAssignId = quest.Text("_id") });

    List<JsonNode> Quests(bool assign = true) => Quests(App, assign);

    static List<JsonNode> Quests(TestClient app, bool assign = true) =>
        app.Post("dailyQuest/listCurrentDailyQuestsByUserId", new { shouldAssignNewDailyQuest = assign })
            .List("currentDailyQuests");

    /// <summary>Enough for any quest, but for those of one category.</summary>
    void DoEverything(int firstSong, string except = "")
    {
        // Three songs bring three results, three shares and 3 × 300.5 = 901.5 of active time. A
        // caller that needs new results in a second round passes a later first song.
        foreach (var song in App.Lessons("GuitarPlayMap", 5).Skip(firstSong).Take(3))
        {
            App.Report(song, 0.9f);
            // The excepted category still sends its request, but with a value that does not count:
            // no duration here, and below a target that the quests ignore.
            App.Post(
                "activeTime/createOneActiveTime",
                new { duration = except == QuestTemplate.Minutes ? 0 : 300.5, mode = "Practice" });
            App.Post(
                "shareActivity/createOneShareActivity",
                new { targetDestination = except == QuestTemplate.Shares ? "noCashReferral" : "qq" });
        }
    }
}
