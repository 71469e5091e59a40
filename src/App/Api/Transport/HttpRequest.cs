namespace Vesk.App.Api;

/// <summary>Builds and sends a request that has no endpoint class; its callbacks receive the whole reply.</summary>
[Scriptable]
public partial class HttpRequest
{
    public const string Method_Post = "POST";
    public const string Method_Get = "GET";

    readonly OrderedDictionary<string, string> _jo = [];
    Server _server;
    string? _fullUrl;
    string? _method;
    string _txtKey = "";
    bool _mask;
    Action<float>? _onProgress;
    Action<JsonTree>? _cbJson;
    Action<string>? _cbLuaFunc;
    Action<string>? _onError;
    Action? _onNetError;
    bool _mustArrive;

    /// <summary>A log request is sent plain, once, and given up silently when it takes long.</summary>
    public bool isLogApi { get; set; }

    public static HttpRequest Get(string path, Server server = Server.GameServer) =>
        new HttpRequest().setUrl(server, path).setMethod(Method_Get);

    public static HttpRequest Post(string path, Server server = Server.GameServer) =>
        new HttpRequest().setUrl(server, path).setMethod(Method_Post);

    public HttpRequest setUrl(Server server, string tailUrl)
    {
        if (!Enum.IsDefined(server))
            return this;
        _server = server;
        isLogApi = server == Server.LogServer;
        _fullUrl = IOTools.Combine(NewHttpServer.GetInstance().BaseOf(server), tailUrl);
        return this;
    }

    public HttpRequest setUrl(string server, string tailUrl) =>
        Enum.TryParse(server, out Server kind) ? setUrl(kind, tailUrl) : this;

    public HttpRequest setMethod(string method) => With(() => _method = method);

    public HttpRequest set(string fieldName, object? fieldValue) => With(() => _jo[fieldName] = Http_Field.TextOf(fieldValue));

    /// <summary>Sets the text id of the loading text.</summary>
    public HttpRequest setInfoKey(string k) => With(() => _txtKey = k);

    public HttpRequest enableMask(bool mask) => With(() => _mask = mask);

    public HttpRequest setOnResponse(Action<JsonTree> callback) => With(() => _cbJson = callback);

    /// <summary>Sets the script function that receives the body's text.</summary>
    public HttpRequest onResponse(Action<string> luaCallback) => With(() => _cbLuaFunc = luaCallback);

    public HttpRequest setOnProgress(Action<float> onProgress) => With(() => _onProgress = onProgress);

    /// <summary>Replaces the server error box; the handler receives the error's text id.</summary>
    public HttpRequest setOnError(Action<string> onError) => With(() => _onError = onError);

    /// <summary>Replaces the network error box after the last failed attempt.</summary>
    public HttpRequest setOnNetError(Action onNetError) => With(() => _onNetError = onNetError);

    /// <summary>Shows the usual box for any failure, and then lets the caller put its screen in order.</summary>
    public HttpRequest setOnFailure(Action onFailure) => setOnError(textId =>
    {
        ServerInterface.notyfyHttpError(textId);
        onFailure();
    }).setOnNetError(() =>
    {
        ServerInterface.notifyNetError(_fullUrl);
        onFailure();
    });

    /// <summary>
    /// Makes it a report of something done: it is kept until the server has it, and a network error is only a delay.
    /// </summary>
    public HttpRequest mustArrive() => With(() => _mustArrive = true);

    public void send()
    {
        if (checkParams())
            NewHttpServer.GetInstance().send(this);
    }

    public bool checkParams()
    {
        var missing = _fullUrl is null ? "Url" : _method is not (Method_Get or Method_Post) ? "Method" : null;
        if (missing is not null)
            AppLog.Error($"[U] {missing} is Null!");
        return missing is null;
    }

    void callOnResponse(WebRequest web)
    {
        _cbJson?.Invoke(web.Json);
        _cbLuaFunc?.Invoke(web.Text);
    }

    ServerCall NewCall()
    {
        var isPost = _method == Method_Post;
        Field[] learning = isPost ? [CommonParameters.Instrument, CommonParameters.Degree] : [CommonParameters.Instrument];
        var server = isLogApi ? Server.LogServer : _server == Server.LogServer ? Server.GameServer : _server;
        return new ServerCall(server, _fullUrl!, isPost, [.. learning, .. CommonParameters.Experiments, .. _jo])
        {
            CoversScreen = _mask,
        };
    }

    HttpRequest With(Action change)
    {
        change();
        return this;
    }
}
