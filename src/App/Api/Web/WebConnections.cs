namespace Vesk.App.Api;

/// <summary>The run's HTTP connections: a single kept one for requests whose order matters, and a pool for all others.</summary>
sealed class WebConnections : IDisposable
{
    readonly HttpClient ordered = NewClient(1);
    readonly HttpClient pooled = NewClient(8);
    Task lastInLine = Task.CompletedTask;

    /// <summary>Runs a transfer off the main thread; one that keeps order begins when the one before it has ended.</summary>
    public Task<T> Start<T>(bool keepOrder, Func<HttpClient, Task<T>> transfer)
    {
        if (!keepOrder)
            return Task.Run(() => transfer(pooled));

        var turn = lastInLine.ContinueWith(_ => transfer(ordered), TaskScheduler.Default).Unwrap();
        lastInLine = turn;
        return turn;
    }

    public void Dispose()
    {
        ordered.Dispose();
        pooled.Dispose();
    }

    static HttpClient NewClient(int connections) =>
        new(new SocketsHttpHandler { MaxConnectionsPerServer = connections, UseProxy = false, UseCookies = false })
        {
            Timeout = Timeout.InfiniteTimeSpan,
        };
}
