namespace Vesk.Server;

/// <summary>One account at one moment, inside a transaction.</summary>
/// <param name="reported">When the learner did what the request reports, if it says so.</param>
sealed class Learner(Sql sql, string id, DateTimeOffset now, DateTimeOffset? reported = null)
{
    public string Id => id;

    public Sql Sql => sql;

    public DateTimeOffset Now => now;

    public DateOnly Today => DateOnly.FromDateTime(now.DateTime);

    /// <summary>
    /// The moment to which what the learner has done belongs. It lies before now when a report had to wait for the server.
    /// </summary>
    public DateTimeOffset Done => reported is { } time && time < now && time >= ReadAccount().Created ? time : now;

    public DateOnly DayDone => DateOnly.FromDateTime(Done.DateTime);

    public Marks Marks => new(this);

    public Wallet Wallet => new(this);

    public Account ReadAccount() => sql.First<Account>(
        $"""
         select vesk_id, nickname, avatar, avatar_frame, region, sex, province, created,
             iif(nickname_day = {Today}, nickname_changes, 0)
         from learners where id = {id}
         """)!;

    public Progress ReadProgress() => new(this);
}

sealed record Account(
    string Number,
    string Nickname,
    string Avatar,
    int AvatarFrame,
    string Region,
    string Sex,
    string Province,
    DateTimeOffset Created,
    int NicknameChangesToday)
{
    /// <summary>The name before a Chinese predicate.</summary>
    public string Subject => Names.AsSubject(Nickname);
}
