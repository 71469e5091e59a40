namespace Vesk.Server;

/// <summary>Where the things of an order would be sent. Nothing is shipped; the records are only kept.</summary>
static class Addresses
{
    const int MaxFieldLength = 500;

    static readonly string[] FieldNames =
        ["orderId", "name", "wechatId", "phone", "memo", "address", "province", "city", "area", "detailAddress"];

    /// <summary>Keeps the request's address for the order that it names, in place of an earlier one.</summary>
    public static void Keep(Call call)
    {
        var order = call.Request.Required("orderId");
        call.RequireOwn(call.Sql.First<string>($"select learner from orders where id = {order}"), "order");
        var fields = FieldNames.ToDictionary(name => name, name => call.Request[name] ?? "");
        if (fields.Values.Any(value => value.Length > MaxFieldLength))
            throw Refusal.BadRequest($"A field of an address has at most {MaxFieldLength} characters.");

        call.Sql.Run($"insert or replace into addresses values ({order}, {Fields.ToJson(fields)})");
    }

    /// <summary>Oldest first.</summary>
    public static List<Dictionary<string, string>> Of(Learner learner) => learner.Sql.Rows<string>(
            $"select fields from addresses join orders using (id) where learner = {learner.Id} order by addresses.rowid")
        .ConvertAll(Fields.ParseJson);

    /// <summary>With all fields empty when there is none.</summary>
    public static Dictionary<string, string> LatestOf(Learner learner) =>
        Of(learner).LastOrDefault() ?? FieldNames.ToDictionary(name => name, _ => "");
}
