namespace Vesk.Server;

/// <summary>The kinds of things that a learner either has or hasn't done. The names are stored.</summary>
enum Mark
{
    NavigationStep,
    Flag,
    Favourite,
    Like,
    WatchedGuide,
    ReadMail,
    PlanCheckIn,
    OwnedMap,
    PushTarget,
    GiftInCart,
    ReachedLesson,

    /// <summary>The learner has taken up the tuition offer of a study map.</summary>
    TuitionOffer,
}

/// <summary>A learner's sets of keys, one for each <see cref="Mark"/>.</summary>
readonly struct Marks(Learner learner)
{
    public void Set(Mark kind, string key, string value = "") => learner.Sql.Run(
        $"""
         insert into marks values ({learner.Id}, {kind}, {key}, {value}, {learner.Now})
         on conflict do update set value = excluded.value
         """);

    public bool Has(Mark kind, string key) =>
        learner.Sql.Any($"select 1 from marks where learner = {learner.Id} and kind = {kind} and key = {key}");

    /// <summary>When the mark was first set; null if it is not.</summary>
    public DateTimeOffset? TimeOf(Mark kind, string key) => learner.Sql.First<DateTimeOffset?>(
        $"select time from marks where learner = {learner.Id} and kind = {kind} and key = {key}");

    /// <summary>Oldest first.</summary>
    public List<string> All(Mark kind) =>
        learner.Sql.Rows<string>($"select key from marks where learner = {learner.Id} and kind = {kind} order by rowid");

    /// <summary>Returns whether the mark was set.</summary>
    public bool Remove(Mark kind, string key) =>
        learner.Sql.Run($"delete from marks where learner = {learner.Id} and kind = {kind} and key = {key}") > 0;
}
