namespace Vesk.Server;

/// <summary>
/// The log and monitoring servers. They take the learner's id as a mere remark, and reveal nothing.
/// </summary>
static class LogOperations
{
    const int TypeDigits = 8;

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("experiments/getCurrent", call => new { experiments = call.Backend.Settings.Experiments })
            with { Server = Operation.Log },
        Operation.Post("logs/create", Record) with { Server = Operation.Log },
        Operation.Command("feedback/createOne", KeepFeedback)
            with { Server = Operation.Log, IsOpen = true, UsesDatabase = true },

        // Nobody reads the app's request timings.
        Operation.Command("apiLog/guitarEngoBatchReport", _ => { }) with { Server = Operation.Monitor },
    ];

    /// <summary>
    /// Starts a record, or extends the one named. An id begins with a hash of its type, so no look-up is needed.
    /// </summary>
    static object Record(Call call)
    {
        var type = call.Request["logType"] ?? "";
        var prefix = Ids.Of(type)[..TypeDigits];
        var logId = call.Request["logId"] is { Length: Ids.Length } named && named.StartsWith(prefix)
            ? named
            : prefix + Ids.New()[TypeDigits..];
        call.Backend.LogQueue.Add(
            $"""
             insert into logs values ({logId}, {type}, {call.Request["userId"]}, {FieldsOf(call)}, {call.Now})
             on conflict do update set fields = json_patch(fields, excluded.fields)
             """);
        return new { logId };
    }

    static void KeepFeedback(Call call) =>
        call.Sql.Run($"insert into feedback values ({call.Request["userId"]}, {FieldsOf(call)}, {call.Now})");

    static string FieldsOf(Call call) => Fields.ToJson(call.Request.Values.Where(field => Fields.HasValue(field.Value)));
}
