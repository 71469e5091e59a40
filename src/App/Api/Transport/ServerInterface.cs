/*
 * Carries an endpoint's request to its server and the reply back to the endpoint. TransferData and
 * the downloads build a ServerCall in NewCall and run it in the Transfer routine; a request that
 * must arrive goes through the Outbox instead. Both ways end in Conclude, which sorts the result
 * into no reply, reply or refusal. The server addresses come from InitServer, which has to run
 * before a relative address can be resolved. Text and audio downloads are also kept in a list, so
 * that they can be stopped together.
 */
using System.Collections;
using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>Sends typed requests to the three servers and hands their replies to the endpoint's callbacks.</summary>
public sealed partial class ServerInterface : VeskElement
{
    /// <summary>Counted from 2, as the first attempt is: a request is sent four times at most.</summary>
    public const int MaxRequestTimes = 5;

    public const float RepeatRequestInterval = 3;

    /// <summary>The seconds that are recorded for a request that got no reply.</summary>
    public const float OverTime_Duratoin = 15;

    /// <summary>A track is not ready until it has been stored, so its download never reports itself complete.</summary>
    const float AudioProgressLimit = 0.999f;

    /// <summary>
    /// Finished downloads stay here until the next one starts or all are stopped, so an entry is
    /// not necessarily running.
    /// </summary>
    readonly List<Download> downloads = [];

    /// <summary>
    /// The kind decides how far progress may go, whether the reply has to be a JSON object, and
    /// whether its text is examined afterwards.
    /// </summary>
    public enum EDataType
    {
        HTTPData,
        TextFile,
        AudioClip,
    }

    public static ServerInterface Instance =>
        Stage.Current.Live<ServerInterface>() ?? throw new InvalidOperationException("The application has not started yet.");

    public string GameServer { get; private set; } = "";
    public string LogServer { get; private set; } = "";
    public string WarehouseServer { get; private set; } = "";

    public string commonParams => CommonParameters.Current;
    /// <summary>
    /// The header is parsed like a query string; null when it names no channel.
    /// </summary>
    public string? getChannel => Fields.ParseQuery(CommonHeader.GetHeader()).GetValueOrDefault("channel");

    public static string getUserId() => UserManager.Instance?.me?.id ?? "";

    protected override void OnCreate()
    {
        InitServer();
        // A change of region reads the addresses again. A call that is already built keeps the
        // address it was given.
        Listen<ChangeRegionMessage>(_ => InitServer());
    }

    public void InitServer()
    {
        // The configuration is looked up by the names of these members, so renaming one also
        // changes the key.
        var bases = UConfig.GetServerConfig();
        GameServer = bases[nameof(Server.GameServer)].Text;
        LogServer = bases[nameof(Server.LogServer)].Text;
        WarehouseServer = bases[nameof(Server.WarehouseServer)].Text;
    }

    public string GetGameServer() => GameServer;

    public void TransferData<S>(HttpOperate<S> httpOp) where S : class, new()
    {
        if (httpOp.CoversScreen)
        {
            RequestSplash.Show(httpOp.URL);
            RequestSplash.SetText(httpOp.getTxtKey());
        }

        var call = NewCall(httpOp, EDataType.HTTPData);
        // The Outbox concludes the call itself: the progress reports and the test for an outdated
        // call in Transfer are not part of this path.
        if (httpOp.mustArrive)
            Outbox.Instance.Send(call, () => Conclude(httpOp, call, EDataType.HTTPData, Deliver), httpOp.OnNetError);
        else
            StartRoutine(Transfer(httpOp, call, EDataType.HTTPData, Deliver));

        void Deliver(WebRequest web) => DeliverPayload(httpOp, web);
    }

    /// <summary>Downloads a text file.</summary>
    public void GetTextFile(HttpOperate<BinaryData> httpOp, Action<string> onText) =>
        StartDownload(httpOp, EDataType.TextFile, web => onText(web.Text));

    /// <summary>Downloads a file; the endpoint's callbacks receive its bytes.</summary>
    public void GetAudioDataBytes(HttpOperate<BinaryData> httpOp) =>
        StartDownload(httpOp, EDataType.AudioClip, web => httpOp.DataRecieved(new BinaryData(web.Bytes)));

    /// <summary>Ends the downloads that are running, with any retry that is still to come.</summary>
    public void StopXmlAndMp3Coooutine()
    {
        foreach (var download in downloads)
        {
            // The routine is stopped before its request is aborted. Otherwise it could take the
            // abort for a network error, and retry or report it.
            download.Routine.Stop();
            download.Call.Web.Abort();
        }

        downloads.Clear();
    }

