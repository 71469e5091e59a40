/*
 * Gives each learner up to three quests a day, measures them, pays for them and exchanges them. A
 * row in quests holds only the template's key, the slot and a head start; progress is worked out
 * anew from active time, runs and shares whenever it is needed. List assigns the day's quests on
 * request, while Redeem and Replace first find the quest through Named, which checks its owner and
 * day. Whether a reward was collected is known only to the wallet, under Cause and the quest's id.
 */
namespace Vesk.Server;

/// <summary>The three quests of a day. Their progress is counted from what the learner really did that day.</summary>
static class QuestOperations
{
    /// <summary>
    /// Redeem pays under this word and Describe looks the payment up by it, so both must use the
    /// same one. Changing it would make rewards already paid look uncollected.
    /// </summary>
    const string Cause = "quest";
    const int QuestsPerDay = 3;

    /// <summary>Lessons that are to bring the cells of a quest, if each is just passed.</summary>
    const int LessonsForCells = 4;

    public static IEnumerable<Operation> All =>
    [
        Operation.Post("dailyQuest/listCurrentDailyQuestsByUserId", List),
        Operation.Post("dailyQuest/redeemOneDailyQuestAssign", Redeem),
        Operation.Post("dailyQuest/replaceOneDailyQuest", Replace),
    ];

    static object List(Call call)
    {
        // Assigns only when the app asks for it and the day has no quests yet, so a repeated call
        // doesn't deal new ones.
        if (call.Request.Flag("shouldAssignNewDailyQuest") && Todays(call).Count == 0)
        {
            // Keeps the first template of each category and numbers them from 0. An order of
            // minutes, minutes, cells, songs gives slot 0 minutes, 1 cells and 2 songs. With fewer
            // categories there are fewer quests.
            foreach (var (slot, template) in Shuffled(call).DistinctBy(each => each.Category).Take(QuestsPerDay).Index())
                Assign(call, slot, template, isReplacement: false);
        }

        return Describe(call);
    }

    static object Redeem(Call call)
    {
        var quest = Named(call);
        if (ProgressOf(call, quest) < quest.Template.Target)
            throw Refusal.BadRequest("The quest is not finished.");

        // The quest's id is the key of the payment, and a false from Pay is answered as a reward
        // already collected.
        return call.Learner.Wallet.Pay(quest.Template.Reward, Cause, quest.Id)
            ? new { userAssetsInfo = call.Learner.Wallet.Describe(call.World) }
            : throw Refusal.AlreadyDone("The reward has been collected.");
    }

    static object Replace(Call call)
    {
        var quest = Named(call);
        if (!IsReplaceable(call, quest))
            throw Refusal.AlreadyDone("The quest is finished, or is a replacement itself.");

        // The categories of the day's other quests, which the new one must not repeat.
        var others = Todays(call).Where(each => each.Id != quest.Id).Select(each => each.Template.Category).ToList();
        // False sorts before true and OrderBy is stable, so a template of a new category wins, and
        // one of the old category is taken only when there is no other. First throws if the
        // catalogue leaves no candidate.
        var template = Shuffled(call).Where(each => each != quest.Template && !others.Contains(each.Category))
            .OrderBy(each => each.Category == quest.Template.Category).First();
        // The new quest takes over the slot, and so the place in the list, but gets an id of its
        // own.
        Assign(call, quest.Slot, template, isReplacement: true);
        return Describe(call);
    }

    /// <summary>The quests that can be done, in an order of their own for each learner and day.</summary>
    static IEnumerable<QuestTemplate> Shuffled(Call call)
    {
        // A quest for cells is left out if its target is more than the learner can count on
        // winning today.
        var cells = CellsToWin(call);
        return call.Worlds.Rewards.Quests
            .Where(template => template.Category != QuestTemplate.Cells || template.Target <= cells)
            .OrderBy(template => Ids.Of($"{call.Learner.Id}/{call.Today:O}/{template.Key}"), StringComparer.Ordinal);
    }

    /// <summary>
    /// The cells that everybody can still win: those for passing what was never passed. Else only a better score brings any.
    /// </summary>
    static float CellsToWin(Call call)
    {
        // Adds up the four songs that would bring the most cells. If passing them brings 60, 60,
        // 40, 20 and 10, the sum is 180, and a quest for 200 cells isn't offered.
        var progress = call.Learner.ReadProgress();
        // Without the study map, a musicality learner has only the first free lessons to win cells
        // from.
        var isTrial = call.World.Instrument == World.Musicality && !progress.Owns(call.Grade.StudyMap);
        // Lessons that share a first id are the same song at several doors, so they are grouped
        // and only the best of them counts.
        return call.World.Lessons.Take(isTrial ? MapOperations.FreeMusicalityLessons : int.MaxValue).Where(lesson => lesson.IsScored)
            .GroupBy(lesson => call.Worlds.IdsOf(lesson)[0], CellsOfPass)
            .Select(song => song.Max()).OrderDescending().Take(LessonsForCells).Sum();

        // A best of 0.2 below the pass mark makes 20 cells; a lesson at or above the mark makes 0.
        float CellsOfPass(Lesson lesson) => 100 * Math.Max(0, Lesson.PassMark - progress.ShownBest(call.Worlds, lesson));
    }

