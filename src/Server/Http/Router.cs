using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Connections.Features;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;

namespace Vesk.Server;

/// <summary>Turns strangers away and hands every other request to its operation, page or file.</summary>
sealed class Router(Backend backend)
{
    static readonly Dictionary<(string Method, string Server, string Path), Operation> Operations = new[]
    {
        StartOperations.All, SignInOperations.All, AccountOperations.All, CouponOperations.All, LogOperations.All,
        MapOperations.All, LessonOperations.All, ProgressOperations.All, PlanOperations.All, MediaOperations.All,
        SongBookOperations.All, SongMenuOperations.All, BoardOperations.All, AttendanceOperations.All, QuestOperations.All,
        MailOperations.All, SharingOperations.All, InvitationOperations.All, CashOutOperations.All, CatalogueOperations.All,
        TuitionOperations.All, StoreOperations.All, ExchangeOperations.All,
    }.SelectMany(domain => domain).ToDictionary(operation => (operation.Method, operation.Server, operation.Path));

    readonly RequestReader reader = new(backend.Keys);
    readonly Dispatcher dispatcher = new(backend);
    readonly PlainFiles files = new(backend);
    readonly PaymentPage paymentPage = new(backend);
    readonly FriendPages friendPages = new(backend);

    public async Task HandleAsync(HttpContext http)
    {
        http.Response.Headers.XContentTypeOptions = "nosniff";
        var parts = (http.Request.Path.Value ?? "").Split('/', StringSplitOptions.RemoveEmptyEntries);
        try
        {
            await RouteAsync(http, parts);
        }
        catch (Refusal refusal)
        {
            if (refusal.Code == ErrorCodes.ServerFault)
                backend.Log.Write(refusal.Message);

            await Reply.Of(refusal).SendAsync(http.Response);
        }
        catch (Exception error) when (!http.RequestAborted.IsCancellationRequested && !http.Response.HasStarted)
        {
            // The rest of a payment page's address is a secret.
            var path = parts is [PaymentPage.Folder, ..] ? PaymentPage.Folder : string.Join('/', parts);
            backend.Log.Write($"{http.Request.Method} {path} failed: {error}");
            var code = FullDisk.HasCaused(error, backend.Options.DataFolder) ? ErrorCodes.DiskFull : ErrorCodes.ServerFault;
            await Reply.Of(new Refusal(code, "The server failed; see its log.")).SendAsync(http.Response);
        }
    }

    async Task RouteAsync(HttpContext http, string[] parts)
    {
        // A web page can reach this port too, also under a name of its own that it points at this machine.
        if (http.Request.Host.Host is not ("127.0.0.1" or "localhost"))
            throw Refusal.Forbidden("This server answers only to its loopback address.");

        var connection = http.Features.GetRequiredFeature<IConnectionItemsFeature>().Items;
        if (parts is [Provisioning.ProofPath, .. var question])
        {
            var proof = Answer(question, http.Connection.LocalPort, connection);
            await new Reply(StatusCodes.Status200OK, Encoding.ASCII.GetBytes(proof), "text/plain").SendAsync(http.Response);
            return;
        }

        if (Find(http.Request.Method, parts) is not { } operation)
        {
            await (parts is [PaymentPage.Folder, var token] ? paymentPage.SendAsync(http, token)
                : FriendPages.Have(parts) ? friendPages.SendAsync(http, parts)
                : files.SendAsync(http, parts));
            return;
        }

        // Web pages and other users of the machine reach this port, too.
        if (!connection.ContainsKey(Provisioning.AppPath))
            throw Refusal.Forbidden("Only apps that can read the data folder may call this operation.");

        var filePath = backend.Uploads.NewIncomingPath();
        try
        {
            if (operation.MaxFileBytes > 0)
                await dispatcher.RequireSessionAsync(RequestReader.ReadHead(http.Request));

            var request = await reader.ReadAsync(http.Request, operation, filePath);
            var reply = await dispatcher.RunAsync(operation, request);
            await reply.SendAsync(http.Response);
        }
        finally
        {
            File.Delete(filePath);
        }
    }

    /// <summary>Proves whose server this is, and keeps in mind which connections are those of apps.</summary>
    string Answer(string[] question, int port, IDictionary<object, object?> connection)
    {
        var secret = backend.Keys.Provisioning;
        if (question is [var challenge])
            return secret.Proof(backend.Options.DataFolder, port, challenge);

        var introduction = secret.Introduction(port);
        if (question is not [Provisioning.AppPath, var own]
            || !CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(own), Encoding.ASCII.GetBytes(introduction)))
        {
            throw Refusal.Forbidden("This is no app on the data folder.");
        }

        connection[Provisioning.AppPath] = null;
        return introduction;
    }

    static Operation? Find(string method, string[] parts) => parts switch
    {
        // The version host has the environment and the region in its address; one answer serves them all.
        [Operation.Version, _, _, .. var path] =>
            Operations.GetValueOrDefault((method, Operation.Version, string.Join('/', path))),
        [var server, .. var path] => Operations.GetValueOrDefault((method, server, string.Join('/', path))),
        _ => null,
    };
}