    void StartDownload(HttpOperate<BinaryData> httpOp, EDataType kind, Action<WebRequest> deliver)
    {
        var call = NewCall(httpOp, kind);
        var download = new Download(call, StartRoutine(Transfer(httpOp, call, kind, deliver)));
        downloads.RemoveAll(earlier => earlier.Routine.IsDone);
        downloads.Add(download);
    }

    ServerCall NewCall<S>(HttpOperate<S> httpOp, EDataType kind) where S : class, new()
    {
        var instrument = CommonParameters.Instrument;
        var degree = CommonParameters.Degree;
        var experiments = CommonParameters.Experiments;
        // A post has the degree before the experiments, a get has it after them. The leading form
        // fields are left out of a post that is encoded.
        Field[] common = httpOp.isPost
            ? [.. httpOp.enableEncode() ? [] : httpOp.LeadingFormFields(), instrument, degree, .. experiments]
            : [instrument, .. experiments, degree];
        // The endpoint's own fields come last. Nothing is merged, so a name that occurs in both
        // parts is passed on twice.
        var fields = common.Concat(httpOp.Parameters());
        return new ServerCall(httpOp.ServerKind, getURL(httpOp), httpOp.isPost, fields, httpOp.binaryData)
        {
            IsDownload = kind != EDataType.HTTPData,
            CoversScreen = httpOp.CoversScreen,
        };
    }

    /// <summary>
    /// A full address is used as it stands. For a relative one the log server is tested first, then
    /// the game server; an endpoint that claims neither goes to the warehouse.
    /// </summary>
    string getURL<S>(HttpOperate<S> httpOp) where S : class, new() =>
        httpOp.URL.Contains("://")
            ? httpOp.URL
            : IOTools.Combine(httpOp.isLogServer ? LogServer : httpOp.isGameServer ? GameServer : WarehouseServer, httpOp.URL);

    IEnumerator Transfer<S>(HttpOperate<S> httpOp, ServerCall call, EDataType kind, Action<WebRequest> deliver)
        where S : class, new()
    {
        var limit = kind == EDataType.AudioClip ? AudioProgressLimit : 1;
        // A log request gets a single attempt and reports no progress on the way. Others get up to
        // four, with progress scaled to the limit: half of an audio file is reported as 0.4995.
        yield return httpOp.isLogServer
            ? call.Attempt()
            : call.Run(MaxRequestTimes - 1, progress => httpOp.Progressing(progress * limit));

        if (call.Web.Succeeded)
            httpOp.Progressing(limit);
        // Comes before the test for an outdated call, so that the splash also goes away when
        // nobody is told of the result.
        if (httpOp.CoversScreen && kind == EDataType.HTTPData)
            RequestSplash.Hide(httpOp.URL);
        if (!call.IsOutdated)
            Conclude(httpOp, call, kind, deliver);
    }

    void Conclude<S>(HttpOperate<S> httpOp, ServerCall call, EDataType kind, Action<WebRequest> deliver) where S : class, new()
    {
        var web = call.Web;
        // A reply with status 500 is a refusal, not a network error. So is a 200 whose JSON is an
        // array, but only for HTTPData: a text file with the same content is delivered.
        if (web.IsNetworkError)
            OnNoReply(httpOp, web);
        else if (web.Succeeded && (kind != EDataType.HTTPData || web.Json.IsObject))
            OnReply(web, kind, deliver);
        else
            OnRefusal(httpOp, call);

        // Audio that arrived is not decoded as text just for this test. A failed audio download is
        // tested, since its body may hold the server's message.
        if (!web.Succeeded || kind != EDataType.AudioClip)
            CheckTheDisconnect(web.Text, call.IsOfSession);
    }

    static void OnReply(WebRequest web, EDataType kind, Action<WebRequest> deliver)
    {
        // What stands in a reply is its learner's own.
        if (kind == EDataType.HTTPData)
            Logger.Log("net", Redaction.Apply($"{web.Url}: {web.Bytes.Length} bytes"));
        deliver(web);
    }

    /// <summary>
    /// Conclude has made sure that the JSON is an object. A reply without a payload gives an empty
    /// S, so the endpoint need not expect null.
    /// </summary>
    static void DeliverPayload<S>(HttpOperate<S> httpOp, WebRequest web) where S : class, new() =>
        httpOp.DataRecieved(web.Json.To<PackedData<S>>().payload ?? new S());

    sealed record Download(ServerCall Call, Routine Routine);
}
