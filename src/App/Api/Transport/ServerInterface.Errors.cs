using System.Collections;
using Vesk.Protocol;

namespace Vesk.App.Api;

public sealed partial class ServerInterface
{
    /// <summary>The text id of a server error without a code.</summary>
    public const string UnknownErrorId = "500001";

    Routine? awaiting;

    /// <summary>The text id of a failure that the server has not explained.</summary>
    public static string NetworkErrorId => LaunchOptions.Current.LocalServer switch
    {
        { HasUnusableData: true } => "500104",
        { HasFullDisk: true } => "500105",

        // The usual text advises to start the app again, which would lose what isn't kept.
        _ => Stage.Current.Live<Outbox>()?.UnkeptText ?? "500099",
    };

    /// <summary>The text id of the error in a reply's body.</summary>
    public static string ParseErrorCode(string text) =>
        JsonTree.Parse(text)["errorPayload"] is { Exists: true } error ? StrRes.GetUniformId(error["code"].Text) : NetworkErrorId;

    /// <summary>The server's own code in a reply's body; empty if there is none.</summary>
    public static string CodeOf(string text) => JsonTree.Parse(text)["errorPayload"]["code"].Text;

    public static void DefaultOnError(string text) => notyfyHttpError(ParseErrorCode(text));

    /// <summary>Shows the server error box, but not for a song or video for which the learner no longer waits.</summary>
    public static void notyfyHttpError(string? code)
    {
        if (code != StrRes.GetUniformId(ErrorCodes.BeingMade))
        {
            DefaultHttpErrorRecieve(
                StrRes.GetText(string.IsNullOrEmpty(code) ? UnknownErrorId : code), StrRes.GetText(MessageBox.GotItText), code);
        }
    }

    /// <summary>
    /// Shows the network error box until the server is back. The error itself means nothing to a learner and is only logged.
    /// </summary>
    public static void notifyNetError(string? error)
    {
        Logger.Warn("net", Redaction.Apply(error ?? ""));
        var box = DefaultHttpErrorRecieve(StrRes.GetText(NetworkErrorId), StrRes.GetText(MessageBox.FineText), NetworkErrorId);
        if (LaunchOptions.Current.LocalServer is not { NeedsHelp: true })
            box.CloseAfter(Instance.AwaitServer());
    }

    public static MessageBoxPanel DefaultHttpErrorRecieve(string hint, string btnText, string? code) =>
        MessageBox.Instance.Show(true).Set(hint, btnText, MessageBoxPanel.Style.Blue).SetErrorCode(code);

    /// <summary>Leads back to the ways to sign in if the reply says that the session is over.</summary>
    /// <param name="isOfSession">The request carried the token that is in use now.</param>
    public void CheckTheDisconnect(string wwwText, bool isOfSession = false)
    {
        if (!wwwText.Contains(ErrorCodes.SessionEnded) && !wwwText.Contains(ErrorCodes.NoSession))
            return;
        var reply = JsonTree.Parse(wwwText).To<CheckData>();
        var code = reply.errorPayload.code;
        var notice = code switch
        {
            ErrorCodes.SessionEnded => StrRes.Format("301401", reply.payload.timestamp),
            ErrorCodes.NoSession when isOfSession => StrRes.GetText("026002"),
            _ => null,
        };
        if (notice is null)
            return;

        if (AppConst.IsHuaWei)
            AndroidAgent.Login("");
        app.userManager.LogOutReset();

        // A notice of the server may tell the reason. This box has taken its place.
        DefaultHttpErrorRecieve(notice, StrRes.GetText(MessageBox.GotItText), code).SetRightButtonAction(ServerNotice.ShowNext);
    }

    /// <summary>Runs until the server answers again.</summary>
    public Routine AwaitServer()
    {
        return awaiting is { IsDone: false } ? awaiting : awaiting = StartRoutine(Ask());

        static IEnumerator Ask()
        {
            WebRequest question;
            do
            {
                yield return Wait.Seconds(RepeatRequestInterval);
                yield return question = ServerKey.Ask();
            }
            while (question.IsNetworkError);
            _ = new ServerBackMessage();
        }
    }

    static void OnNoReply<S>(HttpOperate<S> httpOp, WebRequest web) where S : class, new()
    {
        if (httpOp.GetOnNetError() is not null)
            httpOp.OnNetError();
        else if (!httpOp.isLogServer)
            notifyNetError(web.Error);
    }

    /// <summary>An error status, or a body that is no envelope. The log server's failures never show a box.</summary>
    static void OnRefusal<S>(HttpOperate<S> httpOp, ServerCall call) where S : class, new()
    {
        call.ReportRefusal();
        var hasHandler = httpOp.HasHttpErrorHandle() && !httpOp.ErrorHandleAndShowErrorMsgBox;
        if (!httpOp.isLogServer && !httpOp.mustArrive && !call.IsGivenUp && !hasHandler)
        {
            DefaultOnError(call.Web.Text);
            Logger.Error("net", Redaction.Apply($"Error:{call.Address}"));
        }

        httpOp.HttpErrorReceived(call.Web.Text);
    }
}
