using System.Collections;
using System.Net.Http.Headers;
using System.Text;
using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>
/// One request on the wire, with its attempts. Session token and request id are fixed at its creation, so the server
/// recognises a repeat and acts on it once.
/// </summary>
sealed class ServerCall
{
    readonly Server server;
    readonly bool isPost;
    readonly List<Field> fields;
    readonly BinaryData? file;
    readonly bool encrypted;
    readonly List<Field> headers = [];
    readonly VeskUser? sender;

    public ServerCall(Server server, string address, bool isPost, IEnumerable<Field> fields, BinaryData? file = null)
    {
        this.server = server;
        this.isPost = isPost;
        this.fields = [.. fields];
        this.file = file;
        encrypted = AppConst.PublicKeyExists && server != Server.LogServer && file is null && AddKeyHeaders();
        Address = isPost ? address : $"{address}?{Query()}";

        headers.Add(new(Headers.CommonParameters, CommonParameters.Current));
        if (server == Server.LogServer)
            return;

        headers.Add(new(Headers.RequestId, Headers.NewRequestId()));
        if (UserManager.Instance?.me is { quorvaneToken.Length: > 0 } user)
        {
            sender = user;
            headers.Add(new(Headers.Authorization, Headers.BearerPrefix + user.quorvaneToken));
        }
    }

    /// <summary>The complete address; that of a GET includes the query and must not be logged.</summary>
    public string Address { get; }

    /// <summary>File transfers take a connection of their own, so that they hold nothing up.</summary>
    public bool IsDownload { get; init; }

    /// <summary>The latest attempt.</summary>
    public WebRequest Web { get; private set; } = null!;

    /// <summary>The sign-in that sent this request has ended, so its reply is of no use to anybody.</summary>
    public bool IsOutdated => sender is not null && UserManager.Instance?.me != sender;

    public WebRequest Attempt() =>
        Web = WebRequest.Send(Address, Body(), headers, keepOrder: server != Server.LogServer && file is null && !IsDownload);

    /// <summary>Sends until a reply of any status has arrived or the attempts are used up.</summary>
    public IEnumerator Run(int attempts, Action<float>? onProgress)
    {
        for (var attempt = 1; ; attempt++)
        {
            Attempt();
            Tracker.Instance.Start_Track(Address);
            while (!Web.IsDone)
            {
                onProgress?.Invoke(Web.Progress);
                yield return null;
            }

            if (!Web.IsNetworkError)
                break;
            CrashReport.Post($"httpError：{Web.Error}");
            if (attempt == attempts)
                break;
            yield return Wait.Seconds(ServerInterface.RepeatRequestInterval);
        }

        Tracker.Instance.End_Track(Address, overTime: Web.IsNetworkError);
    }

    public void ReportRefusal() => CrashReport.Post($"有问题url和返回:{Address};{Web.Text}");

    bool AddKeyHeaders()
    {
        if (IOTools.WrappedRequestKey is not { } wrapped)
            return false;
        headers.Add(new(Headers.Key, wrapped));
        headers.Add(new(Headers.Iv, IOTools.Rijndael_IV));
        return true;
    }

    string Query() => encrypted ? IOTools.Cipher.SealQuery(fields) : Fields.ToQuery(fields);

    HttpContent? Body()
    {
        if (!isPost)
            return null;
        if (encrypted)
            return new StringContent(IOTools.Cipher.SealBody(fields), new MediaTypeHeaderValue("text/plain"));
        if (file is null)
            return new StringContent(Fields.ToQuery(fields), new MediaTypeHeaderValue("application/x-www-form-urlencoded"));

        var form = new MultipartFormDataContent();
        foreach (var (name, value) in fields)
            form.Add(new StringContent(value, Encoding.UTF8), name);
        var part = new ByteArrayContent(file.contents);
        part.Headers.TryAddWithoutValidation("Content-Type", file.mimeType);
        form.Add(part, file.fieldName, file.fileName);
        return form;
    }
}
