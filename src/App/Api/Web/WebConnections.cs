using System.Net.Sockets;
using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>
/// The run's HTTP connections. Reading goes on side by side; but what changes something comes after all that was asked before
/// it, and before all that is asked later. A transfer that hangs delays the others only for a moment.
/// </summary>
sealed class WebConnections : IDisposable
{
    const int MaxConnections = 16;

    readonly ServerDoor? localServer = LaunchOptions.Current.LocalServer;
    readonly TimeSpan moment = LaunchOptions.Current.TransferPatience / 8;
    readonly HttpClient client;
    Task changes = Task.CompletedTask;
    Task readings = Task.CompletedTask;

    public WebConnections()
    {
        var handler = new SocketsHttpHandler
        {
            MaxConnectionsPerServer = MaxConnections, UseProxy = false, UseCookies = false,
            ConnectCallback = (context, cancel) => Connect(context.DnsEndPoint, cancel),
        };
        client = new HttpClient(handler) { Timeout = Timeout.InfiniteTimeSpan };
    }

    /// <summary>Runs a transfer off the main thread.</summary>
    public Task<T> Start<T>(WebOrder order, Func<HttpClient, Task<T>> transfer)
    {
        var earlier = order switch
        {
            WebOrder.None => Task.CompletedTask,
            WebOrder.Read => changes.WaitAsync(moment),
            _ => Task.WhenAll(changes, readings.WaitAsync(moment)),
        };
        var turn = earlier.ContinueWith(_ => transfer(client), TaskScheduler.Default).Unwrap();
        if (order == WebOrder.Change)
            changes = turn;
        else if (order == WebOrder.Read)
            readings = Task.WhenAll(readings, turn);
        return turn;
    }

    public void Dispose() => client.Dispose();

    async ValueTask<Stream> Connect(System.Net.DnsEndPoint address, CancellationToken cancel)
    {
        if (localServer is not null && address.Host is "127.0.0.1" or "localhost")
            return await localServer.ConnectAsync(cancel);

        var connection = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await connection.ConnectAsync(address, cancel);
            return new NetworkStream(connection, ownsSocket: true);
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }
}
