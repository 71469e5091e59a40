/*
 * Stands in for the app's servers on a loopback port. One task accepts connections and gives each
 * its own task, which reads a single request, queues it in Requests, asks Answer for the reply and
 * closes. Tests set Answer and read Requests from their own thread while those tasks run.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Vesk.Protocol;

namespace Vesk.App.Tests.Api;

/// <summary>Records requests as they are on the wire, and answers as it is told to, or hangs up.</summary>
sealed class ScriptedServer : IDisposable
{
    /// <summary>
    /// Port 0 lets the system choose a free one, which Address can tell only after Start.
    /// </summary>
    readonly TcpListener listener = new(IPAddress.Loopback, 0);

    public ScriptedServer()
    {
        listener.Start();
        _ = Task.Run(Accept);
    }

    public string Address => $"http://{listener.LocalEndpoint}";

    public ConcurrentQueue<Seen> Requests { get; } = new();

    /// <summary>Status and body; with status 0 the reply breaks off half-way.</summary>
    public Func<Seen, (int Status, string Body)> Answer { get; set; } = _ => (200, """{"error":false,"payload":{}}""");

    public void Dispose() => listener.Dispose();

    async Task Accept()
    {
        while (true)
        {
            var client = await listener.AcceptTcpClientAsync();
            // An Answer that blocks holds up only its own connection.
            _ = Task.Run(() => Serve(client));
        }
    }

    async Task Serve(TcpClient client)
    {
        using var connection = client;
        // Latin1 makes one character of each byte, so Content-Length is also the number of
        // characters to read.
        using var reader = new StreamReader(client.GetStream(), Encoding.Latin1);
        var target = (await reader.ReadLineAsync())!.Split(' ')[1].Split('?', 2);
        // Another test's app may still look for its own server on this port.
        if (target[0].StartsWith($"/{Provisioning.ProofPath}/"))
            return;

        var headers = new Dictionary<string, string>();
        while (await reader.ReadLineAsync() is { Length: > 0 } line)
            headers[line.Split(": ")[0]] = line.Split(": ", 2)[1];
        var body = new char[int.Parse(headers.GetValueOrDefault("Content-Length", "0"))];
        if (body.Length > 0)
            await reader.ReadBlockAsync(body);

        var seen = new Seen(target[0], target.ElementAtOrDefault(1) ?? "", headers, new string(body));
        // Queued before Answer runs, so a request shows up even while its reply is held back.
        Requests.Enqueue(seen);
        var (status, text) = Answer(seen);
        // Status 0 promises one byte more than is sent: "{}" is announced as 3 bytes and the
        // connection closes after 2.
        var length = Encoding.UTF8.GetByteCount(text) + (status == 0 ? 1 : 0);
        var reply = $"HTTP/1.1 {Math.Max(status, 200)} Scripted\r\nConnection: close\r\nContent-Length: {length}\r\n\r\n{text}";
        await client.GetStream().WriteAsync(Encoding.UTF8.GetBytes(reply));
    }

    public sealed record Seen(string Path, string Query, Dictionary<string, string> Headers, string Body);
}
