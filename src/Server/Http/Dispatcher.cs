namespace Vesk.Server;

/// <summary>Runs an operation for the owner of the session, in one transaction, and once however often it is asked for.</summary>
sealed class Dispatcher(Backend backend)
{
    /// <summary>Asked before a file is received, which the request's operation would refuse without a session.</summary>
    public Task RequireSessionAsync(Request head) =>
        backend.Database.TransactAsync(sql => Sessions.Authenticate(new Call(backend, head, sql), tokenField: null));

    public async Task<Reply> RunAsync(Operation operation, Request request)
    {
        if (!operation.UsesDatabase)
            return Reply.Of(operation.Handle(new Call(backend, request, null)));

        await backend.CatchUpAsync();
        Call? call = null;
        Reply reply;
        try
        {
            reply = await backend.Database.TransactAsync(sql =>
            {
                // A full disk or a damaged data file makes this the second run.
                call?.ReturnFile();
                return RunOnce(operation, call = new Call(backend, request, sql));
            });
        }
        catch
        {
            call?.ReturnFile();
            throw;
        }

        call!.ObsoleteFiles.ForEach(File.Delete);
        return reply;
    }

    static Reply RunOnce(Operation operation, Call call)
    {
        if (!operation.Writes || call.Request.Id is null)
            return Run(operation, call);

        // Looked up before the session is checked: the first attempt may have ended it.
        var handled = new HandledRequests(call, operation);
        return handled.Find() ?? handled.Keep(Run(operation, call));
    }

    static Reply Run(Operation operation, Call call)
    {
        if (!operation.IsOpen)
            call.Learner = Sessions.Authenticate(call, operation.TokenField);

        try
        {
            return Reply.Of(operation.Handle(call));
        }
        catch (Refusal refusal) when (refusal.KeepsChanges)
        {
            return Reply.Of(refusal);
        }
    }
}
