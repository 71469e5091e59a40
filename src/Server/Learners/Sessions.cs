using System.Globalization;

namespace Vesk.Server;

/// <summary>Hands out session tokens and finds their owners. Only hashes of tokens are stored.</summary>
static class Sessions
{
    /// <summary>
    /// Ends the learner's sessions on other installations. Those of the same one stay: its sign-ins may overlap.
    /// </summary>
    public static string Begin(Call call, string learner)
    {
        var token = Ids.NewToken();
        var installation = call.Request.Installation;
        call.Sql.Run(
            $"""
             update sessions set ended = {call.Now}
             where learner = {learner} and installation <> {installation} and ended is null
             """);
        call.Sql.Run($"insert into sessions values ({Ids.Hash(token)}, {learner}, {installation}, null)");
        return token;
    }

    public static Learner Authenticate(Call call, string? tokenField)
    {
        var inField = tokenField is null ? null : call.Request[tokenField];
        var inHeader = call.Request.BearerToken;
        var learner = OwnerOf(call, inField ?? inHeader);
        if (inField is not null && inHeader is not null && inHeader != inField && OwnerOf(call, inHeader) != learner)
            throw Refusal.Forbidden("The request carries the tokens of two learners.");

        return call.Request["userId"] is { } named && named != learner
            ? throw Refusal.Forbidden("The request names another learner.")
            : new Learner(call.Sql, learner, call.Now, call.Request.Time);
    }

    static string OwnerOf(Call call, string? token)
    {
        var hash = Ids.Hash(token ?? "");
        var session = call.Sql.First<Session>($"select learner, ended from sessions where token_hash = {hash}");
        if (session is null)
            throw new Refusal(ErrorCodes.NoSession, "This request needs a session.");
        if (session.Ended is not { } ended)
            return session.Learner;

        var timestamp = call.Backend.Clock.Local(ended).ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);
        throw new Refusal(ErrorCodes.SessionEnded, "The account has signed in elsewhere.") { Payload = new { timestamp } };
    }

    sealed record Session(string Learner, DateTimeOffset? Ended);
}
