namespace Vesk.Server;

/// <summary>What the server has to tell whoever opens the app next.</summary>
static class Notices
{
    /// <summary>Whatever has happened several times until then is told once.</summary>
    public static void Add(Sql sql, Phrase text) =>
        sql.Run($"insert or ignore into notices values ({Ids.Of(text.Simplified)}, {text.Simplified}, {text.Traditional})");

    public static List<(string Id, Phrase Text)> All(Sql sql) => sql
        .Rows<(string Id, string Simplified, string Traditional)>(
            $"select id, simplified, traditional from notices order by rowid")
        .ConvertAll(row => (row.Id, new Phrase(row.Simplified, row.Traditional)));

    public static void Remove(Sql sql, string id) => sql.Run($"delete from notices where id = {id}");
}
