using System.Net;
using System.Net.Sockets;

namespace Vesk.Server;

/// <summary>
/// The game, log, warehouse, version and content servers on one loopback port. Any number can run in a process.
/// </summary>
public sealed class LocalServer : IDisposable
{
    const int PortsTried = 100;

    readonly ServerOptions options;
    readonly ServerClock clock;
    Listener? listener;
    IDisposable? hold;
    Backend? backend;

    LocalServer(ServerOptions options)
    {
        this.options = options;
        clock = new ServerClock(options.Clock);
        Port = options.Port;
    }

    public int Port { get; private set; }

    public Uri Address => new($"http://127.0.0.1:{Port}");

    public string DataFolder => options.DataFolder;

    public DateTimeOffset Now => clock.Now;

    public Backstage Backstage => new(backend ?? throw new InvalidOperationException("The server is stopped."));

    /// <exception cref="IOException">The port is taken, or another server has the data folder.</exception>
    public static LocalServer Start(ServerOptions options)
    {
        var server = new LocalServer(options);
        server.Resume();
        return server;
    }

    public void AdvanceClock(TimeSpan span) => clock.Advance(span);

    /// <summary>Starts a stopped server again, on the same port and with the same data.</summary>
    public void Resume()
    {
        if (listener is not null)
            return;

        var privateKey = KeyRing.BeginPrivateKey(options);
        var worlds = Task.Run(() => Worlds.Load(options.WorldsFolder));

        try
        {
            // The data comes first: the port of a server that is still ending is about to become free.
            OwnerOnly.CreateFolder(options.DataFolder);
            hold = OwnerOnly.Hold(Path.Combine(options.DataFolder, "server.lock"));
            listener = Listen();
            Port = listener.Port;
            ServerDoor.NotePort(options.DataFolder, Port);
            backend = new Backend(options, clock, $"http://127.0.0.1:{Port}", privateKey, worlds);
            listener.Serve(new Router(backend).HandleAsync);
        }
        catch
        {
            Stop();
            throw;
        }
    }

    public void Stop()
    {
        listener?.Dispose();
        listener = null;
        backend?.Dispose();
        backend = null;
        hold?.Dispose();
        hold = null;
    }

    public void Dispose() => Stop();

    Listener Listen()
    {
        for (var port = Port; ; port = port < Math.Min(Port + PortsTried, IPEndPoint.MaxPort) ? port + 1 : 0)
        {
            try
            {
                return new Listener(port);
            }
            catch (Exception error)
                when (error is IOException or SocketException && options.MayMove && port > 0)
            {
                // Another learner's server, which may be starting in this very moment, or any other program.
            }
        }
    }
}
