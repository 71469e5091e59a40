/*
 * Opens the port before the code that answers requests exists. The constructor binds and starts
 * Kestrel, so Port is known at once, while each early request waits in ProcessRequestAsync for the
 * delegate that Serve hands over. Dispose ends that wait, then stops the server, then drops the
 * services that its contexts used.
 */
using System.Net;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace Vesk.Server;

/// <summary>
/// Kestrel on a loopback port, without the generic host: that starts slowly and takes over the process's signals.
/// </summary>
sealed class Listener : IHttpApplication<HttpContext>, IDisposable
{
    const int MaxRequestLine = 64 * 1024;

    /// <summary>
    /// It can be completed once, so a second Serve throws, as does one after Dispose. Without the
    /// option, SetResult could run the waiting requests on the thread that calls Serve.
    /// </summary>
    readonly TaskCompletionSource<RequestDelegate> handler = new(TaskCreationOptions.RunContinuationsAsynchronously);
    readonly KestrelServer kestrel;

    readonly ServiceProvider services =
        new ServiceCollection().AddSingleton<ILoggerFactory>(NullLoggerFactory.Instance).BuildServiceProvider();

    public Listener(int port)
    {
        // A paused video stops reading for as long as its learner likes.
        var options = new KestrelServerOptions
        {
            AddServerHeader = false, Limits = { MaxRequestLineSize = MaxRequestLine, MinResponseDataRate = null },
        };
        ListenOptions? endpoint = null;
        // The callback keeps the endpoint's options because Kestrel writes the bound address back
        // into them: for port 0 they hold the system's choice once the server has started.
        options.Listen(IPAddress.Loopback, port, listening => endpoint = listening);

        var transport = new SocketTransportFactory(Options.Create(new SocketTransportOptions()), NullLoggerFactory.Instance);
        kestrel = new KestrelServer(Options.Create(options), transport, NullLoggerFactory.Instance);
        // A port that is taken makes the constructor throw here.
        Task.Run(() => kestrel.StartAsync(this, CancellationToken.None)).GetAwaiter().GetResult();
        Port = endpoint!.IPEndPoint!.Port;
    }

    public int Port { get; }

    /// <summary>Requests that arrive before this call wait for it.</summary>
    public void Serve(RequestDelegate handle) => handler.SetResult(handle);

    /// <summary>
    /// Results.File looks up its logger factory in RequestServices, which would otherwise be
    /// missing without a host.
    /// </summary>
    public HttpContext CreateContext(IFeatureCollection contextFeatures) =>
        new DefaultHttpContext(contextFeatures) { RequestServices = services };

    public async Task ProcessRequestAsync(HttpContext context) => await (await handler.Task)(context);

    public void DisposeContext(HttpContext context, Exception? exception)
    {
    }

    public void Dispose()
    {
        // Does nothing if Serve has already set the handler.
        handler.TrySetCanceled();
        kestrel.Dispose();
        services.Dispose();
    }
}
