namespace Vesk.App.Api;

/// <summary>One typed request. A subclass names the path; its public fields, in their order, are the parameters.</summary>
/// <typeparam name="S">The record that the reply's payload is read into.</typeparam>
public abstract class HttpOperate<S> where S : class, new()
{
    protected Server server = Server.GameServer;

    string txtKey = "";
    Action<S>? callBack;
    Action<float>? onProgHandle;
    Action<string>? httpErrorHandle;
    Action? onNetError;

    /// <summary>The path below the server's base, or a complete address.</summary>
    public virtual string URL => "";

    public virtual bool isPost => false;

    /// <summary>Whether the loading splash blocks the screen while the request runs.</summary>
    public virtual bool needToWaitReturnData => true;

    /// <summary>
    /// Whether it reports something done. Such a request is kept until the server has it, however long that takes, and shows
    /// neither splash nor box. The action for a network error is called when the server can't be reached at once.
    /// </summary>
    public virtual bool mustArrive => false;

    public bool isGameServer => server == Server.GameServer;
    public bool isLogServer => server == Server.LogServer;
    public bool isWarehouseServer => server == Server.WarehouseServer;

    /// <summary>A file to upload with the form.</summary>
    public BinaryData? binaryData { get; set; }

    /// <summary>Shows the standard error box although an error handler is attached.</summary>
    public bool ErrorHandleAndShowErrorMsgBox { get; set; }

    internal Server ServerKind => server;

    internal bool CoversScreen => needToWaitReturnData && !isLogServer && !mustArrive;

    public void setTxtKey(string v) => txtKey = v;
    public string getTxtKey() => txtKey;

    public void SetRecieveHandle(Action<S> callback) => callBack += callback;
    public void SetProgressHandle(Action<float> handle) => onProgHandle += handle;
    public void SetHttpErrorHandle(Action<string> handle) => httpErrorHandle += handle;
    public void SetErrorHandleAndShowErrorMsgBox(bool b) => ErrorHandleAndShowErrorMsgBox = b;

    /// <summary>Replaces the network error box after the last failed attempt.</summary>
    public void SetOnNetError(Action? onNetError) => this.onNetError = onNetError;

    public Action? GetOnNetError() => onNetError;
    public bool HasHttpErrorHandle() => httpErrorHandle is not null;

    public void DataRecieved(S data) => callBack?.Invoke(data);
    public void Progressing(float progress) => onProgHandle?.Invoke(progress);
    public void HttpErrorReceived(string eMsg) => httpErrorHandle?.Invoke(eMsg);
    public void OnNetError() => onNetError?.Invoke();

    public bool enableEncode() => AppConst.PublicKeyExists && !isLogServer && binaryData is null;

    /// <summary>Attaches the receiver and hands the request to the transport.</summary>
    public void Send(Action<S>? onReply = null)
    {
        callBack += onReply;
        ServerInterface.Instance.TransferData(this);
    }

    public void Send(Action<S> onReply, Action onFailure)
    {
        SetOnFailure(onFailure);
        Send(onReply);
    }

    /// <summary>Shows the usual box for any failure, and then lets the caller put its screen in order.</summary>
    public void SetOnFailure(Action onFailure)
    {
        ErrorHandleAndShowErrorMsgBox = true;
        SetHttpErrorHandle(_ => onFailure());
        SetOnNetError(() =>
        {
            ServerInterface.notifyNetError(URL);
            onFailure();
        });
    }

    /// <summary>What precedes the common fields in a plain form.</summary>
    internal virtual IEnumerable<Field> LeadingFormFields() => [];

    internal IEnumerable<Field> Parameters() =>
        JsonMapper.FieldsOf(GetType()).Select(field => new Field(field.Name, Http_Field.TextOf(field.GetValue(this))));
}

/// <summary>A request whose plain form begins with the signed-in user's id.</summary>
public abstract class Http_WithUserId<S> : HttpOperate<S> where S : class, new()
{
    internal override IEnumerable<Field> LeadingFormFields() => [new("userId", ServerInterface.getUserId())];
}

/// <summary>A request of the gift exchange, which lives on a server of its own.</summary>
public abstract class WarehouseOperate<S> : HttpOperate<S> where S : class, new()
{
    protected WarehouseOperate() => SetServer();

    public void SetServer() => server = Server.WarehouseServer;
}
