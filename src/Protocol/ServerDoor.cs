using System.Globalization;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vesk.Protocol;

/// <summary>
/// The way to the server of a data folder. It is found at the port that it has noted there, and whoever listens there must first
/// prove that it is the folder's own server. Then the app introduces itself, since operations answer only to those who can read
/// the folder.
/// </summary>
public class ServerDoor(string dataFolder)
{
    const string PortFile = "port";
    const int LongestReply = 1000;

    public string DataFolder => dataFolder;

    /// <summary>How long whoever listens at the noted port may take to prove himself.</summary>
    public TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(5);

    /// <summary>The server can't start, because the folder comes from a newer release or can't be written.</summary>
    public virtual bool HasUnusableData => false;

    /// <summary>The server can't start for want of room on the disk.</summary>
    public virtual bool HasFullDisk => false;

    /// <summary>Somebody has to mend something before it is worth asking again.</summary>
    public bool NeedsHelp => HasUnusableData || HasFullDisk;

    /// <summary>Where the folder's server listened last; null before its first start.</summary>
    public static int? PortOf(string dataFolder)
    {
        var file = Path.Combine(dataFolder, PortFile);
        return File.Exists(file) && ushort.TryParse(File.ReadAllText(file), CultureInfo.InvariantCulture, out var port)
            ? port
            : null;
    }

    public static void NotePort(string dataFolder, int port)
    {
        if (PortOf(dataFolder) != port)
            File.WriteAllText(Path.Combine(dataFolder, PortFile), port.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>A connection on which server and app know each other, ready for requests.</summary>
    /// <exception cref="IOException">The server isn't there.</exception>
    public virtual async Task<Stream> ConnectAsync(CancellationToken cancel) =>
        await TryConnectAsync(Patience, cancel) ?? throw new IOException("The local server doesn't answer.");

    protected async Task<Stream?> TryConnectAsync(TimeSpan patience, CancellationToken cancel)
    {
        var connection = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        limit.CancelAfter(patience);
        try
        {
            if (PortOf(dataFolder) is { } port && Provisioning.Read(dataFolder) is { } secret)
            {
                await connection.ConnectAsync(IPAddress.Loopback, port, limit.Token);
                var stream = new NetworkStream(connection, ownsSocket: true);
                var challenge = RandomNumberGenerator.GetHexString(32);
                var introduction = secret.Introduction(port);
                if (await AnswersAsync(stream, port, challenge, secret.Proof(dataFolder, port, challenge), limit.Token)
                    && await AnswersAsync(stream, port, $"{Provisioning.AppPath}/{introduction}", introduction, limit.Token))
                {
                    return stream;
                }
            }
        }
        catch (Exception error) when (error is SocketException or IOException or JsonException or OperationCanceledException)
        {
            cancel.ThrowIfCancellationRequested();
        }

        connection.Dispose();
        return null;
    }

    static async Task<bool> AnswersAsync(Stream stream, int port, string question, string answer, CancellationToken cancel)
    {
        var request = $"GET /{Provisioning.ProofPath}/{question} HTTP/1.1\r\nHost: 127.0.0.1:{port}\r\n\r\n";
        await stream.WriteAsync(Encoding.ASCII.GetBytes(request), cancel);

        var reply = new byte[LongestReply];
        for (var length = 0; length < reply.Length;)
        {
            var count = await stream.ReadAsync(reply.AsMemory(length), cancel);
            if (count == 0)
                return false;

            length += count;
            var text = Encoding.ASCII.GetString(reply, 0, length);
            var body = text.IndexOf("\r\n\r\n", StringComparison.Ordinal) + 4;
            if (body >= 4 && length - body >= answer.Length)
                return text[body..] == answer;
        }

        return false;
    }
}
