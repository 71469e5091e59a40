namespace Vesk.Server;

/// <summary>
/// The offer to win the price of a course back. It can be started once the course is owned, and taken back for a week.
/// </summary>
static class TuitionOperations
{
    static readonly TimeSpan TimeToRecall = TimeSpan.FromDays(7);

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("studyPlan/getStartInfo", call => Describe(call, GradeOf(call))),
        Operation.Post("studyPlan/startOne", Start),
        Operation.Post("studyPlan/recallOne", Recall),
    ];

    static Grade GradeOf(Call call) => call.World.GradeOrPrimary(call.Request["studyPlanDegree"]);

    static bool CanRecall(Call call, DateTimeOffset started) => call.Now < started + TimeToRecall;

    static object Describe(Call call, Grade grade)
    {
        var shop = call.Worlds.Rewards.Shop;
        string[] degrees = grade.Instrument == World.Musicality ? [] : [grade.Degree];
        var offer = shop.TuitionOffers.First(each => each.Instrument == grade.Instrument && each.Degrees.SequenceEqual(degrees));
        var progress = call.Learner.ReadProgress();
        var started = call.Learner.Marks.TimeOf(Mark.TuitionOffer, grade.StudyMap.Name);
        return new
        {
            isStarted = started is not null,
            degree = grade.Degree,
            courseName = call.Say(shop.Courses.First(course => course.Degrees.SequenceEqual(degrees)).Product.Name),
            started = (started ?? call.Now).ToUnixTimeMilliseconds(),
            canRecall = started is { } time && CanRecall(call, time),
            canDisplayStartBtn = progress.Owns(grade.StudyMap) && !progress.HasFinished(grade.StudyMap),
            tuitionReturnPolicy = new { allowDays = offer.FinishWithinDays },
        };
    }

    static object Start(Call call)
    {
        var grade = GradeOf(call);
        if (!call.Learner.ReadProgress().Owns(grade.StudyMap))
            throw Refusal.Forbidden("The offer is for those who own the course.");

        call.Learner.Marks.Set(Mark.TuitionOffer, grade.StudyMap.Name);
        return Describe(call, grade);
    }

    static object Recall(Call call)
    {
        var grade = GradeOf(call);
        var map = grade.StudyMap.Name;
        if (call.Learner.Marks.TimeOf(Mark.TuitionOffer, map) is { } started && !CanRecall(call, started))
            throw Refusal.AlreadyDone("The offer has been running for too long to be taken back.");

        call.Learner.Marks.Remove(Mark.TuitionOffer, map);
        return Describe(call, grade);
    }
}
