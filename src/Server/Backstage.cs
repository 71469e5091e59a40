namespace Vesk.Server;

/// <summary>Puts a learner further along, for tests and the driver. No request leads here.</summary>
public sealed class Backstage
{
    const float GoodScore = 0.8f;

    readonly Backend backend;

    internal Backstage(Backend backend) => this.backend = backend;

    /// <summary>The learner who signed in last.</summary>
    public string LatestLearnerId =>
        backend.Database.Transact(sql => sql.First<string>($"select learner from sessions order by rowid desc"))
        ?? throw new InvalidOperationException("Nobody has signed in yet.");

    /// <summary>The text of the last message that was sent to any phone.</summary>
    public string? LastSms() =>
        backend.Database.Transact(sql => sql.First<string>($"select text from sms_messages order by rowid desc"));

    /// <summary>The log records of one type as JSON, oldest first. They are written a moment after their reply.</summary>
    public List<string> Logs(string logType) =>
        backend.Database.Transact(sql => sql.Rows<string>($"select fields from logs where type = {logType} order by rowid"));

    /// <summary>The fields of each feedback report, oldest first.</summary>
    public List<string> Feedback() =>
        backend.Database.Transact(sql => sql.Rows<string>($"select fields from feedback order by rowid"));

    /// <summary>The reported stretches of time with a lesson, oldest first.</summary>
    public List<(string Mode, double Seconds)> ActiveTimes(string learnerId) => backend.Database.Transact(sql =>
        sql.Rows<(string, double)>($"select mode, seconds from active_time where learner = {learnerId} order by rowid"));

    /// <summary>What the learner's orders have cost, oldest first.</summary>
    public List<int> Payments(string learnerId) => backend.Database.Transact(sql =>
        sql.Rows<int>($"select price from orders where learner = {learnerId} order by rowid"));

    /// <summary>The server fails at every purchase, or no longer.</summary>
    public void FailPurchases(bool fails) => backend.Database.Transact(sql =>
    {
        if (fails)
            sql.Run($"create trigger failing before insert on orders begin select raise(abort, 'Failing on purpose.'); end");
        else
            sql.Run($"drop trigger failing");
    });

    /// <summary>Passes every lesson of a study map that comes before the given one, with the usual rewards.</summary>
    public void PassLessons(string learnerId, string studyMap, int course, int lesson = 0)
    {
        var grade = backend.Worlds.Grades.FirstOrDefault(grade => grade.StudyMap.Name == studyMap)
            ?? throw new ArgumentException($"There is no study map named {studyMap}.", nameof(studyMap));
        var earlier = grade.StudyMap.Courses.SelectMany(each => each.Order == course ? each.Lessons.Take(lesson)
            : each.Order < course ? each.Lessons : []);
        backend.Database.Transact(sql =>
        {
            var learner = new Learner(sql, learnerId, backend.Clock.Now);
            foreach (var each in earlier)
                LessonReport.Record(learner, backend.Worlds, each, new Run(GoodScore, GoodScore, GoodScore, 1, 0));
        });
    }

    /// <summary>Marks steps of the guided tours as done.</summary>
    public void CompleteSteps(string learnerId, params string[] keys) => backend.Database.Transact(sql =>
        Complete(new Learner(sql, learnerId, backend.Clock.Now), keys));

    /// <summary>
    /// Learners who sign up from now on begin with these steps done and, if they are spared any, with their mail read.
    /// </summary>
    public void SpareNewLearners(params string[] keys) => backend.Prepare = learner =>
    {
        Complete(learner, keys);
        foreach (var mail in keys.Length > 0 ? backend.Worlds.Rewards.Mails : [])
            learner.Marks.Set(Mark.ReadMail, mail.Id);
    };

    public void Credit(string learnerId, int pickCoins, int biscuits) => backend.Database.Transact(sql =>
    {
        var wallet = new Learner(sql, learnerId, backend.Clock.Now).Wallet;
        wallet.Pay(new Reward(pickCoins, Reward.PickCoin), "gift", Ids.New());
        wallet.Pay(new Reward(biscuits, Reward.Biscuit), "gift", Ids.New());
    });

    /// <summary>Gives the learner a study map's course package, as if it had been bought.</summary>
    public void Own(string learnerId, string studyMap) => backend.Database.Transact(sql =>
    {
        new Learner(sql, learnerId, backend.Clock.Now).Marks.Set(Mark.OwnedMap, studyMap);
    });

    static void Complete(Learner learner, string[] steps) =>
        Array.ForEach(steps, step => learner.Marks.Set(Mark.NavigationStep, step));
}
