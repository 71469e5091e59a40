/*
 * Fetches an address in the background and publishes the result once. Send queues Transfer with
 * WebConnections, which may let earlier transfers go first, and returns the request at once.
 * Transfer turns the expected failures into an Outcome instead of throwing, and Finish copies the
 * first Outcome into the properties. Until then only the byte counters move; they are shared
 * between threads and therefore accessed through Interlocked.
 */
using System.Text;

namespace Vesk.App.Api;

/// <summary>One transfer from a web or file address, under way from its creation. Routines can wait for it.</summary>
[Scriptable]
public sealed class WebRequest : IWaitable
{
    const int ChunkSize = 64 * 1024;

    /// <summary>
    /// Limits a silence, not the whole transfer: it starts anew with each chunk that arrives.
    /// </summary>
    readonly TimeSpan patience = LaunchOptions.Current.TransferPatience;
    /// <summary>
    /// Cancelled by Abort alone, which tells an abort from patience that ran out.
    /// </summary>
    readonly CancellationTokenSource abort = new();
    long received;
    /// <summary>
    /// 0 while the length is unknown; Progress then stays at 0 until the request succeeds.
    /// </summary>
    long expected;

    WebRequest(string url) => Url = url;

    public string Url { get; }
    public bool IsDone { get; private set; }

    /// <summary>The HTTP status, or 0 while no whole reply has arrived. A file that was read counts as 200.</summary>
    public int Status { get; private set; }

    /// <summary>Why the request failed; null while it runs and after a 2xx reply.</summary>
    public string? Error { get; private set; }

    /// <summary>
    /// Covers whatever ended without a status: no connection, a timeout, an abort or an unreadable
    /// file. A 404 is not among them.
    /// </summary>
    public bool IsNetworkError => IsDone && Status == 0;

    /// <summary>The other side has accepted the request and then said nothing.</summary>
    public bool WasSilent { get; private set; }

    public bool Succeeded => IsDone && Error is null;
    public byte[] Bytes { get; private set; } = [];
    /// <summary>
    /// Decoded again at each use, so keep the result if it is needed often. GetString leaves a byte
    /// order mark in place, hence the trimming.
    /// </summary>
    public string Text => Encoding.UTF8.GetString(Bytes).TrimStart('\uFEFF');

    /// <summary>The whole reply as JSON, which is parsed once.</summary>
    public JsonTree Json => field ??= JsonTree.Parse(Text);

    public long ReceivedBytes => Interlocked.Read(ref received);

    /// <summary>
    /// 30 of 40 bytes give 0.75. The cap holds when more arrives than was announced.
    /// </summary>
    public float Progress =>
        Succeeded ? 1 : Interlocked.Read(ref expected) is > 0 and var total ? Math.Min(1, (float)ReceivedBytes / total) : 0;

    [NotScriptable]
    public static WebRequest Get(string url) => Send(url, null, []);

    /// <summary>Posts the body, or gets when there is none.</summary>
    [NotScriptable]
    public static WebRequest Send(
        string url, HttpContent? body, IEnumerable<KeyValuePair<string, string>> headers, WebOrder order = WebOrder.None)
    {
        var request = new WebRequest(url);
        var stage = Stage.Current;
        var transfer = stage.Shared<WebConnections>().Start(order, client => request.Transfer(client, body, headers));
        stage.Background(() => transfer, job => request.Finish(job.Result));
        return request;
    }

    public void Abort()
    {
        // Finishing first makes the request done at once, with this error. The outcome that the
        // cancelled transfer yields later is ignored.
        Finish(new Outcome(0, [], "Request aborted"));
        abort.Cancel();
    }

    void Finish(Outcome outcome)
    {
        if (!IsDone)
        {
            Status = outcome.Status;
            Bytes = outcome.Bytes;
            Error = outcome.Error;
            IsDone = true;
        }
    }

    async Task<Outcome> Transfer(HttpClient client, HttpContent? body, IEnumerable<KeyValuePair<string, string>> headers)
    {
        // Cancelled by Abort as well as by the timer. It stands outside the try so that the catch
        // can still ask it.
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(abort.Token);
        try
        {
            var address = new Uri(Url);
            if (address.IsFile)
            {
                await using var file = File.OpenRead(address.LocalPath);
                return new Outcome(200, await Read(file, file.Length, limit), null);
            }

            var method = body is null ? HttpMethod.Get : HttpMethod.Post;
            using var message = new HttpRequestMessage(method, address) { Content = body };
            foreach (var (name, value) in headers)
                message.Headers.TryAddWithoutValidation(name, value);

            // The time spent waiting for a turn doesn't count. This first span covers sending, the
            // headers and the first chunk.
            limit.CancelAfter(patience);
            // Returning at the headers leaves the body to Read, which counts it and renews the
            // patience.
            using var reply = await client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, limit.Token);
            var content = await reply.Content.ReadAsStreamAsync(limit.Token);
            var bytes = await Read(content, reply.Content.Headers.ContentLength ?? 0, limit);
            var status = (int)reply.StatusCode;
            // A refusal keeps its bytes, so the server's explanation can still be read.
            return new Outcome(status, bytes, reply.IsSuccessStatusCode ? null : $"HTTP {status} {reply.ReasonPhrase}");
        }
        catch (Exception error) when (error is HttpRequestException or IOException or UnauthorizedAccessException
            or UriFormatException or NotSupportedException or OperationCanceledException or ObjectDisposedException)
        {
            // The timer and Abort both cancel the limit, so an abort has to be ruled out.
            WasSilent = limit.IsCancellationRequested && !abort.IsCancellationRequested;
            return new Outcome(0, [], error.Message);
        }
    }

    async Task<byte[]> Read(Stream source, long length, CancellationTokenSource limit)
    {
        Interlocked.Exchange(ref expected, length);
        using var content = new MemoryStream();
        // A known length of 10,000 gets a buffer of just that size; an unknown one, or 200,000,
        // gets 65,536 bytes.
        var chunk = new byte[length is > 0 and < ChunkSize ? length : ChunkSize];
        while (await source.ReadAsync(chunk, limit.Token) is > 0 and var count)
        {
            // With a patience of 10 seconds, a chunk every 9 seconds can go on for minutes.
            limit.CancelAfter(patience);
            content.Write(chunk, 0, count);
            Interlocked.Add(ref received, count);
        }
        return content.ToArray();
    }

    sealed record Outcome(int Status, byte[] Bytes, string? Error);
}
