using System.Collections;

namespace Vesk.App.Api;

public partial class HttpRequest
{
    /// <summary>Runs the built requests. It exists before the application root, which needs the server's key first.</summary>
    public sealed class NewHttpServer : VeskMono
    {
        const int MaxAttempts = 5;
        const float LogPatience = 0.8f;

        readonly Dictionary<Server, string> keptBases = [];

        public static NewHttpServer GetInstance() =>
            Stage.Current.Live<NewHttpServer>() ?? Stage.Current.Root.AddChild(nameof(NewHttpServer)).Add<NewHttpServer>();

        public void send(HttpRequest msg)
        {
            Logger.Log("url", msg._fullUrl!);
            RequestSplash.SetText(msg._txtKey);
            var call = msg.NewCall();
            if (msg._mustArrive)
                Outbox.Instance.Send(call, () => Deliver(msg, call), msg._onNetError);
            else
                StartRoutine(co_send(msg, call));
        }

        /// <summary>The game and log servers stay the same for a whole run, even when the region changes.</summary>
        internal string BaseOf(Server server)
        {
            if (server == Server.WarehouseServer || !keptBases.ContainsKey(server))
                keptBases[server] = UConfig.GetServerConfig()[server.ToString()].Text;
            return keptBases[server];
        }

        static IEnumerator co_send(HttpRequest msg, ServerCall call)
        {
            if (msg._mask)
                RequestSplash.Show(msg._fullUrl!);
            yield return msg.isLogApi ? SendLog(msg, call) : call.Run(MaxAttempts, msg._onProgress);
            if (msg._mask)
                RequestSplash.Hide(msg._fullUrl!);
            if (!msg.isLogApi && !call.IsOutdated)
                Deliver(msg, call);
        }

        static IEnumerator SendLog(HttpRequest msg, ServerCall call)
        {
            var web = call.Attempt();
            for (var waited = 0f; !web.IsDone; waited += Stage.Current.Clock.DeltaTime)
            {
                if (waited > LogPatience)
                {
                    web.Abort();
                    yield break;
                }

                msg._onProgress?.Invoke(web.Progress);
                yield return null;
            }

            msg.callOnResponse(web);
        }

        static void Deliver(HttpRequest msg, ServerCall call)
        {
            var web = call.Web;
            if (web.IsNetworkError)
            {
                (msg._onNetError ?? (() => ServerInterface.notifyNetError(web.Error)))();
                return;
            }

            if (web.Succeeded && (msg._cbJson is null || web.Json.Exists))
            {
                msg.callOnResponse(web);
            }
            else
            {
                call.ReportRefusal();
                (msg._onError ?? ServerInterface.notyfyHttpError)(ServerInterface.ParseErrorCode(web.Text));
            }

            Stage.Current.Live<ServerInterface>()?.CheckTheDisconnect(web.Text, call.IsOfSession);
        }
    }
}
