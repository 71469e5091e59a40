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
    const float MakingPause = 1;

    readonly Server server;
    readonly string address;
    readonly bool isPost;
    readonly List<Field> fields;
    readonly BinaryData? file;
    readonly List<Field> headers;
    readonly VeskUser? sender;

    public ServerCall(Server server, string address, bool isPost, IEnumerable<Field> fields, BinaryData? file = null)
    {
        this.server = server;
        this.address = address;
        this.isPost = isPost;
        this.fields = [.. fields];
        this.file = file;
        headers = [new(Headers.CommonParameters, CommonParameters.Current)];
        if (server == Server.LogServer)
            return;

        headers.Add(new(Headers.RequestId, Headers.NewRequestId()));
        if (UserManager.Instance?.me is { quorvaneToken.Length: > 0 } user)
        {
            sender = user;
            headers.Add(new(Headers.Authorization, Headers.BearerPrefix + user.quorvaneToken));
        }
    }

    /// <summary>A report of an earlier run, as it was kept.</summary>
    public ServerCall(JsonTree kept)
    {
        address = kept["address"].Text;
        isPost = true;
        fields = Read(kept["fields"]);
        headers = Read(kept["headers"]);

        static List<Field> Read(JsonTree fields) => [.. fields.Members.Select(field => new Field(field.Key, field.Value.Text))];
    }

    /// <summary>The complete address; that of a GET includes the query and must not be logged.</summary>
    public string Address { get; private set; } = "";

    /// <summary>File transfers hold nothing up, and wait for nothing.</summary>
    public bool IsDownload { get; init; }

    /// <summary>Whether the learner waits under the loading splash.</summary>
    public bool CoversScreen { get; init; }

    /// <summary>The latest attempt.</summary>
    public WebRequest Web { get; private set; } = null!;

    /// <summary>The sign-in that sent this request has ended, so its reply is of no use to anybody.</summary>
    public bool IsOutdated => sender is not null && UserManager.Instance?.me != sender;

    /// <summary>It carries the token of the session that is in use now.</summary>
    public bool IsOfSession => sender is not null && UserManager.Instance?.me == sender;

    /// <summary>The learner has gone back while the song or video was still being made.</summary>
    public bool IsGivenUp { get; private set; }

    WebOrder Order =>
        server == Server.LogServer || file is not null || IsDownload ? WebOrder.None : isPost ? WebOrder.Change : WebOrder.Read;

    public bool IsTo(string path) => address.EndsWith(path, StringComparison.Ordinal);

    public WebRequest Attempt()
    {
        var wrappedKey = server == Server.LogServer || file is not null ? null : IOTools.WrappedRequestKey;
        Address = isPost ? address : $"{address}?{Query(wrappedKey is not null)}";
        Field[] keyHeaders = wrappedKey is null ? [] : [new(Headers.Key, wrappedKey), new(Headers.Iv, IOTools.Rijndael_IV)];
        return Web = WebRequest.Send(Address, Body(wrappedKey is not null), [.. headers, .. keyHeaders], Order);
    }

    /// <summary>Sends until a reply of any status has arrived or the attempts are used up.</summary>
    public IEnumerator Run(int attempts, Action<float>? onProgress)
    {
        for (var attempt = 1; ; attempt++)
        {
            if (Order != WebOrder.None)
                yield return Outbox.Instance.GoFirst();
            yield return Try(onProgress);
            yield return AwaitMedia(onProgress);
            if (!Web.IsNetworkError || Web.WasSilent || attempt == attempts || LaunchOptions.Current.LocalServer is { NeedsHelp: true })
                break;
            yield return Wait.Seconds(ServerInterface.RepeatRequestInterval);
        }

        if (Web.IsNetworkError)
            Tracker.Instance.End_Track(Address, overTime: true);
    }

    /// <summary>Sends once, and again if the server has got new keys.</summary>
    public IEnumerator Try(Action<float>? onProgress = null)
    {
        var key = AppConst.PublicKey;
        yield return AttemptAndWait(onProgress);
        if (Web.Succeeded || ServerInterface.CodeOf(Web.Text) != ErrorCodes.BadRequest)
            yield break;
        if (AppConst.PublicKey == key)
        {
            var question = ServerKey.Ask();
            yield return question;
            if (question.IsNetworkError)
                Web = question;
            else
                ServerKey.Renew(question.Text);
        }
        if (AppConst.PublicKey != key)
            yield return AttemptAndWait(onProgress);
    }

    /// <summary>Whatever is reported belongs to this day, also when the server hears of it later.</summary>
    public void NoteTime() => headers.Add(new(Headers.Time, $"{Stage.Current.Clock.Now:O}"));

    /// <summary>Goes on under a newer session of the same learner. False if this call has it already.</summary>
    public bool TakeSession(VeskUser user)
    {
        var authorization = new Field(Headers.Authorization, Headers.BearerPrefix + user.quorvaneToken);
        var isNewer = !headers.Contains(authorization);
        headers.RemoveAll(header => header.Key == Headers.Authorization);
        headers.Add(authorization);
        return isNewer;
    }

    /// <summary>What a later run needs to send this report again.</summary>
    public JsonTree Keep()
    {
        return new JsonTree { ["address"] = address, ["fields"] = Write(fields), ["headers"] = Write(headers) };

        static JsonTree Write(List<Field> fields) => JsonTree.Parse(Fields.ToJson(fields));
    }

    public void ReportRefusal() => CrashReport.Post($"有问题url和返回:{Address};{Web.Text}");

    /// <summary>What the server is still making is asked for again, until it is there or the learner has gone back.</summary>
    IEnumerator AwaitMedia(Action<float>? onProgress)
    {
        while (!Web.Succeeded && ServerInterface.CodeOf(Web.Text) == ErrorCodes.BeingMade)
        {
            var making = Web.Json["payload"];
            IsGivenUp = CoversScreen && !RequestSplash.ShowMaking(making["progress"].AsFloat, making["lacksRoom"].AsBool);
            if (IsGivenUp)
                break;
            yield return Wait.Seconds(MakingPause);
            yield return Try(onProgress);
        }
    }

    IEnumerator AttemptAndWait(Action<float>? onProgress)
    {
        Attempt();
        Tracker.Instance.Start_Track(Address);
        while (!Web.IsDone)
        {
            onProgress?.Invoke(Web.Progress);
            yield return null;
        }

        if (Web.IsNetworkError)
            CrashReport.Post($"httpError：{Web.Error}");
        else
            Tracker.Instance.End_Track(Address, overTime: false);
    }

    string Query(bool encrypted) => encrypted ? IOTools.Cipher.SealQuery(fields) : Fields.ToQuery(fields);

    HttpContent? Body(bool encrypted)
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