    /// <summary>
    /// A replacement starts from what is already achieved today, while a quest of the first deal
    /// starts from 0 and so also counts what was done before it was assigned.
    /// </summary>
    static void Assign(Call call, int slot, QuestTemplate template, bool isReplacement) => call.Sql.Run(
        $"""
         insert or replace into quests values ({Ids.New()}, {call.Learner.Id}, {call.Today}, {slot}, {template.Key},
             {(isReplacement ? Achieved(call, template) : 0)}, {isReplacement})
         """);

    /// <summary>
    /// The join keeps the order by slot, and drops a row whose template is no longer in the
    /// catalogue.
    /// </summary>
    static List<Quest> Todays(Call call) =>
    [
        .. call.Sql.Rows<(string Id, int Slot, string Key, int HeadStart, bool IsReplacement)>(
                $"""
                 select id, slot, template, head_start, is_replacement from quests
                 where learner = {call.Learner.Id} and day = {call.Today} order by slot
                 """)
            .Join(call.Worlds.Rewards.Quests, row => row.Key, template => template.Key, (row, template) =>
                new Quest(row.Id, row.Slot, template, row.HeadStart, row.IsReplacement)),
    ];

    /// <summary>
    /// Checks the owner first and then looks among today's quests only, so the learner's own quest
    /// of an earlier day is not found and can't be redeemed or replaced.
    /// </summary>
    static Quest Named(Call call)
    {
        var id = call.Request.Required("dailyQuestAssignId");
        call.RequireOwn(call.Sql.First<string>($"select learner from quests where id = {id}"), "quest");
        return Todays(call).Find(quest => quest.Id == id) ?? throw Refusal.NotFound("quest today");
    }

    /// <summary>
    /// What the learner has done today: seconds, cells, results or shares. Clips and slides have a full score, but show none.
    /// </summary>
    static int Achieved(Call call, QuestTemplate template) => template.Category switch
    {
        QuestTemplate.Minutes => ActiveTime.SecondsToday(call.Learner),
        QuestTemplate.Cells =>
            call.Sql.First<int>($"select sum(cells) from runs where learner = {call.Learner.Id} and day = {call.Today}"),
        QuestTemplate.Songs => call.Sql.First<int>(
            $"""
             select count(*) from runs
             where learner = {call.Learner.Id} and day = {call.Today} and score >= {template.MinScore}
                 and kind in ('practice', 'game')
             """),

        // The app reports a referral before anything has been shared.
        _ => call.Sql.First<int>(
            $"""
             select count(*) from shares
             where learner = {call.Learner.Id} and day = {call.Today} and target <> 'noCashReferral'
             """),
    };

    /// <summary>
    /// Active time is in seconds and its target in minutes, so 179 seconds with a head start of 60
    /// make 119 / 60 = 1 minute. The result stops at the target.
    /// </summary>
    static int ProgressOf(Call call, Quest quest)
    {
        var unit = quest.Template.Category == QuestTemplate.Minutes ? 60 : 1;
        return Math.Min((Achieved(call, quest.Template) - quest.HeadStart) / unit, quest.Template.Target);
    }

    /// <summary>
    /// A quest at its target can't be exchanged, whether or not its reward has been collected.
    /// </summary>
    static bool IsReplaceable(Call call, Quest quest) =>
        !quest.IsReplacement && ProgressOf(call, quest) < quest.Template.Target;

    /// <summary>
    /// Here completed means that the reward was paid. A quest that is done but not collected shows
    /// full progress with completed false.
    /// </summary>
    static object Describe(Call call) => new
    {
        currentDailyQuests = Todays(call).Select(quest => new
        {
            _id = quest.Id,
            replaceability = IsReplaceable(call, quest).Text(),
            completed = (call.Learner.Wallet.Paid(Cause, quest.Id) is not null).Text(),
            currentProgress = ProgressOf(call, quest).Text(),
            targetProgress = quest.Template.Target.Text(),
            dailyQuest = new
            {
                title = call.Say(quest.Template.Title),
                description = DescriptionOf(call, quest),
                rewardAmount = quest.Template.Reward.Amount.Text(),
                rewardType = quest.Template.Reward.Currency,
                dailyQuestCategory = quest.Template.Category,
            },
        }),
    };

    // What was done today before an exchange doesn't count. Both words are the same in traditional characters.
    static string DescriptionOf(Call call, Quest quest)
    {
        var description = call.Say(quest.Template.Description);
        // Turns "今天练习10分钟" into "再练习10分钟", ten minutes more; without a head start the text stays
        // as it is.
        return quest.HeadStart > 0 ? $"再{description.Replace("今天", "")}" : description;
    }

    /// <summary>
    /// HeadStart is in the unit of Achieved, for minutes quests seconds, and not in that of the
    /// target.
    /// </summary>
    sealed record Quest(string Id, int Slot, QuestTemplate Template, int HeadStart, bool IsReplacement);
}
